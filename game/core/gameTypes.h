#pragma once

#include "game/core/GameType.h"

#include <span>
#include <vector>

namespace tess {

// The sides of a battle: everybody alone, all against monsters, or teams.
enum class GameMode { shooter = 0, cooperative = 1, teams = 2 };
inline EnumNames enumNames(GameMode) { return {{"shooter", 0}, {"cooperative", 1}, {"teams", 2}}; }

enum class ScoreTable { none, players, sides };

// The fixed traits of a game type. Questions that depend on the running battle are answered by GameTypeControllerBase.
struct GameTypeTraits {
    GameType type = GameType::none;
    const char* controller = "";    // class of the rules; for missions see missionController()
    GameMode mode = GameMode::shooter;
    bool entersAtOnce = false;    // the avatar is made when play begins; otherwise the rules make it
    bool hasZombies = false;      // team 0 are zombies; otherwise both teams are humans
    bool choosesSides = false;    // players choose their side, in the lobby and during the battle
    bool keepsSides = false;      // players stay on the side of their clan
    bool sparesMates = false;     // players can't hurt their own team
    bool freezesMates = true;
    bool findsAmmo = false;         // ammunition lies on the map; otherwise a reload costs none
    bool isDeathmatch = false;      // only items that are sold for deathmatches may be used
    bool hasMonsters = false;       // the monsters' pack is loaded before the map
    bool isHunt = false;            // humans feel PANIC near zombies, turn into them, and watch the others when they are out
    bool monstersReturn = false;    // killed monsters come back, and all monsters appear behind the players
    bool scoresByKills = false;     // each kill is a point for the killer's side
    bool hasFixedSpawns = false;    // a new life begins at a spawn place of the map, never beside mates
    bool isOffered = false;         // players can choose this type when they open a room
    ScoreTable scores = ScoreTable::none;
    struct Need {
        const char* tag;
        int count;
    };
    std::vector<Need> needs = {};    // the fewest objects of each kind on a map of this type
};

std::span<const GameTypeTraits> gameTypes();      // in the order in which they are offered
const GameTypeTraits& traitsOf(GameType type);    // an unknown type has the traits of `none`
const char* missionController(MissionType goal);

}
