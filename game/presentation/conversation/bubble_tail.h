#pragma once

#include "engine/widgets/sprite.h"

namespace game {

/// On the bubble of a line in the scene: its tail points at whoever speaks, from the bubble's left or upper side. While
/// the speaker is out of sight there is none.
class BubbleTail : public engine::Component {
public:
    /// A child of the bubble's, drawn as it hangs at the left.
    engine::Ref<engine::Sprite> tail;

    static constexpr auto Fields() { return ListFields(engine::Field("tail", &BubbleTail::tail)); }

protected:
    void LateFrame() override;

private:
    /// The speaker's face, in the bubble's own space.
    std::optional<engine::Vec2> FaceInSight() const;
};

}  // namespace game
