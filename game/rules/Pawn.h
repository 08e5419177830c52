#pragma once

#include "engine/scene/Component.h"
#include "game/rules/CharacterConfic.h"
#include "game/rules/DamageMessage.h"

namespace tess {

class NetworkPlayer;
class NetworkView;
class Template;
struct PlayerInfo;

// Whether a pawn still counts. `lost`: its client has been silent for updatePlayerTimeout seconds.
enum class Presence { living, dead, escaped, lost };

// Everything in a battle that can be hurt as an opponent, such as an avatar, a monster or a mounted gun.
class Pawn : public Component {
    COMPONENT(Pawn, Component)

public:
    CharacterConfic characterConf;

    // Ownership. Every client has all pawns of a battle, and runs its player's avatar, its bots and its monsters.
    int kind = -1;                              // 0: this client's avatar, 1: any other pawn; −1 until it is known
    bool isOwn() const { return kind == 0; }    // the player looks through its eyes
    Ref<NetworkView> view() const;
    bool runsHere() const;    // this client moves the pawn and decides for it
    bool bot = false;         // the avatar is run by the program

    int team = -1;    // 0 red or zombies, 1 blue or humans, 2 green, 3 yellow
    bool dead = false;
    int bloodType = 0;    // 0: bleeds; others give sparks

    virtual int getTeam() const { return 99; }    // team for friend-or-foe checks; 99 belongs to no team
    virtual bool isZombie() const { return false; }
    virtual bool isOnGround() const { return false; }
    virtual void DamageOther(Pawn&) {}            // called on the attacker when it has hurt the other pawn
    virtual float distanceFrom(Vector3 place);    // metres; 0 if the pawn may have been there some moments ago
    virtual bool hasJumped() { return false; }    // true after an impossible jump; it may take nothing for a while
    virtual Presence presence() const { return dead ? Presence::dead : Presence::living; }
    virtual Ref<NetworkPlayer> player() const { return {}; }    // the member that the avatar belongs to
    virtual void tell(PlayerInfo&) {}                           // fills in the avatar's row in the table of players

    // Applies the hit, and pushes the objects around it.
    void ApplyDamageAndForce(const Asset<DamageMessage>& hit, float force, Vector3 direction);
    void PlayerBlood(Vector3 position, Vector3 normal, int weaponType);

    // Copies the pose of one figure to another one with the same bones.
    static void CopyTransformsRecurse(Object& from, Object& to);
    static void CopyGOState(Object& other, Object& object);

    virtual int placeOfBirth() const { return -1; }    // number of the monster's respawn point
    static std::vector<Ref<Pawn>> livingMonsters();

protected:
    void networkDestroy();    // called by the client that runs the pawn

private:
    Routine ForceBackRigidbodies(Vector3 position, Vector3 direction, float force);
};

}
