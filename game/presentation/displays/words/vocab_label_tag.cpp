/*
 * Shifts a widget away from its resting place, upwards bit by bit in LateFrame and sideways at
 * once. `height_` and `aside_` hold how far it has gone. Place takes them off again, so whoever
 * lays labels out starts from the same spot in each frame.
 */
#include "game/presentation/displays/words/vocab_label_tag.h"

#include "engine/core/clock.h"
#include "engine/widgets/button.h"
#include "game/presentation/displays/words/vocab_label_model.h"

namespace game {

namespace {
/// Units a second.
constexpr float kSpeed = 260;
}  // namespace

engine::Rect VocabLabelTag::Place() const {
    const auto corners = tag->Corners();
    const engine::Object* space = object().Parent();
    const engine::Vec3 low = space ? space->ToLocal(corners[0]) : corners[0];
    const engine::Vec3 high = space ? space->ToLocal(corners[2]) : corners[2];
    // A corner at (50, 130) with 30 up and -10 aside gives (60, 100).
    return {low.x - aside_, low.y - height_, high.x - low.x, high.y - low.y};
}

void VocabLabelTag::GoAside(float way) {
    // `way` is the whole shift, not a step: from -10 to -25 it moves by -15.
    const float more = way - std::exchange(aside_, way);
    if (more != 0) tag->object().SetLocalPosition(tag->object().LocalPosition() + engine::Vec3(more, 0, 0));
}

void VocabLabelTag::Start() {
    if (!tag) return;
    area_ = tag->Get<engine::TouchArea>();
    if (auto* button = tag->Get<engine::Button>())
        button->onClick.AddOnce(engine::Bind<&VocabLabelTag::Translate>(this));
}

void VocabLabelTag::Translate() {
    VocabLabelModel& model = VocabLabelModel::Instance();
    model.RotateMode();
    // From the player's language the first turn switches the labels off; the second brings them
    // back in the course's.
    if (!model.AllLabelsVisible()) model.RotateMode();
}

void VocabLabelTag::LateFrame() {
    if (!tag) return;
    // One that has faded away is in nobody's way.
    if (area_) area_->SetEnabled(tag->IsOn());
    if (height_ == goal_) return;
    const float step = kSpeed * engine::Clock::Instance().Frame();
    // The last step is just what remains, so it doesn't swing past the goal.
    const float way = std::clamp(goal_ - height_, -step, step);
    height_ += way;
    engine::Object& part = tag->object();
    part.SetLocalPosition(part.LocalPosition() + engine::Vec3(0, way, 0));
}

}  // namespace game
