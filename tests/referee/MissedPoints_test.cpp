#include "game/referee/MissedPoints.h"

#include <gtest/gtest.h>

using namespace tess;

namespace {

using Score = MissedPoints::Score;

constexpr int master = 1, bob = 2, cid = 3, most = 5;

class MissedPointsTest : public testing::Test {
protected:
    void add(const Score& points) {
        for (size_t side = 0; side < own.size(); ++side) own[side] += points[side];
        missed.add(points);
    }
    void correct(const Score& told) { add(missed.byMaster(own, told, most)); }
    void hear(int member, const Score& told, int others) {
        missed.hear(member, told);
        add(missed.byMembers(others));
    }
    void SetUp() override { missed.ask(own); }
    MissedPoints missed;
    Score own{10, 20, 0, 0};
};

}

TEST_F(MissedPointsTest, TheMasterCorrectsAFewPointsButNotAgainAndAgain) {
    correct({13, 20, 0, 0});
    EXPECT_EQ(own, (Score{13, 20, 0, 0}));
    correct({16, 20, 0, 0});
    EXPECT_EQ(own, (Score{13, 20, 0, 0})) << "six points in all";
    correct({15, 20, 0, 0});
    EXPECT_EQ(own, (Score{15, 20, 0, 0}));
}

TEST_F(MissedPointsTest, MostMembersAreBelievedAndNotOneAlone) {
    hear(master, {90, 20, 0, 0}, 3);
    EXPECT_EQ(own, (Score{10, 20, 0, 0}));
    hear(bob, {17, 24, 0, 0}, 3);
    hear(cid, {17, 25, 0, 0}, 3);
    EXPECT_EQ(own, (Score{17, 24, 0, 0}));
}

TEST_F(MissedPointsTest, ACorrectedPointIsNotAddedAgainWhenMembersLeave) {
    hear(bob, {14, 20, 0, 0}, 4);
    hear(cid, {14, 20, 0, 0}, 4);
    correct({14, 20, 0, 0});
    add(missed.byMembers(2));
    EXPECT_EQ(own, (Score{14, 20, 0, 0}));
}

TEST_F(MissedPointsTest, ANewcomerBetweenTwoWordsIsNeverAheadOfTheTruth) {
    own = {0, 0, 0, 0};
    missed.ask(own);
    add({99, 0, 0, 0});    // the first answer of the master
    hear(master, {99, 0, 0, 0}, 2);
    hear(bob, {12, 9, 0, 0}, 2);
    EXPECT_EQ(own, (Score{12, 0, 0, 0}));
}

TEST_F(MissedPointsTest, TheFinalScoreIsThatOfMostMembers) {
    EXPECT_EQ(MissedPoints::ofMost({{5, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 0}}), (Score{0, 0, 0, 0}));
    EXPECT_EQ(MissedPoints::ofMost({{5, 0, 0, 0}, {0, 0, 0, 0}}), std::nullopt);
}
