#include "tests/running/RunningGame.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(Town, TheHourOfTheDayChangesSkyAndStreet) {
    RunningGame game("samples/graphics");
    Picture day = game.picture();
    game.say("set Day:Environment.hour 23");
    Picture night = game.picture();
    auto brightness = [](const Picture& picture, int x, int y) {
        return picture.at(x, y).r + picture.at(x, y).g + picture.at(x, y).b;
    };
    for (auto [x, y] : {std::pair(330, 350), std::pair(300, 20)})
        EXPECT_GT(brightness(day, x, y), 1.4f * brightness(night, x, y));
    // A piece of a town of 6,400 columns is one draw for each side that shows.
    std::string stats = game.say("stats");
    EXPECT_LT(std::stoi(stats.substr(stats.find("draws=") + 6)), 150) << stats;
    EXPECT_EQ(game.quit(), 0);
}
