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

// Passes events between the members of rooms. It owns no socket and no thread: a front opens links, hands over what
// arrives on them, and calls tick(). Everything runs on the front's one thread.
class Relay {
public:
    // One connection, implemented by the front. send() and close() return at once and never call back into the relay;
    // close() ends the connection after what was sent, and closed() still follows.
    struct Link {
        virtual ~Link() = default;
        virtual void send(std::vector<uint8_t> message) = 0;    // one binary message
        virtual void close() = 0;
        virtual size_t backlog() const { return 0; }    // bytes that were sent and that the network has not taken yet
    };
    // Account id of a player who proves himself by a token of the game server; none when he doesn't, or when the nickname
    // belongs to somebody else: it tells players apart.
    using Authenticate =
        std::function<std::optional<int64_t>(const std::string& id, const std::string& token, const std::string& nickname)>;
    using Clock = std::function<double()>;    // seconds, never going back

    static constexpr size_t maxMessage = wire::longestToRelay;    // longer ones need not be read to their end

    Relay(Authenticate authenticate, Clock clock);
    // Who may learn in which room somebody is; without it anybody may.
    std::function<bool(const std::string& userId, const std::string& wanted)> mayFind;
    ~Relay();

    void opened(Link& link);
    void received(Link& link, std::span<const uint8_t> message);
    void heard(Link& link);           // a sign of life that says nothing
    void closed(Link& link);          // the link is not used afterwards
    void dismiss(int64_t account);    // ends his links; whether he may come back is up to Authenticate
    void kick(int64_t account);       // ends his links, and the rooms in which he is don't take him again
    void tick();                      // a few times a second: time-outs, the room list

    const Attendance& attendance() const { return attendance_; }    // for any thread

private:
    using RoomKey = std::pair<std::string, std::string>;    // version, name

    void receive(relay::Session& session, relay::Incoming& message);
    void login(relay::Session& session, const wire::Login& request);
    void enter(relay::Session& session, const wire::Enter& request);
    bool enterAlike(relay::Session& session, const wire::Enter& request);
    void endOldestBeside(const relay::Session& session);
    void giveUpOtherPlaces(relay::Session& session);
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
    double startedAt_;
    double roomsSentAt_ = 0;
    int32_t players_ = 0;    // on the whole service, as of the last tick
    std::map<Link*, std::unique_ptr<relay::Session>> sessions_;
    std::map<RoomKey, std::unique_ptr<relay::Room>> rooms_;
    std::set<RoomKey> removedRooms_;          // since the last changes were sent
    std::vector<relay::Session*> waiting_;    // with messages to send
};

}
