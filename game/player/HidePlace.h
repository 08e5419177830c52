#pragma once

#include "engine/audio/AudioClip.h"
#include "game/rules/Pawn.h"

namespace tess {

class ClipPlayer;
class PlayerScript;

// A locker that one of the people can climb into. Zombies open and shut it while it is empty, and a blow on it strikes
// whoever sits inside.
class HidePlace : public Component {
    COMPONENT(HidePlace, Component)

public:
    enum State { closed, open };

    Ref<Object> CameraPOS;        // where the avatar sits, and looks from
    Ref<Object> exitTransform;    // where it stands afterwards; none: there, too
    Ref<ClipPlayer> animation;    // of the door: "open" and "close"
    Asset<AudioClip> lockedSound;
    bool lockedExit = false;                                                   // nobody gets out
    float minimumY = -30, maximumY = 30, minimumX = -30, maximumX = 30;    // how far one sees from inside, in degrees

    int id() const;
    Ref<PlayerScript> player(const PlayerScript* besides = nullptr) const;    // who is inside
    static bool isAt(Vector3 position);                                       // one can sit there
    void Activate(const Ref<Pawn>& user);
    void ChangeItemState(int state);
    void SetLockedExit(bool locked) { lockedExit = locked; }
    float Clamp(float yaw) const;

private:
    bool seats(Vector3 position) const;
    void ApplyDamage(const Asset<DamageMessage>& hit);
};

}
