#pragma once

#include "engine/base/WallClock.h"
#include "game/catalogue/TasksDesc.h"
#include "game/progress/Bonuses.h"

namespace tess {

// A goal that the player works on between battles and in them. All who show or count it share the one record.
class TaskDesc : public Resource {
    RECORD(TaskDesc, Resource)

public:
    int id = 0;
    std::string title, ico;
    int score = 0;         // of a day's task: a bit for each part that is done
    DateTime dt;           // of its last score, or of the day for which it was chosen
    int episode = 0;       // of the story, 1 to 4
    bool daily = false;    // one a day
    TaskType Type = TaskType::gainBonus;
    std::vector<Value> config, progress;    // whole numbers and texts, by type
    int gold = 0, money = 0;
    Bonuses bonus;

    bool isCompleted() const { return Type == TaskType::daily3 ? (score & 7) == 7 : score > 0; }
};

}
