#pragma once

#include "engine/render/camera.h"
#include "game/presentation/cameras/cam_control.h"
#include "game/presentation/cameras/rigs/held_buttons.h"

namespace game {

/// Circles whom `CamControl` follows, four metres away, while the right mouse button is held.
class ThirdPersonCam : public engine::Component {
public:
    float FOV = 60;
    /// Degrees for each unit of the mouse's axes.
    float sensitivity = 2;
    /// From straight above, in degrees.
    float xPos = 0;
    /// About up.
    float yPos = 0;
    bool userInputActive = false;

    static constexpr auto Fields() {
        return ListFields(engine::Field("FOV", &ThirdPersonCam::FOV),
                          engine::Field("sensitivity", &ThirdPersonCam::sensitivity));
    }

protected:
    void Start() override;
    void Enabled() override;
    void Frame() override;

private:
    void ReadMouse();

    engine::Ref<CamControl> camControl_;
    engine::Ref<engine::Camera> cam_;
    HeldButtons buttons_;
};

}  // namespace game
