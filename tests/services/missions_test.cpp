#include "tests/services/GameServerTest.h"

using namespace tess;

class MissionServerTest : public GameServerTest {
protected:
    Json win(int mission, int score = 5) {
        return Json::parse(send(ann, requests::endMission.number,
                                {{"score", std::to_string(score)}, {"mission", std::to_string(mission)}}));
    }
    std::string scores() {
        const Json reply = login(ann);
        std::string scores;
        for (const Json& mission : reply["mss"]) scores += mission["score"].text() + " ";
        return scores;
    }
};

TEST_F(MissionServerTest, AVictoryPaysOnceAndATenthFromThenOn) {
    login(ann);
    Json answer = win(11);
    EXPECT_TRUE(answer["firsttime"].as<bool>());
    EXPECT_EQ(answer["avail"][1].as<int>(), 550);
    EXPECT_EQ(login(ann)["chars"][0]["exp"].as<int>(), 100);
    EXPECT_TRUE(state(ann).starts_with("550 2;6;"));
    EXPECT_EQ(win(12)["avail"][1].as<int>(), 550) << "nobody wins two missions in a second";
    server.passTime(60);
    answer = win(11, 3);
    EXPECT_FALSE(answer["firsttime"].as<bool>());
    EXPECT_EQ(answer["score"].as<int>(), 5);
    EXPECT_TRUE(state(ann).starts_with("555 2;6;"));
    EXPECT_EQ(scores(), "5     ");
    EXPECT_EQ(send(ann, requests::endMission.number, {{"score", "5"}, {"mission", "99"}}), "error");
    EXPECT_FALSE(win(13)["firsttime"].as<bool>()) << "the mission before it isn't won";
    EXPECT_EQ(scores(), "5     ");
    for (int mission : {12, 13}) {
        server.passTime(60);
        EXPECT_TRUE(win(mission)["firsttime"].as<bool>()) << mission;
    }
}

TEST_F(MissionServerTest, AClockThatWasSetBackCostsNoVictory) {
    login(ann);
    EXPECT_TRUE(win(11)["firsttime"].as<bool>());
    server.passTime(-24 * 3600);
    login(ann);
    EXPECT_TRUE(win(12)["firsttime"].as<bool>());
}
