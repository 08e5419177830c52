/*
 * Holds a trigger's settings and carries them to and from map files as nine single bytes.
 * SaveMap() writes them in the order of the parameters of SetParameters(), and LoadMap() passes
 * them back in that order, so the three must change together. The wires are not part of the
 * record.
 */
#include "game/world/MapTrigger.h"

#include "game/world/WireScript.h"

namespace tess {

void MapTrigger::describe(Describe<MapTrigger>& trigger) {
    trigger.field("x", &MapTrigger::x)
        .field("y", &MapTrigger::y)
        .field("z", &MapTrigger::z)
        .field("type", &MapTrigger::triggerType)
        .field("state", &MapTrigger::state)
        .field("delayTime", &MapTrigger::delayTime)
        .field("condActivate", &MapTrigger::condActivate)
        .field("condKey", &MapTrigger::condKey)
        .field("id", &MapTrigger::id)
        .field("wires", &MapTrigger::wires);
}

void MapTrigger::SetParameters(int x, int y, int z, int type, int state, int delayTime, int condActivate, int condKey,
                               int id) {
    this->x = x;
    this->y = y;
    this->z = z;
    triggerType = static_cast<TriggerType>(type);
    this->state = state;
    this->delayTime = delayTime;
    this->condActivate = condActivate;
    this->condKey = condKey;
    this->id = id;
}

void MapTrigger::SaveMap(TessStream& stream) const {
    // Only the low 8 bits of each value are kept; an id of −1 is written as 255.
    for (int value : {x, y, z, static_cast<int>(triggerType), state, delayTime, condActivate, condKey, id})
        stream.WriteByte(static_cast<uint8_t>(value));
}

void MapTrigger::LoadMap(TessStream& stream) {
    // The bytes are read in a loop first, because C++ doesn't fix the order in which a call's
    // arguments are evaluated.
    std::array<int, 9> record{};
    for (int& value : record) value = stream.ReadByte();
    std::apply([&](auto... values) { SetParameters(values...); }, record);
}

}
