#include "game/net/OnlineManager.h"

#include "engine/base/Log.h"
#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/net/matchmaking.h"
#include "game/net/playerProperties.h"
#include "game/net/tellWhy.h"
#include "game/platform/IPlatform.h"
#include "game/ui/LineNotice.h"

// The connection and the room list.
namespace tess {

namespace {

constexpr int friendsEvery = 5000;    // milliseconds

std::vector<int> friendIds() {
    std::vector<int> ids;
    if (!Tess::OH) return ids;
    for (const Asset<FriendRecord>& record : Tess::OH->friends) {
        if (record->relation == FriendRecord::isFriend) ids.push_back(record->id);
    }
    return ids;
}

}

void OnlineManager::describe(Describe<OnlineManager>& manager) {
    manager.field("newGamePlayersMax", &OnlineManager::newGamePlayersMax)
        .field("popup", &OnlineManager::popup)
        .field("friendTemplate", &OnlineManager::friendTemplate)
        .field("rooms", &OnlineManager::rooms)
        .method("Connect", &OnlineManager::Connect)
        .method("EndAllActivity", &OnlineManager::EndAllActivity)
        .method("ChooseRegion", &OnlineManager::ChooseRegion)
        .method("createPrivate", &OnlineManager::createPrivate)
        .method("createSquad", &OnlineManager::createSquad)
        .method("joinRoom",
                static_cast<void (OnlineManager::*)(const std::string&, const std::string&)>(&OnlineManager::joinRoom))
        .method("QuickPlay", &OnlineManager::QuickPlay)
        .method("QuickPlayType", &OnlineManager::QuickPlayType)
        .method("CMD_map", &OnlineManager::CMD_map)
        .method("CMD_online", &OnlineManager::CMD_online);
}

Ref<OnlineManager> OnlineManager::instance() {
    if (!_instance) _instance = world().first<OnlineManager>();
    return _instance;
}

// Listens to the realtime service from its creation on, since a click may come before its first frame.
void OnlineManager::created() {
    // The chosen side holds for one battle only.
    if (!realtime().room()) realtime().player().properties.remove("t");
    if (Tess::OH)
        realtime().listeners.replace(*this, *Tess::OH);
    else
        realtime().listeners.replace(*this);
}

void OnlineManager::destroyed() {
    realtime().listeners.remove(*this);
    LineNotice::callsInVain = false;
}

void OnlineManager::update() {
    bool isWaiting = popup && popup->isSwitchedOn() && _process != Process::none;
    if (isWaiting && realtime().state() == Realtime::State::disconnected) searchAgain();
    tellSilence();
    if (realtime().state() == Realtime::State::inLobby && realtime().friendsAge() > friendsEvery) FindFriends();
}

// A single try can take ten seconds, so the news don't wait for its end.
void OnlineManager::tellSilence() {
    const bool isCalling = isEntering() && !realtime().connected() && !realtime().offlineMode();
    if (!isCalling) callsSince_ = gameTime();
    LineNotice::callsInVain = gameTime() - callsSince_ > LineNotice::patience;
}

// Connection

void OnlineManager::begin(Process process) {
    _process = process;
    if (popup) popup->setActive(true);
}

void OnlineManager::EndAllActivity() {
    stopRoutines();
    if (popup) popup->setActive(false);
}

void OnlineManager::Connect() {
    _process = Process::connect;
    startRoutine(_Connect());
}

Routine OnlineManager::_Connect() {
    if (realtime().offlineMode()) {
        realtime().disconnect();
        co_await nextFrame();
    }
    if (!realtime().connected()) {
        begin(_process);
        ConnectUsingSettings();
    }
    logInfo(realtime().stateName());
    while (!realtime().connected()) co_await nextFrame();
    for (float end = gameTime() + 1; !realtime().roomList() && gameTime() < end;) co_await nextFrame();
    if (_process != Process::connect) co_return;    // the waiting request hides the popup
    _process = Process::none;
    if (popup) popup->setActive(false);
}

bool OnlineManager::isEntering() const {
    return popup && popup->isSwitchedOn() && (_process == Process::play || _process == Process::quickPlay);
}

void OnlineManager::stayConnected() {
    if (!isEntering() && realtime().state() == Realtime::State::disconnected) ConnectUsingSettings();
}

void OnlineManager::ConnectUsingSettings() {
    try {
        realtime().setOfflineMode(false);
        realtime().player().nickname = Tess::SN->playerUID;
        realtime().credentials = realtimeCredentials();
        realtime().connect(realtimeVersion());
    } catch (const std::exception& error) {
        logError(std::string("can't connect to the realtime service: ") + error.what());
        EndAllActivity();
    }
}

void OnlineManager::connected() { logInfo(formatText("Connected as : {0} ", realtime().player().userId)); }
void OnlineManager::authenticationFailed(wire::Reason reason) {
    logError(std::string("the realtime service refuses the login: ") + wire::textOf(reason));
    // Further tries would end alike. Without a request of the player, nothing is told.
    if (reason == wire::Reason::otherVersion && _process != Process::connect) end(tellWhy(reason));
}

std::string OnlineManager::PreferredRegion() { return realtime().regions.best(); }

void OnlineManager::ChooseRegion(const std::string& code) {
    realtime().regions.setBest(code);
    realtime().disconnect();
}

void OnlineManager::CMD_online() { logInfo(std::to_string(realtime().playersOnline())); }

// The room list

void OnlineManager::CreateRoomList() {
    const std::vector<ListedRoom>* listed = realtime().roomList();
    if (!listed) return;
    readRooms(*listed, realtime().friends(), friendIds(), rooms);
    std::erase_if(rooms, std::not_fn(isPlayable));
}

void OnlineManager::FindFriends() {
    std::vector<std::string> ids;
    for (int id : friendIds()) ids.push_back(std::to_string(id));
    if (!ids.empty()) realtime().findFriends(std::move(ids));
}

}
