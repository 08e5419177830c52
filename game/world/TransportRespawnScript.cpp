#include "game/world/TransportRespawnScript.h"

#include "engine/net/Realtime.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/world/WorldHolderScript.h"

#include <algorithm>

namespace tess {

void TransportRespawnScript::describe(Describe<TransportRespawnScript>&) {}

void TransportRespawnScript::OrderToCreateTransport() {
    kind = 0;
    const std::string name = Tess::OH->transportKinds[kind].name();
    Ref<Object> vehicle = realtime().createRoomObject(name, transform().position(), transform().rotation());
    const auto& places = Tess::WHS->transportRespawnS;
    if (vehicle) configure(*vehicle, int(std::find(places.begin(), places.end(), this) - places.begin()));
}

}
