/*
 * Converts tick counts to calendar parts, text and Unix seconds and back, and keeps the
 * application's times. Parts and text go through ToParts and From, which shift between days since
 * year 1 and the days since 1970 that std::chrono counts. Clock reads the system's clocks until
 * SetWallClock is called; from then on its wall time and Steady move only through Advance, which
 * also counts the frames.
 */
#include "engine/core/clock.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>

#include "engine/core/format.h"
#include "engine/core/instances.h"

namespace engine {

namespace {

// Days from January 1 of year 1 to January 1, 1970: 1969 * 365 + 477 leap days.
constexpr int64_t kDaysToUnix = 719162;
constexpr int64_t kSecondsPerDay = 86400;

std::chrono::sys_days DaysOf(int64_t days) { return std::chrono::sys_days(std::chrono::days(days - kDaysToUnix)); }

}  // namespace

// Division truncates toward zero, so this needs ticks that aren't negative. Ticks below a
// millisecond are dropped.
DateTime::Parts DateTime::ToParts() const {
    const int64_t seconds = ticks / kTicksPerSecond;
    const std::chrono::year_month_day date(DaysOf(seconds / kSecondsPerDay));
    const int64_t rest = seconds % kSecondsPerDay;
    // A rest of 45296 seconds gives 12:34:56.
    return {int(date.year()),      int(unsigned(date.month())), int(unsigned(date.day())), int(rest / 3600),
            int(rest / 60 % 60), int(rest % 60),              int(ticks % kTicksPerSecond / 10000)};
}

// Checks nothing: the time parts are simply summed, so 1000 milliseconds carry into the next
// second.
DateTime DateTime::From(const Parts& p) {
    const std::chrono::year_month_day date{std::chrono::year(p.year), std::chrono::month(unsigned(p.month)),
                                           std::chrono::day(unsigned(p.day))};
    const int64_t days = std::chrono::sys_days(date).time_since_epoch().count() + kDaysToUnix;
    const int64_t seconds = days * kSecondsPerDay + p.hour * 3600 + p.minute * 60 + p.second;
    return {seconds * kTicksPerSecond + p.millisecond * int64_t(10000)};
}

double DateTime::UnixSeconds() const {
    // The subtraction is done in whole ticks because a present-day count, about 6.4e17, is too
    // large for a double to hold exactly.
    return double(ticks - kDaysToUnix * kSecondsPerDay * kTicksPerSecond) / double(kTicksPerSecond);
}

DateTime DateTime::FromUnixSeconds(double seconds) {
    return DateTime{kDaysToUnix * kSecondsPerDay * kTicksPerSecond}.AddSeconds(seconds);
}

std::string DateTime::ToText() const {
    const Parts p = ToParts();
    return Format("{:02}/{:02}/{:04} {:02}:{:02}:{:02}", p.month, p.day, p.year, p.hour, p.minute, p.second);
}

std::optional<DateTime> DateTime::Parse(std::string_view given) {
    const std::string text(given);
    Parts p;
    int end = 0;
    const auto complete = [&] {
        // sscanf stores `end` only when it gets as far as %n, so 0 means that the pattern broke
        // off earlier.
        return end > 0 && text.find_first_not_of(" \t\r\n", size_t(end)) == std::string::npos;
    };
    const auto checked = [&]() -> std::optional<DateTime> {
        const std::chrono::year_month_day date{std::chrono::year(p.year), std::chrono::month(unsigned(p.month)),
                                               std::chrono::day(unsigned(p.day))};
        // `ok()` knows the length of each month, so February 30 is refused.
        if (!date.ok() || p.year < 1 || p.year > 9999 || p.hour < 0 || p.hour > 23 || p.minute < 0 || p.minute > 59 ||
            p.second < 0 || p.second > 59)
            return std::nullopt;
        return From(p);
    };
    if (std::sscanf(text.c_str(), " %d/%d/%d%n", &p.month, &p.day, &p.year, &end) == 3) {
        if (complete()) return checked();
        if (std::sscanf(text.c_str() + end, " %d:%d:%d%n", &p.hour, &p.minute, &p.second, &end) != 3)
            return std::nullopt;
        return checked();
    }
    // The first pattern has already put the 2024 of "2024-05-06" into the month before failing at
    // the dash.
    p = {};
    end = 0;
    if (std::sscanf(text.c_str(), " %4d-%2d-%2d%n", &p.year, &p.month, &p.day, &end) != 3) return std::nullopt;
    if (complete()) return checked();
    char separator = 0;
    double seconds = 0;
    const int read = std::sscanf(text.c_str() + end, "%c%2d:%2d:%lf", &separator, &p.hour, &p.minute, &seconds);
    // Three items are enough, as in "T12:30", where the seconds stay 0. The negated range also
    // refuses NaN, which %lf can read.
    if (read < 3 || (separator != 'T' && separator != ' ') || !(seconds >= 0 && seconds < 60)) return std::nullopt;
    p.second = int(seconds);
    // Rounds to the nearest millisecond: 7.25 gives 250, and 59.9996 gives 1000, which From
    // carries over.
    p.millisecond = int((seconds - p.second) * 1000 + 0.5);
    return checked();
}

Clock& Clock::Instance() { return Single<Clock>(); }

DateTime Clock::UtcNow() const {
    if (wall_) return *wall_;
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    const int64_t ticks =
        std::chrono::duration_cast<std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>>(now).count();
    return {kDaysToUnix * kSecondsPerDay * DateTime::kTicksPerSecond + ticks};
}

// Only differences between two results mean something, and not across a call of SetWallClock,
// which changes the source.
double Clock::Steady() const {
    if (wall_) return sinceStart_;
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

DateTime Clock::Now() const {
    const DateTime utc = UtcNow();
    if (wall_) return utc.AddSeconds(hoursEast_ * 3600);
    const std::time_t seconds = std::time_t(utc.UnixSeconds());
    std::tm local{};
    localtime_r(&seconds, &local);
    // `tm_gmtoff` is the zone's offset in seconds at that moment, daylight saving included. Adding
    // it to the ticks keeps the fraction of the second.
    return {utc.ticks + int64_t(local.tm_gmtoff) * DateTime::kTicksPerSecond};
}

void Clock::SetWallClock(DateTime utc, double hoursEast) {
    wall_ = utc;
    hoursEast_ = hoursEast;
}

// The time since the start and a set wall clock take the full seconds, even while paused. With the
// default maximum and a time scale of 0.5, a frame of 0.5 s adds 0.5 to them but about 0.167 to
// the game time.
void Clock::Advance(double seconds, bool paused) {
    ++frameNumber_;
    isPaused_ = paused;
    sinceStart_ += seconds;
    if (wall_) wall_ = wall_->AddSeconds(seconds);
    unscaledFrame_ = std::min(float(seconds), maximumFrame);
    frame_ = paused ? 0 : unscaledFrame_ * timeScale;
    gameTime_ += double(frame_);
}

}  // namespace engine
