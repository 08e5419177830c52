#pragma once

#include "engine/scene/World.h"

namespace tess {

class Pawn;
class PlayerScript;

// Base class of everything that shows the battle; listeners override the news that they need. Avatars, weapons and rules
// send news with tellBattle() and don't know the listeners. Listeners on inactive objects get all news, too, so that a panel
// can switch itself on.
class BattleListener : public Component {
    COMPONENT(BattleListener, Component)

public:
    // News of the battle
    virtual void battleBegan() {}                                              // before rules and avatar exist
    virtual void screenShown(bool /*on*/) {}                                   // off under a menu and between rounds
    static constexpr int notBegun = -1000000;                                  // a value for times
    virtual void timeLeft(int /*seconds*/) {}                                  // each frame, in modes with a clock
    virtual void fuseBurns(int /*seconds*/) {}                                 // each frame, until the bomb explodes
    virtual void message(const std::string& /*text*/, float /*seconds*/) {}    // in the middle of the screen
    // The same in a team's colour. Warnings are red, and good news green.
    enum MessageColor { red, blue, green };
    virtual void messageOf(int /*team*/, const std::string& /*text*/, float /*seconds*/) {}
    virtual void chatLine(const std::string& /*line*/) {}
    virtual void killed(const Ref<PlayerScript>& /*killer*/, const Ref<PlayerScript>& /*victim*/, int /*weaponType*/) {}
    virtual void placesMarked(const std::vector<Vector3>& /*places*/) {}    // replace the marked places before
    // Domination: the team that owns each point, or −1, and the point at which this client's avatar stands, or −1.
    virtual void pointsHeld(const std::vector<int>& /*owners*/, int /*own*/) {}
    // For each team's flag: at home, dropped, or the name of its carrier.
    virtual void flagsMoved(const std::vector<std::string>& /*where*/) {}
    // The next goal of the player's side; empty for modes that need no explanation.
    virtual void orderGiven(const std::string& /*what*/) {}
    virtual void connectionLost() {}                           // the client tries to reconnect
    virtual void roundEnded(int /*row*/, int /*winner*/) {}    // row of this client's avatar in the players' table, or −1
    virtual void nextRound() {}

    // News of this client's avatar
    virtual void avatarEntered() {}    // or a spectator, who has no avatar
    virtual void teamChanged(int /*team*/) {}
    virtual void fightShown(bool /*on*/) {}    // controls and values that only living players see
    virtual void hasHit() {}
    virtual void wasHit(Vector3 /*from*/) {}
    virtual void hasKilled(const Ref<PlayerScript>& /*victim*/, int /*weaponType*/, bool /*headshot*/) {}
    virtual void hasKilledMonster(const Ref<Pawn>& /*monster*/) {}
    virtual void weaponChanged() {}
    virtual void cardsChanged() {}
    virtual void cardReady(int /*slot*/) {}                                                  // −1: all slots
    virtual void bonusEarned(int /*row*/) {}                                                 // row of the bonus table
    virtual void taskMoved(const std::string& /*what*/, int /*reached*/, int /*goal*/) {}    // progress of a task
    virtual void killsLeft(const std::string& /*task*/, int /*kills*/) {}                    // each frame, until it is done
    virtual void secondsLeft(const std::string& /*task*/, int /*seconds*/) {}         // the same, for a task to stay alive
    virtual void mayDo(const std::string& /*what*/, const std::string& /*key*/) {}    // in frames when it is possible
    // Progress of an action that takes `seconds`, sent in each frame. The {0} in the text stands for the remaining seconds.
    virtual void goesOn(const std::string& /*text*/, float /*gone*/, float /*seconds*/) {}
};

template<class... Parameters, class... Arguments>
void tellBattle(void (BattleListener::*news)(Parameters...), const Arguments&... arguments) {
    for (const Ref<BattleListener>& listener : world().all<BattleListener>(true)) {
        if (listener) guarded(*listener, "news of the battle", [&] { (listener.get()->*news)(arguments...); });
    }
}

}
