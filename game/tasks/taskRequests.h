#pragma once

#include "game/progress/TaskDesc.h"

#include <functional>

// Requests about tasks. Only the game server pays rewards, and each of its answers tells the progress of a task.
namespace tess {

void tellTask(const Asset<TaskDesc>& task);                                 // after a battle that has added progress
void noteTask(const TaskDesc& task, const std::vector<Value>& progress);    // during a long battle
void claimParts(const Asset<TaskDesc>& task, int parts);
void claimStory(const Asset<TaskDesc>& task,
                std::function<void()> shown = {});    // `shown` runs when the player has closed the gifts
void finishBought(const Asset<TaskDesc>& task, int score, std::function<void()> paid);

}
