#pragma once

#include "engine/base/List.h"

#include <map>

namespace tess {

// Each client counts the points itself, and misses some while its line is silent. The other members tell their scores then. This
// class judges them, since a changed member may tell any number. Its answers are the points that the client has to add to its score.
class MissedPoints {
public:
    using Score = List<int>;                                      // the points of each side
    static Score between(const Score& own, const Score& told);    // what the own score lacks

    // The master tells a score, perhaps often. All his corrections together change no side by more than `most`.
    Score byMaster(const Score& own, const Score& told, int most);

    void hear(int member, const Score& own, const Score& told) { lacked_[member] = between(own, told); }
    // The answer that more than half of the other members give. `others` is the number of these members.
    Score byMembers(int others) const;

    void add(const Score& added);    // the own score has got these points

private:
    std::map<int, Score> lacked_;    // by the member who says so
    Score corrected_ = Score(4);     // by the master
};

}
