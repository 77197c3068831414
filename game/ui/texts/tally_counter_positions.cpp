/*
 * A new position stops the running slide and starts another from where the strip is now, which
 * then moves a share of the remaining way each frame. After arriving at the second 0 the strip
 * jumps to the first, so the next slide starts from there.
 */
#include "game/ui/texts/tally_counter_positions.h"

namespace game {

namespace {
constexpr int kSecondZero = 10;
constexpr float kNear = 0.1f;
}  // namespace

void TallyCounterPositions::SetToPosition(int index) {
    slide_.Stop();
    if (index < 0 || size_t(index) >= positions.size())
        return engine::Log::Error("Counter set to nonexistent index");
    if (index == 0 && positions.size() > kSecondZero) index = kSecondZero;
    curIndex_ = index;
    engine::Vec3 target = object().LocalPosition();
    target.y = float(positions[size_t(index)]);
    if (object().IsActive()) slide_ = Run(LerpToPos(target));
}

engine::Routine TallyCounterPositions::LerpToPos(engine::Vec3 target) {
    // Steps shrink with the distance, so being near has to be enough.
    while (std::abs(object().LocalPosition().y - target.y) > kNear) {
        const float weight = speed * engine::Clock::Instance().Frame();
        object().SetLocalPosition(engine::Lerp(object().LocalPosition(), target, weight));
        co_await engine::NextFrame{};
    }
    if (curIndex_ != kSecondZero) co_return;
    curIndex_ = 0;
    engine::Vec3 top = object().LocalPosition();
    top.y = float(positions[0]);
    object().SetLocalPosition(top);
}

}  // namespace game
