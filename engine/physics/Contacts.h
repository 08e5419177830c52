#pragma once

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"

#include <vector>

namespace tess {

struct Solid;

// Which colliders touch, and who is told. Both partners are: every component of the collider's own object and of its
// body's object.
class Contacts {
public:
    static Contacts& get();

    void addTrigger(Solid& trigger) { triggers_.push_back(&trigger); }
    void removeTrigger(Solid& trigger) { std::erase(triggers_, &trigger); }

    // Two solid ones that touch in this step; the first such step of a pair is a collision.
    void collide(Collider& a, Collider& b) { colliding_.push_back(pairOf(a, b)); }
    // Finds out what is in the triggers and tells everybody of this step's contacts.
    void deliver();

    // Tells both partners of a character controller's own move, during that move.
    void touch(Collider& controller, Collider& other) { tellBoth("touched", &Component::touched, {controller, other}); }

private:
    using Pair = std::pair<Ref<Collider>, Ref<Collider>>;
    using Handler = void (Component::*)(Collider&);
    static void tell(const char* name, Handler handler, Collider& collider, Collider& partner);
    static void tellBoth(const char* name, Handler handler, const Pair& pair);
    static Pair pairOf(Collider& a, Collider& b) { return Ref(a) < Ref(b) ? Pair(a, b) : Pair(b, a); }
    std::vector<Pair> findTriggered() const;

    std::vector<Solid*> triggers_;
    std::vector<Pair> triggered_, collided_;    // in the last step, sorted
    std::vector<Pair> colliding_;
};

}
