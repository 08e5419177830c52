#pragma once

#include "engine/audio/AudioSource.h"
#include "game/core/references.h"

namespace tess {

// Plays one track at a time, in a loop. A new track fades in after the old one has faded out. Track 0 belongs to the menu,
// the others to battles.
class MusicManagerScript : public Component {
    COMPONENT(MusicManagerScript, Component)

public:
    List<AudioClipRef> musicClips;
    float halfChangingTime = 2;    // seconds to fade out, and to fade in
    float maxVolume = 0.5f;
    bool isMute = false;

    void ChangeMusic(int track);    // an unknown track means silence
    void Mute(bool on);

protected:
    void created() override;
    void start() override;
    void update() override;
    void destroyed() override;

private:
    Ref<AudioSource> source_;
    Asset<AudioClip> next_;
    int track_ = -1;
    bool changed_ = true;       // the chosen track has begun
    float timeToChange_ = 0;    // time at which the old track has faded out
};

}
