#pragma once

#include <cstddef>
#include <span>
#include <vector>

namespace tess {

class Random;
struct GameRules;

// How a round of the infection begins: its event, who turns into a zombie first, and what lies on the map.
namespace infection {

struct Event {
    int chance = 0;    // out of 100
    int people = 0;    // that it needs
};
// The row of the event; `roll` is 0 to 99. The server's chances and numbers of people come before those of the rows.
size_t chooseEvent(int roll, int people, std::span<const Event> events, const GameRules& server);

int firstZombies(int players, int playersPerZombie);

struct Human {
    float chance = 0;      // from its character and cards
    int spared = 0;        // rounds since it was a zombie
    bool isCopy = true;    // another client runs it
};
// So many of them by lot, fewer when there are no more. Whoever was spared for long is likelier.
std::vector<size_t> chooseZombies(std::span<const Human> people, int count, Random& random);

// Rows by lot, each as often as it is laid out. `most` has a number for each row; 0 switches it off.
std::vector<size_t> chooseWeapons(std::span<const int> most, Random& random);
std::vector<size_t> chooseAmmo(std::span<const int> most, Random& random);

}

}
