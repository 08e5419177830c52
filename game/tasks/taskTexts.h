#pragma once

#include "game/progress/TaskDesc.h"

// Texts and signs of the goals of tasks.
namespace tess {

Name iconOf(TaskType type);
std::string textOf(const SubTaskDesc& part);                   // "Headshots"
std::string textOf(const TaskDesc& task);                      // the whole sentence
std::string shortTextOf(const TaskDesc& task, size_t part);    // for a line of the battle screen

}
