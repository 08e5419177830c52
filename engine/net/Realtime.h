#pragma once

#include "engine/net/Connection.h"
#include "engine/net/NetworkObjects.h"
#include "engine/net/NetworkRoom.h"
#include "engine/net/RealtimeListeners.h"
#include "engine/net/Regions.h"
#include "engine/net/SharedClock.h"
#include "engine/scene/Template.h"
#include "engine/wire/values.h"

#include <utility>

namespace tess {

// A room as the lobby shows it.
struct ListedRoom {
    std::string name;
    int count = 0, maximum = 0;
    Table properties;    // only those that the lobby shows
};
struct FriendPlace {
    std::string userId, room;
};

struct RoomOptions {
    int maximum = 0;    // 0: the relay's limit
    Table properties;
    std::vector<std::string> lobbyKeys;    // properties that the room list shows
    bool visible = true, open = true;
    int placeKeptFor = 60000;    // milliseconds after a lost connection
    std::string password{};      // others need it to join; the relay keeps it secret
    std::string purpose{};       // joinOrCreateRoom() prefers an open room that was made for the same purpose
};

// Battles with others: the connection to the relay, its lobby, the room that the player is in, and what happens there.
// An offline room works the same, with the player as its only member and without a connection.
class Realtime : private References {
public:
    Realtime();
    ~Realtime() override;
    static Realtime& current();

    // Connection
    enum class State { idle, connecting, inLobby, inRoom, disconnected };
    RelayAddress address;
    std::vector<std::pair<std::string, std::string>> credentials;    // in the order in which they are sent

    void connect(std::string version);    // players of different versions never meet; throws for a bad address
    void disconnect();                    // disconnected() is called once afterwards, unless offline mode begins before
    bool reconnectAndRejoin();            // false when no room was lost
    bool connected() const { return connected_; }    // true after the login; false in offline mode
    State state() const { return state_; }
    const char* stateName() const;
    // The relay's reason for closing the last connection; none when the connection was lost.
    std::optional<wire::Reason> farewell() const { return farewell_; }
    const std::string& version() const { return version_; }
    bool offlineMode() const { return offline_; }
    void setOfflineMode(bool on);

    Regions regions;
    int playersOnline() const { return playersOnline_; }
    int roundTrip() const { return static_cast<int>(clock_.roundTrip() * 1000); }    // milliseconds
    // Seconds without a message of the relay. It answers a ping each second, so a longer silence is that of the own line.
    double silence() const { return offline_ ? 0 : steadyTime() - arrivedAt_; }
    // The clock that all members of a room share, within a few milliseconds.
    double time() const;
    int milliseconds() const;

    // Lobby
    const std::vector<ListedRoom>* roomList() const;       // none until the relay has sent the list
    bool findFriends(std::vector<std::string> userIds);    // false while a search runs
    const std::vector<FriendPlace>& friends() const { return friends_; }
    int friendsAge() const;    // milliseconds since the last answer

    // Rooms
    bool createRoom(const std::string& name, const RoomOptions& options);
    bool joinOrCreateRoom(const std::string& name, const RoomOptions& options);
    bool joinRoom(const std::string& name, const std::string& password = "");
    void leaveRoom();
    Ref<NetworkRoom> room() const;                        // none in the lobby
    std::vector<Ref<NetworkPlayer>> players() const;      // by number, the local one included
    NetworkPlayer& player() const { return *player_; }    // the local player; a room takes over the properties set here

    // Networked objects. create() answers none outside of a room and for an unknown template.
    Ref<Object> create(const std::string& name, Vector3 position, Quaternion rotation = noRotation, const Value& data = {});
    Ref<Object> createRoomObject(const std::string& name, Vector3 position, Quaternion rotation = noRotation,
                                 const Value& data = {});
    void destroy(Object& object);    // for all members; only the client that runs the object may
    void destroyOwn();               // for the master also the objects of the room, but for those of scene files
    Ref<NetworkView> view(int id) const { return objects_.find(id); }
    void removeOwnCalls();    // deletes the calls that the relay keeps for late joiners

