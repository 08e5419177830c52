#pragma once

#include "engine/audio/Vorbis.h"
#include "engine/base/Type.h"

namespace tess {

// A sound. Its length is right from the start, also where nothing can be heard.
class AudioClip : public Resource {
    RECORD(AudioClip, Resource)

public:
    explicit AudioClip(Bytes ogg) : sound_(std::move(ogg)) {}
    ~AudioClip() override { unload(); }

    float length() const { return sound_.seconds; }
    bool isMono() const { return sound_.channels == 1; }
    // Whether it can be heard at once. Asking has it loaded in the background, where that is still to be done.
    bool isReady();

protected:
    void unload() override;

private:
    friend class AudioDevice;
    Vorbis sound_;
    unsigned buffer_ = 0;    // of the device
};

}
