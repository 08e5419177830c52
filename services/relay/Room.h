#pragma once

#include "services/relay/Attendance.h"
#include "services/relay/PackedTable.h"
#include "services/relay/Session.h"
#include "services/relay/UserAllowances.h"

#include <array>
#include <list>
#include <set>
#include <utility>

namespace tess::relay {

// The property of a member that only the relay writes: the name of his account, as the others see it.
inline constexpr const char* nameKey = "@name";
// The property of a room that only the relay writes: a random number, for dice that no member can choose.
inline constexpr const char* diceKey = "@dice";
// Players who look for a battle avoid rooms with this property. A master could drive them away, so only a room that was made
// with it ever has it.
inline constexpr const char* lockKey = "pw";
// The members of a room are in a lobby until their master gives it this property.
inline constexpr const char* mapKey = "m";

// The members of a battle, their properties and their networked objects. All events of a room have one order, the same for
// all members.
class Room {
public:
    Room(const Session& maker, const wire::Enter& request, Attendance& attendance);

    const std::string version, name, address;    // the address is its maker's

    // Lets the session in and sends it the state of the room. Otherwise answers the reason.
    std::optional<wire::Reason> enter(Session& session, const wire::Enter& request, bool created);
    void leave(Session& session);               // for good; the member's objects go, too
    void lose(Session& session, double now);    // after a lost connection; the place is kept for a while
    void receive(Session& session, wire::Kind kind, Incoming& message);
    void removeAbsent(double now);    // members whose place has been kept long enough
    void replaceIdleMaster(double now);
    // These do nothing when the user is no member.
    void exclude(const std::string& userId);    // he never enters again
    void giveUpPlace(const std::string& userId, wire::Reason why);

    bool isEmpty() const { return members_.empty(); }
    bool isListed() const;
    bool isFor(const std::string& purpose) const { return !purpose.empty() && purpose == purpose_ && isListed(); }
    wire::RoomEntry entry() const;
    // The lobby is told of changes, the oldest news first.
    bool hasListChange() const { return listChanged_; }
    double listedAt() const { return listedAt_; }
    void noteListed(double now) {
        listChanged_ = false;
        listedAt_ = now;
    }
    std::vector<std::string> users() const;
    void findUsers(const std::vector<std::string>& userIds, std::vector<wire::FriendEntry>& found) const;

private:
    // An event that late joiners are sent.
    struct KeptEvent {
        int32_t sender;
        Bytes event;
    };
    using KeptEvents = std::list<KeptEvent>;
    struct Member {
        std::string userId, nickname;
        int64_t account = 0;
        PackedTable properties;
        int slot = 0;
        Session* session = nullptr;    // none while the connection is lost
        double keptUntil = 0;
        bool hidesRoom = false, keepsOpen = false, waitsForMaster = false;    // his last words about that
        bool wasMaster = false;                                               // the relay gave his role to another member
        std::multimap<uint16_t, KeptEvents::iterator> keptCalls;              // by the id of their object
        size_t keptEvents = 0, keptBytes = 0;                                 // his calls, and the creations of his objects
        std::set<uint16_t> gifts;    // ids of objects that others gave him; some may have gone since
    };
    // A networked object that a member created, or an object of the scene that was given to a member.
    struct View {
        int32_t owner = 0;    // 0: the room; its master runs the object
        int32_t firstOwner = 0;
        std::optional<KeptEvents::iterator> creation;    // none for an object of the scene
    };

    int freeSlot() const;
    void admit(Session& session, int32_t actor, bool created);
    void remove(int32_t actor);
    int32_t lowestActive() const;
    size_t countActive(bool Member::* word = nullptr) const;    // members with a connection, or those who say so
    int32_t lowestWithObjects() const;
    wire::Member describe(int32_t actor) const;

    void set(const wire::SetRoom& setting, ByteView event);
    void write(Session& session, const wire::Write& change, ByteView event);
    bool maySet(const wire::SetRoom& setting);
    bool isHiddenByMost() const;
    void showAgain();
    void hearWaiting(int32_t actor, bool waits);
    void setMaster(int32_t actor);
    bool mayWrite(int32_t actor, const std::string& key) const;
    void writeRoom(const std::string& userId, const wire::Properties& changes);
    void call(const wire::Call& call, ByteView event);
    void removeCalls(const wire::RemoveCalls& request);
    void create(Session& session, const wire::Create& creation, ByteView event);
    void destroy(const wire::Destroy& request, ByteView event);
    void transfer(const wire::Transfer& request, ByteView event);
    void stream(wire::Stream stream, ByteView event);

    bool acts(int32_t actor, uint16_t view) const;    // true for the owner, and for the master when the object is the room's
    size_t countObjects(int slot, int32_t owner) const;
    bool canTakeGift(int32_t actor);
    KeptEvents::iterator keep(int32_t sender, ByteView event);
    void forget(KeptEvents::iterator kept);
    void forgetCalls(Member& sender, uint16_t view);
    void forgetObject(uint16_t id);
    void forgetObjectsOf(int32_t actor);
    void passTo(const Member& member, ByteView event);
    void passToOthers(int32_t sender, ByteView event);
    template<class Message>
    void tellOthers(int32_t sender, const Message& message);

    Attendance& attendance_;
    const int64_t number_ = attendance_.numberOfNewRoom();
    wire::RoomOptions options_;
    uint8_t places_ = 0;                // when the room was made
    bool isLocked_ = false;             // it was made with the lockKey
    bool isLobby_ = true;               // never again after the first map, so nobody keeps the role by removing the map
    bool isHiddenByMembers_ = false;    // and not by the master
    const std::string password_;        // empty: everybody may join
    PackedTable properties_;
    std::string purpose_;                  // cleared when a property that the lobby shows has changed
    std::map<int32_t, Member> members_;    // by actor number
    std::set<std::string> excluded_;       // users
    UserAllowances wrongPasswords_{limits::wrongPasswordsPerSecond, limits::wrongPasswordsAtOnce};
    int32_t lastActor_ = 0;
    int32_t master_ = 0;
    std::optional<double> idleSince_;                          // the master has no objects, and another member has
    std::array<uint16_t, wire::mostMembers + 1> lastIds_{};    // by slot; the next owner of a slot goes on counting
    std::map<uint16_t, View> views_;
    KeptEvents kept_;    // in the order of the room
    bool listChanged_ = true;
    double listedAt_ = 0;
};

}
