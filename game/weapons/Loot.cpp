#include "game/weapons/Loot.h"

#include "engine/net/Realtime.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/attacks.h"

namespace tess {

void Loot::describe(Describe<Loot>&) {}

// Asks again after a second, since the answer is lost when the connection breaks.
void Loot::ask(ArmedPawn& avatar) {
    constexpr float patience = 1;    // seconds
    if (isTaken_ || gameTime() < askedAt_ + patience) return;
    askedAt_ = gameTime();
    asker_ = avatar;
    get<NetworkView>()->call(request_, To::allInOrder);
}

void Loot::DestroObj() {
    asker_ = {};
    get<NetworkView>()->call(request_, To::allInOrder);
}

void Loot::_taken(const CallInfo& info) {
    if (isTaken_ || !mayTake(info)) return;
    isTaken_ = true;
    takenBy(info);
    const bool isOwn = !realtime().room() || info.sender->isLocal();
    if (const Ref<ArmedPawn> avatar = std::exchange(asker_, {}); isOwn && avatar && !avatar->dead) give(*avatar);
    if (get<NetworkView>()->isMine())
        realtime().destroy(object());
    else
        object().setActive(false);
}

// Zombies find nothing, and a changed client could take it away from the people.
bool Loot::isFor(const ArmedPawn& avatar) const { return !avatar.isZombie(); }

// A living avatar or bot of the sender must stand near the loot; the master may remove it from anywhere.
bool Loot::mayTake(const CallInfo& info) const {
    constexpr float arm = 2;    // metres
    if (!realtime().room()) return true;
    if (!info.sender) return false;
    if (info.sender->isLocal() || info.sender->isMaster()) return true;
    const auto canTake = [this](ArmedPawn& avatar) { return !avatar.dead && isFor(avatar) && !avatar.hasJumped(); };
    return bool(avatarNear(info, transform().position(), arm, canTake));
}

}
