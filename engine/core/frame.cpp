/*
 * Keeps one list of callbacks for each phase and runs them in the order they were added.
 */
#include "engine/core/frame.h"

#include <array>

#include "engine/core/log.h"

namespace engine {

namespace {
std::array<std::vector<Callback<void()>>, size_t(FramePhase::End) + 1>& Steps() {
    static std::array<std::vector<Callback<void()>>, size_t(FramePhase::End) + 1> steps;
    return steps;
}
}  // namespace

void FrameSteps::Add(FramePhase phase, Callback<void()> step) { Steps()[size_t(phase)].push_back(std::move(step)); }

void FrameSteps::Run(FramePhase phase) {
    auto& steps = Steps()[size_t(phase)];
    for (size_t i = 0; i < steps.size(); ++i) {
        // The copy keeps the step alive if it adds to or clears this list while running. Steps
        // added meanwhile still run in this pass.
        const Callback<void()> step = steps[i];
        Guarded("a step of the frame", step);
    }
}

void FrameSteps::Clear() {
    for (auto& steps : Steps()) steps.clear();
}

}  // namespace engine
