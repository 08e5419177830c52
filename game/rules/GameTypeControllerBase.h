#pragma once

#include "engine/base/List.h"
#include "engine/net/ViewStream.h"
#include "engine/scene/Component.h"

#include <map>

namespace tess {

class NetworkPlayer;
class PlayerScript;
class UIHUD;

// The rules of a game type. The battle controller adds the right one to its object when play begins, and tells it what
// happens.
class GameTypeControllerBase : public Component {
    COMPONENT(GameTypeControllerBase, Component)

public:
    bool syncStart = false;    // the mode lets the player in by itself
    Ref<UIHUD> hud;
    bool canRespawn() const { return _canRespawn; }

    virtual void Initialize() {}    // may come more than once
    virtual void UpdateState(const Table& /*roomProperties*/) {}
    virtual void configure(const List<int>& /*mission*/) {}
    virtual int CalcGameStats() const;    // the own points
    virtual void PlayerSpawned(PlayerScript&) {}
    virtual void tellMissed(NetworkPlayer&) {}    // who comes late or back, and what the room's properties don't tell him
    virtual bool DropStuff(PlayerScript&, const std::map<int, int>& /*weaponPickup*/) { return false; }
    virtual void BeginGame() {}
    virtual void stream(ViewStream&, const CallInfo&) {}    // while the master runs it
    virtual void TeamKillOther(int /*team*/, int /*score*/) {}
    virtual Vector3 respawnPlaceForTeam(int /*team*/) const { return respawnPlace(); }
    virtual Vector3 respawnPlace() const;    // one of the two that are farthest from everybody
    void DisplayPoints() const;              // marks who waits for help

    // Where avatars appear when a map has no place for them.
    static constexpr Vector3 anywhere{1, 40, 1};

protected:
    void created() override;
    bool _canRespawn = true;
};

// Of the running battle. They always answer: outside a battle as a game type without rules of its own does.
GameTypeControllerBase& rules();

}
