#include "engine/app/Driver.h"
#include "engine/base/Random.h"
#include "engine/input/feed.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/ai/botRules.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/weapons/Mind.h"
#include "game/world/ItemPropsScript.h"

#include <cmath>
#include <set>

namespace tess {

namespace {

// Plays the own avatar in the place of the local player. It fights as a bot does. Now and then it runs anywhere, jumps, rides in
// vehicles and uses all things on its way.
class StandIn : public Mind {
    COMPONENT(StandIn, Mind)

public:
    void think(Controls& controls) override;

protected:
    void created() override { avatar_ = get<PlayerScript>(); }

private:
    void roam(Controls& controls);
    void ride(Controls& controls);
    Ref<PlayerScript> nearestFoe() const;
    void use();
    void press(Key key, bool down);
    void releaseKeys();

    Ref<PlayerScript> avatar_;
    Ref<Mind> bot_;
    std::set<Key> pressed_;
    float nextPlan_ = 0, nextStep_ = 0, nextThrow_ = 0, nextExit_ = 0;    // game times
    bool roams_ = false, jumps_ = false, sprints_ = false;
    float yaw_ = 0;
};
void StandIn::describe(Describe<StandIn>&) {}

void StandIn::think(Controls& controls) {
    if (!bot_) bot_ = Mind::ofBots(object());
    if (avatar_->dead) {
        releaseKeys();
        controls.fireNow = true;    // asks for the next life
        return;
    }
    if (avatar_->isSeated) return ride(controls);
    releaseKeys();
    if (avatar_->isHide) {
        if (gameTime() > nextExit_) object().send("ExitPlace");
        return;
    }
    bot_->think(controls);
    if (gameTime() > nextPlan_) {
        roams_ = !roams_;
        nextPlan_ = gameTime() + (roams_ ? randomFloat(4, 12) : randomFloat(15, 40));
    }
    nextExit_ = gameTime() + randomFloat(3, 20);
    if (roams_) roam(controls);
    if (gameTime() > nextThrow_) {
        nextThrow_ = gameTime() + randomFloat(3, 12);
        avatar_->ChoseFastInventar(randomInt(3, 10));
    }
}

void StandIn::roam(Controls& controls) {
    if (gameTime() > nextStep_) {
        nextStep_ = gameTime() + randomFloat(0.3f, 1.5f);
        yaw_ = randomFloat(-90, 90);
        jumps_ = randomInt(0, 2) > 0;
        sprints_ = randomInt(0, 2) == 0;
        use();
    }
    controls.turn = {yaw_ * frameTime() * 3, 0};
    controls.forward = true;
    controls.backward = controls.left = controls.right = controls.down = false;
    controls.stick = {0, 1};
    controls.jump = jumps_;
    controls.sprint = sprints_ && avatar_->canSprint() && !controls.fire;
}

// The avatar uses what stands before it: a vehicle, a door, a lift or a locker.
void StandIn::use() {
    const Vector3 eyes = transform().position() + up * 1.2f;
    for (const Ref<Collider>& vehicle : physics::overlapSphere(eyes, 4, layerBit(GameLayer::Vehicle))) {
        vehicle->object().root().send("TryToDrive", avatar_->onlineId);
        return;
    }
    for (const Ref<Collider>& near : physics::overlapSphere(eyes, 2.5f, GameLayerMask::items)) {
        const Ref<ItemPropsScript> item = near->object().getInParents<ItemPropsScript>();
        if (!item || !item->canActivate) continue;
        item->object().send("Activate", Ref<Pawn>(*avatar_));
        return;
    }
}

// Vehicles and mounted guns listen to keys.
void StandIn::ride(Controls& controls) {
    if (const Ref<PlayerScript> foe = nearestFoe()) {
        const Vector3 way = foe->transform().position() - transform().position();
        const float pitch = glm::degrees(std::atan2(way.y, glm::length(Vector2(way.x, way.z))));
        controls.turn = bots::turn({avatar_->rotationX, avatar_->rotationY}, {yawOf(way), pitch}, frameTime());
    }
    press(Key::Mouse0, true);
    if (gameTime() > nextStep_) {
        nextStep_ = gameTime() + randomFloat(0.5f, 2);
        const int way = randomInt(0, 9);
        press(Key::W, way < 7);
        press(Key::S, way == 8);
        press(Key::A, way % 3 == 1);
        press(Key::D, way % 3 == 2);
    }
    press(Key::F, gameTime() > nextExit_);    // gets out
}

Ref<PlayerScript> StandIn::nearestFoe() const {
    Ref<PlayerScript> found;
    const auto distance = [&](const PlayerScript& one) {
        return glm::distance(one.transform().position(), transform().position());
    };
    for (const PlayerInfo& row : Tess::BCS->playersInfo) {
        if (!row.ps || row.ps == avatar_ || row.ps->dead || rules().areMates(avatar_->team, row.ps->team)) continue;
        if (!found || distance(*row.ps) < distance(*found)) found = row.ps;
    }
    return found;
}

void StandIn::press(Key key, bool down) {
    if (pressed_.contains(key) == down) return;
    input::feed::key(key, down);
    if (down)
        pressed_.insert(key);
    else
        pressed_.erase(key);
}

void StandIn::releaseKeys() {
    for (Key key : std::set(pressed_)) press(key, false);
}

// "standin" puts one in the place of the local player, for his present avatar.
Routine standIn(std::string, std::string&) {
    const Ref<PlayerScript> own = Tess::BCS ? Tess::BCS->ps : nullptr;
    if (!own) throw std::runtime_error("there is no avatar");
    if (!own->get<StandIn>()) own->mind = own->object().add<StandIn>();
    co_return;
}

struct Command {
    Command() { Driver::add("standin", standIn); }
} command;

}

}
