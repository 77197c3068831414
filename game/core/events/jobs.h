#pragma once

#include <unordered_map>

#include "game/core/events/dispatcher.h"

namespace game {

class ShellCommand;

/// What a shell's `Jobs` raise.
struct ShellEvent {
    /// With the job's number.
    static constexpr std::string_view JOB_START = "JOB_START";
    /// With the `JobResults`, as the next.
    static constexpr std::string_view FOREGROUND_JOB_COMPLETE = "FOREGROUND_JOB_COMPLETE";
    static constexpr std::string_view BACKGROUND_JOB_COMPLETE = "BACKGROUND_JOB_COMPLETE";
};

struct JobResults {
    int jobNum = 0;
    engine::Value returnValue;
    bool error = false;
};

/// The commands that a shell has started and that still run. Each finished one is announced by an event in the next
/// step of the timer.
class Jobs : public std::enable_shared_from_this<Jobs> {
public:
    /// A second foreground job puts the first one into the background.
    void StartJob(const std::shared_ptr<ShellCommand>& job, bool foreground);
    void Finish(const std::shared_ptr<ShellCommand>& job, engine::Value returnValue, bool error);
    /// Is a `FOREGROUND_JOB_COMPLETE` still to come?
    bool IsBusy() const { return fg != 0 || notices_ > 0; }

    Dispatcher dispatcher;
    /// The number of the foreground job; 0 when there is none.
    int fg = 0;
    /// Those of the job that finished last.
    std::shared_ptr<JobResults> results;

private:
    std::unordered_map<std::shared_ptr<ShellCommand>, int> jobs_;
    int nextJob_ = 1;
    /// Finished foreground jobs that weren't announced yet.
    int notices_ = 0;
};

}  // namespace game
