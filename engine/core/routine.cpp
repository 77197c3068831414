#include "engine/core/routine.h"

#include <unordered_map>

#include "engine/core/clock.h"
#include "engine/scene/component.h"

namespace engine {

namespace {

/// Those that were started on a component, oldest first. Some of them may be over.
using Hosted = std::vector<std::weak_ptr<detail::RoutineState>>;
std::unordered_map<const Component*, Hosted> hosted;

void Add(Hosted& routines, std::weak_ptr<detail::RoutineState> routine) {
    // Before the list takes more room, what is over leaves it.
    if (routines.size() == routines.capacity())
        std::erase_if(routines, [](const auto& held) {
            const auto one = held.lock();
            return !one || one->IsDone();
        });
    routines.push_back(std::move(routine));
}

}  // namespace

namespace detail {

RoutineState::~RoutineState() {
    // Only a routine that was never started still has its frame here.
    if (frame_) frame_.destroy();
}

void RoutineState::Start(Component* host) {
    if (!frame_ || started_) return;
    started_ = true;
    host_ = host;
    if (host) host->hasRoutines_ = true;
    if (parent_.expired()) {
        Routines::running_.push_back(shared_from_this());
        if (host) Add(hosted[host], weak_from_this());
    }
    Resume();
}

void RoutineState::Resume() {
    const auto self = shared_from_this();
    if (!onWorker_) {
        running_ = true;
        frame_.resume();
        running_ = false;
    }
    if (onWorker_) {
        // Set by the wait just reached, or before the start; nothing here touches the routine until it comes back.
        Workers::Run([self] {
            self->frame_.resume();
            MainQueue::Post([self] {
                self->onWorker_ = false;
                if (self->stopped || self->frame_.done()) self->End();
            });
        });
        return;
    }
    if (stopped || frame_.done()) End();
}

void RoutineState::End() {
    if (!frame_) return;
    const auto self = shared_from_this();
    if (child_) std::exchange(child_, nullptr)->Stop();
    std::exchange(frame_, nullptr).destroy();
    condition_ = nullptr;
    const auto parent = parent_.lock();
    if (parent && parent->child_.get() == this) {
        parent->child_ = nullptr;
        if (!parent->stopped) parent->Resume();
    } else if (error && !parent) {
        Log::Exception(std::exchange(error, nullptr), "a routine");
    }
}

void RoutineState::Stop() {
    if (!frame_ || stopped) return;
    stopped = true;
    if (child_) child_->Stop();
    if (!running_ && !onWorker_) End();
}

void RoutineState::Poll(Phase phase) {
    if (onWorker_) return;
    if (child_) {
        const auto child = child_;
        child->Poll(phase);
        return;
    }
    if (!frame_ || running_ || phase != phase_) return;
    if (condition_) {
        bool over = false;
        if (!Guarded("a routine's wait", [&] { over = condition_(); })) return Stop();
        if (!over) return;
        condition_ = nullptr;
    } else if (since_ >= Clock::Instance().FrameNumber()) {
        return;
    }
    Resume();
}

void RoutineState::WaitFrames(Phase phase) {
    phase_ = phase;
    condition_ = nullptr;
    // The end of this frame is still to come, unless it is what runs now, or there was no frame yet.
    const uint64_t frame = Clock::Instance().FrameNumber();
    since_ = phase == Phase::EndOfFrame && !Routines::AtEndOfFrame() && frame > 0 ? frame - 1 : frame;
}

void RoutineState::WaitUntil(std::function<bool()> condition) {
    phase_ = Phase::Frame;
    condition_ = std::move(condition);
}

void RoutineState::WaitFor(std::shared_ptr<RoutineState> child) { child_ = std::move(child); }

void RoutineState::MoveToWorker() { onWorker_ = true; }

void RoutineState::MoveToMain() {
    phase_ = Phase::Frame;
    condition_ = [] { return true; };
}

RoutineAwait RoutinePromise::await_transform(Seconds wait) {
    const Clock& clock = Clock::Instance();
    state->WaitUntil([due = clock.GameTime() + wait.seconds, frame = clock.FrameNumber()] {
        const Clock& now = Clock::Instance();
        return now.FrameNumber() > frame && now.GameTime() >= due;
    });
    return {state};
}

}  // namespace detail

void RoutineHandle::Stop() const {
    if (state_) state_->Stop();
}
bool RoutineHandle::IsDone() const { return !state_ || state_->IsDone(); }

void Routines::Poll(detail::RoutineState::Phase phase) {
    atEndOfFrame_ = phase == detail::RoutineState::Phase::EndOfFrame;
    // What a step starts has had its first part and waits for a later frame.
    for (size_t i = 0, count = running_.size(); i < count && i < running_.size(); ++i) {
        const auto routine = running_[i];
        routine->Poll(phase);
    }
    atEndOfFrame_ = false;
    std::erase_if(running_, [](const auto& routine) { return routine->IsDone(); });
}

void Routines::StopAllOf(const Component& host) {
    // What ends may start others.
    for (auto routines = hosted.extract(&host); routines; routines = hosted.extract(&host))
        for (const auto& held : routines.mapped())
            if (const auto routine = held.lock()) routine->Stop();
}

void Routines::StopAll() {
    for (size_t i = 0; i < running_.size(); ++i) {
        const auto routine = running_[i];
        routine->Stop();
    }
    running_.clear();
    hosted.clear();
}

}  // namespace engine
