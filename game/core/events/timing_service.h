#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/clock.h"

namespace game {

/// Named timers, to measure loads. Each stop leaves a record. Whoever sets the clock doesn't change what they measure.
class TimingService {
public:
    struct Record {
        std::string name;
        engine::DateTime start, stop;
        double Elapsed() const { return stop - start; }
    };

    /// Assign a new service to it to begin anew.
    static TimingService& Instance();

    /// Starting a timer that runs and stopping one that doesn't are logged and change nothing.
    void Start(const std::string& name);
    void Stop(const std::string& name);
    bool IsRunning(const std::string& name) const { return timings_.contains(name); }
    /// Starts it afresh when it still runs, for loads that may be given up.
    void Restart(const std::string& name);
    /// Seconds of the newest record of a name; -1 when there is none, which is logged.
    double GetElapsedTime(const std::string& name) const;

    std::string ToString() const;
    void Print() const;
    /// All records as a Value Change Dump (IEEE 1364), with a signal for each name that is x while its timer runs.
    std::string ToVCD() const;
    /// Writes the dump to "loadtime.vcd" in the working directory. Throws `std::system_error` when it can't.
    void CreateVCDFile() const;
    /// A short code, another one for each position.
    static std::string GetVCDIdentifier(size_t position);

private:
    std::map<std::string, engine::DateTime, std::less<>> timings_;
    std::vector<Record> records_;
    std::vector<engine::DateTime> timepoints_;
};

}  // namespace game
