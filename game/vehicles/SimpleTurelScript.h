#pragma once

#include "engine/graphics/View.h"
#include "game/referee/Hazard.h"
#include "game/vehicles/TransportScript.h"

namespace tess {

// A mounted gun. It turns with its gunner's look, heats up while it fires and has to cool down. All clients show its shots,
// and only those of the gunner's client deal damage.
class SimpleTurelScript : public TransportScript, public Hazard {
    COMPONENT(SimpleTurelScript, TransportScript)

public:
    Ref<Object> platform;             // turns with the gunner's view
    List<Ref<Object>> turrelGun;      // barrels that spin while it fires
    List<Ref<Object>> turrelShoot;    // muzzles, in the order in which they fire; each may have a sound and a flash
    Asset<Template> bulletGO;
    float damage = 20, distance = 1000;
    float shootDeltaTime = 0.5f;    // seconds
    float overHeat = 0;             // from 1 on the gun doesn't fire
    Harm harm() const override;
    bool isUsedBy(const Ref<NetworkPlayer>& player, bool isOwner) const override;

protected:
    void created() override;
    void TransportDrive(int place) override;
    void TransportUpdate(int place) override;
    void NetSender() override;

private:
    void DriveCar();
    void CreateShot(const Ray& aim);
    void _CreateShot(Vector3 rayOrigin, Vector3 rayDirection, const CallInfo& info);
    Routine CreateBullet(Vector3 eyes, Vector3 shotPoint, Asset<DamageMessage> hit);
    void _NS(Quaternion rotation, float heat, const CallInfo& info);

    float lastShootTime = -1000;
    Quaternion newRotation = noRotation;
};

}
