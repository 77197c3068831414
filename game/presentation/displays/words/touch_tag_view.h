#pragma once

#include "engine/scene/object.h"

namespace game {

/// The label with the word of what the player has tapped, over the place of the tap. On at the beginning.
class TouchTagView : public engine::Component {
public:
    /// After the camera has found its place.
    static constexpr int kLateOrder = 11;

    void Show();
    void Hide();

protected:
    void Start() override;
    void LateFrame() override;

private:
    void OnMode(bool isOn);

    bool shown_ = true;
};

}  // namespace game
