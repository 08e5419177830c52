/*
 * Fills three dialogs from Tess::SN, the running platform, and passes the player's clicks back to
 * it. The mission dialog marks the missions that are done, polls the platform's flags in update(),
 * and lets the player ask the server for the reward once all are done; money and things are added
 * only after the answer. The rating dialog reports its opening, its answer or a closing without
 * one as numbers. The profile copies its data once, when it is enabled.
 */
#include "game/people/platformDialogs.h"

#include "engine/base/Settings.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/core/TryConvert.h"
#include "game/platform/IPlatform.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/ItemDescIcon.h"
#include "game/ui/ModalChild.h"

#include <algorithm>

namespace tess {

void ViralDialog::describe(Describe<ViralDialog>& dialog) {
    dialog.field("missions", &ViralDialog::missions)
        .field("money1", &ViralDialog::money1)
        .field("items", &ViralDialog::items)
        .field("itemTemplate", &ViralDialog::itemTemplate)
        .field("collect", &ViralDialog::collect)
        .method("onMissionClick", &ViralDialog::onMissionClick)
        .method("onPostClick", &ViralDialog::onPostClick)
        .method("OnViralMissionDone", &ViralDialog::OnViralMissionDone);
}

// Networks have different numbers of missions, so the remaining rows are hidden.
void ViralDialog::enabled() {
    if (!Tess::SN) return;
    Tess::SS->require("Assets2");
    // showState below reads _missions, so the list must be filled first.
    _missions = Tess::SN->getMissions();
    for (size_t i = 0; i < missions.size(); ++i) {
        missions[i]->setActive(i < _missions.size());
        if (i < _missions.size()) missions[i]->getBelow<Label>(true)->setText(_missions[i].name);
    }
    showState();

    const SocialQuest& quest = Tess::SN->socialQuest;
    money1->setText(quest.money);
    // The dialog can be enabled again, so the icons of the last time go first; otherwise the bonus
    // would be listed twice.
    for (const Ref<Object>& icon : items->items()) destroy(icon);
    for (const auto& [item, count] : quest.bonus) {
        const Ref<ItemDescIcon> icon = copy(itemTemplate, items->object()).get<ItemDescIcon>();
        icon->setFi({InventarType::items, item});
        icon->setCount(count);
    }
}

// Bit i stands for row i, counted from 0: with missions 0 and 2 done the result is 1 | 4 = 5.
uint32_t ViralDialog::doneMissions() const {
    uint32_t done = 0;
    for (int i = 0; i < std::ssize(_missions); ++i) done |= uint32_t(Tess::SN->isMissionDone(i)) << i;
    return done;
}

void ViralDialog::showState() {
    shown_ = doneMissions();
    for (size_t i = 0; i < missions.size(); ++i) {
        const Ref<Object> mark = missions[i]->find("done");
        if (mark) mark->setActive(shown_ >> i & 1);
    }
    // Four missions give 16 - 1 = 15, so shown_ = 5 keeps the button off. With no missions both
    // sides would be 0 and equal, hence the check for an empty list.
    const uint32_t all = (uint32_t(1) << _missions.size()) - 1;
    collect->setEnabled(!_missions.empty() && shown_ == all && !Tess::SN->isQuestDone());
}

// Missions are done outside the game, on the pages of the network, while the dialog is open.
void ViralDialog::update() {
    if (Tess::SN && doneMissions() != shown_) showState();
}

void ViralDialog::OnViralMissionDone(int) { showState(); }

void ViralDialog::onMissionClick() {
    // The clicked button lies somewhere below its row, which gives the index; the platform gets
    // the mission's own id, not this index.
    for (size_t i = 0; i < std::min(missions.size(), _missions.size()); ++i) {
        if (Button::current && Button::current->object().isBelow(*missions[i]))
            return Tess::SN->gotoMission(_missions[i].id);
    }
}

void ViralDialog::onPostClick() {
    TakeBonus();
    get<ModalChild>()->CloseOk();
}

void ViralDialog::TakeBonus() { Tess::SS->Request(requests::takeSocialReward(), {*this, &ViralDialog::OnTakeBonus}); }

void ViralDialog::OnTakeBonus(const std::string& answer) {
    // After another answer the money, the things and the quest's flag stay as they are.
    if (answer != "ok") return;
    const SocialQuest& quest = Tess::SN->socialQuest;
    Tess::SN->QuestDone();
    Tess::GPS->playerMoney += TryConvert::ToInt(quest.money);
    for (const auto& [item, count] : quest.bonus) Tess::IS->GiveItem({InventarType::items, item}, count);
    Tess::SendSceneMessage("ItemsCubesUpdate");
}

namespace {

// The statistics get all four numbers, the setting only 0 or 1.
enum RateEvent { closed = -2, opened = -1, no = 0, yes = 1 };

}

void RateappDialog::describe(Describe<RateappDialog>& dialog) {
    dialog.field("YESbutton", &RateappDialog::YESbutton)
        .field("NObutton", &RateappDialog::NObutton)
        .method("onRateClick", &RateappDialog::onRateClick);
}

void RateappDialog::enabled() {
    _rateClick = false;
    TessAnalytics::SendStat("rateapp", opened);
}

void RateappDialog::onRateClick() {
    // Must come before CloseOk: with the flag still false, disabled() would report a closing
    // without an answer.
    _rateClick = true;
    const int answer = Button::current == YESbutton ? yes : no;
    TessAnalytics::SendStat("rateapp", answer);
    settings().set("rateapp", answer);
    if (answer == yes && Tess::SN) Tess::SN->ShowRateApp();
    get<ModalChild>()->CloseOk();
}

void RateappDialog::disabled() {
    if (!_rateClick) TessAnalytics::SendStat("rateapp", closed);
}

void ProfileInfo::describe(Describe<ProfileInfo>& info) {
    info.field("tx", &ProfileInfo::tx).field("name", &ProfileInfo::name).field("uid", &ProfileInfo::uid);
}

void ProfileInfo::enabled() {
    if (!Tess::SN || !Tess::GPS) return;
    uid->setText(Tess::SN->playerUID);
    name->setText(Tess::GPS->playerName);
    // Without playerInfo the image keeps its present texture.
    if (Tess::SN->playerInfo) tx->setTexture(Tess::SN->playerInfo->tx);
}

}
