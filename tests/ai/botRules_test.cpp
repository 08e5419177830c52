#include "game/ai/botRules.h"

#include <gtest/gtest.h>

using namespace tess;
using namespace tess::bots;

namespace {

Other at(float distance) { return {.position = {0, 0, distance}}; }

}

TEST(BotRules, PreyIsTheNearestWhoCanBeHunted) {
    Other seen = at(30), here = at(40), mate = at(3), dead = at(4), hidden = at(5), trembling = at(6), far = at(60),
          panicking = at(60), chosen = at(13);
    seen.isSeen = here.runsHere = mate.isMate = dead.dead = hidden.hides = true;
    chosen.isChosen = true;
    trembling.hides = trembling.panics = panicking.panics = true;
    struct {
        std::vector<Other> others;
        std::optional<size_t> prey;
        const char* why;
    } cases[] = {
        {{}, {}, "nobody is there"},
        {{at(20), at(10), at(30)}, 1, "the nearest"},
        {{at(20), seen, at(10)}, 1, "whom it sees comes first"},
        {{at(20), here}, 1, "avatars of its own client are never farther than 16 m"},
        {{at(15), here}, 0, "others may be nearer still"},
        {{at(10), chosen}, 1, "a little farther than another, but already hunted"},
        {{at(5), chosen}, 0, "much farther than another"},
        {{mate, dead, hidden, at(30)}, 3, "mates, the dead and the hidden are left alone"},
        {{at(30), trembling}, 1, "panic betrays who hides"},
        {{far}, {}, "nobody hunts over more than 50 m"},
        {{panicking}, 0, "but panic is heard everywhere"},
        {{at(35), panicking}, 1, "and leads hunters past others"},
    };
    for (const auto& [others, prey, why] : cases) EXPECT_EQ(choosePrey({}, others), prey) << why;
}

TEST(BotRules, WhoIsHuntedFindsAPlaceThatNoHunterIsNear) {
    Random dice(1);
    const std::vector<Vector3> hunters{{0, 0, 8}};
    const std::vector<Vector3> places{{0, 0, 30}, {1, 0, 9}, {0, 0, 2}, {-14, 0, -12}};
    for (int i = 0; i < 20; ++i)
        EXPECT_EQ(chooseRefuge({}, hunters, places, dice), 3) << "not past him, not at his side, and not where it stands";
    EXPECT_EQ(chooseRefuge({}, hunters, std::span(places).first(3), dice), std::nullopt);
}

TEST(BotRules, PeopleFightWhileTheyCanAndRunWhenTheyCannot) {
    EXPECT_TRUE(isTimeToFlee(12, false, 1)) << "with nothing but a knife";
    EXPECT_TRUE(isTimeToFlee(2, true, 1)) << "at arm's length";
    EXPECT_TRUE(isTimeToFlee(8, true, 0.2f)) << "wounded";
    EXPECT_FALSE(isTimeToFlee(8, true, 1));

    const Fight armed{.hasPrey = true, .sees = true, .distance = 12, .isArmed = true, .isHunted = true};
    EXPECT_EQ(chooseMove(armed), Move::circle);
    Fight other = armed;
    other.flees = true;
    EXPECT_EQ(chooseMove(other), Move::flee);
    other.seesExit = true;
    EXPECT_EQ(chooseMove(other), Move::escape) << "whatever is behind it";
    other = armed;
    other.sees = false;
    EXPECT_EQ(chooseMove(other), Move::hide) << "nobody looks for zombies";
    other.seesGun = true;
    EXPECT_EQ(chooseMove(other), Move::fetchGun);
}

TEST(BotRules, AimComesCloserAndStaysHuman) {
    Random dice(1);
    Aim aim;
    const Vector3 target(0, 1, 10);
    aim.begin(target, 10, dice);
    float worst = 0, sum = 0;
    constexpr int frames = 600;
    for (int i = 0; i < frames; ++i) {
        const float error = glm::distance(aim.follow(target, 10, 1 / 60.f, dice), target);
        worst = std::max(worst, error);
        sum += error;
    }
    EXPECT_LT(worst, 2);
    EXPECT_GT(sum / frames, 0.1f) << "nobody's hand is that still";
    EXPECT_LT(sum / frames, 0.6f);
}
