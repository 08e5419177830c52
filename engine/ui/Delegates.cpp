#include "engine/ui/Delegates.h"

#include "engine/base/Log.h"
#include "engine/scene/World.h"

#include <charconv>

namespace tess {

namespace {

const Name show = "show", hide = "hide";

Ref<Component> receiverOn(const Object& object, Name method) {
    for (Component* component : object.components()) {
        if (component->type().method(method)) return *component;
    }
    return {};
}

// A number or a flag where it reads as one.
Value readArgument(std::string_view text) {
    if (text == "true" || text == "false") return text == "true";
    int32_t whole = 0;
    if (auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), whole);
        end == text.data() + text.size() && error == std::errc())
        return whole;
    float number = 0;
    if (auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        end == text.data() + text.size() && error == std::errc())
        return number;
    return text;
}

}

void Delegate::run(Component& sender) const {
    if (function_) {
        guarded(sender, "delegate", function_);
        return;
    }
    if (object_) return object_->setActive(method_ == show);
    if (method_.empty() || (hadTarget_ && !target_)) return;
    if (Ref<Component> receiver = this->receiver(sender))
        receiver->call(method_, argument_.empty() ? std::span<const Value>() : std::span(&argument_, 1));
    else
        check(sender);
}

Ref<Component> Delegate::receiver(const Component& sender) const {
    Ref<Component> receiver = target_;
    // A button's "OnClick" is that of somebody above: all on its own object have heard the click already.
    const bool isOwnEvent = sender.type().method(method_);
    for (const Object* object = isOwnEvent ? sender.object().parent() : &sender.object(); !receiver && object;
         object = object->parent())
        receiver = receiverOn(*object, method_);
    return receiver;
}

void Delegate::check(Component& sender) const {
    if (!method_.empty() && !hadTarget_ && !receiver(sender))
        logError(sender.path() + ": nobody above has a method " + method_.text());
}

void Delegate::parse(std::string_view text, Links& links) {
    *this = {};
    while (text.starts_with(' ')) text.remove_prefix(1);
    while (text.ends_with(' ')) text.remove_suffix(1);
    if (size_t bracket = text.find('('); bracket != std::string_view::npos && text.ends_with(')')) {
        argument_ = readArgument(text.substr(bracket + 1, text.size() - bracket - 2));
        text = text.substr(0, bracket);
    }
    size_t dot = text.rfind('.');
    method_ = text.substr(dot + 1);
    if (!text.starts_with('#')) return;
    if (dot == std::string_view::npos)
        throw std::invalid_argument("\"" + std::string(text) + "\" names no method: write \"#menu.Close\"");
    Ref<Object> object = links.object(text.substr(0, dot), nullptr).as<Object>();
    target_ = object ? receiverOn(*object, method_) : nullptr;
    hadTarget_ = true;
    if (!target_ && (method_ == show || method_ == hide)) object_ = object;
    if (!target_ && !object_)
        throw std::invalid_argument("\"" + std::string(text.substr(0, dot)) + "\" has no method " + method_.text());
}

std::string Delegate::print(Links& links) const {
    if (method_.empty() || (hadTarget_ && !target_ && !object_)) return "";
    std::string text = method_.text();
    if (target_) text = links.pathOf(*target_) + "." + text;
    if (object_) text = links.pathOf(*object_) + "." + text;
    return argument_.empty() ? text : text + "(" + argument_.toText() + ")";
}

void Delegate::relink(const Copies& copies) {
    if (auto copy = copies.find(target_); copy != copies.end()) target_ = copy->second.as<Component>();
    if (auto copy = copies.find(object_); copy != copies.end()) object_ = copy->second.as<Object>();
}

void Delegates::addOnce(Delegate delegate) {
    if (std::find(list_.begin(), list_.end(), delegate) == list_.end()) add(std::move(delegate));
}

bool Delegates::isValid() const {
    return std::any_of(list_.begin(), list_.end(), [](const Delegate& delegate) { return delegate.isValid(); });
}

void Delegates::run(Component& sender) const {
    Ref<Component> alive = sender;
    for (const Delegate& delegate : std::vector(list_)) {
        if (alive) delegate.run(sender);
    }
}

void Delegates::check(Component& sender) const {
    for (const Delegate& delegate : list_) delegate.check(sender);
}

void Delegates::parse(std::string_view text, Links& links) {
    list_.clear();
    while (!text.empty()) {
        size_t comma = std::min(text.find(','), text.size());
        list_.emplace_back().parse(text.substr(0, comma), links);
        text.remove_prefix(std::min(comma + 1, text.size()));
    }
}

std::string Delegates::print(Links& links) const {
    std::string text;
    for (const Delegate& delegate : list_) text += (text.empty() ? "" : ", ") + delegate.print(links);
    return text;
}

void Delegates::relink(const Copies& copies) {
    for (Delegate& delegate : list_) delegate.relink(copies);
}

}
