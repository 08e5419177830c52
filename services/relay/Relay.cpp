#include "services/relay/Relay.h"

#include "engine/base/Log.h"
#include "engine/wire/values.h"
#include "services/relay/Room.h"

namespace tess {

using namespace relay;

namespace {

double sizeOf(const wire::RoomEntry& entry) {
    size_t bytes = entry.name.size();
    for (const wire::Property& property : entry.properties) bytes += property.key.size() + property.value.size();
    return static_cast<double>(bytes);
}

}

Relay::Relay(Authenticate authenticate, Clock clock)
    : authenticate_(std::move(authenticate)), clock_(std::move(clock)), startedAt_(clock_()) {}

Relay::~Relay() = default;

void Relay::opened(Link& link) { sessions_[&link] = std::make_unique<Session>(link, clock_(), waiting_); }

void Relay::received(Link& link, std::span<const uint8_t> bytes) {
    Session& session = *sessions_.at(&link);
    if (session.ended) return;
    session.heardAt = session.spokeAt = clock_();
    try {
        const auto size = static_cast<double>(bytes.size());
        if (!takeBytes(session, size) && !sharedBytes_.take(session.address, session.heardAt, size))
            throw BrokenRule("too many bytes");
        Incoming message(bytes);
        while (!message.atEnd() && !session.ended) {
            countEvents(session, 1);
            receive(session, message);
        }
    } catch (const std::exception& error) {
        logWarning("relay: user " + session.userId + " sent " + error.what());
        session.send(wire::Goodbye{wire::Reason::brokenRule, error.what()});
        drop(session);
    }
    flush();
}

// Before its login, a connection has a share of its own.
bool Relay::takeBytes(Session& session, double bytes) {
    return session.userId.empty() ? session.bytes.take(bytes, session.heardAt)
                                  : bytes_.take(session.userId, session.heardAt, bytes);
}

void Relay::countEvents(Session& session, double events) {
    const bool isAllowed = session.userId.empty() ? session.events.take(events, session.heardAt)
                                                  : events_.take(session.userId, session.heardAt, events);
    if (!isAllowed) throw BrokenRule("too many events");
}

// A request to enter or leave a room, or to find friends.
void Relay::countRequest(Session& session) { countEvents(session, limits::longAnswer); }

void Relay::receive(Session& session, Incoming& message) {
    wire::Kind kind = message.kind();
    if (kind == wire::Kind::ping) {
        session.send(wire::Pong{message.read<wire::Ping>().sentAt, clock_() - startedAt_, players_});
    } else if (session.userId.empty()) {
        if (kind != wire::Kind::login) throw BrokenRule("a message before the login");
        login(session, message.read<wire::Login>());
    } else if (kind == wire::Kind::findFriends) {    // the client may have sent it before it learned that it entered a room
        countRequest(session);
        findFriends(session, message.read<wire::FindFriends>());
    } else if (session.room) {
        Room& room = *session.room;
        if (kind != wire::Kind::leave) return room.receive(session, kind, message);
        countRequest(session);
        room.leave(session);
        removeIfEmpty(room);
        session.send(wire::Left());
        sendRooms(session);
    } else if (kind == wire::Kind::enter) {
        enter(session, message.read<wire::Enter>());
    } else {
        throw BrokenRule("a message that has no place in the lobby");
    }
}

void Relay::login(Session& session, const wire::Login& request) {
    auto credential = [&](const char* name) {
        for (const wire::Credential& credential : request.credentials) {
            if (credential.name == name) return credential.text;
        }
        return std::string();
    };
    std::optional<int64_t> account;
    wire::Reason reason = wire::Reason::otherVersion;
    if (request.protocol == wire::protocol) {
        account = authenticate_(credential("id"), credential("token"), request.nickname);
        reason = wire::Reason::invalidLogin;
    }
    if (!account) {
        session.send(wire::Refused{reason});
        return drop(session);
    }
    if (request.nickname.size() > limits::name || request.version.size() > limits::name)
        throw BrokenRule("a name that is too long");
    session.account = *account;
    session.userId = std::to_string(*account);
    session.version = request.version;
    session.nickname = request.nickname;
    endOldestBeside(session);
    session.send(wire::Welcome{session.userId});
    sendRooms(session);
}

// Each device of a player has a connection, and lost connections look alive for some seconds.
void Relay::endOldestBeside(const Session& newest) {
    size_t count = 1;
    Session* oldest = nullptr;
    for (const auto& [link, session] : sessions_) {
        if (session->ended || session->userId != newest.userId || session.get() == &newest) continue;
        ++count;
        if (!session->room && (!oldest || session->openedAt < oldest->openedAt)) oldest = session.get();
    }
    if (count > limits::connections) oldest->replace(wire::Reason::tooManyConnections);
}

// A name stays the same as long as its player is a member of the room, so the others know who has spoken.
wire::Properties Relay::named(wire::Properties own, int64_t account) const {
    if (!nameOf) return own;
    std::erase_if(own, [](const wire::Property& property) { return property.key == nameKey; });
    own.push_back({nameKey, writeValues({{Value(nameOf(account))}})});
    return own;
}

void Relay::enter(Session& session, wire::Enter request) {
    countRequest(session);
    RoomKey key(session.version, request.room);
    if (request.how != wire::How::rejoin && !entries_.take(session.userId, session.heardAt))
        return session.send(wire::EnterFailed{request.how, wire::Reason::tooManyEntries});
    request.own = named(std::move(request.own), session.account);
    bool exists = rooms_.contains(key);
    bool mayCreate = request.how == wire::How::create || request.how == wire::How::joinOrCreate;
    if (!exists && request.how == wire::How::joinOrCreate && enterAlike(session, request))
        return giveUpPlaces(session.userId, wire::Reason::playsElsewhere, session.room);
    std::optional<wire::Reason> refusal;
    if (exists && request.how == wire::How::create)
        refusal = wire::Reason::roomExists;
    else if (!exists && !mayCreate)
        refusal = wire::Reason::noSuchRoom;
    else if (!exists && rooms_.size() >= limits::rooms)
        refusal = wire::Reason::tooManyRooms;
    else if (exists)
        refusal = rooms_.at(key)->enter(session, request, false);
    else {
        auto room = std::make_unique<Room>(session, request, attendance_);
        refusal = room->enter(session, request, true);
        if (!refusal) rooms_.emplace(key, std::move(room));
        sendRoomChanges();    // so that players who look for a room now find this one
    }
    if (refusal) {    // disturbs nobody
        if (request.how != wire::How::rejoin) entries_.giveBack(session.userId, session.heardAt);
        // A player may mistype a password many times. The room itself limits guesses, and their answers are short.
        const bool isGuess = refusal == wire::Reason::wrongPassword || refusal == wire::Reason::tooManyPasswords;
        if (isGuess) events_.giveBack(session.userId, session.heardAt, limits::longAnswer);
        return session.send(wire::EnterFailed{request.how, *refusal});
    }
    giveUpPlaces(session.userId, wire::Reason::playsElsewhere, session.room);
}

// An account has one place in one room, so the place in any other room ends.
void Relay::giveUpPlaces(const std::string& userId, wire::Reason why, const Room* except) {
    for (auto next = rooms_.begin(); next != rooms_.end();) {
        Room& room = *next++->second;
        if (&room == except) continue;
        room.giveUpPlace(userId, why);
        removeIfEmpty(room);
    }
}

// Friends who press PLAY in the same moment don't see each other's new rooms yet. The purpose leads them into the first one.
bool Relay::enterAlike(Session& session, const wire::Enter& request) {
    const bool isForFriends = request.purpose.starts_with('@');
    return std::ranges::any_of(rooms_, [&](const auto& entry) {
        const auto& [key, room] = entry;
        return key.first == session.version && room->isFor(request.purpose) &&
               (!isForFriends || hasFriendIn(*room, session)) && !room->enter(session, request, false);
    });
}

bool Relay::hasFriendIn(const Room& room, const Session& session) const {
    return areFriends &&
           std::ranges::any_of(room.users(), [&](const std::string& user) { return areFriends(session.userId, user); });
}

void Relay::findFriends(Session& session, wire::FindFriends request) {
    if (request.userIds.size() > limits::friends) throw BrokenRule("too many friends");
    std::sort(request.userIds.begin(), request.userIds.end());
    wire::FriendsFound answer;
    for (const auto& [key, room] : rooms_) {
        if (key.first == session.version) room->findUsers(request.userIds, answer.friends);
    }
    // The database is only asked about members of rooms. A thousand questions to it would hold up all battles.
    std::erase_if(answer.friends, [&](const auto& found) { return mayFind && !mayFind(session.userId, found.userId); });
    session.send(answer);
}

void Relay::heard(Link& link) {
    Session& session = *sessions_.at(&link);
    if (clock_() - session.spokeAt < limits::busyFor) session.heardAt = clock_();
}

void Relay::closed(Link& link) {
    drop(*sessions_.at(&link));
    flush();
    sessions_.erase(&link);
}

void Relay::drop(Session& session) {
    if (session.ended) return;
    if (Room* room = session.room) {
        room->lose(session, clock_());
        removeIfEmpty(*room);
    }
    session.end();
}

void Relay::dismiss(int64_t account) { sendAway(std::to_string(account), wire::Reason::banned); }

void Relay::kick(int64_t account) {
    const std::string userId = std::to_string(account);
    for (auto& [key, room] : rooms_) room->exclude(userId);
    sendAway(userId, wire::Reason::kicked);
}

void Relay::sendAway(const std::string& userId, wire::Reason why) {
    giveUpPlaces(userId, why, nullptr);
    for (auto& [link, session] : sessions_) {
        if (session->userId == userId) session->replace(why);
    }
    flush();
}

void Relay::removeIfEmpty(Room& room) {
    if (!room.isEmpty()) return;
    RoomKey key(room.version, room.name);
    removedRooms_[key] = room.address;
    rooms_.erase(key);
}

void Relay::tick() {
    double now = clock_();
    players_ = 0;
    for (auto& [link, session] : sessions_) {
        if (session->ended) continue;
        bool silent = now - session->heardAt > wire::silenceLimit;
        bool stranger = session->userId.empty() && now - session->openedAt > limits::loginWithin;
        if (silent || stranger || link->backlog() > limits::deadLink)
            drop(*session);
        else
            waiting_.push_back(session.get());    // its link may be ready for held records
        players_ += !session->ended && !session->userId.empty();
    }
    for (auto next = rooms_.begin(); next != rooms_.end();) {
        Room& room = *next++->second;
        room.removeAbsent(now);
        room.replaceIdleMaster(now);
        removeIfEmpty(room);
    }
    if (now - roomsSentAt_ >= 1) {
        roomsSentAt_ = now;
        sendRoomChanges();
        attendance_.forgetOld();
    }
    flush();
}

void Relay::sendRooms(Session& session) {
    wire::RoomList list{true, {}, {}};
    for (const auto& [key, room] : rooms_) {
        if (key.first == session.version && room->isListed()) list.rooms.push_back(room->entry());
    }
    session.send(list);
}

void Relay::sendRoomChanges() {
    const double now = clock_();
    std::map<std::string, wire::RoomList> changes;    // by version
    std::erase_if(removedRooms_, [&](const auto& removed) {
        const auto& [key, address] = removed;
        if (rooms_.contains(key)) return true;
        if (!listBytes_.take(address, now, static_cast<double>(key.second.size()))) return false;
        changes[key.first].removed.push_back(key.second);
        return true;
    });
    std::vector<Room*> changed;
    for (const auto& [key, room] : rooms_) {
        if (room->hasListChange()) changed.push_back(room.get());
    }
    std::ranges::sort(changed, {}, &Room::listedAt);
    for (Room* room : changed) {
        wire::RoomEntry entry = room->entry();
        if (!listBytes_.take(room->address, now, sizeOf(entry))) continue;
        room->noteListed(now);
        if (room->isListed())
            changes[room->version].rooms.push_back(std::move(entry));
        else
            changes[room->version].removed.push_back(room->name);
    }
    for (const auto& [version, list] : changes) {
        ByteWriter packed;
        wire::write(packed, list);
        for (auto& [link, session] : sessions_) {
            if (session->isInLobby() && session->version == version) session->pass(packed.data());
        }
    }
}

void Relay::flush() {
    for (size_t i = 0; i < waiting_.size(); ++i) waiting_[i]->flush();
    waiting_.clear();
}

}
