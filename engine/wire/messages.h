#pragma once

#include "engine/wire/Reason.h"
#include "engine/wire/packing.h"

#include <cstdint>

// Messages between clients and the relay. A WebSocket message holds one or more of these, each a byte for its kind
// and then its fields. Values stay packed (see values.h): the relay checks them and passes them on as they are.
namespace tess::wire {

inline constexpr uint8_t protocol = 6;
inline constexpr size_t longestToRelay = 64 * 1024;
inline constexpr size_t longestToClient = 8 * 1024 * 1024;
inline constexpr float pingEvery = 1, silenceLimit = 6;    // seconds

inline constexpr int mostMembers = 31;
inline constexpr size_t mostArguments = 7;
inline constexpr int idsPerSlot = 1000;    // networked objects of slot s have the ids s * 1000 + 1 to s * 1000 + 999

enum class Kind : uint8_t {
    // to the relay
    login,
    enter,
    leave,
    findFriends,
    ping,
    // from the relay
    welcome,
    refused,
    roomList,
    entered,
    enterFailed,
    left,
    friendsFound,
    pong,
    playerJoined,
    playerLeft,
    masterSwitched,
    written,
    goodbye,
    // events of a room: the relay passes them on to the others as they came
    setRoom,
    write,
    call,
    removeCalls,
    create,
    destroy,
    transfer,
    stream
};

struct Property {
    std::string key;
    std::vector<uint8_t> value;    // one packed value; none deletes the key
    static void fields(auto& self, auto&& each) { each(self.key, self.value); }
};
using Properties = std::vector<Property>;

// Connection and lobby

struct Credential {
    std::string name, text;
    static void fields(auto& self, auto&& each) { each(self.name, self.text); }
};
struct Login {
    static constexpr Kind kind = Kind::login;
    uint8_t protocol = wire::protocol;
    std::string version;    // players of other versions never meet
    std::string nickname;
    std::vector<Credential> credentials;
    static void fields(auto& self, auto&& each) { each(self.protocol, self.version, self.nickname, self.credentials); }
};
struct Welcome {
    static constexpr Kind kind = Kind::welcome;
    std::string userId;
    static void fields(auto& self, auto&& each) { each(self.userId); }
};
struct Refused {
    static constexpr Kind kind = Kind::refused;
    Reason reason = Reason::invalidLogin;
    static void fields(auto& self, auto&& each) { each(self.reason); }
};
struct Goodbye {
    static constexpr Kind kind = Kind::goodbye;
    Reason reason = Reason::brokenRule;
    std::string rule{};    // that was broken
    static void fields(auto& self, auto&& each) { each(self.reason, self.rule); }
};

struct Ping {
    static constexpr Kind kind = Kind::ping;
    double sentAt = 0;    // the sender's own clock; comes back in the answer
    static void fields(auto& self, auto&& each) { each(self.sentAt); }
};
struct Pong {
    static constexpr Kind kind = Kind::pong;
    double sentAt = 0;
    double time = 0;    // seconds since the relay started: the clock that all members share
    int32_t players = 0;
    static void fields(auto& self, auto&& each) { each(self.sentAt, self.time, self.players); }
};

struct RoomEntry {
    std::string name;
    uint8_t count = 0, maximum = 0;
    Properties properties;
    static void fields(auto& self, auto&& each) { each(self.name, self.count, self.maximum, self.properties); }
};
struct RoomList {
    static constexpr Kind kind = Kind::roomList;
    bool whole = false;    // otherwise what has changed since the last one
    std::vector<RoomEntry> rooms;
    std::vector<std::string> removed;
    static void fields(auto& self, auto&& each) { each(self.whole, self.rooms, self.removed); }
};

struct FindFriends {
    static constexpr Kind kind = Kind::findFriends;
    std::vector<std::string> userIds;
    static void fields(auto& self, auto&& each) { each(self.userIds); }
};
struct FriendEntry {
    std::string userId, room;
    static void fields(auto& self, auto&& each) { each(self.userId, self.room); }
};
struct FriendsFound {
    static constexpr Kind kind = Kind::friendsFound;
    std::vector<FriendEntry> friends;
    static void fields(auto& self, auto&& each) { each(self.friends); }
};

// Entering and leaving rooms

enum class How : uint8_t { create, joinOrCreate, join, rejoin };

struct RoomOptions {
    uint8_t maximum = 0;    // 0: as many as there are slots
    bool visible = true;
    bool open = true;
    // The relay ignores these two: members know each other's accounts, and an account has one place.
    bool publishUserIds = true;
    bool oneMemberPerUser = true;
    int32_t placeKeptFor = 0;    // milliseconds after a lost connection
    std::vector<std::string> lobbyKeys;
    static void fields(auto& self, auto&& each) {
        each(self.maximum, self.visible, self.open, self.publishUserIds, self.oneMemberPerUser, self.placeKeptFor,
             self.lobbyKeys);
    }
};
struct Enter {
    static constexpr Kind kind = Kind::enter;
    How how = How::join;
    std::string room;
    int32_t actor = 0;    // the old number, for a rejoin
    RoomOptions options;
    Properties properties;
    Properties own;
    std::string password{};    // of the new room, or for one that has one
    // Instead of making a room the player joins an open one with the same purpose, as long as the lobby shows it as it was made.
    // A purpose that begins with "@" leads to friends only.
    std::string purpose{};
    static void fields(auto& self, auto&& each) {
        each(self.how, self.room, self.actor, self.options, self.properties, self.own, self.password, self.purpose);
    }
};
struct EnterFailed {
    static constexpr Kind kind = Kind::enterFailed;
    How how = How::join;
    Reason reason = Reason::noSuchRoom;
    static void fields(auto& self, auto&& each) { each(self.how, self.reason); }
};
struct Member {
    int32_t actor = 0;    // counts the members of a room; never used again
    std::string userId, nickname;
    Properties properties;
    static void fields(auto& self, auto&& each) { each(self.actor, self.userId, self.nickname, self.properties); }
};
struct Owner {
    uint16_t view = 0;
    int32_t actor = 0;
    static void fields(auto& self, auto&& each) { each(self.view, self.actor); }
};
// The state of a room for one who enters it. The creations and calls that it keeps follow in their old order.
struct Entered {
    static constexpr Kind kind = Kind::entered;
    bool created = false;
    std::string room;
    RoomOptions options;
    Properties properties;
    int32_t actor = 0;
    uint8_t slot = 0;
    uint16_t lastId = 0, lastRoomId = 0;    // given to an object of this slot and of the room, 0 to 999
    int32_t master = 0;
    std::vector<Member> members;
    std::vector<Owner> owners;    // of networked objects that were given to somebody else
    static void fields(auto& self, auto&& each) {
        each(self.created, self.room, self.options, self.properties, self.actor, self.slot, self.lastId, self.lastRoomId,
             self.master, self.members, self.owners);
    }
};
struct Leave {
    static constexpr Kind kind = Kind::leave;
    static void fields(auto&, auto&&) {}
};
// The last message that a client gets of a room.
struct Left {
    static constexpr Kind kind = Kind::left;
    static void fields(auto&, auto&&) {}
};
struct PlayerJoined {
    static constexpr Kind kind = Kind::playerJoined;
    Member member;
    static void fields(auto& self, auto&& each) { each(self.member); }
};
struct PlayerLeft {
    static constexpr Kind kind = Kind::playerLeft;
    int32_t actor = 0;
    int32_t master = 0;    // from now on
    static void fields(auto& self, auto&& each) { each(self.actor, self.master); }
};
struct MasterSwitched {
    static constexpr Kind kind = Kind::masterSwitched;
    int32_t master = 0;
    static void fields(auto& self, auto&& each) { each(self.master); }
};
// Stands in the writer's stream where his write stands in the order of the room.
struct Written {
    static constexpr Kind kind = Kind::written;
    uint32_t number = 0;
    static void fields(auto& self, auto&& each) { each(self.number); }
};

// Events. `sender` is the actor number of the one who sends them.

// waiting: the sender's client waits for something that only the master does. The relay passes this on to nobody.
enum class RoomSetting : uint8_t { maximum, open, visible, waiting };

// Comes back to the sender too, so that all end with the same.
struct SetRoom {
    static constexpr Kind kind = Kind::setRoom;
    int32_t sender = 0;
    RoomSetting what = RoomSetting::maximum;
    uint8_t value = 0;
    static void fields(auto& self, auto&& each) { each(self.sender, self.what, self.value); }
};
struct Write {
    static constexpr Kind kind = Kind::write;
    int32_t sender = 0;
    int32_t player = 0;    // whose properties; 0: the room's
    uint32_t number = 0;
    Properties properties;
    static void fields(auto& self, auto&& each) { each(self.sender, self.player, self.number, self.properties); }
};
enum class Target : uint8_t { all, allBuffered, others, master, player, allInOrder };

struct Call {
    static constexpr Kind kind = Kind::call;
    int32_t sender = 0;
    int32_t time = 0;    // milliseconds of the shared clock
    Target target = Target::all;
    int32_t player = 0;
    uint16_t view = 0;
    std::string method;
    std::vector<uint8_t> arguments;
    static void fields(auto& self, auto&& each) {
        each(self.sender, self.time, self.target, self.player, self.view, self.method, self.arguments);
    }
};
struct RemoveCalls {
    static constexpr Kind kind = Kind::removeCalls;
    int32_t sender = 0;
    uint16_t view = 0;    // 0: all that the sender has made
    static void fields(auto& self, auto&& each) { each(self.sender, self.view); }
};
struct Create {
    static constexpr Kind kind = Kind::create;
    int32_t sender = 0;
    int32_t time = 0;
    uint16_t view = 0;    // slot 0: belongs to the room
    std::string name;
    Vector3 position{0};
    Quaternion rotation = noRotation;
    std::vector<uint8_t> data;    // one packed value
    static void fields(auto& self, auto&& each) {
        each(self.sender, self.time, self.view, self.name, self.position, self.rotation, self.data);
    }
};
struct Destroy {
    static constexpr Kind kind = Kind::destroy;
    int32_t sender = 0;
    uint16_t view = 0;
    static void fields(auto& self, auto&& each) { each(self.sender, self.view); }
};
// Comes back to the sender too: nothing becomes of it when the receiver has just left.
struct Transfer {
    static constexpr Kind kind = Kind::transfer;
    int32_t sender = 0;
    uint16_t view = 0;
    int32_t to = 0;    // 0: back to the room, to which only its own objects go
    static void fields(auto& self, auto&& each) { each(self.sender, self.view, self.to); }
};
struct Record {
    uint16_t view = 0;
    std::vector<uint8_t> values;
    static void fields(auto& self, auto&& each) { each(self.view, self.values); }
};
struct Stream {
    static constexpr Kind kind = Kind::stream;
    int32_t sender = 0;
    int32_t time = 0;
    std::vector<Record> records;
    static void fields(auto& self, auto&& each) { each(self.sender, self.time, self.records); }
};

template<class Message>
void write(ByteWriter& to, const Message& message) {
    to.write(Message::kind);
    Packer packer(to);
    Message::fields(message, packer);
}

// The kind was read already.
template<class Message>
Message read(ByteReader& from) {
    Message message;
    Unpacker unpacker(from);
    Message::fields(message, unpacker);
    return message;
}

}