    // Set by the game.
    std::function<Asset<Template>(const std::string& name)> templates;
    std::function<bool(const std::string& userId)> isBanned;    // only the leaving of a banned player is heard

    // dispatch() handles events between frames. While queueRunning is false all events wait, those of the same frame too.
    bool queueRunning = true;
    RealtimeListeners listeners;
    void dispatch();
    void flush();    // sends the queued messages; called at the end of each frame

    static constexpr int streamsPerSecond = 4;

    // Tests use these: `connector` makes the connection, and cut() lets it fall silent without closing it.
    std::function<std::unique_ptr<Connection>(const RelayAddress&)> connector = connectTo;
    void cut(double seconds);

private:
    friend class NetworkObjects;
    friend class NetworkPlayer;
    friend class NetworkRoom;
    friend class NetworkView;

    template<class Message>
    void send(const Message& message) {
        // A message with a sender is an event of a room.
        if constexpr (requires { message.sender; }) {
            if (!room_) return;
        }
        ByteWriter packed;
        wire::write(packed, message);
        queue(packed.data());
    }
    void queue(ByteView part);
    std::vector<uint8_t> pack(const Value& value);
    wire::Properties pack(const Table& table);
    Value unpack(const std::vector<uint8_t>& value) { return readWholeValue(value, this); }
    Table unpack(const wire::Properties& properties);
    Reference numberOf(const Ref<Referable>& target) override;
    Ref<Referable> find(Reference reference) override;

    void openConnection();
    bool handleNext();
    void handlePart();
    template<class Message>
    void take(ByteReader& reader);
    template<class Event>
    void takeEvent(ByteReader& reader);
    void lose(std::optional<ConnectionEnd> cause);
    void endStay();
    void forgetRoom();
    bool enter(wire::How how, const std::string& name, const RoomOptions& options);
    void enterAlone(const wire::Enter& request);

    void on(const wire::Welcome& answer);
    void on(const wire::Refused& answer);
    void on(const wire::Goodbye& message);
    void on(const wire::Pong& answer);
    void on(const wire::RoomList& list);
    void on(const wire::FriendsFound& answer);
    void on(const wire::Entered& answer);
    void on(const wire::EnterFailed& answer);
    void on(const wire::Left& answer);

    State state_ = State::idle;
    bool connected_ = false;
    bool offline_ = false;
    std::string version_;
    std::unique_ptr<NetworkPlayer> player_ = std::make_unique<NetworkPlayer>();

    std::unique_ptr<Connection> connection_;
    bool disconnecting_ = false;    // disconnected() has not been called yet
    std::optional<wire::Reason> farewell_;
    Bytes message_;    // its parts are being handled
    size_t position_ = 0;
    double arrivedAt_ = 0;
    ByteWriter out_;
    size_t queued_ = 0;    // parts of messages since the start
    double cutUntil_ = 0;
    double streamsAt_ = 0;

    // A rejoin that fails is tried again until `rejoinUntil_`.
    double rejoinUntil_ = 0, nextTryAt_ = 0;

    SharedClock clock_;
    int playersOnline_ = 0;

    std::optional<std::vector<ListedRoom>> roomList_;
    std::vector<FriendPlace> friends_;
    bool searchingFriends_ = false;
    std::optional<double> friendsAt_;

    bool entering_ = false;
    int leaving_ = 0;    // `Left` answers still to come; events that arrive before them belong to the old room
    std::unique_ptr<NetworkRoom> room_;
    std::unique_ptr<NetworkRoom> lostRoom_;                    // the player can rejoin it
    std::vector<std::unique_ptr<NetworkRoom>> formerRooms_;    // handlers of the same frame may still use them
    NetworkObjects objects_{*this};
};

inline Realtime& realtime() { return Realtime::current(); }

}
