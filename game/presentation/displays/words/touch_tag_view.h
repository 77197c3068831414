#pragma once

#include "engine/scene/object.h"

namespace engine {
class Widget;
}

namespace game {

/// The label with the word of what the player has tapped, over the place of the tap. On at the beginning.
class TouchTagView : public engine::Component {
public:
    /// After the camera has found its place.
    static constexpr int kLateOrder = 11;

    void Show();
    void Hide();
    /// The label as it is seen; none while it is hidden.
    const engine::Widget* Seen() const;

protected:
    void Start() override;
    void LateFrame() override;

private:
    void OnMode(bool isOn);

    bool shown_ = true;
};

}  // namespace game
