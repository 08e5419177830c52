#include "game/battle/infection.h"

#include "engine/base/Random.h"
#include "game/server/GameRules.h"

#include <algorithm>
#include <cstdint>

namespace tess::infection {

namespace {

constexpr int weaponsOfRound = 35, boxesOfRound = 65;

// copies(maxCount, missing) returns how many of a drawn row to lay out.
template<class Copies>
std::vector<size_t> layOut(std::span<const int> most, int wanted, Random& random, Copies copies) {
    std::vector<size_t> rows, chosen;
    for (size_t i = 0; i < most.size(); ++i) {
        if (most[i] != 0) rows.push_back(i);
    }
    while (!rows.empty() && wanted > 0) {
        const auto drawn = rows.begin() + random.whole(0, static_cast<int>(rows.size()));
        const int count = copies(most[*drawn], wanted);
        chosen.insert(chosen.end(), static_cast<size_t>(count), *drawn);
        wanted -= count;
        rows.erase(drawn);
    }
    return chosen;
}

}

size_t chooseEvent(int roll, int people, std::span<const Event> events, const GameRules& server) {
    const auto& chances = server.chancToEvent;
    const bool serverDecides = !chances.empty() && chances[0] > 0;
    int sum = 0;
    for (size_t i = 0; i < events.size(); ++i) {
        if (serverDecides && i < chances.size()) sum += chances[i];
        const int threshold = serverDecides ? sum : events[i].chance + (i > 0 ? events[i - 1].chance : 0);
        int needed = events[i].people;
        if (i > 0 && i <= server.maxCountPlayerToEvent.size() && server.maxCountPlayerToEvent[i - 1] > 0)
            needed = server.maxCountPlayerToEvent[i - 1];
        if (threshold >= roll && people >= needed) return i;
    }
    return 0;
}

int rollOf(const std::string& room, int seed, int round) {
    uint32_t mixed = static_cast<uint32_t>(seed) * 31 + static_cast<uint32_t>(round);
    for (const char letter : room + "dice") mixed = (mixed ^ (mixed >> 15) ^ static_cast<uint8_t>(letter)) * 0x2c1b3c6dU;
    return static_cast<int>((mixed >> 8) % 100);
}

int firstZombies(int players, int playersPerZombie) { return std::max(1, players / std::max(1, playersPerZombie)); }

std::vector<size_t> chooseZombies(std::span<const Human> people, int count, Random& random) {
    int least = 0, most = 0;
    for (const Human& human : people) {
        if (!human.isCopy) continue;
        const int weight = static_cast<int>(human.chance) + human.spared;
        most = std::max(most, weight);
        if (least == 0 || weight < least) least = weight;
    }

    std::vector<size_t> chosen;
    auto choose = [&](float threshold) {
        std::vector<size_t> likely;
        for (size_t i = 0; i < people.size(); ++i) {
            const bool isLikely = people[i].chance + static_cast<float>(people[i].spared) >= threshold;
            if (isLikely && std::ranges::find(chosen, i) == chosen.end()) likely.push_back(i);
        }
        if (!likely.empty()) chosen.push_back(likely[static_cast<size_t>(random.whole(0, static_cast<int>(likely.size())))]);
    };
    constexpr int tries = 20;
    const auto wanted = static_cast<size_t>(std::max(0, count));
    for (int i = 0; i < tries && chosen.size() < wanted; ++i)
        choose(random.between(static_cast<float>(least), static_cast<float>(most)));
    if (chosen.size() < wanted) choose(0);
    return chosen;
}

std::vector<size_t> chooseWeapons(std::span<const int> most, Random& random) {
    return layOut(most, weaponsOfRound, random,
                  [&](int mostOfRow, int missing) { return random.whole(1, std::min(mostOfRow, missing)); });
}

std::vector<size_t> chooseAmmo(std::span<const int> most, Random& random) {
    return layOut(most, boxesOfRound, random, [&](int, int) { return random.whole(5, 10); });
}

}
