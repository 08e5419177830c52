#pragma once

#include "engine/audio/Vorbis.h"
#include "engine/base/Type.h"

namespace tess {

// A sound. Its length is known from the start, also without an audio device.
class AudioClip : public Resource {
    RECORD(AudioClip, Resource)

public:
    explicit AudioClip(Bytes ogg) : sound_(std::move(ogg)) {}
    ~AudioClip() override { unload(); }

    float length() const { return sound_.seconds; }
    // Whether the sound can be played without a delay. The first call starts loading it in the background.
    bool isReady();

protected:
    void unload() override;

private:
    friend class AudioDevice;
    Vorbis sound_;
    unsigned buffer_ = 0;    // number of the device's buffer
};

}
