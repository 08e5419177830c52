#include "engine/audio/AudioDevice.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioListener.h"
#include "engine/scene/Object.h"

#include <AL/al.h>
#include <AL/alc.h>

#include <algorithm>
#include <utility>

namespace tess {

namespace {

constexpr ptrdiff_t mostVoices = 48;
constexpr float inaudible = 0.003f;
constexpr float lateness = 0.1f;    // a sound may start this many seconds late instead of losing its beginning

}

AudioDevice& AudioDevice::current() {
    static AudioDevice& device = *new AudioDevice;    // never destroyed, since clips may live as long
    return device;
}

bool AudioDevice::open() {
    if (context_) return true;
    device_ = alcOpenDevice(nullptr);
    if (!device_) return false;
    context_ = alcCreateContext(device_, nullptr);
    if (context_ && alcMakeContextCurrent(context_)) {
        alDistanceModel(AL_NONE);    // hear() computes the volumes
        return true;
    }
    close();
    return false;
}

void AudioDevice::close() {
    const std::lock_guard lock(buffers_);
    for (const Ref<AudioSource>& source : sources_) {
        if (source) source->voice_ = 0;
    }
    voices_.clear();
    alcMakeContextCurrent(nullptr);
    if (context_) alcDestroyContext(context_);
    if (device_) alcCloseDevice(device_);
    context_ = nullptr;
    device_ = nullptr;
}

void AudioDevice::end(AudioSource& source, bool atOnce) {
    std::erase(sources_, Ref<AudioSource>(source));
    release(source, atOnce);
}

// A finished sound may lag a little behind its source, so its voice plays on to the end.
void AudioDevice::release(AudioSource& source, bool atOnce) {
    if (!source.voice_) return;
    alSourcei(source.voice_, AL_LOOPING, AL_FALSE);
    if (atOnce) alSourceStop(source.voice_);
    source.voice_ = 0;
}

void AudioDevice::update(float seconds) {
    for (const Ref<AudioSource>& source : std::vector(sources_)) {
        if (source) source->advance(seconds);
    }
    if (!context_) return;
    std::vector<Heard> all;
    for (const Ref<AudioSource>& source : sources_) {
        if (source && source->isPlaying() && source->time_ >= 0) all.push_back(hear(*source));
    }
    std::sort(all.begin(), all.end(), [](const Heard& a, const Heard& b) { return a.gain > b.gain; });
    auto silent = std::find_if(all.begin(), all.end(), [](const Heard& heard) { return heard.gain < inaudible; });
    if (silent - all.begin() > mostVoices) silent = all.begin() + mostVoices;
    for (auto heard = silent; heard != all.end(); ++heard) release(*heard->source, true);
    for (auto heard = all.begin(); heard != silent; ++heard) sound(*heard);
}

size_t AudioDevice::voiceCount() const {
    return static_cast<size_t>(
        std::count_if(sources_.begin(), sources_.end(), [](auto& source) { return source && source->voice_; }));
}

AudioDevice::Heard AudioDevice::hear(AudioSource& source) const {
    Heard heard{&source, source.volume * volume_, zero};
    Ref<AudioListener> listener = AudioListener::current();
    if (!source.spatial || !listener) return heard;
    heard.place = listener->transform().directionToLocal(source.transform().position() - listener->transform().position());
    float distance = glm::length(heard.place);
    float faded = clamp01((source.range - distance) / std::max(source.range * 0.4f, 0.01f));
    heard.gain *= source.near / std::max(distance, source.near) * faded;
    return heard;
}

void AudioDevice::sound(const Heard& heard) {
    AudioSource& source = *heard.source;
    if (!load(*source.sounding_)) return;
    bool isNew = !source.voice_;
    if (isNew) source.voice_ = takeVoice();
    if (!source.voice_) return;
    alSourcef(source.voice_, AL_GAIN, std::min(heard.gain, 1.f));
    alSourcef(source.voice_, AL_PITCH, std::max(source.pitch, 0.01f));
    alSourcei(source.voice_, AL_LOOPING, source.loop);
    alSource3f(source.voice_, AL_POSITION, heard.place.x, heard.place.y, -heard.place.z);
    if (!isNew) return;
    alSourcei(source.voice_, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcei(source.voice_, AL_BUFFER, static_cast<ALint>(source.sounding_->buffer_));
    if (source.time_ > lateness) alSourcef(source.voice_, AL_SEC_OFFSET, source.time_);
    alSourcePlay(source.voice_);
}

unsigned AudioDevice::takeVoice() {
    for (unsigned voice : voices_) {
        bool used =
            std::any_of(sources_.begin(), sources_.end(), [&](auto& source) { return source && source->voice_ == voice; });
        ALint state = 0;
        if (!used) alGetSourcei(voice, AL_SOURCE_STATE, &state);
        if (!used && state != AL_PLAYING) return voice;
    }
    ALuint voice = 0;
    alGetError();
    alGenSources(1, &voice);
    if (alGetError() != AL_NO_ERROR) return 0;
    voices_.push_back(voice);
    return voice;
}

bool AudioDevice::load(AudioClip& clip) {
    if (!context_ || clip.buffer_) return true;
    const std::optional<unsigned> buffer = clip.sound_.takeBuffer();
    clip.buffer_ = buffer.value_or(0);
    return buffer.has_value();
}

unsigned AudioDevice::makeBuffer(const std::vector<int16_t>& samples, int channels, int rate) {
    const std::lock_guard lock(buffers_);
    ALuint buffer = 0;
    if (!context_) return buffer;
    alGenBuffers(1, &buffer);
    alBufferData(buffer, channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                 static_cast<ALsizei>(samples.size() * sizeof(int16_t)), rate);
    return buffer;
}

void AudioDevice::deleteBuffer(unsigned buffer) {
    const std::lock_guard lock(buffers_);
    if (context_ && buffer) alDeleteBuffers(1, &buffer);
}

void AudioDevice::unload(AudioClip& clip) {
    if (!clip.buffer_) return;
    for (unsigned voice : context_ ? voices_ : std::vector<unsigned>()) {
        ALint buffer = 0;
        alGetSourcei(voice, AL_BUFFER, &buffer);
        if (static_cast<unsigned>(buffer) != clip.buffer_) continue;
        alSourceStop(voice);
        alSourcei(voice, AL_BUFFER, 0);
    }
    deleteBuffer(std::exchange(clip.buffer_, 0));
}

}
