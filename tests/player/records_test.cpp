#include "game/player/avatarRecord.h"
#include "game/player/cardRecord.h"

#include <gtest/gtest.h>

#include <limits>

using namespace tess;

namespace {

AvatarRecord sent(const AvatarRecord& record) {
    ViewStream written;
    record.write(written);
    ViewStream read(written.values());
    return AvatarRecord::read(read);
}

}

TEST(AvatarRecord, ArrivesAsItWasSent) {
    AvatarRecord record;
    record.crouches = record.panics = true;
    record.position = {1, 2, 3};
    record.weapon = 8;
    for (auto [pitch, read] : {std::pair(-90.f, -90.f), {0.f, 0.f}, {45.4f, 45.f}, {90.f, 90.f}}) {
        record.pitch = pitch;
        AvatarRecord copy = sent(record);
        EXPECT_EQ(copy.pitch, read);
        EXPECT_TRUE(copy.crouches && copy.panics && !copy.dead && !copy.hides);
        EXPECT_EQ(copy.position, record.position);
        EXPECT_EQ(copy.weapon, 8);
        EXPECT_EQ(copy.weaponSkin, -1);
    }
}

TEST(AvatarRecord, RefusesPlacesThatAreNone) {
    AvatarRecord record;
    record.position.y = std::numeric_limits<float>::quiet_NaN();
    EXPECT_THROW(sent(record), WrongKind);
    record = {};
    record.rotation = {0, 0, 0, 0};
    EXPECT_THROW(sent(record), WrongKind);
}

TEST(CardRecord, TellsCardsWithLevels) {
    const WornCard worn[] = {{7, 2}, {}, {12, 0}, {}};
    EXPECT_EQ(cardRecord(worn), "7;2;-1;12;0;-1");
    using Cards = std::vector<WornCard>;
    EXPECT_EQ(readCardRecord("7;2;-1;12;0;-1", 20), (Cards{{7, 2}, {12, 0}}));
    EXPECT_EQ(readCardRecord("5;9", 20), (Cards{{5, 4}}));
    EXPECT_EQ(readCardRecord("-1;5;1", 20), (Cards{{5, 1}}));
    for (const char* damaged : {"", "5", "a;b", "5;1;", "99999999999;1"})
        EXPECT_FALSE(readCardRecord(damaged, 20)) << damaged;
}
