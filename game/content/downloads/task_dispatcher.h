#pragma once

#include <functional>
#include <mutex>

#include "engine/scene/object.h"
#include "game/core/store/collections.h"

namespace game {

/// Runs on the main thread, in the next frame, what any thread hands over: first the callbacks, then the routines, each
/// in their order. One that fails is logged, and the rest runs. There is one at most: a second one destroys its object.
class TaskDispatcher : public engine::Component {
public:
    /// None until a scene brings one.
    static TaskDispatcher* Instance() { return instance_.Get(); }

    void Invoke(std::function<void()> callback);
    void InvokeRoutine(engine::Routine routine);
    void InvokePending();

protected:
    void Created() override;
    void Frame() override { InvokePending(); }

private:
    static inline engine::Ref<TaskDispatcher> instance_;

    std::mutex mutex_;
    List<std::function<void()>> pendingActions_;
    List<engine::Routine> pendingRoutines_;
};

}  // namespace game
