#pragma once

#include "engine/wire/messages.h"
#include "services/relay/Attendance.h"
#include "services/relay/UserAllowances.h"
#include "services/relay/limits.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>

namespace tess {

namespace relay {
class Incoming;
class Room;
class Session;
}

// Passes events between the members of rooms. It owns no socket and no thread: a front opens links, hands over the messages
// that arrive on them, and calls tick(). All of it runs on the front's one thread.
class Relay {
public:
    // A connection, implemented by the front. send() and close() return at once and never call back into the relay.
    // close() ends the connection after the messages sent before; closed() is still called.
    struct Link {
        virtual ~Link() = default;
        virtual void send(std::vector<uint8_t> message) = 0;    // one binary message
        virtual void close() = 0;
        virtual size_t backlog() const { return 0; }          // sent bytes that the network hasn't taken yet
        virtual std::string address() const { return ""; }    // the same for all players of a household
    };
    // Answers the account that the token belongs to. None for an invalid token, and for the nickname of another account, since
    // nicknames tell players apart.
    using Authenticate =
        std::function<std::optional<int64_t>(const std::string& id, const std::string& token, const std::string& nickname)>;
    using Clock = std::function<double()>;    // seconds, never going back

    static constexpr size_t maxMessage = wire::longestToRelay;    // the front may stop reading longer ones

    Relay(Authenticate authenticate, Clock clock);
    using Relation = std::function<bool(const std::string& userId, const std::string& other)>;
    Relation mayFind;       // the user may learn in which room the other one is; without this function anybody may
    Relation areFriends;    // without this function nobody has friends
    // The name that the others in a room see. Without this function each player names himself.
    std::function<std::string(int64_t account)> nameOf;
    ~Relay();

    void opened(Link& link);
    void received(Link& link, std::span<const uint8_t> message);
    void heard(Link& link);           // a pong, which carries no message
    void closed(Link& link);          // the link is not used afterwards
    void dismiss(int64_t account);    // bans the account: ends its links and its place in a room
    void kick(int64_t account);       // does the same, but only that room is closed to it
    void tick();                      // called a few times a second; handles time-outs and the room list

    const Attendance& attendance() const { return attendance_; }    // may be asked from any thread

private:
    using RoomKey = std::pair<std::string, std::string>;    // version, name

    bool takeBytes(relay::Session& session, double bytes);
    void countEvents(relay::Session& session, double events);
    void countRequest(relay::Session& session);
    void receive(relay::Session& session, relay::Incoming& message);
    void login(relay::Session& session, const wire::Login& request);
    void enter(relay::Session& session, wire::Enter request);
    wire::Properties named(wire::Properties own, int64_t account) const;
    bool enterAlike(relay::Session& session, const wire::Enter& request);
    bool hasFriendIn(const relay::Room& room, const relay::Session& session) const;
    void endOldestBeside(const relay::Session& session);
    void giveUpPlaces(const std::string& userId, wire::Reason why, const relay::Room* except);
    void sendAway(const std::string& userId, wire::Reason why);
    void findFriends(relay::Session& session, wire::FindFriends request);
    void drop(relay::Session& session);
    void removeIfEmpty(relay::Room& room);
    void sendRooms(relay::Session& session);
    void sendRoomChanges();
    void flush();

    Authenticate authenticate_;
    Clock clock_;
    Attendance attendance_{clock_};
    relay::UserAllowances entries_{relay::limits::entriesPerSecond, relay::limits::entriesAtOnce};
    relay::UserAllowances bytes_{relay::limits::bytesPerSecond, relay::limits::bytesAtOnce};
    relay::UserAllowances events_{relay::limits::eventsPerSecond, relay::limits::eventsAtOnce};
    // These two are for addresses.
    relay::UserAllowances sharedBytes_{relay::limits::sharedBytesPerSecond, relay::limits::sharedBytesAtOnce};
    relay::UserAllowances listBytes_{relay::limits::listBytesPerSecond, relay::limits::listBytesAtOnce};
    double startedAt_;
    double roomsSentAt_ = 0;
    int32_t players_ = 0;    // logged in, as of the last tick
    std::map<Link*, std::unique_ptr<relay::Session>> sessions_;
    std::map<RoomKey, std::unique_ptr<relay::Room>> rooms_;
    std::map<RoomKey, std::string> removedRooms_;    // the lobby doesn't know yet that they are gone; with their addresses
    std::vector<relay::Session*> waiting_;           // with messages to send
};

}
