/*
 * Passes the engine's frame, suspend, resume and exit callbacks on to lists that others can join,
 * through a component on an object kept across scenes. Begin creates that component, which also
 * runs the routines, so it must come before either StartRoutine method.
 */
#include "game/core/events/engine_callbacks.h"

#include "engine/core/instances.h"

namespace game {

using Chain = engine::CallbackList<void()>;

EngineCallbacks& EngineCallbacks::Instance() { return engine::Single<EngineCallbacks>(); }

void EngineCallbacks::Begin() {
    engine::Object& object = engine::Object::New("SceneManagerHelperEvents");
    object.KeepAcrossScenes();
    callbackScript_ = engine::Hold(&object.Add<EngineCallbacksObject>());
    callbackScript_->FrameCallback.Add(engine::Bind<&EngineCallbacks::OnFrame>(this));
    // Bound to the list itself, so callbacks added to it later are called too.
    callbackScript_->LateFrameCallback.Add(engine::Bind<&Chain::operator()>(&LateFrameUpdate));
    callbackScript_->SuspendCallback.Add(engine::Bind<&Chain::operator()>(&OnApplicationSuspend));
    callbackScript_->ResumeCallback.Add(engine::Bind<&Chain::operator()>(&OnApplicationResume));
    callbackScript_->ExitCallback.Add(engine::Bind<&Chain::operator()>(&OnApplicationExit));
}

void EngineCallbacks::OnFrame() {
    // If this throws, OneUpdate isn't reached and keeps its callbacks for the next frame.
    FrameUpdate();
    // Emptied after a failure too: each of them runs once.
    const struct Emptying {
        ~Emptying() { callbacks.Clear(); }
        Chain& callbacks;
    } emptying{OneUpdate};
    OneUpdate();
}

engine::RoutineHandle EngineCallbacks::StartRoutine(engine::Routine routine) {
    return callbackScript_->Run(std::move(routine));
}

engine::RoutineHandle EngineCallbacks::StartRoutineAsync(engine::Routine routine) {
    // Must precede Run, which takes the routine over.
    routine.State()->MoveToWorker();
    return callbackScript_->Run(std::move(routine));
}

}  // namespace game
