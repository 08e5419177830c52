#include "game/world/ActionAreaScript.h"

namespace tess {

void ActionAreaScript::describe(Describe<ActionAreaScript>& area) { area.field("id", &ActionAreaScript::id); }

void ActionAreaScript::SetParameters(int x1, int y1, int z1, int x2, int y2, int z2, int type, int materialType, int status,
                                     int coordState, int soundType, int prop1, int prop2, int prop3, int id) {
    this->x1 = x1;
    this->y1 = y1;
    this->z1 = z1;
    this->x2 = x2;
    this->y2 = y2;
    this->z2 = z2;
    areaType = type;
    this->materialType = materialType;
    this->status = status;
    this->coordState = coordState;
    this->soundType = soundType;
    this->prop1 = prop1;
    this->prop2 = prop2;
    this->prop3 = prop3;
    this->id = id;
}

void ActionAreaScript::SaveMap(TessStream& stream) const {
    for (int value : {x1, y1, z1, x2, y2, z2, areaType, materialType, status, soundType, prop1, prop2, prop3, id})
        stream.WriteByte(uint8_t(value));
}

void ActionAreaScript::LoadMap(TessStream& stream) {
    coordState = 0;
    for (int* value :
         {&x1, &y1, &z1, &x2, &y2, &z2, &areaType, &materialType, &status, &soundType, &prop1, &prop2, &prop3, &id})
        *value = stream.ReadByte();
}

}
