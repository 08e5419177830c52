/*
 * Shows where hits came from. ShowDamageSprite() takes the marks in turn and stores the time and
 * place of the hit; update() then turns and fades the visible marks until their time is over.
 */
#include "game/hud/DamageSprite.h"

#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

#include <cmath>

namespace tess {

void DamageSprite::Sprite::describe(Describe<Sprite>& mark) {
    mark.field("Rotate", &Sprite::Rotate).field("sprite", &Sprite::sprite);
}

void DamageSprite::describe(Describe<DamageSprite>& marks) {
    marks.field("damages", &DamageSprite::damages).field("damageDelay", &DamageSprite::damageDelay);
}

// A hit from straight ahead, such as (0, 0, 5), gives 90 degrees; one from the right gives 0 and
// one from the left 180.
float DamageSprite::angleOf(Vector3 seenFromPlayer) { return glm::degrees(std::atan2(seenFromPlayer.z, seenFromPlayer.x)); }

void DamageSprite::turn(const Sprite& mark) const {
    Vector3 from = Tess::BCS->ps->transform().pointToLocal(mark.lastDamagePos);
    mark.Rotate->transform().setLocalAngles({0, 0, angleOf(from)});
}

void DamageSprite::ShowDamageSprite(float time, Vector3 position) {
    // An empty list must stop here, since the index below is taken modulo its size.
    if (!Tess::BCS || !Tess::BCS->ps || Tess::BCS->ps->dead || damages.empty()) return;
    Sprite& mark = damages[index];
    index = (index + 1) % damages.size();
    mark.lastDamageTime = time;
    mark.lastDamagePos = position;
    mark.Rotate->setActive(true);
    turn(mark);
}

void DamageSprite::update() {
    if (!Tess::BCS || !Tess::BCS->ps) return;
    for (const Sprite& mark : damages) {
        float age = gameTime() - mark.lastDamageTime;
        if (!mark.Rotate || !mark.Rotate->isSwitchedOn()) continue;
        if (age > damageDelay) {
            mark.Rotate->setActive(false);
            continue;
        }
        // The place of the hit is fixed while the player moves and turns, so the angle is worked
        // out again in each frame.
        turn(mark);
        // With a delay of 2 seconds, a mark that is half a second old has an alpha of 0.75. Older
        // marks than the delay were switched off above, so the value doesn't fall below 0.
        mark.sprite->setAlpha(1 - age / damageDelay);
    }
}

}
