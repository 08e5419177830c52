#include "engine/graphics/Renderer.h"
#include "engine/net/Realtime.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/Object.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/player/HidePlace.h"
#include "game/player/PlayerScript.h"
#include "game/player/avatarRecord.h"
#include "game/rules/Battle.h"

namespace tess {

namespace {

// Copies go on with what they are told, so who runs against a wall has to say that he stands there.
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
    if (!initialized) {    // it comes with the object, before the first frame
        Init();
        view3face = !isOwn();
    }
    lastUpdateTime = gameTime();
    if (record.dead && !dead) {
        BecomeDead();    // only a respawn brings it back
        dead = true;
    }
    // Nobody is hidden by his word alone.
    const bool wasHidden = std::exchange(isHide, record.hides && HidePlace::isAt(record.position));
    if (wasHidden && !isHide && !dead) {
        object().setLayer(GameLayer::Player);
        SetView(view3face);
    }
    controls.down = record.crouches;
    escaped = record.escaped;
    alphaZombie = record.alphaZombie;
    showPanic = record.panics;
    if (isHide && bones && bones->isSwitchedOn() && !isOwn()) {
        if (skin) skin->setEnabled(false);
        object().setLayer(GameLayer::Spectator);
        bones->setActive(false);
        ShowName(false);
    }
    correctPlayerPos = record.position;
    correctPlayerRot = record.rotation;
    heading_.tell(anglesOf(record.rotation).y);
    const Vector2 pace(record.velocity.x, record.velocity.z);
    const bool stood = glm::length(Vector2(moveDir.x, moveDir.z)) <= 0.1f;
    const float most = stood ? 0.5f * walkSpeed : sprintSpeed, part = most / std::max(glm::length(pace), most);
    moveDir = {pace.x * part, record.velocity.y, pace.y * part};
    if (record.weaponSkin != currentWeaponSkin || record.weapon != currentWeapon)
        ChangeWeapon(record.weapon, record.weaponSkin);
    rotationY = record.pitch;
}

}
