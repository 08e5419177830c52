/*
 * Converts between calendar dates, clock times and a count of milliseconds since 1970. A DateTime
 * holds only that count, as its own clock shows it, so changing the zone means shifting the count
 * by the zone's offset. The constructor and parse() turn calendar parts into the count, and part()
 * splits it again for text(). parse() walks through its input with a Scanner, which remembers
 * failures, so that one check at the end is enough.
 */
#include "engine/base/WallClock.h"

#include <charconv>
#include <chrono>
#include <cmath>
#include <ctime>
#include <stdexcept>

namespace tess {

namespace {

using namespace std::chrono;
using Day = time_point<system_clock, days>;

// In milliseconds: 24 * 60 * 60 * 1000.
constexpr int64_t dayLength = 86'400'000;

// floor rounds towards the past, also before 1970: -1 ms belongs to day -1, where a plain division
// would give day 0.
Day dayOf(int64_t time) { return Day(floor<days>(std::chrono::milliseconds(time))); }

// Reads numbers and the signs between them from the front of a text.
struct Scanner {
    std::string_view left;
    // Once false, it stays false. Scanning goes on regardless, and parse() looks at it after the
    // last part.
    bool ok = true;

    // Reads exactly `digits` characters. With fewer left it fails and consumes nothing; a
    // character that isn't part of a number fails as well.
    int number(size_t digits) {
        int value = 0;
        if (left.size() < digits) {
            ok = false;
            return 0;
        }
        auto [end, error] = std::from_chars(left.data(), left.data() + digits, value);
        if (end != left.data() + digits || value < 0) ok = false;
        left.remove_prefix(digits);
        return value;
    }
    // Takes one character if it is among `any`. Its absence is no error, which suits the optional
    // parts.
    bool skip(std::string_view any) {
        if (left.empty() || any.find(left[0]) == any.npos) return false;
        left.remove_prefix(1);
        return true;
    }
    // skip() stands first so that the sign is consumed even after an earlier failure.
    void expect(char sign) { ok = skip({&sign, 1}) && ok; }
};

}

double utcSeconds() { return duration<double>(system_clock::now().time_since_epoch()).count(); }
// The steady clock doesn't jump when the system time is set.
int64_t milliseconds() { return duration_cast<std::chrono::milliseconds>(steady_clock::now().time_since_epoch()).count(); }

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second) {
    year_month_day date{std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)};
    // date.ok() knows the lengths of months and leap years, so 30 February is refused. So is a
    // leap second, 60.
    if (!date.ok() || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59)
        throw std::invalid_argument("no such date or time");
    time_ = sys_days(date).time_since_epoch().count() * dayLength + ((hour * 60 + minute) * 60 + second) * int64_t(1000);
}

DateTime DateTime::utc(double utcSeconds) {
    DateTime result;
    result.time_ = std::llround(utcSeconds * 1000);
    return result;
}

DateTime DateTime::local(double utcSeconds) {
    // floor instead of a cast, so that times before 1970 also fall into the right second.
    auto whole = static_cast<time_t>(std::floor(utcSeconds));
    tm parts{};
    localtime_r(&whole, &parts);
    // The offset is the one in force at that moment, summer time included. Adding it to the
    // original number keeps the fraction of the second.
    return utc(utcSeconds + static_cast<double>(parts.tm_gmtoff));
}

DateTime DateTime::parse(std::string_view text) {
    Scanner scan{text};
    int year = scan.number(4);
    scan.expect('-');
    int month = scan.number(2);
    scan.expect('-');
    int day = scan.number(2);
    int hour = 0, minute = 0, second = 0, zone = 0;
    double fraction = 0;
    bool hasZone = false;
    // Either of the two characters may separate date and time. Without one, the time stays at
    // midnight.
    if (scan.skip("T ")) {
        hour = scan.number(2);
        scan.expect(':');
        minute = scan.number(2);
        if (scan.skip(":")) second = scan.number(2);
        if (scan.skip("."))
            for (double place = 0.1; !scan.left.empty() && isdigit(scan.left[0]); place /= 10)
                fraction += scan.number(1) * place;
        // Whatever follows the time has to be a zone.
        hasZone = !scan.left.empty();
        if (hasZone && !scan.skip("Z")) {
            // The sign is looked at before skip() removes it.
            int sign = scan.left[0] == '-' ? -1 : 1;
            scan.ok = scan.skip("+-") && scan.ok;
            zone = scan.number(2) * 60;
            scan.skip(":");
            // The zone in minutes: "-03:30" gives -(180 + 30) = -210. The colon may be left out,
            // the minutes may not.
            zone = sign * (zone + scan.number(2));
        }
    }
    if (!scan.ok || !scan.left.empty()) throw std::invalid_argument("no date and time: \"" + std::string(text) + "\"");
    // Subtracting the zone leads to UTC: 18:30 at +02:00 becomes 16:30. The constructor throws the
    // same exception for parts out of range.
    DateTime result = DateTime(year, month, day, hour, minute, second).plusSeconds(fraction - zone * 60);
    // Without a zone the text is taken as it stands, and no offset is applied.
    return hasZone ? local(static_cast<double>(result.time_) / 1000) : result;
}

DateTime DateTime::date() const {
    DateTime result;
    result.time_ = dayOf(time_).time_since_epoch().count() * dayLength;
    return result;
}

DateTime DateTime::plusSeconds(double seconds) const {
    DateTime result;
    // Rounded to whole milliseconds.
    result.time_ = time_ + std::llround(seconds * 1000);
    return result;
}

int DateTime::part(Part part) const {
    Day day = dayOf(time_);
    year_month_day date(day);
    // The seconds since midnight, 0 to 86399. They aren't negative before 1970 either, because
    // dayOf() rounds down.
    int seconds = static_cast<int>((time_ - day.time_since_epoch().count() * dayLength) / 1000);
    switch (part) {
    case Part::year: return static_cast<int>(date.year());
    case Part::month: return static_cast<int>(static_cast<unsigned>(date.month()));
    case Part::day: return static_cast<int>(static_cast<unsigned>(date.day()));
    case Part::hour: return seconds / 3600;
    case Part::minute: return seconds / 60 % 60;
    default: return seconds % 60;
    }
}

std::string DateTime::text(std::string_view form) const {
    static constexpr std::pair<std::string_view, Part> parts[] = {{"yyyy", Part::year}, {"MM", Part::month},
                                                                  {"dd", Part::day},    {"HH", Part::hour},
                                                                  {"mm", Part::minute}, {"ss", Part::second}};
    std::string text;
    while (!form.empty()) {
        size_t length = 1;
        std::string piece(form.substr(0, 1));
        for (auto [letters, kind] : parts) {
            if (!form.starts_with(letters)) continue;
            length = letters.size();
            piece = std::to_string(part(kind));
            // Pads with zeros up to the length of the pattern: month 2 becomes "02". A longer
            // number isn't cut.
            piece.insert(0, length - std::min(length, piece.size()), '0');
        }
        text += piece;
        form.remove_prefix(length);
    }
    return text;
}

}
