#include "engine/ui/TextInput.h"

#include "engine/base/utf8.h"
#include "engine/input/Input.h"
#include "engine/input/letters.h"
#include "engine/input/screenKeyboard.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiCamera.h"
#include "engine/ui/events.h"

#include <algorithm>

namespace tess {

Ref<TextInput> TextInput::current;

void TextInput::describe(Describe<TextInput>& input) {
    input.property("value", &TextInput::value, &TextInput::setValue)
        .field("label", &TextInput::label)
        .field("defaultText", &TextInput::defaultText)
        .field("limit", &TextInput::limit)
        .field("marksOld", &TextInput::marksOld)
        .field("validation", &TextInput::validation)
        .field("onChange", &TextInput::onChange)
        .field("onSubmit", &TextInput::onSubmit)
        .method("OnSelect", &TextInput::select)
        .method("OnText", &TextInput::write)
        .method("OnKey", &TextInput::takeKey)
        .method("OnDrag", &TextInput::drag)
        .method("OnDoubleClick", &TextInput::selectAll);
}

TextInput& TextInput::standIn() {
    TextInput& input = standInOf<TextInput>();
    input.onChange.clear();
    input.onSubmit.clear();
    return input;
}

void TextInput::created() {
    Control::created();
    if (!label) label = object().getBelow<Label>(true);
    label->setMarkup(false);
    show();
}

void TextInput::setValue(std::string value) {
    if (!assign(*this, value_, std::move(value)) || !owner() || !object().scene()) return;
    anchor_ = caret_ = std::min(caret_, value_.size());
    if (!hasFocus()) anchor_ = caret_ = value_.size();
    show();
    runAsCurrent(current, *this, onChange);
}

bool TextInput::hasFocus() const { return owner() && ui::selected() == owner(); }

void TextInput::setFocus(bool focus) {
    if (!isStandIn(*this) && focus != hasFocus()) ui::select(focus ? owner() : nullptr);
}

void TextInput::clearSelection() {
    if (ui::isTyping()) ui::select(nullptr);
}

void TextInput::disabled() {
    closeKeyboard();
    Control::disabled();
}

void TextInput::select(bool on) {
    caret_ = value_.size();
    anchor_ = on && marksOld ? 0 : caret_;
    isNew_ = on;
    showState();
    show();
    if (on && input::hasScreenKeyboard())
        startRoutine(typeOnScreen());
    else
        closeKeyboard();
}

void TextInput::closeKeyboard() {
    if (const auto keyboard = std::exchange(keyboard_, nullptr); keyboard && keyboard->open()) input::closeKeyboard();
}

Routine TextInput::typeOnScreen() {
    std::string typed = marksOld ? "" : value_, expected = value_;
    keyboard_ = input::openKeyboard(typed);
    while (keyboard_) {
        const bool isOpen = keyboard_->open(), isDone = keyboard_->done();
        if (keyboard_->text() != typed) {
            expected = typed = keyboard_->text();
            selectAll();
            replace(typed);
        }
        if (!isOpen) {
            keyboard_ = nullptr;
            if (isDone) runAsCurrent(current, *this, onSubmit);
            setFocus(false);
        } else if (value_ != expected && keyboard_) {    // it was too long, or the game has set another text
            expected = typed = value_;
            keyboard_ = input::openKeyboard(typed);
        }
        co_await nextFrame();
    }
}

// Keys

size_t TextInput::next(size_t byte, int step) const {
    auto isInside = [&](size_t at) { return at > 0 && at < value_.size() && (value_[at] & 0xc0) == 0x80; };
    if (step < 0 ? byte == 0 : byte >= value_.size()) return byte;
    do byte += step;
    while (isInside(byte));
    return byte;
}

// Lines of a copied text become words beside each other.
static std::string asOneLine(std::string text) {
    std::ranges::replace_if(text, [](char sign) { return sign == '\n' || sign == '\r' || sign == '\t'; }, ' ');
    const auto twice = std::ranges::unique(text, [](char a, char b) { return a == ' ' && b == ' '; });
    text.erase(twice.begin(), twice.end());
    return text;
}

void TextInput::replace(std::string_view text) {
    std::string value = value_.substr(0, from());
    const std::string behind = value_.substr(to());
    for (size_t at = 0; at < text.size();) {
        char32_t character = readCharacter(text, at);
        if (limit > 0 && characterCount(value) + characterCount(behind) >= static_cast<size_t>(limit)) break;
        if (character >= ' ') appendCharacter(value, character);
    }
    anchor_ = caret_ = value.size();
    const size_t caret = caret_;
    value += behind;
    if (value == value_) return show();
    value_ = std::move(value);
    anchor_ = caret_ = caret;
    show();
    runAsCurrent(current, *this, onChange);
}

void TextInput::write(const std::string& text) { replace(text); }

void TextInput::moveTo(size_t caret, bool marks) {
    caret_ = caret;
    if (!marks) anchor_ = caret;
    show();
}

void TextInput::takeKey(Key key) {
    // Programs that type for people press and release both keys within a frame.
    auto isDown = [](Key key) { return input::held(key) || input::pressed(key); };
    const bool shift = input::held(Key::LeftShift) || input::held(Key::RightShift);
    const bool control = isDown(Key::LeftControl) || isDown(Key::RightControl);
    const bool marked = anchor_ != caret_;
    const std::string text = value_.substr(from(), to() - from());
    switch (control ? input::letterAt(key) : key) {
    case Key::Return: runAsCurrent(current, *this, onSubmit); break;
    case Key::Escape: setFocus(false); break;
    case Key::Left: moveTo(marked && !shift ? from() : next(caret_, -1), shift); break;
    case Key::Right: moveTo(marked && !shift ? to() : next(caret_, 1), shift); break;
    case Key::Home: moveTo(0, shift); break;
    case Key::End: moveTo(value_.size(), shift); break;
    case Key::Backspace:
    case Key::Delete:
        if (!marked) caret_ = next(caret_, key == Key::Delete ? 1 : -1);
        replace("");
        break;
    case Key::A:
        if (control) selectAll();
        break;
    case Key::C:
    case Key::X:
        if (!control || !marked) break;
        input::setClipboard(text);
        if (key == Key::X) replace("");
        break;
    case Key::V:
        if (control) replace(asOneLine(input::clipboard()));
        break;
    default: break;
    }
}

// Pointer

size_t TextInput::pointerPlace() const {
    Ref<UiCamera> camera = UiCamera::current();
    if (!camera || !label || value_.empty()) return 0;
    Vector3 point = label->transform().pointToLocal(camera->toWorld(ui::currentTouch().position));
    return std::min(first_ + label->byteAt(point.x), value_.size());
}

void TextInput::press(bool down) {
    Control::press(down);
    if (down && !(std::exchange(isNew_, false) && marksOld)) moveTo(pointerPlace(), false);
}

void TextInput::drag() { moveTo(pointerPlace(), true); }

void TextInput::selectAll() {
    anchor_ = 0;
    moveTo(value_.size(), true);
}

// Looks

void TextInput::show() {
    if (!label) return;
    const bool focus = hasFocus(), isEmpty = value_.empty();
    // Starts late enough to show the caret.
    first_ = std::min(first_, caret_);
    if (label->hasFont()) {
        const TextFormat format = label->format();
        while (measure(std::string_view(value_).substr(first_, caret_ - first_), format).x > label->width())
            first_ = next(first_, 1);
        if (!focus && !followsEnd) first_ = 0;
    }
    label->setText(isEmpty ? defaultText : value_.substr(first_));
    label->setAlpha(isEmpty ? 0.5f : 1);
    if (!mark_) {
        if (!focus) return;
        Object& object = label->object().addChild("caret");
        mark_ = object.add<Sprite>();
        mark_->setSprite("plain");
        mark_->setDepth(label->depth());
    }
    mark_->object().setActive(focus);
    if (!focus) return;
    const bool marked = anchor_ != caret_;
    const float left = label->placeOf(std::max(from(), first_) - first_),
                right = label->placeOf(std::max(to(), first_) - first_);
    const Rect area = label->rect();
    mark_->setMargins(left - area.x, {}, {}, {});
    mark_->setSize({marked ? std::min(right, area.x + area.width) - left : 1.5f, label->fontSize() * 1.25f});
    Color color = look().text;
    color.a = marked ? 0.3f : 1;
    mark_->setColor(color);
}

}
