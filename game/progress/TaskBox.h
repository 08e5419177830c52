#pragma once

#include "game/progress/TaskDesc.h"

namespace tess {

class Json;

using TaskList = List<Asset<TaskDesc>>;

// All tasks, as the login reply or the profile lists them, and the selection that is offered to the player.
class TaskBox {
public:
    static inline TaskList tasks;
    static inline bool isValid = false;    // true after a list was read
    static void invalidate() { isValid = false; }

    static void parse(const Json& list);    // throws when the list is incomplete or malformed
    static void localParse();               // reads the list in the profile
    // The next task of each episode. If these are few, the task of the day is added.
    static TaskList selectTasks(DateTime now = TaskBox::now());
    static DateTime now();                                       // time and date of the server
    static DateTime nextDaily(DateTime now = TaskBox::now());    // when the next task of the day comes
    static constexpr double restHours = 8;                       // a finished task of the day isn't chosen again for so long
    static void updateTask(int id, int score);

    static Asset<TaskDesc> FindTaskById(int id);    // the first task when none has that id
    static TaskList FindStory(int episode);
    static bool isMenuTask(TaskType type) { return type == TaskType::buyWeapon || type == TaskType::buyItem; }

    // Reads "5;g3;1" as whole numbers and texts. A shorter text is filled up to six values with empty ones.
    static std::vector<Value> parseTaskParams(std::string_view text);
    static std::string EncodeProgress(const std::vector<Value>& values);
};

}
