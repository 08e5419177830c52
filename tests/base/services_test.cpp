/*
 * Checks small services that the rest of the engine leans on: settings files, analytics, random
 * numbers, allowances, dates and XML texts. The tests that write files share a fixture with a
 * fresh folder for each test, which is removed afterwards. The others need no files and pass in
 * fixed seeds and times, so that their results can be foretold.
 */
#include "engine/base/Allowance.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Settings.h"
#include "engine/base/WallClock.h"
#include "engine/base/analytics.h"
#include "engine/base/files.h"
#include "engine/base/xml.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <set>

using namespace tess;
using namespace std::string_literals;
using testing::ElementsAre;

class FilesTest : public testing::Test {
protected:
    FilesTest() {
        std::string name = (std::filesystem::temp_directory_path() / "tessora-XXXXXX").string();
        // mkdtemp replaces the X signs in the given text itself, so it needs a writable string and
        // not a constant.
        folder = mkdtemp(name.data());
        setLogEcho(LogEcho::nothing);
    }
    ~FilesTest() {
        std::filesystem::remove_all(folder);
        setLogEcho(LogEcho::everything);
    }
    // Copies the text, because a view mustn't outlive the bytes it looks at.
    std::string textOf(const char* name) { return std::string(ByteView(readFile(folder / name)).text()); }
    std::filesystem::path folder;
};

TEST_F(FilesTest, SettingsReadBackAsTheKindThatWasWritten) {
    // The folder "new" doesn't exist yet, so writing the settings has to create it.
    const std::filesystem::path file = folder / "new" / "settings.txt";
    {
        // Nothing calls save here; leaving the block must write the file before it is read below.
        Settings written(file);
        written.set("bought Pack 3", 0);
        written.set("volume", 0.1f);
        // Tabs and line ends divide the entries of the file, so in names and texts they have to be
        // escaped, and the backslash with them.
        written.set("name\n", "Ann\tB\\n\r\n");
    }
    Settings read(file);
    EXPECT_TRUE(read.has("bought Pack 3"));
    // A stored 0 is a value, so the fallback of 5 isn't used.
    EXPECT_EQ(read.getInt("bought Pack 3", 5), 0);
    EXPECT_EQ(read.getFloat("volume"), 0.1f);
    EXPECT_EQ(read.getText("name\n"), "Ann\tB\\n\r\n");
    // The volume was written as a float, and asking for an int gives the fallback instead of
    // converting.
    EXPECT_EQ(read.getInt("volume", 5), 5);
    EXPECT_EQ(read.getText("absent", "x"), "x");
    EXPECT_EQ(std::filesystem::status(file).permissions(),
              std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);

    read.eraseAll();
    read.save();
    EXPECT_FALSE(Settings(file).has("volume"));
}

TEST_F(FilesTest, DamagedSettingsLoseOnlyTheirDamagedLines) {
    // A line is kind, name and value with tabs between. Spoilt here are a line of junk, a number
    // with a letter, a line without a name and an unknown kind. The s suffix keeps the zero byte,
    // at which a plain literal would end.
    writeFile(folder / "s", "int\tkills\t7\n\0\xff\x01 junk\nint\tlevel\t7x\nfloat\nmob\tx\ty\ntext\tuid\tmob@1"s);
    Settings read(folder / "s");
    EXPECT_EQ(read.getInt("kills"), 7);
    EXPECT_EQ(read.getText("uid"), "mob@1");
    EXPECT_FALSE(read.has("level"));
    EXPECT_NO_THROW(Settings(folder).getInt("a folder is no file"));
}

TEST_F(FilesTest, AnalyticsAreJsonLines) {
    openAnalytics(folder / "events");
    sendAnalytics("Card select", {{"card", 7}, {"name", "Ann"}, {"part", 0.5f}});
    // Only one event was sent, so the whole file is a single JSON text.
    Json line = Json::parse(textOf("events"));
    EXPECT_EQ(line["event"], Json("Card select"));
    EXPECT_EQ(line["details"].write(), R"({"card":7,"name":"Ann","part":0.5})");
}

