#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/scene/Component.h"

namespace tess {

// Sounds at its object's place, or evenly all around. What it answers doesn't depend on whether anything can be heard.
class AudioSource : public Component {
    COMPONENT(AudioSource, Component)

public:
    Asset<AudioClip> clip;
    bool loop = false;               // switched off while it sounds, it ends with the current round
    bool playsOnCreation = false;    // whenever it is switched on
    bool spatial = true;
    float volume = 1;
    float pitch = 1;               // also the speed
    float delay = 0;               // seconds from play() to the first sound
    float near = 3, range = 60;    // metres: as loud as can be up to here, and silent from there on

    void play();    // from the start; what sounded before is cut
    void play(const Asset<AudioClip>& clip);
    void stop();
    bool isPlaying() const { return playing_ && sounding_; }
    float time() const { return time_; }    // in the clip; below zero while it waits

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
    unsigned voice_ = 0;    // of the device; 0 while it isn't heard
};

}
