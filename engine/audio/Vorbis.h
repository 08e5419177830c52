#pragma once

#include "engine/base/Value.h"

#include <atomic>
#include <memory>

namespace tess {

// A compressed sound. Its length is known at once. A background thread unpacks its samples after the first request for
// them.
class Vorbis {
public:
    explicit Vorbis(Bytes file);    // throws when the file is no sound

    int rate = 0;
    int channels = 0;
    float seconds = 0;

    struct Samples {
        Bytes file;
        std::vector<int16_t> values;    // samples, with the channels interleaved
        std::atomic<bool> ready = false;
    };
    const Samples& samples();    // the first call requests the samples
    void drop();                 // frees the samples once they have been copied

private:
    Bytes file_;
    std::shared_ptr<Samples> samples_;
};

}
