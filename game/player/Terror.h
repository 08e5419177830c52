#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/scene/Component.h"

namespace tess {

class AudioSource;
class HideConfigObject;
class PlayerScript;

// What people and zombies feel of each other. Panic grows in people while zombies live, slower in a hiding place; who can
// bear no more is seen through walls until he has calmed down. The own player hears his heart and his breath.
class Terror : public Component {
    COMPONENT(Terror, Component)

public:
    Asset<AudioClip> heartBeat, breath;
    float panic() const { return panic_; }    // 0 to 1; of an avatar that runs here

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
    float nextWarning_ = 0;    // to others, and to the own player
    bool marks_ = false;
};

}
