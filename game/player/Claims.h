#pragma once

#include "engine/base/Allowance.h"
#include "engine/base/Clock.h"
#include "engine/scene/Component.h"

namespace tess {

class PlayerScript;

// The client that runs an avatar tells the others of its lives, its side, its protection and its record. On the other clients,
// this component believes only what the rules of the game type allow and what the client has seen itself. A refused claim
// isn't punished: the copy stays as it was.
class Claims : public Component {
    COMPONENT(Claims, Component)

public:
    // Each round gives an avatar one life without a death. Other lives follow a death, if the rules let the dead return. News of
    // a death in the last round may come late; so an avatar that dies at the beginning of a round may live again, once.
    bool mayLive();
    void lifeBegan() { isLifeDue_ = hasToldLife_ = false; }
    void lifeEnded();
    bool isOfLastLife(bool isDead);    // true for a record that the owner sent before he heard of the present life

    // Some seconds after the beginning of a round, only the dead change their side, and in a hunt people turn into zombies.
    bool mayJoin(int team, bool isByOwner);
    void cameBack() { backSince_ = gameTime(); }    // called for the avatars that this client runs again after a reconnect

    // People escape at an open hatch.
    bool mayEscape() const;

    // Some cards protect an avatar for some seconds. Wounds knows the protection after a birth.
    void shield(bool isOn);
    bool isShielded() const;

    bool hasSeenRound() const { return hasSeenRound_; }    // from its beginning

    // Honest clients make one avatar for a battle. A member who makes another one keeps his side and his record, and has lost
    // a life.
    void replaceLast();

protected:
    void created() override;
    void update() override;

private:
    bool isTrusted() const;    // the avatar runs here, or there is nobody else
    void noticeRound();
    bool isCaught() const;
    bool takeReturn();
    bool turnsAlive() const;
    static bool hasEnoughZombies();    // at the beginning of a hunt

    Ref<PlayerScript> avatar_;
    float round_ = -1;    // start of the present round, on the clock of realTime()
    bool isLifeDue_ = true, isLateDeathDue_ = true;
    bool hasToldLife_ = true;                // a record of the present life has come
    Allowance cards_{1.0 / 20, 1};           // that protect, at least 25 seconds apart
    Allowance quickReturns_{1.0 / 30, 3};    // to life, before the pause after a death is over
    float shieldedUntil_ = 0, choosesUntil_ = 0, backSince_ = -100, madeAt_ = 0, choiceAt_ = 0;    // game time
    bool hasSeenRound_ = false;
};

}
