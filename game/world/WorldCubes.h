#pragma once

#include "engine/base/List.h"
#include "engine/scene/Template.h"
#include "game/world/CubeWorld.h"

namespace tess {

class BlockScript;
class GameMapItem;
class ItemPropsScript;
class WorldHolderScript;
struct MapFile;

// Builds a block world from the bytes of a map: items, light and meshes. The maps of the game are scenes that were built in
// advance, so they don't need this component.
//
// Works in running scenes and in scenes that are only edited. In the latter it also prepares the physics of the scene's
// WorldHolderScript.
class WorldCubes : public Component, public CubeWorld {
    COMPONENT(WorldCubes, Component)

public:
    // These functions throw std::runtime_error for invalid bytes, and change nothing then.
    int LoadWorld(ByteView bytes);         // 1 for an almost empty map of the oldest version, otherwise 0
    int LoadWorldCubes(ByteView bytes);    // replaces the cubes and keeps the items
    int LoadWorldPhys(ByteView bytes);     // reads the cubes for the physics of a scene that already has its items

    // Steps of loading
    void Move();    // passes the items to the world holder
    void Calc();    // computes the physics of an edited scene
    void CalculateLight();
    void RedrawWorld();

    // Map items. A missing template is logged.
    Ref<ItemPropsScript> CreateGameItem(int numItem, int rotation, Cell cell);
    Ref<GameMapItem> _CreateNewMagic(int numItem);    // the item has no cell and isn't in the list
    void CreateNewAA(int x1, int y1, int z1, int x2, int y2, int z2, int type, int materialType, int status, int coordState,
                     int soundType, int prop1, int prop2, int prop3, int id);
    void CreateNewWire(int triggerId_1, int triggerId_2, int delay, int targetType, int xt, int yt, int zt, int id);
    Ref<Object> FindObject(int id) const;
    Ref<Object> FindTrigger(int triggerId) const;
    Ref<Object> FindAAGO(int id) const;
    List<Ref<ItemPropsScript>> gameItems;

    // Repair the items of an edited scene. Both enter the items into the physics again: Rephys() at their present places,
    // and RepairLostGIS() at the cells of their numbers, after it has found all items.
    void Rephys();
    void RepairLostGIS();

    static constexpr int wireItemNum = 116;
    static constexpr int AAnumInShop[] = {110, 111, 112, 113, 114, 115};

protected:
    void start() override;

private:
    int load(ByteView bytes, bool skipItems);
    void createItems(const MapFile& map);
    void createSlots(const MapFile& map);
    Object& place(const Asset<Template>& original, Vector3 position, Quaternion rotation = noRotation);
    Asset<Template> itemTemplate(int numItem) const;
    Ref<WorldHolderScript> holder() const;

    std::vector<Ref<BlockScript>> blocks_;    // by column; empty columns have none
};

}
