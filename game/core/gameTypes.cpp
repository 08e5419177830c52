#include "game/core/gameTypes.h"

#include <algorithm>

namespace tess {

std::span<const GameTypeTraits> gameTypes() {
    using Need = GameTypeTraits::Need;
    static const std::vector<Need> bases{{"RespawnRed", 5}, {"RespawnBlue", 5}};
    auto basesAnd = [](std::initializer_list<Need> more) {
        std::vector<Need> needs = bases;
        needs.insert(needs.end(), more);
        return needs;
    };
    static const GameTypeTraits rows[] = {
        {.type = GameType::none, .controller = "GameTypeControllerBase", .entersAtOnce = true},
        {.type = GameType::hide,
         .controller = "HideController",
         .mode = GameMode::teams,
         .hasZombies = true,
         .sparesMates = true,
         .findsAmmo = true,
         .isHunt = true,
         .hasFixedSpawns = true,
         .isOffered = true,
         .scores = ScoreTable::sides,
         .needs = {{"Respawn", 8}, {"RespWeapons", 40}}},
        {.type = GameType::escape,
         .controller = "EscapeController",
         .mode = GameMode::teams,
         .hasZombies = true,
         .sparesMates = true,
         .hasMonsters = true,
         .monstersReturn = true,
         .hasFixedSpawns = true,
         .isOffered = true,
         .scores = ScoreTable::sides,
         .needs = {{"RespWeapons", 20}}},
        {.type = GameType::shooter,
         .controller = "ShooterController",
         .entersAtOnce = true,
         .isDeathmatch = true,
         .isOffered = true,
         .scores = ScoreTable::players,
         .needs = {{"Respawn", 8}}},
        {.type = GameType::teams,
         .controller = "TeamShooterController",
         .mode = GameMode::teams,
         .choosesSides = true,
         .sparesMates = true,
         .scoresByKills = true,
         .hasFixedSpawns = true,
         .isOffered = true,
         .scores = ScoreTable::sides,
         .needs = bases},
        {.type = GameType::clanwar,
         .controller = "GTClanWar",
         .mode = GameMode::teams,
         .choosesSides = true,
         .keepsSides = true,
         .sparesMates = true,
         .scoresByKills = true,
         .hasFixedSpawns = true,
         .scores = ScoreTable::sides,
         .needs = bases},
        {.type = GameType::captureTheFlag,
         .controller = "CaptureTheFlagController",
         .mode = GameMode::teams,
         .choosesSides = true,
         .sparesMates = true,
         .hasFixedSpawns = true,
         .isOffered = true,
         .scores = ScoreTable::sides,
         .needs = basesAnd({{"Respawn", 8}, {"Flag", 2}})},
        {.type = GameType::dominating,
         .controller = "DominatingController",
         .mode = GameMode::teams,
         .choosesSides = true,
         .sparesMates = true,
         .hasFixedSpawns = true,
         .isOffered = true,
         .scores = ScoreTable::sides,
         .needs = basesAnd({{"DominatingPoint", 3}})},
        {.type = GameType::bomb,
         .controller = "BombController",
         .mode = GameMode::teams,
         .choosesSides = true,
         .sparesMates = true,
         .hasFixedSpawns = true,
         .isOffered = true,
         .scores = ScoreTable::sides,
         .needs = basesAnd({{"BombPlant", 2}})},
        {.type = GameType::tutorial,
         .controller = "TutorialRules",
         .mode = GameMode::cooperative,
         .entersAtOnce = true,
         .hasZombies = true,
         .scores = ScoreTable::players,
         .needs = {{"Respawn", 1}, {"RespWeapons", 10}}},
        {.type = GameType::survival,
         .controller = "Survival",
         .mode = GameMode::cooperative,
         .entersAtOnce = true,
         .hasMonsters = true,
         .isOffered = true,
         .scores = ScoreTable::players,
         .needs = {{"Respawn", 8}, {"RespMonsters", 8}}},
        {.type = GameType::mission,
         .mode = GameMode::cooperative,
         .entersAtOnce = true,
         .sparesMates = true,
         .freezesMates = false,
         .hasMonsters = true,
         .scores = ScoreTable::players},
    };
    return rows;
}

const GameTypeTraits& traitsOf(GameType type) {
    auto row = std::ranges::find(gameTypes(), type, &GameTypeTraits::type);
    return row == gameTypes().end() ? gameTypes().front() : *row;
}

const char* missionController(MissionType goal) {
    switch (goal) {
    case MissionType::killNMonsters: return "MissionKillNMonsters";
    case MissionType::holdNSeconds: return "MissionHoldNSecond";
    case MissionType::killNMonstersInMSeconds: return "MissionKillMonstersInTime";
    case MissionType::reachTheExitInTime: return "MissionExitInTime";
    default: return "MissionReachTheExit";
    }
}

}
