#pragma once

#include "engine/render/camera.h"
#include "engine/render/mesh.h"
#include "game/presentation/cameras/cam_control.h"

namespace game {

class SeeThrough;

/// On the camera's rig: what would fill the picture before whom the camera shows isn't drawn. Those are people right
/// beside the camera, and things that can be seen through.
class ClearView : public engine::Component {
public:
    /// After all that moves the camera.
    static constexpr int kLateOrder = 15;
    /// Whether this person isn't drawn now.
    static bool LeavesOut(const engine::Object& body);

protected:
    void Start() override;
    void LateFrame() override;
    void Disabled() override;

private:
    bool IsBeside(const engine::Object& body) const;
    /// Whom a walk shows, when the camera had to come too near.
    bool IsInFace(const engine::Object& shown) const;
    void HidePeople();
    void ShowPeople();
    /// Between its left and its right edge.
    bool IsInPicture(engine::Vec3 point) const;
    void HideThings();

    engine::Ref<CamControl> control_;
    engine::Ref<engine::Camera> cam_;
    std::vector<engine::Ref<engine::Object>> people_;
    std::vector<engine::Ref<engine::MeshRenderer>> notDrawn_;
    std::vector<engine::Ref<SeeThrough>> things_;
    engine::Vec3 eye_;
    int frame_ = 0;
};

}  // namespace game
