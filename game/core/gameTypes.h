#pragma once

#include "game/core/GameType.h"

#include <span>
#include <vector>

namespace tess {

// Who plays against whom.
enum class GameMode { shooter = 0, cooperative = 1, teams = 2 };
inline EnumNames enumNames(GameMode) { return {{"shooter", 0}, {"cooperative", 1}, {"teams", 2}}; }

enum class ScoreTable { none, players, sides };

// What is fixed for a game type. What depends on the running battle is a question to its rules, GameTypeControllerBase.
struct GameTypeTraits {
    GameType type = GameType::none;
    const char* controller = "";    // the class of its rules; missions have one for each goal, see missionController()
    GameMode mode = GameMode::shooter;
    bool entersAtOnce = false;    // the avatar is made when play begins; elsewhere the rules make it
    bool hasZombies = false;      // team 0 are zombies; elsewhere they are people like all others
    bool choosesSides = false;    // players choose their side, in the lobby and during the battle
    bool sparesMates = false;     // players don't hurt those of their own team
    bool freezesMates = true;
    bool findsAmmo = false;       // ammunition lies on the map; elsewhere a reload costs none
    bool isDeathmatch = false;    // only items that are sold for it may be used
    bool hasMonsters = false;     // their pack is loaded before the map
    bool isHunt = false;          // people feel PANIC near zombies, turn into them, and watch the others when they are out
    bool monstersReturn = false;    // killed ones come back, and all of them from behind the players
    bool scoresByKills = false;     // each kill is a point for the killer's side
    bool isOffered = false;       // to players who open a room
    ScoreTable scores = ScoreTable::none;
    struct Need {
        const char* tag;
        int count;
    };
    std::vector<Need> needs = {};    // objects that a map of this type has at least
};

std::span<const GameTypeTraits> gameTypes();
const GameTypeTraits& traitsOf(GameType type);    // those of `none` for an unknown one
const char* missionController(MissionType goal);

}
