#pragma once

#include "engine/base/List.h"
#include "engine/scene/Component.h"
#include "game/core/SoundHitType.h"
#include "game/world/CubeGenAssets.h"
#include "game/world/ItemPropsScript.h"
#include "game/world/MapHub.h"
#include "game/world/MapTrigger.h"
#include "game/world/MonsterRespawnScript.h"
#include "game/world/PhysData.h"
#include "game/world/TransportRespawnScript.h"

#include <map>

namespace tess {

class Texture;

// The map for the rest of the game; every map scene has one. Most of its data is stored in the scene.
class WorldHolderScript : public Component {
    COMPONENT(WorldHolderScript, Component)

public:
    struct MiniMap {
        Asset<Texture> tx;
        Vector2 center{0};      // the world's centre, in pixels
        Vector2 mapscale{1};    // pixels per metre
        static void describe(Describe<MiniMap>& map);
    };
    MiniMap minimap;

    int sizeX = 0, sizeY = 0, sizeZ = 0;    // size of the world in cubes
    Asset<PhysData> physAreas;              // cells with other matter than air and walls
    Asset<CubeGenAssets> ASS;               // the map's block kit
    Ref<Object> battleCameraPos;            // place of the camera while the player has no avatar

    // Map items and places. Their numbers are the same on all clients.
    List<Ref<ItemPropsScript>> gameItems;
    List<Ref<MapTrigger>> triggerS;
    List<Ref<MonsterRespawnScript>> monsterRespawnS;
    List<float> monsterLastDieTime;    // by number of the place
    List<Ref<TransportRespawnScript>> transportRespawnS;
    List<float> transportLastDieTime = List<float>(1024);

    CubePhys GetCubePhysType(Vector3 position) const;
    Ref<Object> FindItem(int id) const;                             // by ItemPropsScript::id
    Ref<Object> FindAA(int id) const;                               // by ActionAreaScript::id
    bool canMount(Vector3 position, Name protectedPlaces) const;    // false near objects with this tag

    // Changes during a battle. They are the same on all clients.
    Ref<MapHub> hub;                                        // empty outside of battles
    std::map<int32_t, int32_t> changes;                     // states by item; action areas have the key −1 − number
    static constexpr const char* changesKey = "changes";    // property of the room that stores the changes
    void change(int thing, int state);
    void resetItems();

    // Sounds and sparks of impacts on the world.
    void PlayWorldHit(Vector3 position, SoundHitType kind);
    void PlayWorldSparks(Vector3 position, Vector3 normal, SoundHitType kind, bool melee);

    // Creates the cubes and items of a map from its bytes. Throws and changes nothing when they are invalid.
    void BuildWorld(ByteView bytes);

    // For map editors: finds places by their number in the lists above, and free numbers for new objects. The result is −1
    // or empty when there is none.
    Ref<Object> GetTriggerGO(int id) const;
    Ref<Object> GetMonsterRespawnGO(int id) const;
    Ref<Object> GetTransportRespawnGO(int id) const;
    int GetTriggerId(int x, int y, int z) const;
    int GetMonsterRespawnId(int x, int y, int z) const;
    int GetTransportRespawnId(int x, int y, int z) const;
    Vector3 GetTriggerPos(int id) const;
    Vector3 GetMonsterRespawnPos(int id) const;
    Vector3 GetTransportRespawnPos(int id) const;
    int GetNewTriggerId(Object& trigger);
    int GetNewMonsterRespawnId(Object& place);
    int GetNewTransportRespawnId(Object& place);
    void DeleteTrigger(int x, int y, int z);
    void DeleteTransportRespawn(int x, int y, int z);
    void MoveTransportRespawn(int x, int y, int z, int newX, int newY, int newZ);

    // Played worlds never change.
    bool IsInWorld(int, int, int) const { return true; }
    void RedrawWorld(bool, bool, bool) {}

protected:
    void created() override;
    void start() override;
    void destroyed() override;
};

}
