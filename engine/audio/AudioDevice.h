#pragma once

#include "engine/audio/AudioSource.h"

#include <mutex>
#include <vector>

struct ALCdevice_struct;
struct ALCcontext_struct;

namespace tess {

// Plays all sources. Without an open device they run on in silence.
class AudioDevice {
public:
    static AudioDevice& current();

    bool open();
    void close();
    bool isOpen() const { return context_; }

    float volume() const { return volume_; }    // the volume of all sounds together
    void setVolume(float volume) { volume_ = volume; }

    void update(float seconds);    // called once a frame, after all objects have moved
    size_t voiceCount() const;     // sources that are heard now

    // Copying a minute of music takes several milliseconds, so any thread may call these two. Without a device the number of
    // the buffer is 0.
    unsigned makeBuffer(const std::vector<int16_t>& samples, int channels, int rate);
    void deleteBuffer(unsigned buffer);

private:
    friend class AudioClip;
    friend class AudioSource;
    struct Heard {
        AudioSource* source;
        float gain;
        Vector3 place;    // relative to the listener
    };
    void start(AudioSource& source) { sources_.push_back(source); }
    void end(AudioSource& source, bool atOnce);
    Heard hear(AudioSource& source) const;
    void sound(const Heard& heard);
    void release(AudioSource& source, bool atOnce);
    unsigned takeVoice();
    bool load(AudioClip& clip);
    void unload(AudioClip& clip);

    std::mutex buffers_;    // keeps the device open while another thread fills a buffer
    ALCdevice_struct* device_ = nullptr;
    ALCcontext_struct* context_ = nullptr;
    float volume_ = 1;
    std::vector<Ref<AudioSource>> sources_;    // sources that are playing
    std::vector<unsigned> voices_;             // all voices of the device; those without a source finish their sound
};

}
