#pragma once

#include "engine/base/List.h"

#include <map>
#include <optional>

namespace tess {

// Each client counts the points itself, and misses some while its line is silent. The other members tell their scores then. This
// class judges them, since a changed member may tell any number. Its answers are the points that the client has to add to its score.
class MissedPoints {
public:
    using Score = List<int>;                                      // the points of each side
    static Score between(const Score& own, const Score& told);    // what the own score lacks

    // Where nobody else can decide, the master tells a score, perhaps often. All his corrections together change no side by more
    // than `most`.
    Score byMaster(const Score& own, const Score& told, int most);

    // The client asks all members. Each answers with his score at the question's place in the room's order. `own` is the score
    // that this client has there.
    void ask(const Score& own);
    void hear(int member, const Score& told) { lacked_[member] = between(asked_, told); }
    Score byMembers(int others) const;    // once more than half of the other members have answered

    static std::optional<Score> ofMost(const std::vector<Score>& told);    // the one that more than half of them are

    void add(const Score& added);    // the own score has got these points

private:
    Score asked_ = Score(4),
          added_ = Score(4);         // the own score at the question, and the points that it has got since then
    std::map<int, Score> lacked_;    // at the question, by the member who says so
    Score corrected_ = Score(4);     // by the master
};

}
