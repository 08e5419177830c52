#pragma once

#include "game/rules/Pawn.h"

namespace tess {

class AudioClip;
class ClipPlayer;
class PlayerScript;

// A locker in which one of the people can hide. Zombies open and shut an empty locker. A blow on the locker strikes the
// avatar inside.
class HidePlace : public Component {
    COMPONENT(HidePlace, Component)

public:
    enum State { closed, open };

    Ref<Object> CameraPOS;        // seat and eyes of the avatar inside
    Ref<Object> exitTransform;    // place after leaving; none: the same as the seat
    Ref<ClipPlayer> animation;    // of the door: "open" and "close"
    Asset<AudioClip> lockedSound;
    bool lockedExit = false;                                               // true: the avatar inside can't leave
    float minimumY = -30, maximumY = 30, minimumX = -30, maximumX = 30;    // degrees that the avatar inside can turn

    int id() const;
    Ref<PlayerScript> player(const PlayerScript* besides = nullptr) const;    // the avatar inside, or none
    static Ref<HidePlace> at(Vector3 seat);                                   // none: no hiding place has its seat there
    void Activate(const Ref<Pawn>& user);
    void ChangeItemState(int state);
    void SetLockedExit(bool locked) { lockedExit = locked; }
    float Clamp(float yaw) const;
    const Transform& exit() const;
    void clearExit() const;    // removes turrets that stand there and belong to this client

private:
    bool seats(Vector3 position) const;
    void ApplyDamage(const Asset<DamageMessage>& hit);
};

}
