#include "game/world/TransportRespawnScript.h"

#include "engine/net/Realtime.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/world/WorldHolderScript.h"

#include <algorithm>

namespace tess {

void TransportRespawnScript::describe(Describe<TransportRespawnScript>&) {}

int TransportRespawnScript::number() {
    const auto& places = Tess::WHS->transportRespawnS;
    return static_cast<int>(std::ranges::find(places, Ref(*this)) - places.begin());
}

// Every client knows when the last vehicle has ended, so a new master can continue. The time is 0 before the first one.
void TransportRespawnScript::update() {
    constexpr float pause = 2;    // seconds; a new vehicle goes again while another one stands in its place
    const bool decides = realtime().room() && realtime().player().isMaster();
    if (!decides || !Tess::WHS || !Tess::WHS->hub || gameTime() < nextTry_) return;
    const float end = Tess::WHS->transportLastDieTime[number()];
    if (end != 0 && gameTime() < end + delay()) return;
    nextTry_ = gameTime() + pause;
    OrderToCreateTransport();
}

void TransportRespawnScript::OrderToCreateTransport() {
    kind = 0;
    const std::string name = Tess::OH->transportKinds[kind].name();
    Ref<Object> vehicle = realtime().createRoomObject(name, transform().position(), transform().rotation());
    if (vehicle) configure(*vehicle, number());
}

}
