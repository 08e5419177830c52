#include "engine/net/Realtime.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/Object.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/player/Claims.h"
#include "game/player/HidePlace.h"
#include "game/player/Looks.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"
#include "game/player/avatarRecord.h"
#include "game/player/footing.h"
#include "game/rules/Battle.h"
#include "game/world/bottom.h"

namespace tess {

namespace {

// Copies extrapolate the streamed velocity, so an avatar that a wall holds up sends its real one.
Vector3 realVelocity(Vector3 wanted, const CharacterController& body) {
    const Vector3 real = body.transform().directionToLocal(body.velocity());
    const bool isHeldUp = glm::length(Vector2(real.x, real.z)) < 0.9f * glm::length(Vector2(wanted.x, wanted.z));
    return isHeldUp ? Vector3(real.x, wanted.y, real.z) : wanted;
}

}

void PlayerScript::stream(ViewStream& stream, const CallInfo&) {
    if (stream.isWriting()) {
        AvatarRecord record{dead,
                            controls.down,
                            isHide,
                            escaped,
                            alphaZombie,
                            showPanic,
                            transform().position(),
                            transform().rotation(),
                            controller ? realVelocity(moveDir, *controller) : moveDir,
                            static_cast<int16_t>(currentWeapon),
                            static_cast<int16_t>(currentWeaponSkin),
                            rotationY};
        record.write(stream);
        heading_.tell(anglesOf(record.rotation).y);
        float timeout = Tess::BCS ? Tess::BCS->updatePlayerTimeout : 4;
        if (gameTime() > lastUpdateTime + 0.5f * timeout) {
            lastUpdateTime = gameTime();
            stream.write(gameTime());    // shows that the client is alive
        }
        return;
    }

    AvatarRecord record = AvatarRecord::read(stream);
    if (!initialized) {    // the first record can arrive before start()
        Init();
        view3face = !isOwn();
    }
    lastUpdateTime = gameTime();
    if (claims->isOfLastLife(record.dead)) return;
    if (record.dead && !dead) {
        looks->BecomeDead();    // only a respawn ends this
        dead = true;
    }
    if (dead && !record.dead) wounds->toldAlive(record.position);
    // A streamed "hides" counts only if there is a hiding place at that position.
    const bool wasHidden = std::exchange(isHide, record.hides && HidePlace::at(record.position));
    if (wasHidden && !isHide && !dead) {
        object().setLayer(GameLayer::Player);
        SetView(view3face);
    }
    controls.down = record.crouches;
    alphaZombie = record.alphaZombie;
    showPanic = record.panics;
    if (isHide && looks->bones && looks->bones->isSwitchedOn() && !isOwn()) {
        looks->SetView(true);
        object().setLayer(GameLayer::Spectator);
        looks->ShowName(false);
    }
    correctPlayerPos = record.position;
    // A hidden copy comes back at once, since a grenade out of its hand may be the next message.
    if (transform().position().y < hiddenBelow) transform().setPosition(record.position);
    escaped = record.escaped && claims->mayEscape();
    constexpr float rises = 1;    // metres a second
    grounded = record.velocity.y < rises && footing::stand(record.position);
    correctPlayerRot = record.rotation;
    heading_.tell(anglesOf(record.rotation).y);
    const bool stood = glm::length(Vector2(moveDir.x, moveDir.z)) <= 0.1f;
    moveDir = movement::atMost(stood ? 0.5f * walkSpeed : sprintSpeed, record.velocity);
    if (record.weaponSkin != currentWeaponSkin || record.weapon != currentWeapon)
        ChangeWeapon(record.weapon, record.weaponSkin);
    rotationY = record.pitch;
}

}
