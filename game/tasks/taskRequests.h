#pragma once

#include "game/progress/TaskDesc.h"

#include <functional>

// What the game server hears of tasks. It alone pays, and each of its answers says how a task stands.
namespace tess {

void tellTask(const Asset<TaskDesc>& task);                                          // what battles have added
void noteTask(const TaskDesc& task, const std::vector<Value>& progress);             // the same in the middle of one
int openRewards(const TaskDesc& task);                                               // of a day's task: a bit for each part
void claimParts(const Asset<TaskDesc>& task, int parts);
void claimStory(const Asset<TaskDesc>& task, std::function<void()> shown = {});      // after its rewards were seen
void finishBought(const Asset<TaskDesc>& task, int score, std::function<void()> paid);

}
