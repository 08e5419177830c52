#include "game/mapobjects/TransportRespawnScript.h"

namespace tess {

void TransportRespawnScript::describe(Describe<TransportRespawnScript>& place) {
    place.field("x", &TransportRespawnScript::x)
        .field("y", &TransportRespawnScript::y)
        .field("z", &TransportRespawnScript::z);
}

}
