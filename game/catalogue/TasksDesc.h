#pragma once

#include "engine/base/Type.h"

namespace tess {

class Texture;

enum class TaskType {
    gainBonus = 1,
    holdNSeconds = 2,
    killNMonsters = 3,
    killNPlayers = 4,
    killNMonstersInMSeconds = 6,
    buyWeapon = 7,
    buyItem = 8,
    daily3 = 10
};
inline EnumNames enumNames(TaskType) {
    return {{"gainBonus", 1}, {"holdNSeconds", 2}, {"killNMonsters", 3}, {"killNPlayers", 4}, {"killNMonstersInMSeconds", 6},
            {"buyWeapon", 7}, {"buyItem", 8},      {"daily3", 10}};
}

// A task for the time between battles. Its texts are lists whose parts are separated by ";".
class TasksDesc : public Resource {
    RECORD(TasksDesc, Resource)

public:
    int id = 0;
    std::string title;
    Asset<Texture> ico;
    int score = 0;
    std::string dt;
    int episode = 0;
    bool daily = false;
    TaskType Type = TaskType::gainBonus;
    std::string config, progress;
    int monay = 0, gold = 0;
    std::string bonus;    // the reward as codes and counts: "i1;2"
};

}
