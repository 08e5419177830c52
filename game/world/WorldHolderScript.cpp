/*
 * Keeps the state of the current map and makes it reachable through Tess::WHS: physics, items,
 * changed states and the numbered places. start() collects the places and, if the server's bundles
 * hold map bytes, builds a block world from them, whose items and sizes then replace those of the
 * scene. Changes to items and areas go through change(), which records them and informs the
 * object. Triggers and respawn places are addressed by their index in a list, so removing one
 * empties its slot and doesn't shift the rest.
 */
#include "game/world/WorldHolderScript.h"

#include "engine/base/Random.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/World.h"
#include "game/core/CachedObject.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/server/ServerScript.h"
#include "game/world/ActionAreaScript.h"
#include "game/world/CubeGen.h"
#include "game/world/WorldCubes.h"

#include <algorithm>
#include <utility>

namespace tess {

void WorldHolderScript::MiniMap::describe(Describe<MiniMap>& map) {
    map.field("tx", &MiniMap::tx).field("center", &MiniMap::center).field("mapscale", &MiniMap::mapscale);
}

void WorldHolderScript::describe(Describe<WorldHolderScript>& holder) {
    holder.field("minimap", &WorldHolderScript::minimap)
        .field("sizeX", &WorldHolderScript::sizeX)
        .field("sizeY", &WorldHolderScript::sizeY)
        .field("sizeZ", &WorldHolderScript::sizeZ)
        .field("physAreas", &WorldHolderScript::physAreas)
        .field("ASS", &WorldHolderScript::ASS)
        .field("battleCameraPos", &WorldHolderScript::battleCameraPos)
        .field("gameItems", &WorldHolderScript::gameItems)
        .field("triggerS", &WorldHolderScript::triggerS)
        .field("monsterLastDieTime", &WorldHolderScript::monsterLastDieTime);
}

// Set before start() as well, so that code running in between finds the holder.
void WorldHolderScript::created() { Tess::WHS = this; }

void WorldHolderScript::start() {
    Tess::WHS = this;
    CubeGen::ASS = ASS;
    // The index in these lists is the number of a place; TransportRespawnScript uses it to look up
    // when its last vehicle ended.
    monsterRespawnS = world().all<MonsterRespawnScript>();
    transportRespawnS = world().all<TransportRespawnScript>();
    // The list only grows, so times that are already known are kept.
    monsterLastDieTime.resize(std::max(monsterLastDieTime.size(), monsterRespawnS.size()));
    if (const Bytes* map = Tess::OH && Tess::SS ? Tess::SS->bundles.mapBytes() : nullptr; map && !map->empty())
        BuildWorld(*map);
}

void WorldHolderScript::destroyed() {
    // If another holder has taken over, the globals belong to it and must not be cleared.
    if (Tess::WHS != Ref<WorldHolderScript>(this)) return;
    Tess::WHS = nullptr;
    CubeGen::ASS = nullptr;
    CubeGen::WCS = nullptr;
}

CubePhys WorldHolderScript::GetCubePhysType(Vector3 position) const {
    // Without physics, each place counts as air.
    return physAreas ? physAreas->get(cellAt(position)) : CubePhys::air;
}

Ref<Object> WorldHolderScript::FindItem(int id) const {
    auto found = std::find_if(gameItems.begin(), gameItems.end(), [&](const auto& item) { return item && item->id == id; });
    // Negative ids are refused, even if an item carries one.
    return id < 0 || found == gameItems.end() ? Ref<Object>() : (*found)->owner();
}

Ref<Object> WorldHolderScript::FindAA(int id) const {
    auto found = std::find_if(gameItems.begin(), gameItems.end(), [&](const auto& item) {
        auto area = item ? item->template get<ActionAreaScript>() : nullptr;
        return area && area->id == id;
    });
    return found == gameItems.end() ? Ref<Object>() : (*found)->owner();
}

void WorldHolderScript::change(int thing, int state) {
    const bool isArea = thing < 0;
    // One number names both sorts: items use their id from 0 up, and areas count down from -1. So
    // -1 is area 0, and -4 is area 3.
    Ref<Object> changed = isArea ? FindAA(-1 - thing) : FindItem(thing);
    if (!changed) return;
    // Recorded under the signed number, so items and areas can't collide, and only once the object
    // is known to exist.
    changes[thing] = state;
    changed->send(isArea ? "UpdateParameters" : "ChangeItemState", state);
}

void WorldHolderScript::resetItems() {
    // Runs over a copy, because a handler of the message may change gameItems.
    for (const Ref<ItemPropsScript>& item : List<Ref<ItemPropsScript>>(gameItems)) {
        if (!item) continue;
        // Only items that differ from state 0 are recorded, but the message goes to those already
        // at 0 too. Action areas aren't touched here.
        if (item->state != 0) changes[item->id] = 0;
        item->object().send("ChangeItemState", 0);
    }
}

bool WorldHolderScript::canMount(Vector3 position, Name protectedPlaces) const {
    constexpr float distance = 5;
    // An empty name means that nothing is protected. A place exactly 5 away doesn't hinder
    // mounting, but one at 4.9 does.
    return protectedPlaces.empty() || std::ranges::none_of(world().tagged(protectedPlaces), [&](const Ref<Object>& place) {
               return glm::distance(place->transform().position(), position) < distance;
           });
}

void WorldHolderScript::PlayWorldHit(Vector3 position, SoundHitType kind) {
    if (!Tess::ASS4) return;
    const auto& clips = kind == SoundHitType::axe ? Tess::ASS4->kickSounds : Tess::ASS4->bulletImpactSounds;
    const size_t clip = kind == SoundHitType::axe ? 0 : 1;
    // Kinds after axe make no sound. Axe takes the first kick sound, and kinds before it take the
    // second bullet sound; the clip must exist.
    if (kind > SoundHitType::axe || clip >= clips.size()) return;
    Tess::PlayClipAtPoint(clips[clip], position, 1, 0.9f + randomFloat(0, 0.15f));
}

void WorldHolderScript::PlayWorldSparks(Vector3 position, Vector3 normal, SoundHitType, bool melee) {
    // Melee hits use the second template, others the first. The kind of hit has no influence.
    const size_t sparks = melee ? 1 : 0;
    if (!Tess::ASS3 || sparks >= Tess::ASS3->sparksGroundBullet.size()) return;
    CachedObject::Instantiate(Tess::ASS3->sparksGroundBullet[sparks], position, lookRotation(normal));
}

void WorldHolderScript::BuildWorld(ByteView bytes) {
    CubeGen::ASS = ASS;
    Object& cubes = world().place(std::make_unique<Object>("WorldCubes"));
    WorldCubes& built = cubes.add<WorldCubes>();
    Ref<WorldCubes> before = std::exchange(CubeGen::WCS, built);    // loading items look up cubes in this world
    // LoadWorld() replaces this list in Move(), before the meshes are built, and building them can
    // still throw.
    auto itemsBefore = gameItems;
    try {
        built.LoadWorld(bytes);
    } catch (...) {
        // Puts back the earlier world and items and removes the half-built object. The caller
        // still gets the exception.
        CubeGen::WCS = before;
        gameItems = std::move(itemsBefore);
        destroy(cubes);
        throw;
    }
    // The sizes are taken over only after loading has succeeded.
    sizeX = built.sizeX;
    sizeY = built.sizeY;
    sizeZ = built.sizeZ;
}

// Lists of places. A slot is free when it is empty or its object was destroyed.

namespace {

template<class T>
int findAt(const List<Ref<T>>& places, int x, int y, int z) {
    // Free slots are skipped before their cell is read. The result is -1 if no place has this
    // cell.
    auto found = std::find_if(places.begin(), places.end(),
                              [&](const Ref<T>& place) { return place && place->x == x && place->y == y && place->z == z; });
    return found == places.end() ? -1 : int(found - places.begin());
}

template<class T>
Ref<Object> objectOf(const List<Ref<T>>& places, int id) {
    // The id must be an index of the list; a free slot gives an empty reference.
    return places[size_t(id)] ? places[size_t(id)]->owner() : Ref<Object>();
}

template<class T>
Vector3 cellOf(const List<Ref<T>>& places, int id) {
    // The slot must be filled. GetTriggerPos() checks this and returns zero for a free one; for
    // the two respawn lists, the caller has to know it.
    const T& place = *places[size_t(id)];
    return {place.x, place.y, place.z};
}

template<class T>
int takeSlot(List<Ref<T>>& places, Object& object) {
    // The lowest free slot is reused: if only slots 0 and 2 are filled, the new id is 1. The list
    // never grows here, so a full one gives -1.
    auto free = std::find_if(places.begin(), places.end(), [](const Ref<T>& place) { return !place; });
    if (free == places.end()) return -1;
    *free = object.get<T>();
    return int(free - places.begin());
}

template<class T>
void emptySlot(List<Ref<T>>& places, int id) {
    // The slot is emptied and not erased, since erasing would change the ids of the places after
    // it. An id of -1 from findAt() does nothing.
    if (id >= 0) places[size_t(id)] = nullptr;
}

}

Ref<Object> WorldHolderScript::GetTriggerGO(int id) const { return objectOf(triggerS, id); }
Ref<Object> WorldHolderScript::GetMonsterRespawnGO(int id) const { return objectOf(monsterRespawnS, id); }
Ref<Object> WorldHolderScript::GetTransportRespawnGO(int id) const { return objectOf(transportRespawnS, id); }

int WorldHolderScript::GetTriggerId(int x, int y, int z) const { return findAt(triggerS, x, y, z); }
int WorldHolderScript::GetMonsterRespawnId(int x, int y, int z) const { return findAt(monsterRespawnS, x, y, z); }
int WorldHolderScript::GetTransportRespawnId(int x, int y, int z) const { return findAt(transportRespawnS, x, y, z); }

Vector3 WorldHolderScript::GetTriggerPos(int id) const { return triggerS[size_t(id)] ? cellOf(triggerS, id) : zero; }
Vector3 WorldHolderScript::GetMonsterRespawnPos(int id) const { return cellOf(monsterRespawnS, id); }
Vector3 WorldHolderScript::GetTransportRespawnPos(int id) const { return cellOf(transportRespawnS, id); }

int WorldHolderScript::GetNewTriggerId(Object& trigger) { return takeSlot(triggerS, trigger); }
int WorldHolderScript::GetNewMonsterRespawnId(Object& place) { return takeSlot(monsterRespawnS, place); }
int WorldHolderScript::GetNewTransportRespawnId(Object& place) { return takeSlot(transportRespawnS, place); }

void WorldHolderScript::DeleteTrigger(int x, int y, int z) { emptySlot(triggerS, GetTriggerId(x, y, z)); }
void WorldHolderScript::DeleteTransportRespawn(int x, int y, int z) {
    emptySlot(transportRespawnS, GetTransportRespawnId(x, y, z));
}

void WorldHolderScript::MoveTransportRespawn(int x, int y, int z, int newX, int newY, int newZ) {
    int id = GetTransportRespawnId(x, y, z);
    // An unknown cell is ignored. Otherwise only the coordinates change, so the place keeps its
    // id.
    if (id < 0) return;
    TransportRespawnScript& place = *transportRespawnS[size_t(id)];
    place.x = newX;
    place.y = newY;
    place.z = newZ;
    place.SaveTransportRespawn();
}

}
