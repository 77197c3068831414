/*
 * Splits scripts into lines, queues them and hands them one by one to ShellExecuter, pausing while
 * a job keeps the shell busy. A run goes on or ends by one of two ways: the job's completion
 * event, or a timer set when the queue empties with no busy job. hasWork_ spans the run from its
 * first queued line to Finish, as does the completion listener.
 */
#include "game/core/console/shell.h"

#include "engine/core/log.h"
#include "engine/text/text.h"
#include "game/core/console/shell_executer.h"
#include "game/core/events/event_timer_service.h"
#include "game/core/events/post_office.h"

namespace game {

using engine::Bind;

void Shell::Queue(std::string_view script) { QueueInternal(script, true); }

void Shell::Queue(const std::vector<std::string>& scripts) {
    for (const std::string& script : scripts) QueueInternal(script, false);
    if (jobs->fg == 0 && !cmds_.empty()) Advance();
}

void Shell::QueueInternal(std::string_view script, bool executeImmediately) {
    if (script.empty()) return;
    for (const std::string& line : engine::text::Split(script, "\n"))
        QueueLine(engine::text::Trim(line), executeImmediately);
}

void Shell::QueueLine(std::string line, bool executeImmediately) {
    // Posted while the script is still being queued, so it can overtake command lines before it
    // that are waiting.
    if (CheckForPostOffice(line)) return;
    if (!std::exchange(hasWork_, true))
        jobs->dispatcher.AddListener(ShellEvent::FOREGROUND_JOB_COMPLETE,
                                     Bind<&Shell::OnForgroundJobComplete>(shared_from_this()));
    cmds_.push_back(std::move(line));
    if (executeImmediately && jobs->fg == 0) Advance();
}

bool Shell::CheckForPostOffice(std::string_view line) {
    const size_t colon = line.find(':');
    // "door:open" posts "open" to "door". "say a:b" has a space before its colon and stays a
    // command, as do ":x" and "x:".
    if (colon == 0 || colon == line.npos || colon + 1 == line.size() || line.find(' ') < colon) return false;
    PostOffice::Instance().Post(line.substr(0, colon), std::string(line.substr(colon + 1)));
    return true;
}

void Shell::Advance() {
    // Blank and unknown lines, events and functions start no job, so nothing tells of their end: the next line follows.
    while (!cmds_.empty()) {
        const std::string line = std::move(cmds_.front());
        // Off the queue before it runs: a command may queue lines on this shell and so enter
        // Advance again.
        cmds_.pop_front();
        if (echo) engine::Log::Info("{}", line);
        ShellExecuter::Instance().Execute(line, shared_from_this());
        if (jobs->IsBusy()) return;
    }
    EventTimerService::RunOnce(Bind<&Shell::OnNoJobComplete>(shared_from_this()), 0);
}

void Shell::OnForgroundJobComplete(const std::shared_ptr<JobResults>& results) {
    if (results->error) engine::Log::Error("Command failed to execute.");
    // The notice comes a step late: the next command may be waiting for something by now.
    if (jobs->fg != 0) return;
    if (cmds_.empty())
        Finish();
    else
        Advance();
}

void Shell::OnNoJobComplete() {
    // Lines or jobs that came after the timer was set keep the run open.
    if (cmds_.empty() && !jobs->IsBusy()) Finish();
}

void Shell::Finish() {
    if (!std::exchange(hasWork_, false)) return;
    // The listener removed next may hold the last other reference to this shell.
    const auto self = shared_from_this();
    jobs->dispatcher.RemoveListener(ShellEvent::FOREGROUND_JOB_COMPLETE, Bind<&Shell::OnForgroundJobComplete>(self));
    GoodDispatcher.Dispatch(FINISHED, self);
    onShellComplete();
}

}  // namespace game
