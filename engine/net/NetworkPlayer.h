#pragma once

#include "engine/base/Value.h"

namespace tess {

class Realtime;

// A member of the room. The game may derive players of its own, for bots: they are never local, have the number 0 and a
// table that nobody else sees.
class NetworkPlayer : public Referable {
public:
    explicit NetworkPlayer(std::string nickname = "") : nickname(std::move(nickname)) {}

    int number() const { return number_; }    // counts the members of a room; the same everywhere
    bool isLocal() const;
    bool isMaster() const;

    std::string nickname;
    std::string userId;
    Table properties;         // may be changed in place, which sends nothing
    Ref<Referable> avatar;    // free for the game

    // Merges the changes here and, for the local player, at everybody else; an empty value deletes its key. Here it has
    // happened on return, with the listeners called.
    void set(const Table& changes);

private:
    friend class Realtime;
    friend class NetworkRoom;
    Realtime* realtime_ = nullptr;
    int number_ = 0;
};

}
