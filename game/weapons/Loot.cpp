#include "game/weapons/Loot.h"

#include "engine/net/Realtime.h"
#include "game/weapons/ArmedPawn.h"

#include <algorithm>

namespace tess {

void Loot::describe(Describe<Loot>&) {}

// An answer may get lost with the line, so it asks again after a moment.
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
    const bool isOwn = !realtime().room() || info.sender->isLocal();
    if (const Ref<ArmedPawn> avatar = std::exchange(asker_, {}); isOwn && avatar && !avatar->dead) give(*avatar);
    if (get<NetworkView>()->isMine())
        realtime().destroy(object());
    else
        object().setActive(false);
}

// Others stand before what they take, and the master clears the map.
bool Loot::mayTake(const CallInfo& info) const {
    constexpr float armAndAMoment = 6;    // metres
    if (!realtime().room()) return true;
    if (!info.sender) return false;
    if (info.sender->isLocal() || info.sender->isMaster()) return true;
    return std::ranges::any_of(world().all<ArmedPawn>(), [&](const Ref<ArmedPawn>& avatar) {
        const Ref<NetworkView> view = avatar->view();
        return view && view->player() == info.sender && !avatar->hasJumped() &&
               glm::distance(avatar->transform().position(), transform().position()) < armAndAMoment;
    });
}

}
