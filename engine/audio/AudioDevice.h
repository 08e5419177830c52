#pragma once

#include "engine/audio/AudioSource.h"

#include <vector>

struct ALCdevice_struct;
struct ALCcontext_struct;

namespace tess {

// What can be heard. Without an open device, or on a machine that has none, all sources go on in silence.
class AudioDevice {
public:
    static AudioDevice& current();

    bool open();
    void close();
    bool isOpen() const { return context_; }

    float volume() const { return volume_; }    // of everything
    void setVolume(float volume) { volume_ = volume; }

    void update(float seconds);    // once a frame, when everything is in its place
    size_t voiceCount() const;     // sources that are heard now

private:
    friend class AudioClip;
    friend class AudioSource;
    struct Heard {
        AudioSource* source;
        float gain;
        Vector3 place;    // seen from the listener
    };
    void start(AudioSource& source) { sources_.push_back(source); }
    void end(AudioSource& source, bool atOnce);
    Heard hear(AudioSource& source) const;
    void sound(const Heard& heard);
    void release(AudioSource& source, bool atOnce);
    unsigned takeVoice();
    bool load(AudioClip& clip);
    void unload(AudioClip& clip);

    ALCdevice_struct* device_ = nullptr;
    ALCcontext_struct* context_ = nullptr;
    float volume_ = 1;
    std::vector<Ref<AudioSource>> sources_;    // those that play
    std::vector<unsigned> voices_;             // all there are; those without a source ring out or are free
};

}
