#pragma once

#include "game/progress/TaskDesc.h"

// Texts and signs of the goals of tasks.
namespace tess {

Name iconOf(TaskType type);
std::string textOf(const SubTaskDesc& part);                   // for example "Headshots"
std::string textOf(const TaskDesc& task);                      // the goal as a whole sentence
std::string shortTextOf(const TaskDesc& task, size_t part);    // a short form for the battle screen

}
