#pragma once

#include "engine/base/Clock.h"
#include "engine/base/Type.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Transform.h"

#include <array>

namespace tess {

class Collider;
class Object;

// A part of an object: what it looks like, what it does. Derived classes override the handlers they need and describe
// their fields and methods.
class Component : public Referable {
public:
    Component() = default;
    ~Component() override = default;

    // The object of this component; none when the component was constructed as plain data.
    Ref<Object> owner() const { return object_; }
    Object& object() const;
    Transform& transform() const;
    std::string path() const;    // "Room/Door:DoorScript", for messages

    // The component's own switch. Without it there are no frame handlers, while messages, contacts, remote calls,
    // delayed calls and routines go on.
    bool isEnabled() const { return enabled_; }
    void setEnabled(bool enabled);
    bool isLive() const { return live_; }    // enabled, on an active object of a scene

    template<class T>
    Ref<T> get() const;    // the first such component on the same object

    // Delayed calls by method name, in game time. They also fire while the object is inactive, and never inside the
    // call that sets them. Several may wait under one name.
    void invoke(Name method, float seconds, Value value = {});
    void invokeRepeating(Name method, float firstSeconds, float period);
    void cancel(Name method);
    void cancelAll();
    bool isInvoking(Name method) const;

    // Runs at once up to the first wait. Stops for good when the component goes or its object becomes inactive.
    Routine startRoutine(Routine routine);
    void stopRoutines();

    // To every component of the own object that has the method.
    void send(Name method, const Value& value = {}) const;

    // Calls the method of this component alone; false when it has none of that name.
    bool call(Name method, std::span<const Value> arguments = {}, Value* result = nullptr);

    virtual const Type& type() const { return staticType(); }
    static const Type& staticType();

protected:
    // Handlers in the order of their first call. `created` runs once, inside the call that first makes the object active, also
    // for a disabled component; parents come first. `start` runs once, before the first frame handler and never inside
    // the call that made the object, so its maker has time to set fields.
    virtual void created() {}
    virtual void enabled() {}
    virtual void start() {}
    virtual void sceneLoaded() {}
    virtual void fixedUpdate() {}
    virtual void update() {}
    virtual void posed() {}    // animation has posed the bones: turn heads here
    virtual void lateUpdate() {}
    virtual void gui() {}
    virtual void parentChanged() {}    // of the object or of an ancestor
    virtual void paused(bool) {}       // the window was minimised or restored
    virtual void disabled() {}
    virtual void destroyed() {}

    // Both partners of a contact get these calls.
    virtual void triggerEntered(Collider&) {}
    virtual void triggerStayed(Collider&) {}    // on every physics step
    virtual void triggerLeft(Collider&) {}
    virtual void collisionEntered(Collider&) {}
    virtual void touched(Collider&) {}    // by the character controller's own move

private:
    friend class Object;
    friend class World;
    friend class Contacts;
    enum class Stage : uint8_t { built, placed, created, ended };

    Ref<Object> object_;
    bool enabled_ = true;
    bool live_ = false;
    bool started_ = false;
    bool doomed_ = false;
    Stage stage_ = Stage::built;
    uint64_t serial_ = 0;
    uint32_t instanceSlot_ = 0;
    std::array<uint32_t, 5> handlerSlots_{};
};

// Bits of Type::traits: the handlers that a class or one of its bases overrides. The first five have lists of their own.
enum class Handler : uint8_t {
    fixedUpdate,
    update,
    posed,
    lateUpdate,
    gui,
    start,
    sceneLoaded,
    paused,
    parentChanged,
    triggerStayed
};

inline bool hasHandler(const Type& type, Handler handler) { return type.traits >> static_cast<int>(handler) & 1; }

template<class Function>
constexpr uint32_t handlerBit(Handler handler, Function) {
    constexpr bool inherited = std::is_same_v<Function, void (Component::*)()> ||
                               std::is_same_v<Function, void (Component::*)(bool)> ||
                               std::is_same_v<Function, void (Component::*)(Collider&)>;
    return inherited ? 0 : 1u << static_cast<int>(handler);
}

// A method that returns a routine can be called by name: its routine then starts on the component.
void acceptResult(Referable& self, Routine routine);

}

#define TESS_HANDLER(Class, name) ::tess::handlerBit(::tess::Handler::name, &Class::name)

// Stands first in every component class. The class defines  static void describe(Describe<Class>&).
#define COMPONENT(Class, Parent)                                                                                            \
    TESS_DESCRIBED(Class, Parent,                                                                                           \
                   TESS_HANDLER(Class, fixedUpdate) | TESS_HANDLER(Class, update) | TESS_HANDLER(Class, posed) |            \
                       TESS_HANDLER(Class, lateUpdate) | TESS_HANDLER(Class, gui) | TESS_HANDLER(Class, start) |            \
                       TESS_HANDLER(Class, sceneLoaded) | TESS_HANDLER(Class, paused) |                                     \
                       TESS_HANDLER(Class, parentChanged) | TESS_HANDLER(Class, triggerStayed))
