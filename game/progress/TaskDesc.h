#pragma once

#include "game/catalogue/TasksDesc.h"

namespace tess {

// A goal between battles that the player works on.
class TaskDesc : public Resource {
    RECORD(TaskDesc, Resource)

public:
    int id = 0;
    std::string title, ico;
    int score = 0;
    TaskType Type = TaskType::gainBonus;
};

}
