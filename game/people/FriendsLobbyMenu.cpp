#include "game/people/FriendsLobbyMenu.h"

#include "engine/base/Clock.h"
#include "engine/base/format.h"
#include "engine/graphics/TextLayout.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/NewServerDialog.h"
#include "game/net/OnlineManager.h"
#include "game/net/matchmaking.h"
#include "game/people/FriendsDialog.h"
#include "game/server/GameParamsScript.h"
#include "game/ui/IndexItem.h"
#include "game/ui/Tes2UI.h"

#include <algorithm>

namespace tess {

namespace {

constexpr float findEvery = 2;    // seconds between two searches while the player types
constexpr float lookEvery = 3;    // seconds between two requests for the friends' rooms

std::string titleOf(const RoomsInfo& room) {
    if (const std::string name = calledRoom(room.name); !name.empty()) return name;
    const auto& maps = Tess::OH->mapTable.maps;
    if (room.roomMapNumber == noMapYet || maps.empty()) return Localize::onl_unknown_map;
    const auto last = static_cast<MapId>(maps.size()) - 1;
    return Localize::buildinMapName[static_cast<size_t>(std::clamp<MapId>(room.roomMapNumber, 0, last))];
}

std::string places(const RoomsInfo& room) { return std::to_string(room.players) + "/" + std::to_string(room.maxPlayers); }

}

void RoomButton::describe(Describe<RoomButton>& button) {
    button.field("who", &RoomButton::who).method("onItemClick", &RoomButton::onItemClick);
}

void RoomButton::onItemClick() { object().getInParents<FriendsLobbyMenu>()->onItemClick(get<RoomItem>()->room); }

void FriendsLobbyMenu::describe(Describe<FriendsLobbyMenu>& menu) {
    menu.field("container", &FriendsLobbyMenu::container)
        .field("itemTemplate", &FriendsLobbyMenu::itemTemplate)
        .field("modeSprites", &FriendsLobbyMenu::modeSprites)
        .field("modes", &FriendsLobbyMenu::modes)
        .field("modeLock", &FriendsLobbyMenu::modeLock)
        .field("needLevelMode", &FriendsLobbyMenu::needLevelMode)
        .field("friendsInGame", &FriendsLobbyMenu::friendsInGame)
        .field("notFound", &FriendsLobbyMenu::notFound)
        .field("buttonAddFriends", &FriendsLobbyMenu::buttonAddFriends)
        .field("findLabel", &FriendsLobbyMenu::findLabel)
        .field("fullUpdateDelay", &FriendsLobbyMenu::fullUpdateDelay)
        .method("onFind", &FriendsLobbyMenu::onFind)
        .method("onFindFrinds", &FriendsLobbyMenu::onFindFrinds)
        .method("onFriends", &FriendsLobbyMenu::onFriends)
        .method("onCreateServer", &FriendsLobbyMenu::onCreateServer)
        .method("onCreateSquad", &FriendsLobbyMenu::onCreateSquad)
        .method("onGameTypeClick", &FriendsLobbyMenu::onGameTypeClick)
        .method("onMatchMake", &FriendsLobbyMenu::onMatchMake)
        .method("FrindProfilesUpdate", &FriendsLobbyMenu::FrindProfilesUpdate);
}

void FriendsLobbyMenu::created() { realtime().listeners.add(*this); }
void FriendsLobbyMenu::destroyed() { realtime().listeners.remove(*this); }

void FriendsLobbyMenu::start() {
    for (const Ref<Toggle>& mode : modes) {
        const int type = mode->get<IndexItem>()->index;
        if (type > 0) mode->object().getBelow<Label>(true)->setText(Localize::gameTypeStr[static_cast<size_t>(type)]);
        mode->onChange.addOnce(Delegate(*this, "onGameTypeClick"));
    }
}

void FriendsLobbyMenu::enabled() {
    OnlineManager::instance()->Connect();
    Tess::OH->UpdateFriendList();
    nextLook_ = 0;
    valid_ = false;
}

// A new friend may already be in a room.
void FriendsLobbyMenu::FrindProfilesUpdate() {
    nextLook_ = 0;
    valid_ = false;
}

void FriendsLobbyMenu::update() {
    if (gameTime() > nextLook_) {
        nextLook_ = gameTime() + lookEvery;
        OnlineManager::instance()->stayConnected();
        OnlineManager::instance()->FindFriends();
    }
    if (findLabel->value() != findRoomName_ && gameTime() > nextFindUpdate_) onFind();
    if (!valid_) Invalidate();
}

void FriendsLobbyMenu::onGameTypeClick() {
    const auto chosen = std::ranges::find(modes, Toggle::current);
    if (chosen == modes.end() || !(*chosen)->value()) return;
    currentMode = (*chosen)->get<IndexItem>()->index;
    const bool isLocked = !CanPlayMode(currentMode);
    modeLock->object().parent()->setActive(isLocked);
    if (isLocked) modeLock->setText(formatText(Localize::mode_lock, needLevelMode[currentMode] + 1));
    container->get<ScrollView>()->reset();
    Invalidate();
}

bool FriendsLobbyMenu::CanPlayMode(int gameType) const {
    return gameType < 0 || gameType >= std::ssize(needLevelMode) || Tess::GPS->playerLevel >= needLevelMode[gameType];
}

void FriendsLobbyMenu::onMatchMake() { OnlineManager::instance()->QuickPlay(); }

void FriendsLobbyMenu::onFind() {
    findRoomName_ = findLabel->value();
    nextFindUpdate_ = gameTime() + findEvery;
    Invalidate();
}

void FriendsLobbyMenu::onFindFrinds() {
    if (Ref<FriendsDialog> dialog = Tes2UI::FindAndOpenDialog<FriendsDialog>("dialog_friends"))
        dialog->OpenTab(FriendsDialog::addTab);
}

void FriendsLobbyMenu::onFriends() {
    if (!hasAny(FriendRecord::asks) && !hasAny(FriendRecord::isFriend)) return onFindFrinds();
    if (Ref<FriendsDialog> dialog = Tes2UI::FindAndOpenDialog<FriendsDialog>("dialog_friends"))
        dialog->OpenTab(hasAny(FriendRecord::asks) ? FriendsDialog::questionsTab : FriendsDialog::friendsTab);
}

void FriendsLobbyMenu::onItemClick(const RoomsInfo& room) {
    if (room.players >= room.maxPlayers) return;
    if (!room.needsPassword())
        OnlineManager::instance()->joinRoom(room);
    else
        OnlineManager::instance()->ShowPasswordRequest(room);
}

void FriendsLobbyMenu::onCreateServer() {
    Ref<NewServerDialog> dialog = Tes2UI::FindAndOpenDialog<NewServerDialog>("dialog_create_friends");
    if (!dialog) return;
    dialog->cb = [dialog] {
        OnlineManager::instance()->createPrivate(Tess::GPS->playerName, static_cast<int>(dialog->getGameType()),
                                                 static_cast<int>(dialog->getMapId()), dialog->getPWD(),
                                                 dialog->isSpectator());
    };
}

void FriendsLobbyMenu::onCreateSquad() { OnlineManager::instance()->createSquad(Tess::GPS->playerName); }

List<RoomsInfo> FriendsLobbyMenu::selectRoomsFriends() const {
    List<RoomsInfo> chosen;
    for (const RoomsInfo& room : OnlineManager::instance()->rooms) {
        const bool fits = findRoomName_.empty() ? room.gameWithFriends : room.name.find(findRoomName_) != std::string::npos;
        if (fits) chosen.push_back(room);
    }
    std::ranges::sort(chosen, std::greater(), &RoomsInfo::players);
    return chosen;
}

// New rooms wait for the next full update, so that no row moves under a finger.
void FriendsLobbyMenu::roomListUpdated() {
    if (gameTime() > fullUpdate_) {
        fullUpdate_ = gameTime() + fullUpdateDelay;
        valid_ = false;
        return;
    }
    for (const RoomsInfo& room : selectRoomsFriends()) {
        const auto row = hash_.find(room.name);
        if (row == hash_.end() || !row->second) continue;
        row->second->room = room;
        row->second->nnplayers->setText(places(room));
    }
}

void FriendsLobbyMenu::show(RoomItem& row, const RoomsInfo& room) const {
    row.room = room;
    row.title->setText(titleOf(room));
    row.nnplayers->setText(places(room));
    if (room.gameType < modeSprites.size()) row.mode->setSprite(modeSprites[room.gameType]);
    std::string names = battleOf(room);
    for (int id : room.friendsIds) {
        if (Asset<FriendRecord> one = Tess::OH->FriendID(id)) names += ". " + strip(one->name);
    }
    row.get<RoomButton>()->who->setText(names);
}

void FriendsLobbyMenu::Invalidate() {
    valid_ = true;
    const List<RoomsInfo> rooms = selectRoomsFriends();
    const bool hasFriends = hasAny(FriendRecord::isFriend), searches = !findRoomName_.empty();
    container->object().setActive(!rooms.empty());    // an empty list would cover the text and the button
    friendsInGame->object().setActive(!searches && rooms.empty());
    friendsInGame->setText(Localize::T(hasFriends ? "ui_friendsnoingame" : "ui_friendsnohave"));
    notFound->object().setActive(searches && rooms.empty() && realtime().connected());
    for (const Ref<Toggle>& mode : modes) {
        if (mode->get<IndexItem>()->index <= 0) mode->object().setActive(hasFriends);
    }
    buttonAddFriends->setActive(!searches && !hasFriends);

    std::map<std::string, Ref<RoomItem>> former = std::exchange(hash_, {});
    for (size_t i = 0; i < std::min(rooms.size(), mostRows); ++i) {
        Ref<RoomItem>& row = hash_[rooms[i].name];
        if (const auto known = former.extract(rooms[i].name)) row = known.mapped();
        const bool isNew = !row;
        if (isNew) row = copy(itemTemplate, container->object()).get<RoomItem>();
        show(*row, rooms[i]);
        row->object().setName(formatNumber(static_cast<int>(i), "D6"));
    }
    for (const auto& [name, row] : former) {
        if (row) destroy(row->owner());
    }
}

}
