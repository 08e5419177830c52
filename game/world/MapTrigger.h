#pragma once

#include "engine/base/List.h"
#include "game/world/GameMapItem.h"

namespace tess {

class WireScript;

enum class TriggerType { on_off, on, off, teleport, exit, onByTime, period };
inline EnumNames enumNames(TriggerType) {
    return {{"on_off", 0}, {"on", 1}, {"off", 2}, {"teleport", 3}, {"exit", 4}, {"onByTime", 5}, {"period", 6}};
}

// The data of a trigger in a map. TriggerScript reacts to it.
class MapTrigger : public GameMapItem {
    COMPONENT(MapTrigger, GameMapItem)

public:
    int x = 0, y = 0, z = 0;    // the trigger's cell
    TriggerType triggerType = TriggerType::on_off;
    int state = 0, delayTime = 0;
    int condActivate = 0;    // bits: 1 when an avatar is near, 2 when it is used; hits don't count
    int condKey = 0;         // bits: 1 red, 2 green, 4 blue, 8 gold; every player has all keys
    int id = -1;             // number of the trigger for wires
    List<Ref<WireScript>> wires;

    void SetParameters(int x, int y, int z, int type, int state, int delayTime, int condActivate, int condKey, int id);
    void SaveMap(TessStream& stream) const override;
    void LoadMap(TessStream& stream) override;
};

}
