#include "engine/audio/AudioSource.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioDevice.h"

#include <cmath>
#include <utility>

namespace tess {

void AudioSource::describe(Describe<AudioSource>& source) {
    source.field("clip", &AudioSource::clip)
        .field("loop", &AudioSource::loop)
        .field("playsOnCreation", &AudioSource::playsOnCreation)
        .field("spatial", &AudioSource::spatial)
        .field("volume", &AudioSource::volume)
        .field("pitch", &AudioSource::pitch)
        .field("delay", &AudioSource::delay)
        .field("near", &AudioSource::near)
        .field("range", &AudioSource::range)
        .method("Play", static_cast<void (AudioSource::*)()>(&AudioSource::play))
        .method("Stop", &AudioSource::stop)
        .method("IsPlaying", &AudioSource::isPlaying);
}

void AudioSource::enabled() {
    if (playsOnCreation) play();
}

void AudioSource::play() {
    stop();
    if (!clip || !isLive()) return;
    sounding_ = clip;
    time_ = -delay;
    playing_ = isNew_ = true;
    AudioDevice::current().start(*this);
}

void AudioSource::play(const Asset<AudioClip>& next) {
    clip = next;
    play();
}

bool AudioSource::isPlaying() const { return playing_ && sounding_; }

void AudioSource::stop() { end(true); }

void AudioSource::end(bool atOnce) {
    if (!std::exchange(playing_, false)) return;
    AudioDevice::current().end(*this, atOnce);
    sounding_ = nullptr;
}

void AudioSource::advance(float seconds) {
    if (std::exchange(isNew_, false)) return;    // the sound starts at the end of this frame
    if (time_ < 0) {                             // the delay doesn't depend on the pitch
        time_ += seconds;
        if (time_ <= 0) return;
        seconds = time_;
        time_ = 0;
    }
    time_ += seconds * std::max(pitch, 0.f);
    float length = sounding_ ? sounding_->length() : 0;
    if (time_ < length) return;
    if (loop && length > 0)
        time_ = std::fmod(time_, length);
    else
        end(false);
}

}
