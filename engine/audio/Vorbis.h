#pragma once

#include "engine/base/Value.h"

#include <memory>
#include <optional>

namespace tess {

// A compressed sound. Its length is known at once.
class Vorbis {
public:
    explicit Vorbis(Bytes file);    // throws when the file is no sound

    int rate = 0;
    int channels = 0;
    float seconds = 0;

    // The number of a buffer of OpenAL that holds the sound and belongs to the caller from now on. The first call starts
    // unpacking in the background, and there is no buffer until that has ended.
    std::optional<unsigned> takeBuffer();

    struct Unpacked;

private:
    Bytes file_;
    std::shared_ptr<Unpacked> unpacked_;
};

}
