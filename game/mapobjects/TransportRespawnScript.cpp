#include "game/mapobjects/TransportRespawnScript.h"

#include "engine/net/Realtime.h"
#include "game/client/ObjectsHolderScript.h"
#include "game/core/Tess.h"
#include "game/world/ItemPropsScript.h"

namespace tess {

void TransportRespawnScript::describe(Describe<TransportRespawnScript>&) {}

void TransportRespawnScript::OrderToCreateTransport() {
    kind = 0;
    const std::string name = Tess::OH->transportKinds[kind].name();
    Ref<Object> vehicle = realtime().createRoomObject(name, transform().position(), transform().rotation());
    Ref<ItemPropsScript> item = get<ItemPropsScript>();
    if (vehicle) configure(*vehicle, item ? item->id : -1);
}

}
