#pragma once

#include "engine/render/camera.h"

namespace game {

/// Sees as the main camera does, from where it stands itself.
class BackgroundCamera : public engine::Component {
public:
    /// After all that moves the main camera.
    static constexpr int kLateOrder = 100;

    /// For a camera that shows what lies behind the main one's picture.
    static void CopyView(const engine::Camera& main, engine::Camera& camera);

protected:
    void Start() override;
    void LateFrame() override;

private:
    engine::Ref<engine::Camera> cam_;
};

}  // namespace game