TEST(Random, StaysInItsRangeAndReachesBothEnds) {
    Random random(7);
    std::set<int> drawn;
    for (int i = 0; i < 200; ++i) {
        // The upper end is left out: from -1 to 3 gives -1, 0, 1 and 2.
        drawn.insert(random.whole(-1, 3));
        float part = random.between(-2, 2);
        EXPECT_TRUE(part >= -2 && part <= 2);
        EXPECT_NEAR(glm::length(random.onSphere()), 1, 1e-5);
        EXPECT_LE(glm::length(random.inSphere()), 1.00001f);
    }
    EXPECT_THAT(drawn, ElementsAre(-1, 0, 1, 2));
    // An empty range gives its lower end.
    EXPECT_EQ(random.whole(5, 5), 5);
    // The width of this range doesn't fit in an int. Equal seeds must give equal numbers.
    EXPECT_EQ(Random(3).whole(INT32_MIN, INT32_MAX), Random(3).whole(INT32_MIN, INT32_MAX));
}

TEST(Allowance, OutlivesAClockThatGoesBack) {
    Allowance budget(1, 10);
    EXPECT_TRUE(budget.take(10, 5000));
    // The clock falls from 5000 to 0. That brings nothing in, but counting goes on from the new
    // time: two seconds later there are 2 again, and taking them leaves none.
    EXPECT_FALSE(budget.take(1, 0));
    EXPECT_TRUE(budget.take(2, 2));
    EXPECT_FALSE(budget.take(1, 2));
}

TEST(WallClock, DatesAddAndCompare) {
    const DateTime leap(2024, 2, 29, 18, 5, 9);
    EXPECT_EQ(leap.text("MMddyyyyHHmm"), "022920241805");
    EXPECT_EQ(leap.plusDays(1).text(), "2024-03-01 18:05:09");
    // Nineteen hours before 18:05 is past midnight, on the day before.
    EXPECT_EQ(leap.plusHours(-19).shortDate(), "2024-02-28");
    EXPECT_EQ(leap.date(), DateTime(2024, 2, 29));
    // Times before 1970 are negative, and the day must still be rounded down.
    EXPECT_EQ(DateTime(1969, 12, 31, 23).date(), DateTime(1969, 12, 31));
    EXPECT_EQ(DateTime::utc(1'600'000'000).text(), "2020-09-13 12:26:40");
    EXPECT_EQ(DateTime().text(), "0001-01-01 00:00:00");
    EXPECT_EQ(leap.secondsSince(leap.date()), 18 * 3600 + 5 * 60 + 9);
    EXPECT_THROW(DateTime(2023, 2, 29), std::invalid_argument);
}

TEST(WallClock, TextsBecomeDates) {
    setenv("TZ", "EST5", 1);    // five hours behind
    // The C library takes up the changed variable here.
    tzset();
    // A time without a zone is kept as local time, and one with a zone is converted: 18:30+03:00
    // is 15:30 UTC and so 10:30 here. Fractions of a second are dropped.
    for (auto [text, date] : {
             std::pair("2024-02-29", "2024-02-29 00:00:00"),
             {"2024-02-29 18:30:00", "2024-02-29 18:30:00"},
             {"2024-02-29T18:30", "2024-02-29 18:30:00"},
             {"2024-02-29T18:30:10.25", "2024-02-29 18:30:10"},
             {"2024-02-29T18:30:00Z", "2024-02-29 13:30:00"},
             {"2024-02-29T18:30:00+03:00", "2024-02-29 10:30:00"},
             {"2024-02-29T18:30:00-0100", "2024-02-29 14:30:00"},
         })
        EXPECT_EQ(DateTime::parse(text).text(), date) << text;
    for (const char* bad : {"", "24-2-9", "2024-02-30", "2024-02-29x", "2024-02-29 25:00:00", "2024-02-29 18:30:00 ",
                            "2024-02-29T18:30+", "-024-02-29"})
        EXPECT_THROW(DateTime::parse(bad), std::invalid_argument) << bad;
}

TEST(Xml, TextsOfElementsByName) {
    // Elements are found at any depth and in the order of the text; entities are resolved, spaces
    // are kept and an empty element gives an empty text.
    EXPECT_THAT(xmlTexts("<?xml version='1.0'?><a><uid>1</uid><b><uid> x&amp;y </uid></b><uid/></a>", "uid"),
                ElementsAre("1", " x&y ", ""));
    EXPECT_THROW(xmlTexts("<a><1/></a>", "uid"), std::runtime_error);
}
