#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <vector>

namespace tess {

class Random;
struct GameRules;

// The start of a round of the infection: its event, the first zombies, and the things on the map.
namespace infection {

struct Event {
    int chance = 0;    // in percent
    int people = 0;    // humans that the event needs
};
// Draws the row of the event; `roll` is 0 to 99. Chances and numbers of humans from the server replace those of the rows.
size_t chooseEvent(int roll, int people, std::span<const Event> events, const GameRules& server);

// The dice of a round, 0 to 99. `seed` is the relay's random number of the room. All members know it, so a changed master can't
// choose the event.
int rollOf(const std::string& room, int seed, int round);

int firstZombies(int players, int playersPerZombie);

struct Human {
    float chance = 0;      // percent, from character and cards
    int spared = 0;        // rounds since the avatar was a zombie
    bool isCopy = true;    // another client runs it
};
// Draws `count` humans, or all when there are fewer. A long time without being a zombie raises the chance.
std::vector<size_t> chooseZombies(std::span<const Human> people, int count, Random& random);

// Draws rows, each as often as it is laid out. `most` has a limit for each row; 0 switches the row off.
std::vector<size_t> chooseWeapons(std::span<const int> most, Random& random);
std::vector<size_t> chooseAmmo(std::span<const int> most, Random& random);

}

}
