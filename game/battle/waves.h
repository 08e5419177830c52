#pragma once

#include "game/core/MapTable.h"

#include <vector>

// Which monsters a siege brings.
namespace tess {

// One kind in the running wave.
struct MonsterWave {
    std::string prefabName;    // of its template
    int cnt = 0;               // that are still to come
    int id = 0;                // its row in the table of kinds
    float prop = 0;            // how readily it comes, 0 to 1
};

// The kinds that come first stand first. Behind the end of the table all known kinds come, in any number.
std::vector<MonsterWave> selectMonsters(const List<MonsterDesc>& kinds, int wave);

// The next one of them; none when there are no kinds at all.
std::string nextMonster(std::vector<MonsterWave>& monsters);

// One for a horde, of the kinds that this wave has; the later ones of the table are rarer.
std::string monsterOfHorde(const List<MonsterDesc>& kinds, int wave);

// All of a wave for one player, and how many of them may be about at once.
int numMonsters(const std::vector<MonsterWave>& monsters);
int mostMonsters(const std::vector<MonsterWave>& monsters);

}
