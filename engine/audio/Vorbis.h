#pragma once

#include "engine/base/Value.h"

#include <atomic>
#include <memory>

namespace tess {

// A compressed sound. Its length is known at once, its samples when somebody has asked for them and a thread in the
// background has unpacked them.
class Vorbis {
public:
    explicit Vorbis(Bytes file);    // throws when it is no sound

    int rate = 0;
    int channels = 0;
    float seconds = 0;

    struct Samples {
        Bytes file;
        std::vector<int16_t> values;    // channels side by side
        std::atomic<bool> ready = false;
    };
    const Samples& samples();    // asks for them
    void drop();                 // once they are elsewhere

private:
    Bytes file_;
    std::shared_ptr<Samples> samples_;
};

}
