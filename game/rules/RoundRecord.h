#pragma once

#include <cstdint>

namespace tess {

// The achievements of an avatar in the battle, and in its current round.
struct RoundRecord {
    int Score = 0, frags = 0, deadTimes = 0, Likes = 0;
    int Infected = 0, infection = 0, KillZombi = 0, GiveDamage = 0;
    bool TeamWinner = false;
    bool DieInChest = false;     // has killed a player in a hiding place
    float SecondInChest = 0;     // seconds spent in hiding places
    int SourceTeam = 1;          // team at the start of the round
    bool caught = false;         // has died as a human
    bool alphaZombie = false;    // was one of the round's first zombies
    bool escaped = false;
};

// The end of a life.
struct Death {
    int killer = 0;
    bool headshot = false;
    int16_t weaponType = 0, damage = 0;
};

}
