#pragma once

#include "engine/scene/object.h"

namespace game {

/// Relays the engine's notices to the hub, which alone listens here.
class EngineCallbacksObject : public engine::Component {
public:
    engine::CallbackList<void()> FrameCallback, LateFrameCallback, SuspendCallback, ResumeCallback, ExitCallback;

protected:
    void Frame() override { FrameCallback(); }
    void LateFrame() override { LateFrameCallback(); }
    void Paused(bool paused) override { (paused ? SuspendCallback : ResumeCallback)(); }
    void Focused(bool focused) override { (focused ? ResumeCallback : SuspendCallback)(); }
    void Quit() override { ExitCallback(); }
};

/// Frames, pauses and routines for code that is no component:
///
///     EngineCallbacks::Instance().FrameUpdate.Add(engine::Bind<&AdvModel::OnFrame>(this));
///
/// Callbacks run in the order in which they were added, until they are removed; adding and removing is possible from
/// any thread and takes effect from the next run. One that throws ends its chain for that time.
class EngineCallbacks {
public:
    using Callback = engine::Callback<void()>;

    static EngineCallbacks& Instance();
    void Begin();

    engine::CallbackList<void()> FrameUpdate;
    /// After all frame updates of all components.
    engine::CallbackList<void()> LateFrameUpdate;
    /// The application was paused or lost the focus. A phone tells both, so this may run twice in a row.
    engine::CallbackList<void()> OnApplicationSuspend;
    engine::CallbackList<void()> OnApplicationResume;
    engine::CallbackList<void()> OnApplicationExit;
    /// Run once right after `FrameUpdate`, then emptied.
    engine::CallbackList<void()> OneUpdate;

    /// Runs it once, with the next `OneUpdate`. What is posted from inside such a callback is dropped.
    void OnNextUpdate(Callback callback) { OneUpdate.Add(std::move(callback)); }

    engine::RoutineHandle StartRoutine(engine::Routine routine);
    /// The routine begins on a worker thread. It must `co_await engine::ToMain()` before it waits for anything else.
    engine::RoutineHandle StartRoutineAsync(engine::Routine routine);

private:
    void OnFrame();

    engine::Hold<EngineCallbacksObject> callbackScript_;
};

}  // namespace game
