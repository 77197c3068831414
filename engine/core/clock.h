#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

/// A date and time of day, in ticks of 100 ns since midnight, January 1 of the year 1. It doesn't know its time zone.
struct DateTime {
    int64_t ticks = 0;

    static constexpr int64_t kTicksPerSecond = 10'000'000;

    auto operator<=>(const DateTime&) const = default;
    /// Seconds between two, with fractions.
    double operator-(DateTime o) const { return double(ticks - o.ticks) / double(kTicksPerSecond); }
    DateTime AddSeconds(double seconds) const { return {ticks + int64_t(seconds * double(kTicksPerSecond))}; }

    struct Parts {
        int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0, millisecond = 0;
    };
    Parts ToParts() const;
    static DateTime From(const Parts& parts);
    /// Seconds since January 1, 1970, with fractions.
    double UnixSeconds() const;
    static DateTime FromUnixSeconds(double seconds);

    /// The invariant form "MM/dd/yyyy HH:mm:ss".
    std::string ToText() const;
    /// The invariant form, or the ISO one "yyyy-MM-dd[THH:mm[:ss[.fff]]]"; none for any other text.
    static std::optional<DateTime> Parse(std::string_view text);
};

/// The application's times. They are separate, and tests replace each: the wall clock, the time since the start, and
/// the game's time, which stands still while paused and follows the time scale.
class Clock {
public:
    static Clock& Instance();

    DateTime Now() const;
    DateTime UtcNow() const;
    /// Seconds since the application started; the same throughout a frame.
    double SinceStart() const { return sinceStart_; }
    /// Seconds to measure with: they go on within a frame too, and nobody sets them.
    double Steady() const;
    double GameTime() const { return gameTime_; }
    /// The frame's length in game time: 0 while paused, at most `maximumFrame`.
    float Frame() const { return frame_; }
    /// The same without pause and time scale.
    float UnscaledFrame() const { return unscaledFrame_; }
    uint64_t FrameNumber() const { return frameNumber_; }
    /// The application is in the background.
    bool IsPaused() const { return isPaused_; }

    float timeScale = 1;
    float maximumFrame = 1.0f / 3.0f;
    /// Game time that has passed since the last fixed step. The frame loop sets it.
    float sincePhysicsStep = 0;

    /// For tests: the wall clock stands at this UTC time and goes on with the frames only. `hoursEast` is the local
    /// zone.
    void SetWallClock(DateTime utc, double hoursEast = 0);
    /// For the frame loop.
    void Advance(double seconds, bool paused);

private:
    double sinceStart_ = 0;
    double gameTime_ = 0;
    float frame_ = 0;
    float unscaledFrame_ = 0;
    uint64_t frameNumber_ = 0;
    bool isPaused_ = false;
    std::optional<DateTime> wall_;
    double hoursEast_ = 0;
};

}  // namespace engine
