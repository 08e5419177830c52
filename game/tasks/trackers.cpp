#include "game/tasks/trackers.h"

#include "game/ai/monsters/MonsterScript.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/tasks/TaskDoneDialog.h"
#include "game/ui/Tes2Menu.h"

namespace tess {

namespace {

constexpr int noGroup = -1;

int groupOf(int weapon) {
    const WeaponParamsObj* known = InventoryScript::findWeapon(weapon);
    return known ? static_cast<int>(known->weaponGroup) : noGroup;
}

bool counts(const SubTaskDesc& part, int weapon, bool headshot) {
    switch (part.type) {
    case SubTaskDesc::kill: return true;
    case SubTaskDesc::killBy: return groupOf(weapon) == part.kind;
    case SubTaskDesc::killHead: return headshot;
    case SubTaskDesc::killHeadBy: return headshot && groupOf(weapon) == part.kind;
    case SubTaskDesc::killGren: return weapon == WeaponType::Grenade;
    default: return false;
    }
}

}

void TaskKillNPlayers::describe(Describe<TaskKillNPlayers>&) {}

void TaskKillNPlayers::configure(const std::vector<Value>& config) {
    weaponId = weaponGroup = any;
    if (const std::string* group = config[1].find<std::string>())
        weaponGroup = group->at(1) - '0';
    else
        weaponId = config[1].as<int>(any);
    headshot = config[2].as<int>(0) == 1;
}

void TaskKillNPlayers::hasKilled(const Ref<PlayerScript>&, int weapon, bool isHeadshot) {
    if (headshot && !isHeadshot) return;
    if ((weaponId == any || weaponId == weapon) && (weaponGroup == any || weaponGroup == groupOf(weapon))) count(0);
}

void TaskDayli3::describe(Describe<TaskDayli3>&) {}

void TaskDayli3::configure(const std::vector<Value>&) { subtask = taskDesc->parts(); }

void TaskDayli3::hasKilled(const Ref<PlayerScript>&, int weapon, bool headshot) {
    for (size_t part = 0; part < subtask.size(); ++part) {
        if (counts(subtask[part], weapon, headshot)) count(part);
    }
}

void TaskKillNMonsters::describe(Describe<TaskKillNMonsters>&) {}

void TaskKillNMonsters::configure(const std::vector<Value>& config) { monsterType = config[1].as<int>(-1); }

void TaskKillNMonsters::hasKilledMonster(const Ref<Pawn>& killed) {
    const Ref<MonsterScript> monster = killed.as<MonsterScript>();
    if (monsterType < 0 || (monster && monster->monsterNum == monsterType)) count(0);
}

void TaskGainBonus::describe(Describe<TaskGainBonus>&) {}

void TaskGainBonus::configure(const std::vector<Value>& config) { bonus = config[1].as<int>(0); }

void TaskGainBonus::bonusEarned(int row) {
    if (row == bonus) count(0);
}

void TaskHoldNSecond::describe(Describe<TaskHoldNSecond>&) {}

void TaskHoldNSecond::play() {
    if (!Tess::BCS->ps || Tess::BCS->ps->dead || Tess::BCS->ps->isZombie()) return;
    aliveTime_ += frameTime();
    if (aliveTime_ < 1) return;
    count(0);
    aliveTime_ -= 1;
}

void TaskBuy::describe(Describe<TaskBuy>&) {}

void TaskBuy::configure(const std::vector<Value>& config) { number_ = config[0].as<int>(0); }

int TaskBuy::counted(size_t) const { return std::min(owned(static_cast<size_t>(number_)), taskDesc->goals()[0]); }

void TaskBuy::update() {
    if (completed || counted(0) < taskDesc->goals()[0] || ModalPanel::currentDialog()) return;
    Ref<TaskDoneDialog> dialog = Tes2Menu::Find<TaskDoneDialog>("dialog_task_done");
    if (!dialog) return;    // only the menu has this dialog, so the tracker waits
    Done();
    dialog->Open(taskDesc);
}

void TaskBuyWeapon::describe(Describe<TaskBuyWeapon>&) {}
int TaskBuyWeapon::owned(size_t number) const { return Tess::GPS->inventarWeapons[number] > 0 ? 1 : 0; }

void TaskBuyItem::describe(Describe<TaskBuyItem>&) {}
int TaskBuyItem::owned(size_t number) const { return Tess::GPS->inventarItems[number]; }

}
