#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace tess {

double utcSeconds();       // seconds since 1970
int64_t milliseconds();    // a running count: only the difference of two values has a meaning

// A date and time as calendar and clock show them, without a time zone. Compare only values of the same zone.
class DateTime {
public:
    DateTime() = default;    // the first day of year 1
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

    static DateTime utcNow() { return utc(utcSeconds()); }
    static DateTime localNow() { return local(utcSeconds()); }
    static DateTime utc(double utcSeconds);
    static DateTime local(double utcSeconds);
    // Reads "2024-02-29", "2024-02-29 18:30:00" or ISO 8601; a zone is turned into local time. Throws std::invalid_argument.
    static DateTime parse(std::string_view text);

    int year() const { return part(Part::year); }
    int month() const { return part(Part::month); }    // 1 to 12
    int day() const { return part(Part::day); }
    int hour() const { return part(Part::hour); }
    int minute() const { return part(Part::minute); }
    int second() const { return part(Part::second); }
    DateTime date() const;    // midnight of the same day

    DateTime plusDays(double days) const { return plusSeconds(days * 86400); }
    DateTime plusHours(double hours) const { return plusSeconds(hours * 3600); }
    DateTime plusSeconds(double seconds) const;
    double secondsSince(DateTime earlier) const { return static_cast<double>(time_ - earlier.time_) / 1000; }

    std::string shortDate() const { return text("yyyy-MM-dd"); }
    // Replaces yyyy, MM, dd, HH, mm and ss by numbers; all other characters stay.
    std::string text(std::string_view form = "yyyy-MM-dd HH:mm:ss") const;

    friend auto operator<=>(DateTime, DateTime) = default;

private:
    enum class Part { year, month, day, hour, minute, second };
    int part(Part part) const;
    int64_t time_ = -62135596800000;    // milliseconds since 1970 on the same clock
};

}
