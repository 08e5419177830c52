#include "engine/base/Log.h"
#include "engine/net/Realtime.h"

#include <limits>

namespace tess {

// Lobby

const std::vector<ListedRoom>* Realtime::roomList() const { return roomList_ ? &*roomList_ : nullptr; }

void Realtime::on(const wire::RoomList& list) {
    if (room_ || leaving_) return;
    if (list.whole) roomList_.emplace();
    if (!roomList_) return;
    auto find = [&](const std::string& name) {
        return std::find_if(roomList_->begin(), roomList_->end(), [&](auto& room) { return room.name == name; });
    };
    for (const std::string& name : list.removed) {
        if (auto known = find(name); known != roomList_->end()) roomList_->erase(known);
    }
    for (const wire::RoomEntry& entry : list.rooms) {
        ListedRoom room{entry.name, entry.count, entry.maximum, unpack(entry.properties)};
        auto known = list.whole ? roomList_->end() : find(entry.name);
        if (known == roomList_->end())
            roomList_->push_back(std::move(room));
        else
            *known = std::move(room);
    }
    listeners.tell(list.whole ? &RealtimeListener::roomListReceived : &RealtimeListener::roomListUpdated);
}

bool Realtime::findFriends(std::vector<std::string> userIds) {
    if (state_ != State::inLobby || searchingFriends_) return false;
    searchingFriends_ = true;
    send(wire::FindFriends{std::move(userIds)});
    return true;
}

void Realtime::on(const wire::FriendsFound& answer) {
    searchingFriends_ = false;
    friendsAt_ = steadyTime();
    friends_.clear();
    for (const wire::FriendEntry& entry : answer.friends) friends_.push_back({entry.userId, entry.room});
    listeners.tell(&RealtimeListener::friendsFound);
}

int Realtime::friendsAge() const {
    if (!friendsAt_) return std::numeric_limits<int>::max();
    return static_cast<int>((steadyTime() - *friendsAt_) * 1000);
}

// Entering and leaving

bool Realtime::createRoom(const std::string& name, const RoomOptions& options) {
    return enter(wire::How::create, name, options);
}
bool Realtime::joinOrCreateRoom(const std::string& name, const RoomOptions& options) {
    return enter(wire::How::joinOrCreate, name, options);
}
bool Realtime::joinRoom(const std::string& name, const std::string& password) {
    RoomOptions options;
    options.password = password;
    return enter(wire::How::join, name, options);
}

bool Realtime::enter(wire::How how, const std::string& name, const RoomOptions& options) {
    if (room_ || entering_ || !(connected_ || offline_)) {
        logError("can't enter the room " + name + " now: " + stateName());
        return false;
    }
    wire::Enter request{
        how, name, 0, {}, pack(options.properties), pack(player_->properties), options.password, options.purpose};
    request.options = {static_cast<uint8_t>(options.maximum),
                       options.visible,
                       options.open,
                       true,
                       true,
                       options.placeKeptFor,
                       options.lobbyKeys};
    if (offline_) {
        enterAlone(request);
    } else {
        entering_ = true;
        send(request);
    }
    return true;
}

// An offline room answers as the relay would answer its only member.
void Realtime::enterAlone(const wire::Enter& request) {
    if (request.how == wire::How::join) return on(wire::EnterFailed{request.how, wire::Reason::noSuchRoom});
    wire::Entered answer{true, request.room, request.options, request.properties, 1, 1, 0, 0, 1, {}, {}};
    answer.members.push_back({1, player_->userId, player_->nickname, request.own});
    on(answer);
}

void Realtime::on(const wire::Entered& answer) {
    entering_ = false;
    rejoinUntil_ = 0;
    roomList_.reset();
    room_.reset(new NetworkRoom(*this, answer, lostRoom_.get()));
    forgetRoom();
    objects_.enter(answer);
    state_ = State::inRoom;
    if (answer.created) listeners.tell(&RealtimeListener::roomCreated);
    listeners.tell(&RealtimeListener::roomJoined);
}

void Realtime::on(const wire::EnterFailed& answer) {
    entering_ = false;
    rejoinUntil_ = 0;
    forgetRoom();
    if (!offline_) state_ = State::inLobby;
    if (answer.how == wire::How::create || answer.how == wire::How::joinOrCreate)
        listeners.tell(&RealtimeListener::createFailed, answer.reason);
    else
        listeners.tell(&RealtimeListener::joinFailed, answer.reason);
}

void Realtime::leaveRoom() {
    if (!room_) return;
    send(wire::Leave());
    objects_.removeAll();
    formerRooms_.push_back(std::move(room_));
    player_->number_ = 0;
    if (offline_) {
        state_ = State::idle;
        listeners.tell(&RealtimeListener::roomLeft);
    } else {
        state_ = State::inLobby;
        ++leaving_;
    }
}

void Realtime::on(const wire::Left&) {
    if (leaving_) --leaving_;
    listeners.tell(&RealtimeListener::roomLeft);
}

Ref<NetworkRoom> Realtime::room() const { return room_.get(); }

std::vector<Ref<NetworkPlayer>> Realtime::players() const {
    return room_ ? room_->players() : std::vector<Ref<NetworkPlayer>>();
}

// Networked objects

Ref<Object> Realtime::create(const std::string& name, Vector3 position, Quaternion rotation, const Value& data) {
    return objects_.create(name, position, rotation, data, false);
}
Ref<Object> Realtime::createRoomObject(const std::string& name, Vector3 position, Quaternion rotation, const Value& data) {
    return objects_.create(name, position, rotation, data, true);
}
void Realtime::destroy(Object& object) { objects_.destroy(object); }
void Realtime::destroyOwn() { objects_.destroyOwn(); }
void Realtime::removeOwnCalls() { send(wire::RemoveCalls{player_->number(), 0}); }

}
