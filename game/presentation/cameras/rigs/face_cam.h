#pragma once

#include "game/presentation/cameras/rigs/face_cam_target.h"
#include "game/presentation/cameras/rigs/spring_rig.h"

namespace game {

/// Shows a face close up, where the screen has room for it. It stands where the face's marker says, or else round the
/// face as near to there as it sees the face: past walls and whoever stands about.
class FaceCam : public SpringRig {
public:
    float rotationSpring = 1;
    /// Of the way.
    float lookSpring = 1;
    float FOVSpring = 1;
    // For who has no marker: the camera's place to the right, up and ahead of them.
    engine::Vec3 offset{0, 1.6f, 0.75f};
    float FOV = 60;
    /// Where the face shows: from the middle of the screen, in parts of its width and height.
    engine::Vec2 faceScreenPosition;
    /// Of the size at which the face's marker shows it.
    float faceSize = 1;

    engine::Ref<engine::Object> lookAt;
    engine::Ref<FaceCamTarget> lookAtTarget;
    /// Above where somebody without a marker stands.
    engine::Vec3 lookOffset;

    void LookAt(engine::Object& body, engine::Vec3 lookPoint);

    static constexpr auto Fields() {
        using engine::Field;
        using Cam = FaceCam;
        return ListFields(Field("rotationSpring", &Cam::rotationSpring), Field("lookSpring", &Cam::lookSpring),
                          Field("FOVSpring", &Cam::FOVSpring), Field("offset", &Cam::offset), Field("FOV", &Cam::FOV),
                          Field("easeIn", &Cam::easeIn));
    }

protected:
    void Frame() override;

private:
    /// Where the camera goes round the face from the marker's place, and the part of that one's distance.
    struct Side {
        float turn = 0;
        float distance = 1;
    };

    void ShowMarked();
    void ShowUnmarked();
    engine::Vec3 Place(Side side) const;
    bool Sees(Side side) const;
    void ChooseSide();
    /// Turns the camera so that what is ahead shows at `faceScreenPosition`.
    engine::Quat Aside() const;

    /// None until the face is shown: who speaks may turn first.
    std::optional<Side> side_;
    float hidden_ = 0;
};

}  // namespace game
