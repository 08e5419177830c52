#pragma once

#include "engine/base/List.h"
#include "engine/scene/Template.h"
#include "game/world/GameMapItem.h"
#include "game/world/areaParts.h"

namespace tess {

class CubeGenAssets;

// A mechanism that fills a box of cells: a rolling or sliding door, a lift, or a force field. Wires switch it for all
// members of the room.
class ActionAreaScript : public GameMapItem {
    COMPONENT(ActionAreaScript, GameMapItem)

public:
    enum Type { doorVertical, doorHorizontal, lift, forceField, typeCount };

    int x1 = 0, y1 = 0, z1 = 0, x2 = 0, y2 = 0, z2 = 0;    // two opposite cells
    int areaType = doorVertical;
    int materialType = 0;    // the cube whose texture the door has
    int status = 0;          // 1: the door is open, the lift runs, the field is up
    float coordState = 1;    // opening of a door, 0 to 1; −1 when the status is neither 0 nor 1
    int soundType = 0;
    int prop1 = 0;    // a door takes (prop1 + 1) ÷ 10 seconds
    int prop2 = 0;    // direction of a horizontal door: 0 east, 1 north, 2 west, 3 south
    int prop3 = 0;
    int id = -1;               // number of the area in messages
    Asset<Template> sample;    // template of a door's layer or of a field
    List<Ref<Object>> AAsamples;

    // Sets all values, as they are stored in maps. Throws for an unknown type of area.
    void SetParameters(int x1, int y1, int z1, int x2, int y2, int z2, int type, int materialType, int status,
                       int coordState, int soundType, int prop1, int prop2, int prop3, int id);
    void SaveMap(TessStream& stream) const override;
    void LoadMap(TessStream& stream) override;

    // Messages from wires. The hub answers with UpdateParameters on all clients.
    void Command_On() { ask(1); }
    void Command_Off() { ask(0); }
    void Command_Toggle() { ask(1 - status); }
    void UpdateParameters(int status);

    void RecreateSamples();

protected:
    void created() override;
    void start() override;
    void update() override;

private:
    Cell low() const { return glm::min(Cell(x1, y1, z1), Cell(x2, y2, z2)); }
    Cell high() const { return glm::max(Cell(x1, y1, z1), Cell(x2, y2, z2)); }
    bool isDoor() const { return areaType == doorVertical || areaType == doorHorizontal; }
    void ask(int status) const;
    void showStatus();
    void placeLayers();
    SlidingLayers layers() const;
    void addSample(Vector3 low, Vector3 high, const CubeGenAssets* kit);
    void fillShaft();

    float createdAt_ = 0;
};

}
