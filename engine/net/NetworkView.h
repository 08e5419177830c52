#pragma once

#include "engine/net/CallInfo.h"
#include "engine/net/NetworkPlayer.h"
#include "engine/scene/Component.h"

#include <optional>

namespace tess {

// allBuffered: also those who join later. allInOrder: the caller, too, hears it in its place of the room's order, so all know
// which of two calls was the first.
enum class To { all, allBuffered, others, master, allInOrder };

// The receivers of a remote call: one of the groups, or one player.
struct CallTarget {
    CallTarget(To to) : to(to) {}
    CallTarget(const Ref<NetworkPlayer>& player) : to(To::others), player(player), isPlayer(true) {}
    CallTarget(NetworkPlayer& player) : CallTarget(Ref<NetworkPlayer>(player)) {}

    To to;
    Ref<NetworkPlayer> player;
    bool isPlayer = false;
};

// Makes an object the same one for all members of a room. Realtime gives a number to each object that it creates; an object
// of a scene file has a fixed one, 1 to 999, and belongs to the room.
//
// Its template says who may create it. All clients hold to that, so a template that says nothing can't be created.
class NetworkView : public Component {
    COMPONENT(NetworkView, Component)

public:
    int id = 0;
    Value data;    // given at the creation

    int mostOfMember = 0;       // that one member may have at the same time
    int mostOfRoom = 0;         // that the room may have; its master creates them
    bool canBeGiven = false;    // by its owner, to another member

    Ref<NetworkPlayer> player() const;    // who runs the object: its owner, or the master for the room's
    bool isMine() const;                  // this client runs it; so it is outside of any room
    float age() const;                    // seconds since its creation, the same for all members
    bool wasHereFirst() const;            // created before this client entered the room

    // Calls a method that was described as .remote("_X", …) on all components beside this one. Where the own client is
    // among the targets, its receivers have run on return.
    template<class... Arguments>
    void call(Name method, const CallTarget& target, Arguments&&... arguments) {
        const std::vector<Value> values{Value(std::forward<Arguments>(arguments))...};
        send(method, target, values);
    }
    void removeCalls();    // that are kept for those who join later
    void giveTo(NetworkPlayer& player);

private:
    friend class NetworkObjects;
    void send(Name method, const CallTarget& target, std::span<const Value> arguments);
    Realtime& realtime() const;

    Realtime* realtime_ = nullptr;
    Ref<NetworkPlayer> owner_;         // none: the room
    int createdAt_ = 0;                // on the shared clock
    std::optional<int> lastRecord_;    // time of the newest one
};

}
