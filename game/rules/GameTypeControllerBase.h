#pragma once

#include "engine/base/List.h"
#include "engine/net/ViewStream.h"
#include "engine/scene/Component.h"
#include "game/rules/spawnPlaces.h"

#include <map>

namespace tess {

class DamageMessage;
class NetworkPlayer;
class Pawn;
class PlayerScript;
class WeaponParamsObj;
struct GameTypeTraits;

// What players hear half a minute before the end.
struct FinalCall {
    std::string text;
    bool isClose = false;    // the next points decide
};

// Who has lost his line finds his avatar as it was, gets a new life, or has to wait for one.
enum class Comeback { goesOn, begins, staysDead };

// The rules of a game type. The battle controller adds the right one to its object when play begins, and tells it what
// happens. Avatars and screens ask `rules()`; what the answers here say follows from the game type alone.
class GameTypeControllerBase : public Component {
    COMPONENT(GameTypeControllerBase, Component)

public:
    bool syncStart = false;    // the mode lets the player in by itself
    bool canRespawn() const { return _canRespawn; }

    const GameTypeTraits& traits() const;
    virtual SpawnPlace placeFor(int team) const;         // where an avatar of this team begins its next life
    virtual bool returnsByItself() const;                // the dead, after their time
    // As whose mate somebody comes back whose time has come; none while he stays dead.
    virtual std::optional<int> teamOfNextLife(const Pawn& dead) const;
    virtual Comeback comebackOf(bool wasDead) const { return wasDead ? Comeback::begins : Comeback::goesOn; }
    virtual bool areMates(int team, int other) const;    // to whoever helps, aims or looks at the map
    virtual bool spares(const DamageMessage& hit, int victim, int team) const;    // the hit does nothing
    virtual bool countsShots() const;                                             // a shot takes its rounds out of the clip
    virtual bool monstersBeginCalm() const { return false; }    // they hunt only players whom they have noticed
    virtual bool takesBots() const { return false; }    // each client may bring some in now
    virtual float healthFactor(int /*team*/) const { return 1; }
    virtual float scarcity() const { return 0; }    // the part of the fallen that leaves nothing behind
    virtual FinalCall finalCall() const;
    virtual bool allowsExit() const { return true; }    // the master may open a hatch now
    virtual int eventNum() const { return 0; }    // of a round that has one
    virtual const WeaponParamsObj* bossWeapon() const { return nullptr; }    // of one who stands against all others
    // Devices keep away from objects with this tag; none where they may stand anywhere.
    Name protectedPlaces(int team) const;

    virtual void Initialize() {}    // may come more than once
    virtual void UpdateState(const Table& /*roomProperties*/) {}
    virtual void configure(const List<int>& /*mission*/) {}
    virtual int CalcGameStats() const;    // the own points
    virtual void PlayerSpawned(PlayerScript&) {}
    virtual void cameBack(PlayerScript&) {}       // after a lost connection; the master hears of it
    virtual void exitReached(Pawn&) {}            // through an exit of the map
    virtual void tellMissed(NetworkPlayer&) {}    // who comes late or back, and what the room's properties don't tell him
    virtual bool DropStuff(PlayerScript&, const std::map<int, int>& /*weaponPickup*/) { return false; }
    virtual void BeginGame() {}

    // News of the room. The table of players knows them already.
    virtual void roomChanged(const Table& /*changes*/) {}
    virtual void becameMaster() {}    // goes on with what the last master has published
    virtual void playerJoined(NetworkPlayer&) {}
    virtual void playerLeft(NetworkPlayer&) {}

    virtual void stream(ViewStream&, const CallInfo&) {}    // while the master runs it
    virtual void TeamKillOther(int /*team*/, int /*score*/) {}
    virtual Vector3 respawnPlace() const;    // one of the two that are farthest from everybody
    void DisplayPoints() const;              // marks who waits for help

protected:
    void created() override;
    bool _canRespawn = true;
};

// Of the running battle. They always answer: outside a battle as a game type without rules of its own does.
GameTypeControllerBase& rules();

}
