#pragma once

#include "engine/scene/World.h"

namespace tess {

class Pawn;
class PlayerScript;

// What shows a battle derives from this and overrides the news that it needs. Avatars, weapons and rules tell the news with
// tellBattle() and know none of the listeners. Listeners on inactive objects hear everything, too, so a panel can switch
// itself on.
class BattleListener : public Component {
    COMPONENT(BattleListener, Component)

public:
    // The battle
    virtual void battleBegan() {}                                              // before there are rules and an avatar
    virtual void screenShown(bool /*on*/) {}                                   // off under a menu and between two rounds
    static constexpr int notBegun = -1000000;                                  // in place of a time
    virtual void timeLeft(int /*seconds*/) {}                                  // in each frame of a mode with a clock
    virtual void fuseBurns(int /*seconds*/) {}                                 // the same until a bomb goes off
    virtual void message(const std::string& /*text*/, float /*seconds*/) {}    // for the middle of the screen
    virtual void messageOf(int /*team*/, const std::string& /*text*/, float /*seconds*/) {}    // the same in its colour
    virtual void chatLine(const std::string& /*line*/) {}
    virtual void killed(const Ref<PlayerScript>& /*killer*/, const Ref<PlayerScript>& /*victim*/, int /*weaponType*/) {}
    virtual void placesMarked(const std::vector<Vector3>& /*places*/) {}    // in place of those before
    // Whose the points of a domination are, −1 for nobody, and at which the own avatar stands, −1 for none.
    virtual void pointsHeld(const std::vector<int>& /*owners*/, int /*own*/) {}
    // By team: at home, dropped, or the name of its carrier.
    virtual void flagsMoved(const std::vector<std::string>& /*where*/) {}
    // What the own side has to do next; nothing for a mode that goes without saying.
    virtual void orderGiven(const std::string& /*what*/) {}
    virtual void connectionLost() {}                                        // and is taken up again
    virtual void roundEnded(int /*row*/, int /*winner*/) {}    // row of the own avatar in the players' table, −1 for none
    virtual void nextRound() {}

    // The own avatar
    virtual void avatarEntered() {}
    virtual void teamChanged(int /*team*/) {}
    virtual void fightShown(bool /*on*/) {}    // what only the living see
    virtual void hasHit() {}
    virtual void wasHit(Vector3 /*from*/) {}
    virtual void hasKilled(const Ref<PlayerScript>& /*victim*/, int /*weaponType*/, bool /*headshot*/) {}
    virtual void hasKilledMonster(const Ref<Pawn>& /*monster*/) {}
    virtual void weaponChanged() {}
    virtual void cardsChanged() {}
    virtual void cardReady(int /*slot*/) {}               // −1: all
    virtual void bonusEarned(int /*row*/) {}              // of the bonus table
    virtual void taskMoved(const std::string& /*what*/, int /*reached*/, int /*goal*/) {}    // of those for between battles
    virtual void mayDo(const std::string& /*what*/, const std::string& /*key*/) {}    // in each frame in which it is possible
    // In each frame of something that takes so many seconds; the text has {0} for those that are left.
    virtual void goesOn(const std::string& /*text*/, float /*gone*/, float /*seconds*/) {}
};

template<class... Parameters, class... Arguments>
void tellBattle(void (BattleListener::*news)(Parameters...), const Arguments&... arguments) {
    for (const Ref<BattleListener>& listener : world().all<BattleListener>(true)) {
        if (listener) guarded(*listener, "news of the battle", [&] { (listener.get()->*news)(arguments...); });
    }
}

}
