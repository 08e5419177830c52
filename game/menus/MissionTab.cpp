#include "game/menus/MissionTab.h"

#include "engine/base/format.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/World.h"
#include "game/battle/BattleControllerScript.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/OnlineMenu.h"
#include "game/menus/rewards.h"
#include "game/net/OnlineManager.h"
#include "game/platform/IPlatform.h"
#include "game/progress/MissionBox.h"
#include "game/progress/ownedUpgrades.h"
#include "game/server/ServerScript.h"
#include "game/ui/ModalChild.h"
#include "game/ui/Tes2Menu.h"

#include <algorithm>

namespace tess {

namespace {

Asset<Texture> pictureOf(const MissionDesc& mission) {
    return Tess::SS->bundles.loadResource(mission.ico, Texture::staticType()).as<Texture>();
}

}

// Row

void MissionItem::describe(Describe<MissionItem>& item) {
    item.field("button", &MissionItem::button)
        .field("preview", &MissionItem::preview)
        .field("label", &MissionItem::label)
        .field("done", &MissionItem::done)
        .field("lock", &MissionItem::lock);
}

void MissionItem::show(const MissionDesc& mission) {
    label->setText(Localize::T(mission.title));
    preview->setTexture(pictureOf(mission));
    done->setActive(mission.score > 0);
    lock->setActive(!mission.enabled);
}

// Page

void MissionTab::describe(Describe<MissionTab>& tab) {
    tab.field("title", &MissionTab::title)
        .field("desc", &MissionTab::desc)
        .field("mission", &MissionTab::mission)
        .field("missionType", &MissionTab::missionType)
        .field("preview", &MissionTab::preview)
        .field("play", &MissionTab::play)
        .field("players", &MissionTab::players)
        .field("mlock", &MissionTab::mlock)
        .field("money1", &MissionTab::money1)
        .field("bonus", &MissionTab::bonus)
        .field("bonusTemplate", &MissionTab::bonusTemplate)
        .field("container", &MissionTab::container)
        .field("itemTemplate", &MissionTab::itemTemplate)
        .method("onLeft", &MissionTab::onLeft)
        .method("onRight", &MissionTab::onRight)
        .method("onItemClick", &MissionTab::onItemClick)
        .method("onUnlock", &MissionTab::onUnlock)
        .method("onPlay", &MissionTab::onPlay)
        .method("UnlockEvent", &MissionTab::UnlockEvent)
        .method("UpdateCounter", &MissionTab::UpdateCounter);
}

void MissionTab::start() { invokeRepeating("UpdateCounter", 0.1f, 0.5f); }

void MissionTab::enabled() {
    if (!Tess::SS) return;
    OnlineManager::instance()->Connect();    // the room list shows where others play
    Tess::SS->require("Missions", [tab = Ref(*this)] {
        if (tab) tab->showPictures();
    });
    MissionBox::updateMissions();
    showTiles();
    display(firstShown());
}

// Index of the mission shown first: one that others play now, else the next open one.
int MissionTab::firstShown() const {
    for (const RoomsInfo& room : OnlineMenu::selectRooms()) {
        const auto played = std::ranges::find_if(MissionBox::missions, [&](const MissionDesc& one) {
            return one.enabled && room.roomMapNumber == -MapId(one.id);
        });
        if (played != MissionBox::missions.end()) return static_cast<int>(played - MissionBox::missions.begin());
    }
    return MissionBox::selectMissionId();
}

void MissionTab::showTiles() {
    for (const Ref<MissionItem>& tile : tiles_) {
        if (tile) destroy(tile->object());
    }
    tiles_.clear();
    for (const MissionDesc& one : MissionBox::missions) {
        tiles_.push_back(copy(itemTemplate, container->object()).get<MissionItem>());
        tiles_.back()->show(one);
    }
}

void MissionTab::showPictures() {
    preview->setTexture(pictureOf(mi));
    for (size_t i = 0; i < tiles_.size(); ++i) tiles_[i]->show(MissionBox::missions[i]);
}

void MissionTab::display(int position) {
    const int count = static_cast<int>(MissionBox::missions.size());
    object().find("mission")->setActive(count > 0);
    if (count == 0) return;
    index = (position % count + count) % count;
    mi = MissionBox::selectMission(index);
    mlock->setActive(!mi.enabled);
    play->object().setActive(mi.enabled);
    title->setText(Localize::T(mi.title));
    desc->setText(Localize::T(mi.desc));
    mission->setText(MissionBox::GetMissionDesc(mi));
    missionType->setSprite("5_mis_" + std::to_string(static_cast<int>(mi.type)));
    preview->setTexture(pictureOf(mi));
    players->object().setActive(!mi.offline);
    money1->setText(inThousands(mi.money));
    showBonuses(mi.score > 0 ? Bonuses() : mi.bonus, bonus, bonusTemplate);
    tiles_[static_cast<size_t>(index)]->button->setValue(true);
    UpdateCounter();
}

void MissionTab::onItemClick() {
    const auto chosen = std::ranges::find_if(tiles_, [](const Ref<MissionItem>& tile) { return tile->button->value(); });
    if (const int place = static_cast<int>(chosen - tiles_.begin()); chosen != tiles_.end() && place != index)
        display(place);
}

void MissionTab::UpdateCounter() {
    int playing = 0;
    for (const RoomsInfo& room : OnlineMenu::selectRooms()) {
        if (room.roomMapNumber == -MapId(mi.id)) playing += room.players;
    }
    players->setValue(playing);
}

void MissionTab::onUnlock() {
    const Ref<UnlockMissionDialog> dialog = Tes2Menu::Find<UnlockMissionDialog>("dialog_unlock_mission");
    if (!dialog) return;
    dialog->itemCode = "m" + std::to_string(mi.id);
    dialog->object().setActive(true);
}

void MissionTab::UnlockEvent() {
    MissionBox::updateMissions();
    showTiles();
    display(index);
}

void MissionTab::onPlay() { OnlineManager::instance()->PlayMission(mi); }

// Unlocking a mission

void UnlockMissionDialog::describe(Describe<UnlockMissionDialog>& dialog) {
    dialog.field("label", &UnlockMissionDialog::label)
        .field("price", &UnlockMissionDialog::price)
        .field("needGold", &UnlockMissionDialog::needGold)
        .field("itemCode", &UnlockMissionDialog::itemCode)
        .method("onUnlock", &UnlockMissionDialog::onUnlock);
}

void UnlockMissionDialog::enabled() {
    label->setText(Localize::ms_unlock);
    price->setGold(true);
    price->setValue(needGold);
}

void UnlockMissionDialog::onUnlock() {
    if (!Tes2Menu::CanPay(needGold)) return;
    ItemUnlock::buy(itemCode, needGold, needGold);
    get<ModalChild>()->CloseOk();
}

// End of a mission

void EndMissionDialog::describe(Describe<EndMissionDialog>& dialog) {
    dialog.field("title", &EndMissionDialog::title)
        .field("money1", &EndMissionDialog::money1)
        .field("container", &EndMissionDialog::container)
        .field("itemTemplate", &EndMissionDialog::itemTemplate)
        .field("post", &EndMissionDialog::post)
        .method("Open", &EndMissionDialog::Open)
        .method("postAndExit", &EndMissionDialog::postAndExit)
        .method("exitDialog", &EndMissionDialog::exitDialog);
}

void EndMissionDialog::Open(int missionId, bool isDoubled, const Ref<Object>& next) {
    _missionId = missionId;
    next_ = next;
    const MissionDesc mission = MissionBox::FindMissionById(missionId);
    title->setText(Localize::T(mission.title));
    money1->setText(inThousands(mission.firstMoney * (isDoubled ? 2 : 1)));
    showBonuses(mission.bonus, container, itemTemplate);
    post->setActive(Tess::SN && Tess::SN->canPostOnWall());
}

void EndMissionDialog::postAndExit() {
    Tess::SN->PostMissionOnWall(_missionId);
    exitDialog();
}

void EndMissionDialog::exitDialog() {
    if (!next_) return Tess::BCS->ExitGame();
    object().setActive(false);
    next_->setActive(true);
}

// Goal in the battle's menu

void MissionPause::describe(Describe<MissionPause>& pause) { pause.field("mission", &MissionPause::mission); }

void MissionPause::enabled() {
    const int id = Tess::BCS ? Tess::OH->tempMap->missionId : 0;
    object().setActive(id != 0);
    if (id) mission->setText(MissionBox::GetMissionDesc(MissionBox::FindMissionById(id)));
}

}
