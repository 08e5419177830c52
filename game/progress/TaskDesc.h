#pragma once

#include "engine/base/WallClock.h"
#include "game/catalogue/TasksDesc.h"
#include "game/progress/Bonuses.h"

namespace tess {

// A part of a day's task, with a reward of its own.
struct SubTaskDesc {
    enum Type { kill, killBy, killHead, killHeadBy, killGren };    // how players are taken out
    int type = kill;
    int kind = 0;    // the group of weapons that counts, where one does
    int target = 0;
    bool operator==(const SubTaskDesc&) const = default;
};

// A goal that the player works on between battles and in them. All who show or count it share the one record.
class TaskDesc : public Resource {
    RECORD(TaskDesc, Resource)

public:
    int id = 0;
    std::string title, ico;
    int score = 0;         // of a day's task: a bit for each part that is done
    DateTime dt;           // of its last score, or of the day for which it was chosen, by the server's calendar
    int episode = 0;       // of the story, 1 to 4
    bool daily = false;    // one a day
    TaskType Type = TaskType::gainBonus;
    std::vector<Value> config, progress;    // whole numbers and texts, by type
    int gold = 0, money = 0;
    Bonuses bonus;

    static Asset<TaskDesc> of(const TasksDesc& record);    // nothing of it is done yet

    static constexpr int partsOfADay = 3, allParts = (1 << partsOfADay) - 1;
    bool isCompleted() const { return Type == TaskType::daily3 ? (score & allParts) == allParts : score > 0; }

    List<SubTaskDesc> parts() const;    // of a day's task
    List<int> goals() const;            // what each number of its progress has to reach
    int reached(size_t part) const;     // as the server knows it
    void add(size_t part, int count);
    bool isReached(size_t part) const { return reached(part) >= goals()[part]; }
    bool isPaid(size_t part) const { return Type == TaskType::daily3 ? score >> part & 1 : score > 0; }
};

}
