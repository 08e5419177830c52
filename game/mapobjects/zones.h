#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/base/List.h"
#include "engine/scene/Component.h"

namespace tess {

class AudioClip;
class RigidBody;

// A volume in which something happens once, on this client.
class Zone : public Component {
    COMPONENT(Zone, Component)

public:
    bool once = false;    // it has happened

protected:
    void created() override;    // turns all its colliders into triggers
    void triggerStayed(Collider& other) override;
    virtual bool isFor(const Object& who) const;    // any avatar
    virtual void begin() {}
};

// Slows the game down for a moment when the own avatar comes in.
class SlowMo : public Zone {
    COMPONENT(SlowMo, Zone)

public:
    float timeScale = 0.1f;
    float resetTime = 0.5f;    // seconds of the slow time

protected:
    bool isFor(const Object& who) const override;
    void begin() override;
    void destroyed() override;

private:
    void Reset();
    bool isSlow_ = false;
};

class ObjActivator : public Zone {
    COMPONENT(ObjActivator, Zone)

public:
    List<Ref<Object>> objsToActivate;

protected:
    void begin() override;
};

class ComponentActivator : public Zone {
    COMPONENT(ComponentActivator, Zone)

public:
    List<Ref<Component>> objsToActivate;
    bool isEnabled = true;    // the components' new state

protected:
    void begin() override;
};

// Lets things fall.
class RigidActivator : public Zone {
    COMPONENT(RigidActivator, Zone)

public:
    List<Ref<RigidBody>> objsToActivate;
    bool isKinematic = true;    // keeps the objects in place until then

protected:
    void created() override;
    void begin() override;
};

// Shakes the view of the own avatar when it comes in.
class TriggerShake : public Zone {
    COMPONENT(TriggerShake, Zone)

public:
    float Amplitude = 0.1f;    // metres
    float Duration = 5;        // seconds
    float Frequency = 15;      // a second

protected:
    bool isFor(const Object& who) const override;
    void begin() override;

private:
    Routine shake();
};

// Plays one of its sounds when something comes in, and then pauses for a while.
class SoundTrigger : public Component {
    COMPONENT(SoundTrigger, Component)

public:
    float vol = 1, pitch = 1;
    float start = 5, finish = 10;    // seconds of the pause, between these two
    List<Asset<AudioClip>> clip;     // the last one is heard only when it is alone
    List<Ref<ClipPlayer>> animations;
    List<Asset<AnimationClip>> animationClips;    // each of them plays one

protected:
    void triggerEntered(Collider& other) override;

private:
    float cooldown = 0;    // game time until which the zone is silent
};

}
