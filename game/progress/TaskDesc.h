#pragma once

#include "engine/base/WallClock.h"
#include "game/catalogue/TasksDesc.h"
#include "game/progress/Bonuses.h"

namespace tess {

// A part of the task of the day, with a reward of its own.
struct SubTaskDesc {
    enum Type { kill, killBy, killHead, killHeadBy, killGren };    // ways to kill players
    int type = kill;
    int kind = 0;    // the group of weapons that counts, for types that need one
    int target = 0;
    bool operator==(const SubTaskDesc&) const = default;
};

// A goal that the player works on in battles and between them. All users of a task share one record.
class TaskDesc : public Resource {
    RECORD(TaskDesc, Resource)

public:
    int id = 0;
    std::string title, ico;
    int score = 0;         // for the task of the day: one bit for each finished part
    DateTime dt;           // date of the last score, or the day for which the task was chosen; server time
    int episode = 0;       // episode of the story, 1 to 4
    bool daily = false;    // can be the task of the day
    TaskType Type = TaskType::gainBonus;
    std::vector<Value> config, progress;    // whole numbers and texts; their meaning depends on the type
    int gold = 0, money = 0;
    Bonuses bonus;

    static Asset<TaskDesc> of(const TasksDesc& record);    // a task without any progress

    static constexpr int partsOfADay = 3, allParts = (1 << partsOfADay) - 1;
    bool isCompleted() const { return Type == TaskType::daily3 ? (score & allParts) == allParts : score > 0; }

    List<SubTaskDesc> parts() const;    // for the task of the day
    List<int> goals() const;            // the value that each number of the progress has to reach
    int reached(size_t part) const;     // the progress that the server knows
    void add(size_t part, int count);
    bool isReached(size_t part) const { return reached(part) >= goals()[part]; }
    int openRewards() const;    // one bit for each part that is reached and not paid
    bool isPaid(size_t part) const { return Type == TaskType::daily3 ? score >> part & 1 : score > 0; }
};

}
