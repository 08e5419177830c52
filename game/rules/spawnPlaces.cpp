/*
 * Chooses where an avatar begins its life and measures positions against the spawn places of the
 * map. freePlace() narrows the choice step by step: first this client's share of the places, then
 * all of them, then ground beside a taken one. Whatever position results goes through openTurn(),
 * so that the avatar doesn't start facing a wall if a more open direction exists. The remaining
 * functions read the tagged places from the world on each call and keep no state.
 */
#include "game/rules/spawnPlaces.h"

#include "engine/base/Random.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"
#include "game/rules/openTurn.h"

#include <algorithm>

namespace tess {

namespace {

// beside() may move an avatar 2.5 m sideways and half a metre up or down, about 2.55 m in all. The
// larger besidePlace makes isBeside() and turnAt() still recognise such a position.
constexpr float farthestBeside = 2.5f, besidePlace = farthestBeside + 0.5f;    // metres
constexpr const char* tags[] = {"Respawn", "RespawnRed", "RespawnBlue", "RespawnGreen", "RespawnYellow"};
constexpr LayerMask bodies = GameLayerMask::this_player | GameLayerMask::player | layerBit(12) | layerBit(15);

// The capsule reaches from 0.3 m to 1.8 m above the feet. The gap below keeps the floor itself and
// low steps from counting as obstacles when the solid layer is tested.
bool hasRoom(Vector3 feet, LayerMask layers) {
    constexpr float radius = 0.4f, height = 1.8f, step = 0.3f;
    return !physics::anyInCapsule(feet + up * (radius + step), feet + up * (height - radius), radius, layers);
}

// Players who respawn together don't see each other yet. So the places are divided among the players by number, differently
// every 8 seconds, and each client tries its own share first.
std::vector<Ref<Object>> ownShare(std::vector<Ref<Object>> places, int team) {
    constexpr double dealLasts = 8;    // seconds
    const int self = realtime().player().number();
    size_t rank = 0, sharing = 0;
    if (!Tess::BCS) return places;
    for (const PlayerInfo& row : Tess::BCS->playersInfo) {
        // Rows without a network player get no share. With teams, only players of the same team
        // compete for these places.
        if (!row.pp || (Tess::BCS->gameMode == GameMode::teams && row.Team != team)) continue;
        ++sharing;
        if (row.pp->number() < self) ++rank;
    }
    // Clients must get the same seed and pass the places in the same order, or their shares
    // overlap.
    Random deal(static_cast<uint32_t>(realtime().time() / dealLasts));
    for (size_t left = places.size(); left > 1; --left)
        std::swap(places[left - 1], places[static_cast<size_t>(deal.whole(0, static_cast<int>(left)))]);
    std::vector<Ref<Object>> own;
    // With 3 players and 8 places, rank 1 owns the shuffled places 1, 4 and 7. A rank beyond the
    // last place owns nothing, and freePlace() then falls back to all places.
    for (size_t i = rank; i < places.size(); i += std::max<size_t>(sharing, 1)) own.push_back(places[i]);
    return own;
}

SpawnPlace at(Vector3 position, const Transform& place) { return {position, openTurn(position, place.rotation())}; }

Ref<Object> anyFree(const std::vector<Ref<Object>>& places) {
    std::vector<Ref<Object>> free;
    std::ranges::copy_if(places, std::back_inserter(free),
                         [](const Ref<Object>& place) { return hasRoom(place->transform().position(), bodies); });
    return free.empty() ? nullptr : anyOf(free);
}

// Finds free ground beside the place, on the same floor and without a wall in between.
std::optional<Vector3> beside(Vector3 place) {
    constexpr int directions = 8;
    // A random first direction spreads players who evade the same taken place.
    const float first = randomFloat(0, 360);
    for (float distance : {1.f, 1.7f, farthestBeside}) {
        for (int i = 0; i < directions; ++i) {
            const Vector3 way = rotationAbout(up, first + 360.f * static_cast<float>(i) / directions) * forward * distance;
            if (physics::raycast(place + up, way, distance, GameLayerMask::solid)) continue;
            // The ray starts half a metre above the place and is 1 m long, so floors more than
            // half a metre higher or lower are rejected.
            auto floor = physics::raycast(place + way + up * 0.5f, -up, 1, GameLayerMask::solid);
            if (floor && hasRoom(floor->point, bodies | GameLayerMask::solid)) return floor->point;
        }
    }
    return {};
}

}

SpawnPlace freePlace(const std::vector<Ref<Object>>& places, int team) {
    if (places.empty()) return {};
    Ref<Object> found = anyFree(ownShare(places, team));
    // The share may be empty or fully occupied while places of other players are still free.
    if (!found) found = anyFree(places);
    if (found) return at(found->transform().position(), found->transform());
    const Transform& taken = anyOf(places)->transform();
    // If there is no room beside the place either, the avatar appears on the taken place itself.
    return at(beside(taken.position()).value_or(taken.position()), taken);
}

std::vector<Vector3> allSpawnPlaces() {
    std::vector<Vector3> places;
    for (const char* tag : tags) {
        for (const Ref<Object>& place : world().tagged(tag)) places.push_back(place->transform().position());
    }
    return places;
}

bool isBeside(Vector3 position, const std::vector<Ref<Object>>& places) {
    return std::ranges::any_of(places, [&](const Ref<Object>& place) {
        return glm::distance(place->transform().position(), position) < besidePlace;
    });
}

std::optional<Quaternion> turnAt(Vector3 position) {
    std::optional<Quaternion> turn;
    // Starting at the limit makes one comparison do both jobs: places 3 m away or more are
    // ignored, and the nearest of the others wins.
    float nearest = besidePlace;
    for (const char* tag : tags) {
        for (const Ref<Object>& place : world().tagged(tag)) {
            const float distance = glm::distance(place->transform().position(), position);
            if (distance >= nearest) continue;
            nearest = distance;
            turn = place->transform().rotation();
        }
    }
    return turn;
}

}
