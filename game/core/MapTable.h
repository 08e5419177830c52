#pragma once

#include "engine/base/Type.h"
#include "game/core/GameType.h"
#include "game/core/references.h"

#include <cstdint>
#include <limits>

namespace tess {

// The number of a map: its place in the table of built-in maps, or −k for the map of mission k.
using MapId = int64_t;
inline constexpr MapId noMapYet = std::numeric_limits<MapId>::max();

struct BuiltInMap {
    int Id = -1;    // set when the table is taken over
    std::string name;
    std::string sceneName;           // its bundle is named after it
    int playersMax = 12;
    int botsOnOnePlayer = 0;
    int countBotToSpawnOffline = 0;
    int playersTotalMax = 12;        // of a private room
    int gameTypesFlags = 0;          // one bit for each GameType
    bool editor = false;             // offered in an editor only

    bool supports(GameType type) const { return gameTypesFlags >> (static_cast<int>(type) & 31) & 1 && !editor; }
    static void describe(Describe<BuiltInMap>& map);
};

class MapTable {
public:
    List<BuiltInMap> maps;

    void number();
    const BuiltInMap* find(MapId id) const;    // none for a number outside the table
    const BuiltInMap* find(const std::string& sceneName) const;
    std::vector<const BuiltInMap*> supporting(GameType type) const;
    // Of several maps the last one is never drawn. No map at all: noMapYet.
    MapId random(GameType type) const;
};

// A kind of monster that a battle can spawn, and how many of them each wave brings.
struct MonsterDesc {
    std::string Name;
    GORef go;
    int pointsForKillMe = 1;
    int wave = 0;    // the first that has it
    float prop = 0;
    int xp = 0;
    int maxHealth = 100;
    List<int> waveCount;
    std::string name() const { return go.name(); }
    static void describe(Describe<MonsterDesc>& monster);
};

struct TransportDesc {
    std::string Name;
    GORef go;
    std::string name() const { return go.name(); }
    static void describe(Describe<TransportDesc>& transport);
};

// Brings the numbers of monsters in each wave down to what the wave may have.
void limitWaves(List<MonsterDesc>& monsters);

}
