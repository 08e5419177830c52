#pragma once

#include "engine/base/Type.h"
#include "game/core/GameType.h"
#include "game/core/references.h"

#include <cstdint>
#include <limits>

namespace tess {

// The number of a map: its index in the table of built-in maps, or −k for the map of mission k.
using MapId = int64_t;
inline constexpr MapId noMapYet = std::numeric_limits<MapId>::max();

struct BuiltInMap {
    int Id = -1;    // set when the client receives the table
    std::string name;
    std::string sceneName;    // the map's bundle has the same name
    int playersMax = 12;
    int botsOnOnePlayer = 0;
    int countBotToSpawnOffline = 0;
    int playersTotalMax = 12;    // most players in a private room
    int gameTypesFlags = 0;      // one bit for each GameType
    bool editor = false;         // the map is offered in an editor only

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
    // Draws a map for the game type. The last of several maps is never drawn. Without any map the result is noMapYet.
    MapId random(GameType type) const;
};

// A kind of monster that a battle can spawn, and how many of them each wave brings.
struct MonsterDesc {
    std::string Name;
    GORef go;
    int pointsForKillMe = 1;
    int wave = 0;    // the first wave with this monster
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

// Reduces the numbers of monsters until each wave is within its limit.
void limitWaves(List<MonsterDesc>& monsters);

}
