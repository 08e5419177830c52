#pragma once

#include "engine/base/List.h"
#include "engine/net/ViewStream.h"
#include "engine/scene/Component.h"
#include "game/referee/MasterRights.h"
#include "game/rules/spawnPlaces.h"

#include <map>

namespace tess {

class DamageMessage;
class NetworkPlayer;
class Pawn;
class PlayerScript;
class WeaponParamsObj;
struct GameTypeTraits;

// The state of a player's avatar after a reconnect: it goes on as it was, begins a new life, or stays dead.
enum class Comeback { goesOn, begins, staysDead };

// The rules of a game type. The battle controller adds them to its object when play begins. Avatars and screens ask
// `rules()`. The base class answers from the game type's traits, and modes override what differs. A mode that has a master to
// decide something answers the questions of MasterRights, too.
class GameTypeControllerBase : public Component, public MasterRights {
    COMPONENT(GameTypeControllerBase, Component)

public:
    bool syncStart = false;    // the mode itself makes the player's avatar
    bool canRespawn() const { return _canRespawn; }

    const GameTypeTraits& traits() const;
    virtual SpawnPlace placeFor(int team) const;    // place where an avatar of this team begins its next life
    static std::vector<Ref<Object>> spawnPlacesOf(int team);
    virtual bool returnsByItself() const;    // the dead return when their time is over
    // The team in which a dead avatar respawns when its time is over; none when it stays dead.
    virtual std::optional<int> teamOfNextLife(const Pawn& dead) const;
    virtual bool letsReturn() const { return true; }    // the dead may begin another life in this round
    virtual Comeback comebackOf(bool wasDead) const;
    virtual bool areMates(int team, int other) const;    // for reviving, aim help and the map; see spares() for damage
    virtual bool spares(const DamageMessage& hit, int victim, int team) const;    // the hit does no damage
    virtual bool countsShots() const;                                             // shots use up rounds of the clip
    virtual bool monstersBeginCalm() const { return false; }    // monsters hunt only players whom they have noticed
    virtual bool takesBots() const { return false; }            // clients may add bots now
    bool takesMonster(const std::string& kind) const override;
    size_t monsterLimit() const override;
    virtual float healthFactor(int /*team*/) const { return 1; }
    virtual float scarcity() const { return 0; }      // share of deaths that drop nothing, 0 to 1
    virtual int enoughPoints() const { return 0; }    // the first side with so many wins; 0: only the time ends the battle
    virtual std::string ownResult() const { return ""; }    // of this client's player; empty: his place among all
    virtual int leadingSide() const;                        // −1: a tie
    virtual std::string reasonOfRoundEnd(int /*how*/) const { return ""; }    // how: a RoundEnd
    virtual bool isAtExit(Pawn&) const { return true; }                       // people can escape from the map there
    virtual int eventNum() const { return 0; }                                // number of the round's event; 0 without one
    virtual const WeaponParamsObj* bossWeapon() const { return nullptr; }     // weapon of an avatar alone against all
    // Tag of the places near which this team may not put devices; empty when there are none.
    Name protectedPlaces(int team) const;

    virtual void Initialize() {}    // may be called several times
    virtual void UpdateState(const Table& /*roomProperties*/) {}
    virtual void configure(const List<int>& /*mission*/) {}
    virtual int CalcGameStats() const;    // points of this client's avatar
    virtual void PlayerSpawned(PlayerScript&) {}
    virtual void cameBack(PlayerScript&) {}    // after a player's reconnect; called on the master only
    // This client is in the room again after a lost connection. The own avatar still has the record from before.
    virtual void settleMissedRound() {}
    virtual void exitReached(Pawn&) {}            // the pawn has left the map through an exit
    virtual void tellMissed(NetworkPlayer&) {}    // sends a late or returning player what the room's properties lack
    virtual bool DropStuff(PlayerScript&, const std::map<int, int>& /*weaponPickup*/) { return false; }
    virtual void BeginGame() {}

    // News of the room. The table of players is already up to date.
    virtual void roomChanged(const Table& /*changes*/) {}
    virtual bool waitsForMaster() const { return false; }    // the master owes the battle its next step
    virtual bool masterIsQuick() const { return false; }     // an honest one never owes it for a minute
    virtual void becameMaster() {}                           // continues from the state that the last master has published
    virtual void playerJoined(NetworkPlayer&) {}
    virtual void playerLeft(NetworkPlayer&) {}

    virtual void stream(ViewStream&, const CallInfo&) {}    // the mode's own data, sent by the master
    virtual void TeamKillOther(int /*team*/, int /*score*/) {}
    virtual Vector3 respawnPlace() const;    // one of the two places that are farthest from all players
    virtual Vector3 respawnPlaceForTeam(int /*team*/) const { return respawnPlace(); }    // of a new bot
    void DisplayPoints() const;    // marks the players who wait for help

protected:
    void created() override;
    void giveOrder(const std::string& order);    // the next goal of this client's player; may be called in each frame
    bool _canRespawn = true;

private:
    std::string givenOrder_;
};

// The rules of the running battle. Outside a battle, the result is the base class with the traits of the game type.
GameTypeControllerBase& rules();

}
