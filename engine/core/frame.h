#pragma once

#include "engine/core/callback.h"

namespace engine {

/// Where a part of the engine takes its turn in a frame. Components come in between; see `Application::Step`.
enum class FramePhase {
    /// Input is read and its events delivered.
    Input,
    /// Before the `PhysicsStep` calls of each fixed step.
    BeforePhysics,
    /// After them: simulation and reports.
    Physics,
    /// Once a frame, after its fixed steps.
    AfterPhysics,
    /// After posted work: what loads, requests and downloads have finished.
    Finished,
    Animators,
    /// Widget layout that was asked for.
    Layout,
    Draw,
    /// The application ends: let go of threads and devices now, before scenes and instances go.
    End,
};

class FrameSteps {
public:
    /// Parts are instances: they add themselves in their `Begin()`, and the list goes with the application.
    static void Add(FramePhase phase, Callback<void()> step);
    /// Each under its own barrier.
    static void Run(FramePhase phase);
    static void Clear();
};

}  // namespace engine
