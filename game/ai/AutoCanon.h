#pragma once

#include "engine/net/ViewStream.h"
#include "engine/scene/Template.h"
#include "game/referee/Hazard.h"
#include "game/rules/Pawn.h"

namespace tess {

class PlacedDevice;
class WeaponScript;

// A turret that a player has placed. Once a second it looks for the nearest foe, turns to him and fires until it is empty.
// The client that placed the turret decides; copies show the turning head and the shots.
class AutoCanon : public Pawn, public Streamed, public Hazard {
    COMPONENT(AutoCanon, Pawn)

public:
    Ref<Object> head;    // turns to the target
    Ref<WeaponScript> gun;
    Asset<Template> bulletGO, ragdoll;    // ragdoll: the wreck
    int damage = 10, maxAmmo = 100, maxHealth = 30;
    float AngelSpeed = 240;    // degrees a second
    float shootDelay = 1, accuarcy = 1, fatalDistance = 10;
    float minShotDist = 30;    // range of sight in metres

    int ammo() const { return _ammo; }
    Harm harm() const override;
    int getTeam() const override { return team; }
    void ApplyDamage(const Asset<DamageMessage>& hit);
    void Remove();    // called by the client that placed the turret

    void stream(ViewStream& stream, const CallInfo& info) override;

protected:
    void created() override;
    void start() override;
    void update() override;

private:
    void replaceOther() const;    // an avatar can have only one turret
    void Aim();
    bool sees(const Pawn& pawn) const;
    bool turnTo(Vector3 point);
    void OwnerIsDead() { invoke("Remove", 1); }
    void _FireGun(Vector3 point, const CallInfo& info);
    void _ApplyDamage(int16_t damage, int killer, int16_t weaponType, const CallInfo& info);
    void _Die(const CallInfo& info);

    Ref<PlacedDevice> device_;
    Ref<Pawn> target_;
    int _ammo = 0, _health = 0;
    float nextShoot = 0;
};

}
