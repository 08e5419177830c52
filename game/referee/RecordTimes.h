#pragma once

#include "engine/net/Realtime.h"
#include "game/referee/delays.h"

#include <algorithm>

namespace tess {

// The times at which an avatar's client has written its records. A line brings them unevenly, and only their own time tells
// how far the avatar can have run between them. A changed program could write any time, so it is believed as far as the line
// can have delayed the record. All times are in seconds.
class RecordTimes {
public:
    static constexpr double pause = 1.0 / Realtime::streamsPerSecond;    // between two records

    RecordTimes() = default;
    explicit RecordTimes(double begin) : last_(begin) {}

    // `age`: of the record by its own time. `late`: by which the line may delay messages now.
    void hear(double now, double age, double late) {
        const double written = now - std::clamp(age, 0.0, delays::usualPause + late);
        // The clock that all members share may be corrected backwards, and time goes on between two records all the same.
        const double next = std::max(written, std::min(last_ + pause, now));
        passed_ += next - last_;
        last_ = next;
    }
    double last() const { return last_; }

    // The time that the records have taken beyond the usual pause, since the last step of the way.
    double extra() const { return passed_ - pause; }
    void step() { passed_ = 0; }

private:
    double last_ = 0, passed_ = 0;
};

}
