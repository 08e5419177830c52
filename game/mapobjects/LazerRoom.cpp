#include "game/mapobjects/LazerRoom.h"

#include "engine/base/Random.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/world/WorldHolderScript.h"

namespace tess {

void LazerRoom::LaserPoint::describe(Describe<LaserPoint>& point) {
    point.field("point", &LaserPoint::point).field("lookTarget", &LaserPoint::lookTarget);
}

void LazerRoom::describe(Describe<LazerRoom>& room) {
    room.field("laser", &LazerRoom::laser)
        .field("wait", &LazerRoom::wait)
        .field("goTo", &LazerRoom::goTo)
        .field("rotationLaser", &LazerRoom::rotationLaser)
        .field("laserPoints", &LazerRoom::laserPoints)
        .method("Activate", &LazerRoom::Activate)
        .method("ChangeItemState", &LazerRoom::ChangeItemState)
        .method("CreateLaer", &LazerRoom::CreateLaer);
}

// The room remembers it, so the lasers go on when another member becomes the master.
void LazerRoom::Activate(const Ref<Pawn>& user) {
    const Ref<ItemPropsScript> properties = get<ItemPropsScript>();
    if (user && !user->bot && properties->state == 0 && Tess::WHS->hub) Tess::WHS->hub->ChangeItemState(properties->id, 1);
}

void LazerRoom::ChangeItemState(int state) {
    get<ItemPropsScript>()->state = state;
    setEnabled(state == 1);
}

void LazerRoom::update() {
    const bool decides = !realtime().room() || realtime().player().isMaster();
    if (!decides || laserPoints.empty() || gameTime() < nextLaser_ || !Tess::WHS || !Tess::WHS->hub) return;
    nextLaser_ = gameTime() + wait;
    const int point = randomInt(0, static_cast<int>(laserPoints.size()));
    const auto& targets = laserPoints[static_cast<size_t>(point)].lookTarget;
    const int lookTarget = targets.empty() ? -1 : randomInt(0, static_cast<int>(targets.size()));
    Tess::WHS->hub->CreateLaser(static_cast<int16_t>(point), static_cast<int16_t>(lookTarget));
}

// The call comes from the master, who could be a changed client and send any number of them.
void LazerRoom::CreateLaer(int16_t number, int16_t lookTarget) {
    if (!isEnabled() || !lasers_.take(1, gameTime())) return;
    if (number < 0 || static_cast<size_t>(number) >= laserPoints.size() || !laser || !goTo) return;
    const LaserPoint& from = laserPoints[static_cast<size_t>(number)];
    if (!from.point) return;
    const bool looks = lookTarget >= 0 && static_cast<size_t>(lookTarget) < from.lookTarget.size() &&
                       from.lookTarget[static_cast<size_t>(lookTarget)];
    Object& made = copy(laser, from.point->transform().position());
    if (looks)
        made.transform().lookAt(from.lookTarget[static_cast<size_t>(lookTarget)]->transform().position());
    else
        made.transform().setRotation(transform().rotation() * rotationFromAngles(rotationLaser));
    if (const Ref<MoveToScript> way = made.get<MoveToScript>()) way->target = goTo;
}

void MoveToScript::describe(Describe<MoveToScript>& way) {
    way.field("speed", &MoveToScript::speed).field("target", &MoveToScript::target);
}

void MoveToScript::update() {
    if (!target) return;
    const Vector3 ahead = target->transform().forward();
    if (glm::dot(target->transform().position() - transform().position(), ahead) <= 0) return destroy(object());
    transform().setPosition(transform().position() + ahead * speed * frameTime());
}

}
