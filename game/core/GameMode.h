#pragma once

#include "game/core/GameType.h"

namespace tess {

// Who plays against whom. It follows from the game type.
enum class GameMode { shooter = 0, cooperative = 1, teams = 2 };
inline EnumNames enumNames(GameMode) { return {{"shooter", 0}, {"cooperative", 1}, {"teams", 2}}; }

constexpr GameMode gameModeOf(GameType type) {
    switch (type) {
    case GameType::survival:
    case GameType::mission:
    case GameType::tutorial: return GameMode::cooperative;
    case GameType::teams:
    case GameType::dominating:
    case GameType::bomb:
    case GameType::clanwar:
    case GameType::hide:
    case GameType::escape: return GameMode::teams;
    default: return GameMode::shooter;    // capture the flag too
    }
}

// Team 0 are zombies there. Everywhere else they are people like all others.
constexpr bool hasZombies(GameType type) {
    return type == GameType::hide || type == GameType::tutorial || type == GameType::escape;
}

}
