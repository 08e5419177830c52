#pragma once

#include "engine/scene/Component.h"

namespace tess {

class AudioClip;

// Plays a sound at its object's place, or equally loud everywhere. Its answers are the same without an audio device.
class AudioSource : public Component {
    COMPONENT(AudioSource, Component)

public:
    Asset<AudioClip> clip;
    bool loop = false;               // if set to false while playing, the sound ends after the current loop
    bool playsOnCreation = false;    // plays each time the component is switched on
    bool spatial = true;
    float volume = 1;
    float pitch = 1;               // multiplies the speed, too
    float delay = 0;               // seconds from play() to the first sound
    float near = 3, range = 60;    // metres: full volume up to `near`, silence from `range` on

    void play();    // from the start; a sound that is playing is cut off
    void play(const Asset<AudioClip>& clip);
    void stop();
    bool isPlaying() const;
    float time() const { return time_; }    // position in the clip; below zero during the delay

protected:
    void enabled() override;
    void disabled() override { stop(); }

private:
    friend class AudioDevice;
    void advance(float seconds);
    void end(bool atOnce);

    Asset<AudioClip> sounding_;
    bool playing_ = false;
    bool isNew_ = false;
    float time_ = 0;
    unsigned voice_ = 0;    // number of the device's voice; 0 while the sound isn't heard
};

}
