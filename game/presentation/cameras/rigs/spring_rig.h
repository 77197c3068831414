#pragma once

#include "engine/render/camera.h"
#include "game/presentation/cameras/cam_control.h"

namespace game {

/// A rig that pulls the camera towards where it wants it, frame by frame. A way that is long, leads through a wall or
/// somebody's head, or would whirl the view round isn't flown: the camera is there at once. So it is when whom it shows
/// was put elsewhere.
class SpringRig : public engine::Component {
public:
    /// Seconds after which a new view is pulled to with full strength. 0 pulls at once, and whirls.
    float easeIn = 0;

protected:
    void Start() override;
    void Enabled() override;

    // What a spring does in a frame; its rate is the part of the way that it goes in a second. The place comes first:
    // it decides whether this frame is a cut.
    /// `shown` is a point that it will look at, for a rig that knows one: a turn that would whirl is cut.
    void MoveTo(engine::Vec3 position, float rate, std::optional<engine::Vec3> shown = {});
    void TurnTo(const engine::Quat& rotation, float rate);
    void ZoomTo(float fieldOfView, float rate);
    /// For rigs without a field of view of their own, which keep what they find. In a narrow picture a face has one for
    /// itself alone: there they go to what it would have in a wide one.
    void KeepZoom(float rate);
    bool IsCut() const { return isCut_; }
    /// What comes next is another view, though it shows the same person.
    void BeginView();

    /// Nothing moves yet.
    bool IsWaiting() const { return camControl_ && camControl_->IsWaiting(); }

    engine::Object* Followed() const { return camControl_ ? camControl_->target() : nullptr; }

    engine::Ref<CamControl> camControl_;
    engine::Ref<engine::Camera> cam_;

private:
    float Part(float rate) const;
    /// Narrower than what the rigs' fields of view are for.
    bool IsNarrow() const;

    uint32_t view_ = 0;
    bool isNewView_ = false;
    bool isCut_ = false;
    /// At some time since the view began.
    bool wasNarrow_ = false;
    float since_ = 0;
    engine::Vec3 wanted_;
};

}  // namespace game
