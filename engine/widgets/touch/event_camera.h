#pragma once

#include "engine/render/camera.h"

namespace engine {

/// Beside a `Camera`: what that camera shows can be touched. Switched off, it takes no touches.
class EventCamera : public Component {
public:
    /// The one that widgets and touches are reckoned by when nothing else is said.
    bool main = false;

    /// None while the camera itself is off.
    Camera* GetCamera() const;

    /// The first that is on and marked as the main one, else the first; may be none.
    static EventCamera* Main();
    /// All that are on, highest camera first.
    static std::vector<Camera*> Cameras();

    static constexpr auto Fields() { return ListFields(Field("main", &EventCamera::main)); }

protected:
    void Enabled() override;
    void Disabled() override;
};

}  // namespace engine
