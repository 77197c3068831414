/*
 * Measures named spans of time on the steady clock and reports them as text or as a signal dump.
 * `Start` notes the time in `timings_`, and `Stop` turns that into an entry of `records_`. Both
 * also add the moment to `timepoints_`, which `ToVCD` walks to write the changes in order. Reports
 * draw on the records, so a timer that still runs has no entry in them.
 */
#include "game/core/events/timing_service.h"

#include <algorithm>
#include <array>

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/files/files.h"
#include "engine/text/number.h"

namespace game {

using engine::Clock;
using engine::DateTime;
using engine::Format;
using engine::Log;

namespace {

/// "Monday, 01 January 2024 12:00:00".
std::string LongDate(DateTime time) {
    // The index is the number of days since the first one, modulo 7: day 8 gives 1, a Tuesday.
    static constexpr std::array kDays{"Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday", "Sunday"};
    static constexpr std::array kMonths{"January", "February", "March",     "April",   "May",      "June",
                                        "July",    "August",   "September", "October", "November", "December"};
    const auto parts = time.ToParts();
    // The first day of all was a Monday.
    const auto day = size_t(time.ticks / (DateTime::kTicksPerSecond * 24 * 60 * 60) % 7);
    return Format("{}, {:02} {} {:04} {:02}:{:02}:{:02}", kDays[day], parts.day, kMonths[size_t(parts.month - 1)],
                  parts.year, parts.hour, parts.minute, parts.second);
}

// A count of seconds in the form of a date; just the difference between two of them means
// anything.
DateTime Steady() { return DateTime().AddSeconds(Clock::Instance().Steady()); }

// Spaces separate the fields of a `$var` line, so a name must not contain any: "Load: map_1"
// becomes "Loadmap1". Names that become equal this way still have different codes.
std::string ReferenceName(std::string name) {
    std::erase_if(name, [](char c) { return std::string_view(" :/-.?=_").contains(c); });
    return name;
}

}  // namespace

TimingService& TimingService::Instance() { return engine::Single<TimingService>(); }

void TimingService::Start(const std::string& name) {
    const DateTime now = Steady();
    if (!timings_.emplace(name, now).second)
        return Log::Warning("Cannot start timing event {}. It has already been started.", name);
    timepoints_.push_back(now);
}

void TimingService::Restart(const std::string& name) {
    // The run given up leaves no record, but its start stays in `timepoints_` and adds a time to
    // the dump.
    timings_.erase(name);
    Start(name);
}

void TimingService::Stop(const std::string& name) {
    const auto timing = timings_.find(name);
    if (timing == timings_.end()) return Log::Warning("Cannot stop timing event {}. It has not been started.", name);
    // Read once for both lists, because `ToVCD` finds the records of a time point by equality.
    const DateTime now = Steady();
    timepoints_.push_back(now);
    records_.push_back({name, timing->second, now});
    timings_.erase(timing);
}

double TimingService::GetElapsedTime(const std::string& name) const {
    // Searches from the back to meet the newest record first. While a timer runs again, this still
    // gives its previous run.
    const auto record = std::ranges::find(records_.rbegin(), records_.rend(), name, &Record::name);
    if (record != records_.rend()) return record->Elapsed();
    Log::Warning("Couldn't find timer record with name: {}", name);
    return -1;
}

std::string TimingService::ToString() const {
    std::string report = "Timing Information (seconds):\r\n";
    for (const Record& record : records_)
        report += Format("{} {}\r\n", record.name, engine::text::FromNumber(record.Elapsed()));
    return report;
}

void TimingService::Print() const {
    Log::Info("Timing Info:");
    Log::Info("{}", ToString());
}

std::string TimingService::ToVCD() const {
    const DateTime now = Clock::Instance().Now();
    std::string dump = Format(
        "$date {} $end\r\n$version Version 0 $end\r\n$comment No Comment $end\r\n$timescale 1ms $end\r\n"
        "$scope module Timer $end\r\n",
        LongDate(now));

    // The keys are views into `records_`, which doesn't change during this method.
    std::map<std::string_view, std::string> identifiers;
    std::string initial;
    for (size_t i = 0; i < records_.size(); ++i) {
        // A name keeps the code of its first record: for a, b, a, c the codes are those of
        // positions 0, 1 and 3.
        const auto [entry, isNew] = identifiers.emplace(records_[i].name, GetVCDIdentifier(i));
        if (!isNew) continue;
        dump += Format("$var wire 1 {} {} $end\r\n", entry->second, ReferenceName(records_[i].name));
        initial += Format("z{}\r\n", entry->second);
    }
    dump += "$upscope $end\r\n$enddefinitions $end\r\n$dumpvars\r\n" + initial + "$end\r\n";

    for (const DateTime time : timepoints_) {
        // Milliseconds since the first time point, so a point 3.5 seconds after it gives "#3500".
        // Without time points the loop doesn't run, and `front()` isn't called.
        dump += Format("#{}\r\n", (time.ticks - timepoints_.front().ticks) / (DateTime::kTicksPerSecond / 1000));
        for (const Record& record : records_) {
            if (record.start == time) dump += Format("x{}\r\n", identifiers[record.name]);
            if (record.stop == time) dump += Format("z{}\r\n", identifiers[record.name]);
        }
    }
    return dump;
}

void TimingService::CreateVCDFile() const { engine::Files::Write("loadtime.vcd", ToVCD()); }

std::string TimingService::GetVCDIdentifier(size_t position) {
    // The printable ASCII characters without the space, 94 in all.
    constexpr size_t kCharacters = '~' - '!' + 1;
    std::string code(1, char('!' + position % kCharacters));
    while ((position /= kCharacters) > 0) code += char('!' + --position % kCharacters);
    return code;
}

}  // namespace game
