#include "game/referee/RecordTimes.h"

#include <gtest/gtest.h>

using namespace tess;

// Each record tells a step of the avatar, which can be as long as the time between both records allows.
TEST(RecordTimes, TellHowLongAnAvatarCanHaveRun) {
    struct Record {
        double now, age, late;    // as it arrives here
        double passed;            // since the one before
    };
    struct Case {
        const char* what;
        std::vector<Record> records;
    };
    const Case cases[] = {
        {"an even line", {{10.25, 0.1, 0, 0.25}, {10.5, 0.1, 0, 0.25}}},
        {"a line that brings three records at once",
         {{10.85, 0.7, 0.6, 0.25}, {10.85, 0.45, 0.6, 0.25}, {10.85, 0.2, 0.6, 0.25}}},
        {"a record that got lost", {{10.25, 0.1, 0, 0.25}, {10.75, 0.1, 0, 0.5}}},
        {"a stalled line", {{10.25, 0.1, 0, 0.25}, {15.25, 0.1, 5, 5}}},
        {"a program that dates its records back, to have more time for the next step",
         {{10.25, 0.1, 0, 0.25}, {20.25, 9, 0, 10 - 0.5}, {20.5, 0.1, 0, 0.75}}},
        {"a shared clock that was set back by a second", {{10.25, 0.1, 0, 0.25}, {10.5, 1.1, 0, 0.25}}},
    };
    for (const Case& c : cases) {
        RecordTimes times(9.9);
        for (const Record& record : c.records) {
            times.hear(record.now, record.age, record.late);
            EXPECT_NEAR(times.extra() + RecordTimes::pause, record.passed, 1e-9) << c.what << ", at " << record.now;
            times.step();
        }
    }
}
