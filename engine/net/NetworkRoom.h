#pragma once

#include "engine/net/NetworkPlayer.h"
#include "engine/wire/messages.h"

#include <memory>
#include <vector>

namespace tess {

// The room that this client is in.
class NetworkRoom : public Referable {
public:
    const std::string& name() const { return name_; }
    int count() const { return static_cast<int>(members_.size()); }    // also those whose connection is lost

    // The master's settings. A room is also hidden when most members want it.
    int maximum() const { return maximum_; }
    bool isOpen() const { return open_; }
    bool isVisible() const { return visible_; }
    void setMaximum(int maximum) { set(wire::RoomSetting::maximum, maximum); }
    void setOpen(bool open) { set(wire::RoomSetting::open, open); }
    void setVisible(bool visible) { set(wire::RoomSetting::visible, visible); }
    // Tells whether this client waits for something that only the master does. When most members wait, one of them becomes
    // the master.
    void waitForMaster(bool waits) { set(wire::RoomSetting::waiting, waits); }

    Table properties;    // may be changed in place, which sends nothing
    // Merges the changes for all members; an empty value deletes its key. Here it has happened on return, with the
    // listeners called.
    void set(const Table& changes) { write(nullptr, changes); }

    std::vector<Ref<NetworkPlayer>> players() const;    // by number
    Ref<NetworkPlayer> player(int number) const;
    Ref<NetworkPlayer> master() const { return player(master_); }

private:
    friend class NetworkPlayer;
    friend class Realtime;
    struct Member {
        int number;
        NetworkPlayer* player;
        std::unique_ptr<NetworkPlayer> own;    // none for the local player, who outlives the room
    };
    // A write that the relay has not put in its place yet. Other members' writes that arrive before it are older.
    struct PendingWrite {
        uint32_t number;
        int player;
        std::vector<std::string> keys;
    };

    // After a lost connection the members are the same objects as before.
    NetworkRoom(Realtime& realtime, const wire::Entered& state, NetworkRoom* before);
    void add(const wire::Member& member, NetworkRoom* before = nullptr);
    void write(NetworkPlayer* player, Table changes);    // no player: the room's properties
    void change(NetworkPlayer* player, const Table& changes, const Ref<NetworkPlayer>& writer);
    void set(wire::RoomSetting what, int value);

    void on(const wire::PlayerJoined& event);
    void on(const wire::PlayerLeft& event);
    void on(const wire::MasterSwitched& event) { setMaster(event.master); }
    void on(const wire::SetRoom& event);
    void on(const wire::Write& event);
    void on(const wire::Written& event);
    void setMaster(int number);

    Realtime& realtime_;
    std::string name_;
    int maximum_ = 0;
    bool open_ = true, visible_ = true;
    int master_ = 0;
    std::vector<Member> members_;
    std::vector<std::unique_ptr<NetworkPlayer>> departed_;    // handlers of the same frame may still ask for them
    uint32_t writes_ = 0;
    std::vector<PendingWrite> pending_;
};

}
