#pragma once

#include "engine/net/NetworkView.h"
#include "engine/scene/Template.h"
#include "game/rules/DamageMessage.h"

namespace tess {

class ArmedPawn;
class Collider;

// A thing that an avatar has put down: a mine, a charge, a trap. It takes its placer's side, on every client.
class PlacedDevice : public Component {
    COMPONENT(PlacedDevice, Component)

public:
    int playerId = 0;    // network id of the avatar that placed it
    int team = -1;
    void SetOwner(const Ref<ArmedPawn>& placer);
    void StartExplosion();    // sets it off for all players
    bool isFoe(const Pawn& pawn) const;
    DamageMessage hitOf(int16_t weaponType, float damage) const;    // without damage on copies
    void settle();                                                  // on the ground below it

protected:
    virtual void goOff() {}    // once, until it is armed again
    void rearm() { startExp = false; }
    bool runsHere() const { return view().isMine(); }
    NetworkView& view() const { return *get<NetworkView>(); }
    bool isPlacerDead() const;    // a device of somebody who died meanwhile vanishes
    static Ref<Pawn> pawnOf(const Collider& part);
    void show(const Asset<Template>& picture) const;
    void remove();    // for everybody; copies only hide until then

private:
    void _SendSetOwner(int placer, int side, const CallInfo& info);
    void _StartExplosion(const CallInfo& info);
    bool isReachedBy(const NetworkPlayer& player) const;

    bool startExp = false;
};

}
