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

// The map as gameplay sees it: one in every map scene. Nearly all it answers lies ready in the scene.
class WorldHolderScript : public Component {
    COMPONENT(WorldHolderScript, Component)

public:
    struct MiniMap {
        Asset<Texture> tx;
        Vector2 center{0};      // of the world, in pixels
        Vector2 mapscale{1};    // pixels to a metre
        static void describe(Describe<MiniMap>& map);
    };
    MiniMap minimap;

    int sizeX = 0, sizeY = 0, sizeZ = 0;    // of the world, in cubes
    Asset<PhysData> physAreas;              // where there is more than air and walls
    Asset<CubeGenAssets> ASS;               // the block kit that the map is made of
    Ref<Object> battleCameraPos;            // where one looks from before a battle

    // Map items and places, by the numbers that other players know them by.
    List<Ref<ItemPropsScript>> gameItems;
    List<Ref<MapTrigger>> triggerS;
    List<Ref<MonsterRespawnScript>> monsterRespawnS;
    List<float> monsterLastDieTime;    // for each of them
    List<Ref<TransportRespawnScript>> transportRespawnS;
    List<float> transportLastDieTime = List<float>(1024);

    CubePhys GetCubePhysType(Vector3 position) const;
    Ref<Object> FindItem(int id) const;                             // by ItemPropsScript::id
    Ref<Object> FindAA(int id) const;                               // by ActionAreaScript::id
    bool canMount(Vector3 position, Name protectedPlaces) const;    // not near objects with this tag

    // Changes during a battle, alike on all clients.
    Ref<MapHub> hub;                      // none outside a battle
    std::map<int32_t, int32_t> changes;   // states by item; those of action areas by −1 − their numbers
    static constexpr const char* changesKey = "changes";    // the property of the room that keeps them
    void change(int thing, int state);
    void resetItems();

    // Sounds and sparks of hits on the world.
    void PlayWorldHit(Vector3 position, SoundHitType kind);
    void PlayWorldSparks(Vector3 position, Vector3 normal, SoundHitType kind, bool melee);

    // Makes the cubes and items of a map that comes as bytes. Throws and changes nothing when they are none.
    void BuildWorld(ByteView bytes);

    // For a map editor: a number in one of the lists above by place, a free number for an object's component, and so on.
    // They answer −1 or none when there is no such thing.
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

    // Worlds don't change while they are played in.
    bool IsInWorld(int, int, int) const { return true; }
    void RedrawWorld(bool, bool, bool) {}

protected:
    void created() override;
    void start() override;
    void destroyed() override;
};

}
