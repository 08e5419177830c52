#include "engine/ui/Look.h"

#include "engine/assets/Bundle.h"
#include "engine/graphics/Font.h"
#include "engine/ui/SpriteAtlas.h"

namespace tess {

namespace {

Asset<Look> current;

Color lighter(Color color, float by) { return {lerp(color.r, 1, by), lerp(color.g, 1, by), lerp(color.b, 1, by), color.a}; }

Frame lighter(Frame frame, float by) {
    for (Color* color :
         {&frame.fill, &frame.low, &frame.top.color, &frame.bottom.color, &frame.left.color, &frame.right.color})
        *color = lighter(*color, by);
    return frame;
}

}

void Look::NamedColor::describe(Describe<NamedColor>& color) {
    color.field("name", &NamedColor::name).field("value", &NamedColor::value);
}

void Look::NamedFrame::describe(Describe<NamedFrame>& frame) {
    frame.field("name", &NamedFrame::name)
        .field("like", &NamedFrame::like)
        .field("fill", &NamedFrame::fill)
        .field("low", &NamedFrame::low)
        .field("top", &NamedFrame::top)
        .field("bottom", &NamedFrame::bottom)
        .field("left", &NamedFrame::left)
        .field("right", &NamedFrame::right)
        .field("text", &NamedFrame::text)
        .field("sink", &NamedFrame::sink);
}

void Look::describe(Describe<Look>& look) {
    look.field("font", &Look::font)
        .field("icons", &Look::icons)
        .field("text", &Look::text)
        .field("color", &Look::color)
        .field("frame", &Look::frame);
}

Asset<Font> Look::usedFont() const { return font ? font : defaultFont(); }

Color Look::colorOf(std::string_view text) const {
    std::string_view name = text.substr(0, text.find(' '));
    Color found;
    if (name.starts_with('#')) {
        fields::Text<Color>::parse(found, name);
    } else {
        auto entry =
            std::find_if(color.begin(), color.end(), [&](const NamedColor& known) { return known.name.text() == name; });
        if (entry == color.end()) throw std::invalid_argument("the look has no colour \"" + std::string(name) + "\"");
        found = entry->value;
    }
    if (name.size() == text.size()) return found;
    std::string_view strength = text.substr(name.size());
    if (!strength.ends_with('%'))
        throw std::invalid_argument("\"" + std::string(text) + "\" is no colour: write \"panel 86%\"");
    strength.remove_suffix(1);
    found.a *= static_cast<float>(fields::parseNumber(strength) / 100);
    return found;
}

Frame Look::read(const NamedFrame& from) const {
    Frame into;
    if (!from.like.empty()) {
        auto like =
            std::find_if(frame.begin(), frame.end(), [&](const NamedFrame& other) { return other.name == from.like; });
        if (like == frame.end() || &*like >= &from)
            throw std::invalid_argument("there is no frame \"" + from.like + "\" before \"" + from.name + "\"");
        into = read(*like);
    }
    if (!from.fill.empty()) into.fill = into.low = colorOf(from.fill);
    if (!from.low.empty()) into.low = colorOf(from.low);
    if (!from.text.empty()) into.text = colorOf(from.text);
    if (from.sink != 0) into.sink = from.sink;
    auto readEdge = [&](Frame::Edge& edge, std::string_view text) {
        if (text.empty()) return;
        size_t blank = text.find(' ');
        edge.width = static_cast<float>(fields::parseNumber(text.substr(0, blank)));
        if (blank != std::string_view::npos) edge.color = colorOf(text.substr(blank + 1));
    };
    readEdge(into.top, from.top);
    readEdge(into.bottom, from.bottom);
    readEdge(into.left, from.left);
    readEdge(into.right, from.right);
    return into;
}

void Look::prepare() const {
    if (prepared_) return;
    prepared_ = true;
    Frame plain;
    plain.fill = plain.low = {};
    frames_["plain"].fill(plain);
    for (const NamedFrame& next : frame) {
        if (next.name.find(':') != std::string::npos) continue;
        Frame normal = read(next), pressed = normal;
        normal.sink = 0;
        pressed.bottom.width -= std::min(pressed.sink, pressed.bottom.width);
        States& states = frames_[next.name];
        states = {normal, lighter(normal, 0.14f), pressed, normal, normal};
    }
    if (const Frame* disabled = frameOf("disabled")) {
        const Frame grey = *disabled;
        for (auto& [name, states] : frames_) {
            Frame& frame = states[static_cast<int>(State::disabled)];
            if (states[static_cast<int>(State::pressed)].sink > 0) frame = grey;    // a block
            frame.text = grey.text;
        }
    }
    for (const NamedFrame& next : frame) {
        size_t colon = next.name.find(':');
        if (colon == std::string::npos) continue;
        int state = fields::parseEnum(std::string_view(next.name).substr(colon + 1), enumNames(State()));
        frames_[next.name.substr(0, colon)][state] = read(next);
    }
    // Each state is a frame of its own, too, for widgets that always look like that.
    for (const auto& [name, states] : std::unordered_map(frames_)) {
        for (const auto& [state, number] : enumNames(State())) frames_[name.text() + ":" + state].fill(states[number]);
    }
}

const Frame* Look::frameOf(Name name, State state) const {
    prepare();
    auto found = frames_.find(name);
    return found == frames_.end() ? nullptr : &found->second[static_cast<int>(state)];
}

const Look& Look::current() {
    if (!tess::current) tess::current = findAsset<Look>("ui/look");
    if (!tess::current) tess::current = make<Look>();
    return *tess::current;
}

void Look::use(Asset<Look> look) { tess::current = std::move(look); }

}
