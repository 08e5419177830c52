#include "game/progress/TaskBox.h"

#include "engine/base/Json.h"

#include <gtest/gtest.h>

using namespace tess;

namespace {

const DateTime today(2024, 5, 10, 12);

Asset<TaskDesc> task(int id, int episode, int score, DateTime dt = {}) {
    auto task = make<TaskDesc>();
    task->id = id;
    task->episode = episode;
    task->daily = episode == 0;
    task->score = score;
    task->dt = dt;
    task->config = {1, 0, 0};
    return task;
}

std::string selected(DateTime now) {
    std::string ids;
    for (const Asset<TaskDesc>& task : TaskBox::selectTasks(now)) ids += std::to_string(task->id) + " ";
    return ids;
}

}

TEST(TaskBox, ReadsTheListOfTheLogin) {
    TaskBox::parse(Json::parse(R"([{"id": "2", "name": "", "ico": "x", "score": null, "dt": null, "grp_id": 1, "daily": 1,
        "type": 4, "params": "5;g3;0", "money": 0, "gold": 0, "bonus": "$;100;w5;1;i3;2;#"}])"));
    const TaskDesc& read = *TaskBox::tasks[0];
    EXPECT_EQ(read.title, "task_name[2]");
    EXPECT_EQ(read.config, (std::vector<Value>{5, "g3", 0, {}, {}, {}}));
    EXPECT_EQ(read.progress, std::vector<Value>(4, 0));
    EXPECT_EQ(read.bonus, (Bonuses{{{-1, 0}, 100}, {{1, 5}, 1}, {{0, 3}, 2}}));
    EXPECT_EQ(TaskBox::EncodeProgress(read.config), "5;g3;0;;;");
}

TEST(TaskBox, OffersTheStoryAndOneTaskADay) {
    const DateTime yesterday = today.plusDays(-1);
    TaskBox::tasks = {task(1, 1, 100), task(2, 1, 0), task(3, 3, 0), task(10, 0, 0, yesterday), task(11, 0, 0, yesterday)};
    const std::string first = selected(today);
    EXPECT_TRUE(first == "2 3 10 " || first == "2 3 11 ");
    for (int i = 0; i < 20; ++i) EXPECT_EQ(selected(today.plusHours(3)), first) << "the same all day";

    TaskBox::tasks = {task(2, 1, 0), task(10, 0, 1, today.date().plusHours(23)), task(11, 0, 0, yesterday)};
    EXPECT_EQ(selected(today.date().plusHours(23.5)), "2 ") << "done for today";
    EXPECT_EQ(selected(today.date().plusHours(30)), "2 11 ") << "the other one rests for eight hours";
    TaskBox::tasks = {task(10, 0, 1, today.date().plusHours(23))};
    EXPECT_EQ(selected(today.date().plusHours(32)), "10 ");
    EXPECT_EQ(TaskBox::tasks[0]->score, 0);

    TaskBox::tasks = {task(1, 1, 0), task(2, 2, 0), task(3, 3, 0), task(10, 0, 0)};
    EXPECT_EQ(selected(today), "1 2 3 ");
}

TEST(TaskBox, AnEarnedRewardOutlivesItsDay) {
    const Asset<TaskDesc> earned = task(11, 0, 0, today.plusDays(-1));
    earned->Type = TaskType::daily3;
    earned->config = {"a10", "a20", "a30"};
    earned->progress = {10, 0, 0};
    TaskBox::tasks = {earned, task(10, 0, 0, today)};
    EXPECT_EQ(selected(today), "11 ");
    TaskBox::updateTask(11, 1);
    EXPECT_EQ(selected(today), "10 ") << "taken";
    earned->score = 7;
    earned->dt = today;
    EXPECT_EQ(selected(today), "10 ") << "all of them taken";
}
