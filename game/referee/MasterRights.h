#pragma once

#include <cstddef>
#include <string>

namespace tess {

class Object;

// The decisions that the master of a room may make now. The members ask the rules of the game type, and refuse what these
// don't allow: any member can become the master, and his program may be a changed one. The answers must not depend on the
// master's word alone, but on what each member has seen. A question that a mode doesn't answer allows what every battle
// needs. Questions that aren't const count the decision, so each decision is asked about once.
class MasterRights {
public:
    virtual ~MasterRights() = default;

    // Rounds and maps
    virtual bool mayRestart() { return false; }         // he may begin another round
    virtual bool mayMoveOn() const { return false; }    // he may lead all members to another map
    virtual bool mayClose() const { return false; }     // he may keep newcomers out

    // Players
    virtual bool masterBeginsLives() const { return false; }    // of all players, at the beginning of a round
    virtual bool choosesZombies() const { return false; }       // he turns players into zombies
    virtual bool bringsSupplies() const { return false; }       // he fills up the supplies of all players

    // Points; `player` is the network id of an avatar
    virtual bool takeScore(int /*team*/) { return true; }                          // he gives this team a point
    virtual bool mayCarry(int /*flag*/, int /*player*/) const { return true; }     // he may give him the flag
    virtual bool mayReturn(int /*flag*/, int /*player*/) const { return true; }    // he, or time, has brought the flag home
    virtual bool mayDrop(int /*flag*/) { return true; }                            // its carrier has let it fall
    virtual bool mayHold(int /*point*/, int /*team*/) const { return true; }       // he may give it the point

    // The map
    virtual bool mayOpen(const Object& /*way*/) const { return true; }                // this hatch or gate
    virtual bool mayResetMap() const { return false; }                                // he may shut all doors
    virtual bool takesMonster(const std::string& /*kind*/) const { return false; }    // he may send another one of this kind
    virtual size_t monsterLimit() const { return 0; }                                 // at the same time
};

}
