#pragma once

#include "game/progress/TaskDesc.h"

namespace tess {

class Json;

using TaskList = List<Asset<TaskDesc>>;

// All tasks, as the login reply or the profile lists them, and which of them are offered.
class TaskBox {
public:
    static inline TaskList tasks;
    static inline bool isValid = false;    // since a list was read
    static void invalidate() { isValid = false; }

    static void parse(const Json& list);    // throws when something is missing or malformed
    static void localParse();               // the profile's own list
    // The next task of each episode, and beside few of them one for the day.
    static TaskList selectTasks(DateTime now = TaskBox::now());
    static DateTime now();                                      // on the server's clock and calendar
    static DateTime nextDaily(DateTime now = TaskBox::now());    // when there will be another one for the day
    static constexpr double restHours = 8;                      // of a day's task that was done
    static void updateTask(int id, int score);

    static Asset<TaskDesc> FindTaskById(int id);    // the first one when none has that id
    static TaskList FindStory(int episode);
    static bool isMenuTask(TaskType type) { return type == TaskType::buyWeapon || type == TaskType::buyItem; }

    // "5;g3;1": whole numbers and texts, with empty values up to the sixth.
    static std::vector<Value> parseTaskParams(std::string_view text);
    static std::string EncodeProgress(const std::vector<Value>& values);
};

}
