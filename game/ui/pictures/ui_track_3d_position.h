#pragma once

#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/widgets/panel.h"

namespace game {

/// Keeps a group of widgets over a point of the 3D scene, and fades them in while the point is near, on the screen and
/// not hidden behind a mesh. It sees the scene through the camera tagged "MainCamera"; without one nothing is in sight.
class UITrack3DPosition : public engine::Component {
public:
    /// Its size stands for the screen's; without one a pixel is a unit.
    engine::Ref<engine::Panel> parentPanel;
    /// Alpha a second.
    float fadeSpeed = 4;
    // The range, in world units.
    float fadeFar = 21;
    float fadeNear = 0.5f;
    /// The tracked thing's own collider, which hides nothing; may be none.
    engine::Ref<engine::Collider> anchor;
    /// Do meshes between the camera and the point hide the widgets?
    bool occlusion = true;
    engine::Vec3 worldOffset;
    /// Pixels, pixels, and distance from the camera.
    engine::Vec3 screenOffset;

    /// From now on, in every frame.
    void TrackPosition(engine::Vec3 position);
    void TrackPosition(engine::Vec3 position, engine::Vec3 offset);
    /// Once, for a point that somebody else follows.
    void MoveToWorldPostition(engine::Vec3 position);
    /// May the widgets show at all?
    void SetShowing(bool show) { showable_ = show; }
    /// Whatever the point does.
    void DestroyAfterFade() { destroying_ = true; }

    float Alpha() const { return alpha_; }
    /// Of all widgets. With 0 the direct children are switched off as well.
    void SetAlpha(float value);
    void SetChildrenActive(bool active);

    static constexpr auto Fields() {
        return ListFields(engine::Field("parentPanel", &UITrack3DPosition::parentPanel),
                          engine::Field("fadeSpeed", &UITrack3DPosition::fadeSpeed),
                          engine::Field("fadeFar", &UITrack3DPosition::fadeFar),
                          engine::Field("fadeNear", &UITrack3DPosition::fadeNear),
                          engine::Field("anchor", &UITrack3DPosition::anchor),
                          engine::Field("occlusion", &UITrack3DPosition::occlusion),
                          engine::Field("showable", &UITrack3DPosition::showable_),
                          engine::Field("autoTrack", &UITrack3DPosition::autoTrack_),
                          engine::Field("autoTrackPosition", &UITrack3DPosition::autoTrackPosition_),
                          engine::Field("worldOffset", &UITrack3DPosition::worldOffset),
                          engine::Field("screenOffset", &UITrack3DPosition::screenOffset));
    }

protected:
    void Start() override;
    void Frame() override;
    void LateFrame() override;

private:
    bool IsOnScreen(engine::Vec3 screenPoint) const;
    engine::Vec3 PlaceOf(engine::Vec3 screenPoint) const;
    bool IsHidden(const engine::Camera& camera, engine::Vec3 position) const;

    std::vector<engine::Ref<engine::Widget>> widgets_;
    std::vector<engine::Ref<engine::Object>> children_;
    bool visible_ = false;
    bool destroying_ = false;
    bool showable_ = true;
    bool childrenDisabled_ = false;
    float alpha_ = 0;
    bool autoTrack_ = false;
    engine::Vec3 autoTrackPosition_;
};

}  // namespace game
