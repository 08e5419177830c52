/*
 * Picks the monsters of a siege from the table of kinds. selectMonsters makes the list of a wave,
 * nextMonster draws from it and lowers its counts, and both sums use these counts, so they shrink
 * as monsters are drawn. monsterOfHorde reads the table directly and changes nothing.
 */
#include "game/battle/waves.h"

#include "engine/base/Random.h"

#include <algorithm>
#include <cmath>

namespace tess {

namespace {

int wholeOf(float number) { return static_cast<int>(std::ceil(number - 1e-4f)); }

}

std::vector<MonsterWave> selectMonsters(const List<MonsterDesc>& kinds, int wave) {
    std::vector<MonsterWave> chosen;
    auto add = [&](size_t kind, int count) {
        if (count > 0) chosen.push_back({kinds[kind].name(), count, static_cast<int>(kind), kinds[kind].prop});
    };
    for (size_t i = 0; i < kinds.size(); ++i) {
        if (static_cast<size_t>(wave) < kinds[i].waveCount.size()) add(i, kinds[i].waveCount[static_cast<size_t>(wave)]);
    }
    for (size_t i = 0; chosen.empty() && i < kinds.size(); ++i) {
        if (kinds[i].wave > wave) continue;
        const float share = randomFloat(0.1f, std::max(kinds[i].prop, 0.1f));
        add(i, wholeOf(static_cast<float>(wave + 1) * share));
    }
    std::ranges::sort(chosen, std::greater(), &MonsterWave::prop);
    return chosen;
}

std::string nextMonster(std::vector<MonsterWave>& monsters) {
    std::string name = monsters.empty() ? "" : monsters.front().prefabName;
    for (MonsterWave& monster : monsters) {
        if (monster.cnt < 1) continue;
        name = monster.prefabName;
        if (monster.prop <= randomFloat(0, 1)) continue;
        --monster.cnt;
        break;
    }
    return name;
}

std::string monsterOfHorde(const List<MonsterDesc>& kinds, int wave) {
    std::string name;
    for (const MonsterDesc& kind : kinds) {
        // A wave below 0 reads the first count and one past the end the last: with 3 counts, wave
        // 7 reads index 2.
        const auto row = static_cast<size_t>(std::max(wave, 0));
        if (kind.waveCount.empty() || kind.waveCount[std::min(row, kind.waveCount.size() - 1)] <= 0) continue;
        name = kind.name();
        // Three fitting kinds have chances of 1/2, 1/4 and 1/4, since the last takes what remains.
        if (randomFloat(0, 1) < 0.5f) break;
    }
    return name;
}

int numMonsters(const std::vector<MonsterWave>& monsters) {
    int sum = 0;
    for (const MonsterWave& monster : monsters) sum += monster.cnt;
    return sum;
}

int mostMonsters(const std::vector<MonsterWave>& monsters) {
    int sum = 0;
    // Rounded up for each kind, so 1 monster still counts as 1, and 10 count as 7.
    for (const MonsterWave& monster : monsters) sum += wholeOf(static_cast<float>(monster.cnt) * 0.7f);
    return sum;
}

}
