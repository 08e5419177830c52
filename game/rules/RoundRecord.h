#pragma once

namespace tess {

// What somebody has done in a battle, and in its running round.
struct RoundRecord {
    int Score = 0, frags = 0, deadTimes = 0, Likes = 0;
    int Infected = 0, infection = 0, KillZombi = 0, GiveDamage = 0;
    bool TeamWinner = false;
    bool DieInChest = false;     // has found somebody in a hiding place
    float SecondInChest = 0;     // hidden
    int SourceTeam = 1;          // at the start of the round
    bool caught = false;         // by a zombie
    bool alphaZombie = false;    // one of the first ones
    bool escaped = false;
};

}
