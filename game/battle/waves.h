#pragma once

#include "game/core/MapTable.h"

#include <vector>

// The monsters of a siege's waves.
namespace tess {

// A kind of monster in the current wave.
struct MonsterWave {
    std::string prefabName;    // name of its template
    int cnt = 0;               // monsters that are still to come
    int id = 0;                // row in the table of kinds
    float prop = 0;            // chance to be chosen, 0 to 1
};

// The kinds of a wave; earlier kinds come first. After the last wave of the table, all known kinds come in any number.
std::vector<MonsterWave> selectMonsters(const List<MonsterDesc>& kinds, int wave);

// Takes the next monster; empty when there are no kinds.
std::string nextMonster(std::vector<MonsterWave>& monsters);

// A monster for a horde. Only kinds of this wave are chosen, and later rows of the table are rarer.
std::string monsterOfHorde(const List<MonsterDesc>& kinds, int wave);

// The number of all monsters of a wave for one player, and the most at the same time.
int numMonsters(const std::vector<MonsterWave>& monsters);
int mostMonsters(const std::vector<MonsterWave>& monsters);

}
