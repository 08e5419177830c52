#include "game/tasks/taskTexts.h"

#include "engine/base/format.h"
#include "game/core/Localize.h"
#include "game/core/numberWords.h"
#include "game/rules/DamageMessage.h"

namespace tess {

namespace {

std::string groupName(int group) { return Localize::T("ui_wp" + std::to_string(group)); }

std::string killsPlayers(const std::vector<Value>& config) {
    const std::string* group = config[1].find<std::string>();    // a group of weapons: "g3"
    const int weapon = config[1].as<int>(-1);
    const bool headshots = config[2].as<int>(0) >= 1;
    if (group) {
        const std::string name = Localize::T("ui_wp" + group->substr(1, 1));
        return formatText(Localize::DailyTask[headshots ? SubTaskDesc::killHeadBy : SubTaskDesc::killBy], name);
    }
    if (headshots) return formatText(Localize::DailyTask[SubTaskDesc::killHead], config[0].as<int>(0));
    if (weapon == WeaponType::Grenade) return Localize::DailyTask[SubTaskDesc::killGren];
    if (weapon >= 0)
        return formatText(Localize::DailyTask[SubTaskDesc::killBy], Localize::weaponNames[static_cast<size_t>(weapon)]);
    return formatText(Localize::TaskType[static_cast<size_t>(TaskType::killNPlayers)], config[0].as<int>(0));
}

// The same as an instruction, beside which the battle screen shows how many are left.
std::string killsToDo(const std::vector<Value>& config) {
    if (config[2].as<int>(0) >= 1) return Localize::T("Shoot players in the head");
    const std::string* group = config[1].find<std::string>();
    const int weapon = config[1].as<int>(-1);
    if (!group && weapon < 0) return Localize::T("Kill players");
    return formatText(Localize::T("Kill players ({0})"), group ? Localize::T("ui_wp" + group->substr(1, 1))
                                                               : Localize::weaponNames[static_cast<size_t>(weapon)]);
}

}

Name iconOf(TaskType type) {
    switch (type) {
    case TaskType::gainBonus: return "trophy";
    case TaskType::holdNSeconds: return "clock";
    case TaskType::killNMonsters:
    case TaskType::killNMonstersInMSeconds: return "claw";
    case TaskType::buyWeapon: return "assault_rifle";
    case TaskType::buyItem: return "medkit";
    default: return "skull";
    }
}

std::string textOf(const SubTaskDesc& part) {
    return formatText(Localize::DailyTask[static_cast<size_t>(part.type)], groupName(part.kind));
}

std::string textOf(const TaskDesc& task) {
    auto number = [&](size_t place) { return task.config.at(place).as<int>(0); };
    const std::string& pattern = Localize::TaskType[static_cast<size_t>(task.Type)];
    switch (task.Type) {
    case TaskType::gainBonus: return formatText(pattern, Localize::bonusName[static_cast<size_t>(number(1))]);
    case TaskType::holdNSeconds: return formatText(pattern, formatTime(number(1)));
    case TaskType::killNMonsters: {
        const int kind = task.config[1].as<int>(-1);
        const std::string name = kind < 0 ? "" : " - " + Localize::monsterName[static_cast<size_t>(kind)];
        return formatText(pattern, number(0), monsterWord(number(0)) + name);
    }
    case TaskType::killNPlayers: return killsPlayers(task.config);
    case TaskType::killNMonstersInMSeconds:
        return formatText(pattern, number(0), monsterWord(number(0)), formatTime(number(1)));
    case TaskType::buyWeapon: return formatText(pattern, Localize::weaponNames[static_cast<size_t>(number(0))]);
    case TaskType::buyItem:
        return formatText(pattern, number(2), wordFor(number(2), Localize::itema, Localize::itema, Localize::items),
                          Localize::gameItemsNames[static_cast<size_t>(number(0))]);
    default: return pattern;
    }
}

std::string shortTextOf(const TaskDesc& task, size_t part) {
    switch (task.Type) {
    case TaskType::daily3: return textOf(task.parts()[part]);
    case TaskType::gainBonus: return Localize::bonusName[static_cast<size_t>(task.config.at(1).as<int>(0))];
    case TaskType::holdNSeconds: return Localize::T("Stay alive");
    case TaskType::killNMonsters: return Localize::T("Kill monsters");
    case TaskType::killNPlayers: return killsToDo(task.config);
    default: return Localize::T(task.title);
    }
}

}
