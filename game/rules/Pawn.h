#pragma once

#include "engine/scene/Component.h"
#include "game/rules/CharacterConfic.h"
#include "game/rules/DamageMessage.h"

namespace tess {

class NetworkPlayer;
class NetworkView;
class Template;
struct PlayerInfo;

// What one may count on: the avatar of a player whose client has fallen silent is lost until he is back.
enum class Presence { living, dead, escaped, lost };

// Everybody and everything in a battle that can be hurt.
class Pawn : public Component {
    COMPONENT(Pawn, Component)

public:
    CharacterConfic characterConf;

    // Whose it is. Every client has all pawns of a battle; each runs its player's avatar, its bots and its monsters.
    int kind = -1;                              // 0: the local player's own avatar, 1: any other; −1 until it is known
    bool isOwn() const { return kind == 0; }    // the local player looks through its eyes
    Ref<NetworkView> view() const;
    bool runsHere() const;    // this client moves it and decides for it
    bool bot = false;         // nobody sits at a client for it

    int team = -1;    // 0 red or zombies, 1 blue or people, 2 green, 3 yellow
    bool dead = false;
    int bloodType = 0;    // 0 bleeds, all others give sparks

    virtual int getTeam() const { return 99; }    // for who is whose enemy; 99 is nobody's team
    virtual bool isZombie() const { return false; }
    virtual bool isOnGround() const { return false; }
    virtual void DamageOther(Pawn&) {}    // this one has hurt that one
    virtual bool hasJumped() { return false; }    // farther than it can have run: it takes nothing until it could be there
    virtual Presence presence() const { return dead ? Presence::dead : Presence::living; }
    virtual Ref<NetworkPlayer> player() const { return {}; }    // whose avatar it is
    virtual void tell(PlayerInfo&) {}                           // its row in the table of players

    // The hit, and a push to what lies around it.
    void ApplyDamageAndForce(const Asset<DamageMessage>& hit, float force, Vector3 direction);
    void PlayerBlood(Vector3 position, Vector3 normal, int weaponType);

    // Gives one figure the pose of another one of the same build.
    static void CopyTransformsRecurse(Object& from, Object& to);
    static void CopyGOState(Object& other, Object& object);

    virtual int placeOfBirth() const { return -1; }    // among those of the map for monsters
    static std::vector<Ref<Pawn>> livingMonsters();

protected:
    void networkDestroy();    // by the client that runs it

private:
    Routine ForceBackRigidbodies(Vector3 position, Vector3 direction, float force);
};

}
