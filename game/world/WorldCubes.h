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

// Builds a block world from the bytes of a map: the items in it, light and meshes. Maps that are scenes of their own, as all of
// the game's are, were built this way beforehand and have none.
//
// It works in a living scene and in one that is only edited. In the latter it also prepares the physics of the scene's world
// holder.
class WorldCubes : public Component, public CubeWorld {
    COMPONENT(WorldCubes, Component)

public:
    // All throw std::runtime_error for bytes that are no map, and then nothing has changed.
    int LoadWorld(ByteView bytes);         // 1 for a map of the oldest kind that is almost empty, else 0
    int LoadWorldCubes(ByteView bytes);    // the cubes alone; the items stay
    int LoadWorldPhys(ByteView bytes);     // the cubes, for the physics of a scene whose items are in their places

    // The steps of loading.
    void Move();    // hands the items to the world holder
    void Calc();    // the physics of an edited scene
    void CalculateLight();
    void RedrawWorld();

    // Map items. A template that is missing is logged.
    Ref<ItemPropsScript> CreateGameItem(int numItem, int rotation, Cell cell);
    Ref<GameMapItem> _CreateNewMagic(int numItem);    // stands on no cell and is not in the list
    void CreateNewAA(int x1, int y1, int z1, int x2, int y2, int z2, int type, int materialType, int status, int coordState,
                     int soundType, int prop1, int prop2, int prop3, int id);
    void CreateNewWire(int triggerId_1, int triggerId_2, int delay, int targetType, int xt, int yt, int zt, int id);
    Ref<Object> FindObject(int id) const;
    Ref<Object> FindTrigger(int triggerId) const;
    Ref<Object> FindAAGO(int id) const;
    List<Ref<ItemPropsScript>> gameItems;

    // To mend the items of an edited scene: their kinds are laid into its physics again, for Rephys() where they stand now,
    // for RepairLostGIS() where their numbers say, after all of them were found.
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

    std::vector<Ref<BlockScript>> blocks_;    // by column; some have nothing to show
};

}
