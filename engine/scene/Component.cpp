/*
 * Passes what a component asks for on to its object or to the world. Delayed calls of all
 * components wait in one list of the world, where each entry refers to its target, so cancelling
 * and asking search that list for the component's own entries.
 */
#include "engine/scene/Component.h"

#include "engine/base/Log.h"
#include "engine/scene/Object.h"
#include "engine/scene/World.h"

namespace tess {

const Type& Component::staticType() {
    // Allocated once and never freed, so references to the type stay valid even while other
    // statics are destroyed at exit.
    static const Type& type = *new Type("Component", nullptr, typeid(Component), 0);
    return type;
}

Object& Component::object() const { return *object_; }
Transform& Component::transform() const { return object_->transform(); }

std::string Component::path() const { return (object_ ? object_->path() : "") + ":" + type().name.text(); }

void Component::setEnabled(bool enabled) {
    if (enabled == enabled_) return;
    enabled_ = enabled;
    // In any other stage only the flag is stored and no handler runs from here.
    if (stage_ == Stage::created) world().refresh(*this);
}

void Component::invoke(Name method, float seconds, Value value) {
    World& all = world();
    // Due at game time plus delay: 0.5 s asked for at 12 s gives 12.5. The period 0 sets a single
    // call apart from repeating ones, whose period is at least 1e-5.
    all.delayedCalls_.push_back({*this, method, std::move(value), double(gameTime()) + seconds, 0, ++all.calls_});
}

void Component::invokeRepeating(Name method, float firstSeconds, float period) {
    if (period < 1e-5f) {
        logError(path() + ": " + method.text() + " can't repeat every " + std::to_string(period) + " s");
        return;
    }
    World& all = world();
    all.delayedCalls_.push_back({*this, method, {}, double(gameTime()) + firstSeconds, period, ++all.calls_});
}

void Component::cancel(Name method) {
    Ref<Component> self(this);
    std::erase_if(world().delayedCalls_, [&](const auto& call) { return call.target == self && call.method == method; });
}

void Component::cancelAll() {
    Ref<Component> self(this);
    std::erase_if(world().delayedCalls_, [&](const auto& call) { return call.target == self; });
}

bool Component::isInvoking(Name method) const {
    Ref<Component> self(const_cast<Component*>(this));
    for (const auto& call : world().delayedCalls_) {
        if (call.target == self && call.method == method) return true;
    }
    return false;
}

Routine Component::startRoutine(Routine routine) { return world().routines_.start(*this, std::move(routine)); }
void Component::stopRoutines() { world().routines_.stopAll(*this); }

void Component::send(Name method, const Value& value) const { object_->send(method, value); }

bool Component::call(Name name, std::span<const Value> arguments, Value* result) {
    const Method* method = type().method(name);
    if (!method) return false;
    guarded(*this, name, [&] { method->call(*this, arguments, result); });
    // True says that the method exists, whatever came of the call.
    return true;
}

}
