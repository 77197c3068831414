#include "engine/app/application.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "engine/assets/resources.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/core/main_queue.h"
#include "engine/core/routine.h"
#include "engine/scene/world.h"

namespace engine {

namespace {
bool quitAsked = false;
bool quitSent = false;

/// With a heap for each thread, every place that was loaded leaves free memory in other ones. It has to be said before
/// the first thread starts.
void ShareHeaps() {
#ifdef __GLIBC__
    mallopt(M_ARENA_MAX, 2);
#endif
}
}  // namespace

Application::Application() {
    ShareHeaps();
    MainQueue::Adopt();
    quitAsked = quitSent = false;
    Clock::Instance();
    World::Instance();
    // The world finds the built-in scenes through them.
    Resources::Instance();
}

Application::~Application() {
    if (!std::exchange(quitSent, true)) World::Instance().SendQuit();
    FrameSteps::Run(FramePhase::End);
    Workers::Finish();
    Routines::StopAll();
    DropDelays();
    detail::Suspended::DropAll();
    MainQueue::Clear();
    World::Instance().DestroyAll();
    Instances::Clear();
    // Instances may have held coroutines and things to the last.
    detail::Suspended::DropAll();
    MainQueue::Clear();
    FreeRetired();
    FrameSteps::Clear();
    Log::ClearHooks();
}

void Application::Step(double seconds) {
    World& world = World::Instance();
    Clock& clock = Clock::Instance();
    clock.Advance(seconds, paused_);
    FrameSteps::Run(FramePhase::Input);

    physicsTime_ += double(clock.Frame());
    // A scaled or stalled clock can ask for many steps at once; what exceeds the longest frame is dropped.
    for (int steps = 0; physicsTime_ >= kPhysicsStep - 1e-9; physicsTime_ -= kPhysicsStep) {
        if (++steps > 64) {
            physicsTime_ = 0;
            break;
        }
        FrameSteps::Run(FramePhase::BeforePhysics);
        world.RunPhysicsSteps();
        FrameSteps::Run(FramePhase::Physics);
    }
    clock.sincePhysicsStep = float(std::max(0.0, physicsTime_));
    FrameSteps::Run(FramePhase::AfterPhysics);

    world.RunStarts();
    MainQueue::Run();
    RunDelays();
    FrameSteps::Run(FramePhase::Finished);
    world.FinishLoads();

    world.RunFrames();

    world.RunStarts();
    Routines::Poll(detail::RoutineState::Phase::Frame);
    world.RunLaterCalls();

    world.RunStarts();
    FrameSteps::Run(FramePhase::Animators);
    world.RunLateFrames();

    world.RunStarts();
    world.Sweep();

    world.RunStarts();
    FrameSteps::Run(FramePhase::Layout);
    // Layout has notices of its own; what they switch on is not drawn unstarted.
    world.RunStarts();
    FrameSteps::Run(FramePhase::Draw);

    Routines::Poll(detail::RoutineState::Phase::EndOfFrame);
    world.Sweep();

    if (quitAsked && !std::exchange(quitSent, true)) world.SendQuit();
}

void Application::Run(double seconds, double frame) {
    for (double passed = 0; passed < seconds - 1e-9; passed += frame) Step(frame);
}

void Application::Pause(bool paused) {
    if (std::exchange(paused_, paused) != paused) World::Instance().SendPaused(paused);
}
void Application::Focus(bool focused) { World::Instance().SendFocused(focused); }

void Application::Quit() { quitAsked = true; }
bool Application::IsQuitting() { return quitAsked; }

}  // namespace engine

/// For builds that look for leaks. The graphics driver keeps memory to the end, when most of it is unloaded already and
/// has no name. The sound library forgets some when it refuses a damaged file.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libglapi\nleak:libEGL_mesa\nleak:<unknown module>\nleak:libvorbis\n";
}
