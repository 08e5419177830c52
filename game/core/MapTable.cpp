/*
 * Looks up built-in maps by number, scene or game type, and cuts monster waves down to a limit
 * that grows with the wave. The describe functions pair the fields of the table entries with
 * names. MapTable::number must run once the list is filled and before a lookup by number, because
 * a map's Id is meant to be its index. The lookups return pointers into the list, which are valid
 * only until the list changes.
 */
#include "game/core/MapTable.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/format.h"

namespace tess {

void BuiltInMap::describe(Describe<BuiltInMap>& map) {
    map.field("Id", &BuiltInMap::Id)
        .field("name", &BuiltInMap::name)
        .field("sceneName", &BuiltInMap::sceneName)
        .field("playersMax", &BuiltInMap::playersMax)
        .field("botsOnOnePlayer", &BuiltInMap::botsOnOnePlayer)
        .field("countBotToSpawnOffline", &BuiltInMap::countBotToSpawnOffline)
        .field("playersTotalMax", &BuiltInMap::playersTotalMax)
        .field("gameTypesFlags", &BuiltInMap::gameTypesFlags)
        .field("editor", &BuiltInMap::editor);
}

void MonsterDesc::describe(Describe<MonsterDesc>& monster) {
    monster.field("Name", &MonsterDesc::Name)
        .field("go", &MonsterDesc::go)
        .field("pointsForKillMe", &MonsterDesc::pointsForKillMe)
        .field("wave", &MonsterDesc::wave)
        .field("prop", &MonsterDesc::prop)
        .field("xp", &MonsterDesc::xp)
        .field("maxHealth", &MonsterDesc::maxHealth)
        .field("waveCount", &MonsterDesc::waveCount);
}

void TransportDesc::describe(Describe<TransportDesc>& transport) {
    transport.field("Name", &TransportDesc::Name).field("go", &TransportDesc::go);
}

// Overwrites whatever Id an entry had. Before this, an entry may still have the initial −1, which
// as a MapId means the map of mission 1.
void MapTable::number() {
    for (size_t i = 0; i < maps.size(); ++i) maps[i].Id = static_cast<int>(i);
}

// Compares the Ids instead of using the number as an index, so the negative numbers of missions
// and noMapYet need no check of their own: after number() they equal no Id.
const BuiltInMap* MapTable::find(MapId id) const {
    for (const BuiltInMap& map : maps) {
        if (map.Id == id) return &map;
    }
    return nullptr;
}

const BuiltInMap* MapTable::find(const std::string& sceneName) const {
    for (const BuiltInMap& map : maps) {
        if (map.sceneName == sceneName) return &map;
    }
    return nullptr;
}

// The maps keep the order of the table. Maps for the editor are left out even if their bit for the
// game type is set.
std::vector<const BuiltInMap*> MapTable::supporting(GameType type) const {
    std::vector<const BuiltInMap*> found;
    for (const BuiltInMap& map : maps) {
        if (map.supports(type)) found.push_back(&map);
    }
    return found;
}

MapId MapTable::random(GameType type) const {
    auto candidates = supporting(type);
    // Must come before the draw: an empty list would give the upper bound −1 and has no element to
    // read.
    if (candidates.empty()) return noMapYet;
    return candidates[randomInt(0, static_cast<int>(candidates.size()) - 1)]->Id;
}

// Works on waves 0 to 34, counted from 0 like waveCount; later waves stay as they are. A monster
// whose list is too short for a wave has no part in it.
void limitWaves(List<MonsterDesc>& monsters) {
    for (size_t wave = 0; wave < 35; ++wave) {
        int sum = 0;
        for (MonsterDesc& monster : monsters) {
            if (wave >= monster.waveCount.size()) continue;
            // Happens even if the wave is within its limit. A monster with `wave` 3 loses its
            // counts for waves 0, 1 and 2, and they don't add to the sum.
            if (monster.wave > static_cast<int>(wave)) monster.waveCount[wave] = 0;
            sum += monster.waveCount[wave];
        }
        // Half the wave's number, plus 6 for each group of ten waves begun. Wave 0 gives 0 + 6 =
        // 6, wave 10 gives 5 + 12 = 17, and wave 20 gives 10 + 18 = 28.
        int limit = roundedToInt(static_cast<float>(wave) / 2) + 6 * static_cast<int>((wave + 1 + 9) / 10);
        if (sum <= limit) continue;
        logInfo(formatText("Wave {0} {1} {2}", static_cast<int>(wave), sum, limit));
        // Scales the counts by the same factor, so the mix of monsters stays about the same. With
        // a limit of 17 and a sum of 34, a count of 10 becomes 5. The sum can't be zero here,
        // since it is above a limit of at least 6.
        for (MonsterDesc& monster : monsters) {
            if (wave < monster.waveCount.size())
                monster.waveCount[wave] = roundedToInt(static_cast<float>(limit) / sum * monster.waveCount[wave]);
        }
    }
}

}
