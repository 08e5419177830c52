#pragma once

#include "engine/scene/Component.h"

namespace tess {

class AudioClip;
class AudioSource;
class HideConfigObject;
class PlayerScript;

// The panic of people in an infection. It grows while zombies live, slower in a hiding place. At its peak zombies see the
// avatar through walls until the panic is over. The own player hears heart and breath.
class Terror : public Component {
    COMPONENT(Terror, Component)

public:
    Asset<AudioClip> heartBeat, breath;
    float panic() const { return panic_; }    // 0 to 1, on the client that runs the avatar

protected:
    void created() override;
    void update() override;

private:
    void PanicManagement(const HideConfigObject& config);
    void beat();
    void sense();
    Ref<PlayerScript> findNearestPlayer() const;
    void _NotifyAbility(const CallInfo& info);
    static Ref<AudioSource> play(Ref<AudioSource> source, const Asset<AudioClip>& clip, Object& object);

    Ref<PlayerScript> avatar_;
    Ref<AudioSource> heart_, lungs_;
    float panic_ = 0;
    float nextWarning_ = 0;    // game time of the next warning
    bool marks_ = false;
};

}
