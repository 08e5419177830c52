/*
 * Holds the settings of a trigger and converts them to and from a map record of nine bytes, one
 * for each value. SaveMap and LoadMap list the values in the same order, which has to stay so.
 */
#include "game/world/TriggerScript.h"

namespace tess {

void TriggerScript::describe(Describe<TriggerScript>& trigger) {
    trigger.field("x", &TriggerScript::x)
        .field("y", &TriggerScript::y)
        .field("z", &TriggerScript::z)
        .field("type", &TriggerScript::triggerType)
        .field("state", &TriggerScript::state)
        .field("delayTime", &TriggerScript::delayTime)
        .field("condActivate", &TriggerScript::condActivate)
        .field("condKey", &TriggerScript::condKey)
        .field("id", &TriggerScript::id);
}

void TriggerScript::SetParameters(int x, int y, int z, int type, int state, int delayTime, int condActivate, int condKey,
                                  int id) {
    this->x = x;
    this->y = y;
    this->z = z;
    triggerType = type;
    this->state = state;
    this->delayTime = delayTime;
    this->condActivate = condActivate;
    this->condKey = condKey;
    this->id = id;
}

void TriggerScript::SaveMap(TessStream& stream) const {
    // Only the low byte of a value is kept: 300 is stored as 44, and -1 comes back as 255.
    for (int value : {x, y, z, triggerType, state, delayTime, condActivate, condKey, id}) stream.WriteByte(uint8_t(value));
}

void TriggerScript::LoadMap(TessStream& stream) {
    // A record that is too short throws midway; the values read before that stay changed.
    for (int* value : {&x, &y, &z, &triggerType, &state, &delayTime, &condActivate, &condKey, &id})
        *value = stream.ReadByte();
}

}
