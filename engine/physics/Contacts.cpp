#include "engine/physics/Contacts.h"

#include "engine/physics/RigidBody.h"
#include "engine/physics/Space.h"
#include "engine/scene/Object.h"
#include "engine/scene/World.h"
#include "engine/scene/layers.h"

#include <algorithm>
#include <utility>

namespace tess {

Contacts& Contacts::get() {
    static Contacts contacts;
    return contacts;
}

void Contacts::tell(const char* name, Handler handler, Collider& collider, Collider& partner) {
    auto tellObject = [&](const Object& object) {
        std::vector<Component*> receivers = object.components();    // a handler may change the list
        for (Component* receiver : receivers) {
            if (receiver->stage_ != Component::Stage::ended)
                guarded(*receiver, name, [&] { (receiver->*handler)(partner); });
        }
    };
    Ref<Object> object = collider.owner();
    Ref<RigidBody> body = collider.body();
    if (object->isActive()) tellObject(*object);
    if (body && body->owner() != object && body->object().isActive()) tellObject(body->object());
}

void Contacts::tellBoth(const char* name, Handler handler, const Pair& pair) {
    if (pair.first && pair.second) tell(name, handler, *pair.first, *pair.second);
    if (pair.first && pair.second) tell(name, handler, *pair.second, *pair.first);
}

// Colliders that never move raise no triggers, so a map full of zones costs nothing and a mine doesn't notice the ground.
std::vector<Contacts::Pair> Contacts::findTriggered() const {
    std::vector<Pair> found;
    LayerMask own = 0, others = 0;
    for (const Solid* trigger : triggers_) {
        own |= layerBit(trigger->collider.object().layer());
        others |= layersMeeting(trigger->collider.object().layer());
    }
    Space::get().refresh(own);
    std::vector<Bounds> places;
    for (const Solid* trigger : triggers_) {
        if (trigger->shape) places.push_back(trigger->bounds);
    }
    Space::get().refreshIn(places, others);    // crowds have hundreds of bones, and few are in a trigger
    for (Solid* trigger : triggers_) {
        if (!trigger->shape) continue;
        const Object& object = trigger->collider.object();
        Space::get().visitFresh(trigger->bounds, layersMeeting(object.layer()), [&](const Solid& other) {
            if (other.collider.isTrigger() || &other.collider.object() == &object) return;
            if (!trigger->isMobile() && !other.isMobile()) return;
            if (!other.raisesContacts() || !trigger->raisesContacts() ||
                !layersMeet(object.layer(), other.collider.object().layer()))
                return;
            if (overlap(*trigger->shape, trigger->place, *other.shape, other.place))
                found.push_back(pairOf(trigger->collider, other.collider));
        });
    }
    std::sort(found.begin(), found.end());
    return found;
}

void Contacts::deliver() {
    std::vector<Pair> triggered = findTriggered();
    std::sort(colliding_.begin(), colliding_.end());
    colliding_.erase(std::unique(colliding_.begin(), colliding_.end()), colliding_.end());
    std::vector<Pair> lastTriggered = std::exchange(triggered_, triggered),
                      lastCollided = std::exchange(collided_, std::exchange(colliding_, {}));
    std::vector<Pair> collided = collided_;

    auto wasIn = [](const std::vector<Pair>& pairs, const Pair& pair) {
        return std::binary_search(pairs.begin(), pairs.end(), pair);
    };
    for (const Pair& pair : collided) {
        if (!wasIn(lastCollided, pair)) tellBoth("collisionEntered", &Component::collisionEntered, pair);
    }
    for (const Pair& pair : triggered) {
        if (wasIn(lastTriggered, pair))
            tellBoth("triggerStayed", &Component::triggerStayed, pair);
        else
            tellBoth("triggerEntered", &Component::triggerEntered, pair);
    }
    for (const Pair& pair : lastTriggered) {
        if (!wasIn(triggered, pair)) tellBoth("triggerLeft", &Component::triggerLeft, pair);
    }
}

}
