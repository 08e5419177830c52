#include "game/progress/MissionBox.h"

#include "engine/base/Json.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/numberWords.h"
#include "game/server/GameParamsScript.h"
#include "tests/scene/SceneTest.h"

using namespace tess;

namespace {

class MissionBoxTest : public SceneTest {
protected:
    MissionBoxTest() {
        object("Profile").add<GameParamsScript>().setEnabled(false);
        MissionBox::parse(Json::parse(R"([
            {"id": 11, "type": 1, "map_id": "Subway", "params": "20", "online": 0, "money": 205, "bonus": "w7;1;i5;3;2",
             "ico": "a/b", "mapname": "Out", "desc": "", "score": 4, "wave": null, "maxscore": 1000, "gold": "50"},
            {"id": 12, "type": 3, "map_id": "Ruins", "params": null, "online": 1, "money": 60, "bonus": null,
             "ico": "", "mapname": "Yard", "desc": "", "score": null, "wave": "1 2", "maxscore": 1000, "gold": 0},
            {"id": 13, "type": 6, "map_id": "Ruins", "params": "21;180", "online": 1, "money": 60, "bonus": "3;2",
             "ico": "", "mapname": "Clock", "desc": "", "score": null, "wave": null, "maxscore": 1000, "gold": 0}])"));
    }
};

}

TEST_F(MissionBoxTest, MissionsOpenOneAfterTheOther) {
    const MissionDesc& done = MissionBox::missions[0];
    EXPECT_EQ(done.bonus, (Bonuses{{{1, 7}, 1}, {{0, 5}, 3}})) << "half a reward is none";
    EXPECT_TRUE(done.offline);
    EXPECT_EQ(done.config, (List<int>{20, 0, 0, 0, 0, 0}));
    EXPECT_EQ(MissionBox::missions[1].wave, (List<int>{1, 2}));
    EXPECT_EQ(MissionBox::missions[2].bonus, (Bonuses{{{0, 3}, 2}}));

    for (int pass = 0; pass < 2; ++pass) {
        MissionBox::updateMissions();
        EXPECT_EQ(done.gold, 0);
        EXPECT_EQ(done.money, 20) << "a tenth for doing it again";
    }
    EXPECT_TRUE(done.enabled && MissionBox::missions[1].enabled && !MissionBox::missions[2].enabled);
    EXPECT_EQ(MissionBox::selectMissionId(), 1);
    EXPECT_EQ(MissionBox::selectMission(-1).id, 13);
    EXPECT_EQ(MissionBox::selectMission(3).id, 11);
    EXPECT_EQ(MissionBox::FindMissionById(99).id, 11);

    EXPECT_ANY_THROW(MissionBox::parse(Json::parse(R"([{"id": 14}])")));
    EXPECT_EQ(MissionBox::missions.size(), 3) << "a broken list changes nothing";

    MissionBox::updateMission(12, 1);
    MissionBox::updateMission(13, 1);
    MissionBox::updateMissions();
    EXPECT_TRUE(MissionBox::missions[2].enabled);
    EXPECT_EQ(MissionBox::selectMissionId(), 2) << "all done: the last one";
}

TEST_F(MissionBoxTest, AGoalIsTold) {
    LocalizeUtils::load(
        "key;text\nMissionType[6];{0} {1} in {2}\nmonstra;monstra\nmonsters;monsters\nminuty;minuty\nseconds;seconds\n");
    EXPECT_EQ(MissionBox::GetMissionDesc(MissionBox::missions[2]), "21 monstra in 3 minuty ");
    EXPECT_EQ(formatTime(60), "60 seconds ");
    EXPECT_EQ(formatTime(11), "11 seconds ");
}
