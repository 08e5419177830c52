#include "engine/base/WallClock.h"
#include "tests/services/GameServerTest.h"

#include <set>

using namespace tess;

namespace {

// Tasks of the catalogue: 1 is the task of the day, "a10;b3:5;c2" for 200, 100 and 50 coins; 2 to 4 are a story.
class TasksTest : public GameServerTest {
protected:
    TasksTest() { login(ann); }
    Json tell(int score, const std::string& progress) {
        return Json::parse(send(ann, 301, {{"task", "1"}, {"score", std::to_string(score)}, {"progress", progress}}));
    }
    Json claim(int task, const std::string& progress = "") {
        return Json::parse(send(ann, 300, {{"task", std::to_string(task)}, {"score", "597"}, {"progress", progress}}));
    }
    // Of the day's task: what the next login tells of it.
    std::string daily() {
        const Json tasks = login(ann)["tss"];
        return tasks[0]["score"].text() + " " + tasks[0]["progress"].text();
    }
    int64_t money() { return login(ann)["r"][protocol::record::money].as<int64_t>(); }
    void report(int task, const std::string& progress) {
        send(ann, 301, {{"task", std::to_string(task)}, {"score", "0"}, {"progress", progress}});
    }
};

}

TEST_F(TasksTest, EachGoalOfADayIsPaidOnce) {
    const int64_t before = money();
    tell(0, "12;3;0;0");
    EXPECT_EQ(daily(), "0 12;3;0");
    EXPECT_EQ(tell(1, "12;3;0;0")["money"].as<int>(), 200);
    EXPECT_FALSE(tell(1, "12;3;0;0").has("money"));
    EXPECT_EQ(tell(3, "12;9;9;0")["score"].as<int>(), 1) << "what it wants to be paid for it has to tell before";
    EXPECT_EQ(money(), before + 200);
    EXPECT_EQ(tell(0, "99;99;99")["progress"].text(), "12;3;0") << "a game that has missed the payment";
    tell(1, "12;5;2;0");
    EXPECT_EQ(tell(7, "12;5;2;0")["money"].as<int>(), 150);
    EXPECT_EQ(money(), before + 350);
}

TEST_F(TasksTest, TheDaysTaskComesBackAfterMidnightAndARest) {
    constexpr int64_t day = 86400, hour = 3600;
    server.passTime(day - static_cast<int64_t>(utcSeconds()) % day + 23 * hour);    // it is eleven in the evening
    tell(0, "10;5;1");
    tell(3, "10;5;1");
    server.passTime(2 * hour);
    EXPECT_EQ(daily(), "3 10;5;1") << "what isn't done goes on over midnight";
    server.passTime(21 * hour);
    tell(3, "10;5;2");
    const int64_t paid = money();
    EXPECT_EQ(tell(7, "10;5;2")["money"].as<int>(), 50);
    server.passTime(8 * hour - 60);
    EXPECT_EQ(daily(), "7 10;5;2");
    server.passTime(hour);
    EXPECT_EQ(daily(), "0 0;0;0");
    EXPECT_FALSE(tell(7, "10;5;2").has("money")) << "yesterday's game asks again";
    EXPECT_EQ(money(), paid + 50);
}

TEST_F(TasksTest, TheDaysTaskComesBackWhenTheClockWasAhead) {
    constexpr int64_t month = 30 * 86400;
    server.passTime(month);
    tell(0, "10;5;2");
    tell(7, "10;5;2");
    EXPECT_EQ(daily(), "7 10;5;2");
    server.passTime(-month);
    EXPECT_EQ(daily(), "0 0;0;0");
}

TEST_F(TasksTest, EachDayHasOneTaskAndTheNextDayAnother) {
    constexpr int64_t day = 86400;
    std::set<std::string> chosen;
    for (int i = 0; i < 4; ++i) {
        const Json reply = login(ann);
        const std::string today = DateTime::utc(reply["t"].as<double>()).date().text();
        int ofToday = 0;
        for (const Json& task : reply["tss"]) {
            if (task["daily"].as<int>() != 1 || task["dt"].text() != today) continue;
            ++ofToday;
            chosen.insert(task["id"].text());
        }
        EXPECT_EQ(ofToday, 1);
        server.passTime(day);
    }
    EXPECT_EQ(chosen.size(), 4u);
}

TEST_F(TasksTest, AStoryIsPaidTaskByTask) {
    report(2, "4;0;0;0");
    EXPECT_EQ(claim(2)["score"].as<int>(), 0) << "4 of 5";
    report(3, "20;0;0;0");
    EXPECT_EQ(claim(3)["bonus"].text(), "") << "it isn't its turn";
    report(2, "5;0;0;0");
    const std::string before = state(ann);
    EXPECT_EQ(claim(2)["bonus"].text(), "i1;2;i9;1");
    EXPECT_NE(state(ann), before);
    const std::string after = state(ann);
    EXPECT_EQ(claim(2)["bonus"].text(), "");
    EXPECT_EQ(state(ann), after);
    EXPECT_EQ(claim(3)["bonus"].text(), "i4;1;i9;1");
}

TEST_F(TasksTest, TheServerKnowsItselfWhatWasBought) {
    for (int task : {2, 3, 11, 12, 13}) {    // those before it in the story
        report(task, "99;0;0;0");
        claim(task);
    }
    const auto finish = [&] { return Json::parse(send(ann, 300, {{"task", "4"}, {"score", "100"}}))["score"].as<int>(); };
    server.set(ann.uid, "w3", "0");
    server.set(ann.uid, "w12", "0");
    EXPECT_EQ(finish(), 0);
    server.set(ann.uid, "w3", "1");
    EXPECT_EQ(finish(), 100);
    EXPECT_EQ(login(ann)["owned"]["27"].text().substr(24, 1), "1") << "the prize of the story";
}
