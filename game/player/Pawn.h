#pragma once

#include "engine/scene/Component.h"
#include "game/player/CharacterConfic.h"
#include "game/rules/DamageMessage.h"

namespace tess {

class Template;

// Everybody and everything in a battle that can be hurt.
class Pawn : public Component {
    COMPONENT(Pawn, Component)

public:
    CharacterConfic characterConf;
    int kind = -1;    // 0: the local player's own avatar, 1: any other; −1 until it is known
    int team = -1;    // 0 red or zombies, 1 blue or people, 2 green, 3 yellow
    bool bot = false;
    bool dead = false;
    int bloodType = 0;    // 0 bleeds, all others give sparks

    virtual int getTeam() const { return 99; }    // for who is whose enemy; 99 is nobody's team
    virtual bool isOnGround() const { return false; }
    virtual void DamageOther(Pawn&) {}    // this one has hurt that one

    // The hit, and a push to what lies around it.
    void ApplyDamageAndForce(const Asset<DamageMessage>& hit, float force, Vector3 direction);
    void PlayerBlood(Vector3 position, Vector3 normal, int weaponType);

    // Gives one figure the pose of another one of the same build.
    static void CopyTransformsRecurse(Object& from, Object& to);
    static void CopyGOState(Object& other, Object& object);

protected:
    void networkDestroy();    // by the client that runs it

private:
    Routine ForceBackRigidbodies(Vector3 position, Vector3 direction, float force);
};

}
