#include "game/battle/BombRespawnScript.h"

#include "engine/physics/Collider.h"
#include "engine/scene/Object.h"

namespace tess {

void BombRespawnScript::describe(Describe<BombRespawnScript>&) {}

void BombRespawnScript::SaveMap(TessStream& stream) const {
    for (int part : {x, y, z}) stream.WriteByte(static_cast<uint8_t>(part));
}

void BombRespawnScript::LoadMap(TessStream& stream) {
    for (int* part : {&x, &y, &z}) *part = stream.ReadByte();
}

void BombRespawnScript::start() {
    col = get<Collider>();
    if (col) col->setEnabled(false);
}

}
