#pragma once

#include "engine/net/NetworkView.h"
#include "engine/scene/Template.h"
#include "game/rules/DamageMessage.h"

namespace tess {

class ArmedPawn;
class Collider;

// A mine, a charge or a trap that an avatar has put down. On every client the device belongs to the placer's team.
class PlacedDevice : public Component {
    COMPONENT(PlacedDevice, Component)

public:
    int playerId = 0;    // network id of the avatar that placed it
    int team = -1;
    void SetOwner(const Ref<ArmedPawn>& placer);
    void StartExplosion();                         // sets the device off on all clients
    bool isPlaced() const { return isPlaced_; }    // false for a copy that began far from all avatars of its owner
    float late() const { return late_; }           // seconds by which the copy is younger than the device
    bool isFoe(const Pawn& pawn) const;
    DamageMessage hitOf(int16_t weaponType, float damage) const;    // copies deal no damage
    Vector3 settle();    // moves the device down to the ground, and returns the ground's normal; zero: there is none

protected:
    void created() override;
    virtual void goOff() {}    // runs once, until rearm()
    void rearm() { startExp = false; }
    bool runsHere() const { return view().isMine(); }
    NetworkView& view() const { return *get<NetworkView>(); }
    bool isLate() const;    // the placer has died before the device was there
    static Ref<Pawn> pawnOf(const Collider& part);
    void show(const Asset<Template>& picture) const;
    void remove();    // removes the device on all clients; a copy hides until its owner's client has done so

private:
    void vanish() { object().setActive(false); }
    void _SendSetOwner(int placer, int side, const CallInfo& info);
    void _StartExplosion(const CallInfo& info);
    void _destroyGO(const CallInfo& info);
    bool isReachedBy(const NetworkPlayer& player) const;

    bool startExp = false;
    bool isPlaced_ = true;
    float late_ = 0;
};

}
