/*
 * Numbers the kinds of game and of mission and pairs each number with its name. The game type
 * steers other code: gameModeOf and hasZombies choose by it, and BuiltInMap::supports uses its
 * number as a bit position.
 */
#pragma once

#include "engine/base/FieldType.h"

namespace tess {

// Room names and files contain these numbers, so they never change.
enum class GameType {
    none = 0,
    survival = 1,
    shooter = 2,
    // The gap before this number stays, because the later numbers are fixed. In gameTypesFlags
    // this type is the bit 1 << 4 = 16, so numbers above 31 would share bits with lower ones.
    teams = 4,
    mission = 5,
    captureTheFlag = 6,
    dominating = 7,
    bomb = 8,
    clanwar = 9,
    hide = 10,
    tutorial = 11,
    escape = 12
};
// The argument only selects the overload. The list repeats the enum by hand, so a new type needs
// an entry in both.
inline EnumNames enumNames(GameType) {
    return {{"none", 0},       {"survival", 1}, {"shooter", 2}, {"teams", 4}, {"mission", 5},   {"captureTheFlag", 6},
            {"dominating", 7}, {"bomb", 8},     {"clanwar", 9}, {"hide", 10}, {"tutorial", 11}, {"escape", 12}};
}

// These numbers are separate from those of GameType: survival is 8 here and 1 there.
enum class MissionType {
    none = 0,
    reachTheExit = 1,
    holdNSeconds = 2,
    killNMonsters = 3,
    findNitems = 4,
    findNitemsInMSeconds = 5,
    killNMonstersInMSeconds = 6,
    reachTheExitInTime = 7,
    survival = 8
};
inline EnumNames enumNames(MissionType) {
    return {{"none", 0},
            {"reachTheExit", 1},
            {"holdNSeconds", 2},
            {"killNMonsters", 3},
            {"findNitems", 4},
            {"findNitemsInMSeconds", 5},
            {"killNMonstersInMSeconds", 6},
            {"reachTheExitInTime", 7},
            {"survival", 8}};
}

}
