#pragma once

#include "engine/render/camera.h"
#include "engine/widgets/touch/touch_target.h"
#include "game/presentation/cameras/cam_control.h"

namespace game {

/// The camera while the player explores: on a ball round a point above whom it follows, behind them by itself, and
/// where the player drags it or turns it by the arrow keys. It swings back once they have walked on. With a `turnTime`
/// it stands aside of who has a wall right behind them, until they walk away from there.
class OrbitalCam : public engine::Component, public engine::TouchTarget {
public:
    float FOV = 60;
    float maxRadius = 1.3f;
    float minRadius = 0.75f;
    /// From the highest to the lowest view, in degrees.
    float rangeOfMotion = 70;
    /// Where it rests: from straight above, and about up from the body's right.
    float centerVerticalAngle = 91;
    float centerHorizontalAngle = -90;
    float radius = 1.3f;
    /// Degrees for each degree of the picture that a finger crosses.
    float sensitivity = 2;
    float zoomSensitivity = 0.16f;
    float autoReturnSpring = 4;
    /// So far must they walk before it swings back.
    float autoReturnDistance = 0.5f;
    /// Seconds that it takes to come behind somebody who turns; 0 turns with them as if it were fixed to their back.
    float turnTime = 0;
    /// Seconds that it takes to come from where another rig left the camera; 0 is there at once.
    float arriveTime = 0;

    /// From where it rests, in degrees.
    float xPos = 0;
    float yPos = 0;
    bool userInputActive = false;
    bool isTouch = false;
    engine::Vec3 previousTargetPosition;

    /// With the finger's way in pixels.
    void ProcessDrag(engine::Vec2 delta);
    void ProcessDragEnd();
    /// Where it looks, in degrees clockwise from the world's z axis.
    float Heading() const;
    /// Keys are for who goes about: these turn the view, others lead the body.
    KeyUse UseOfKeys() const override;
    /// The point that it circles, in the world; none without a body.
    std::optional<engine::Vec3> Center() const;
    /// On the way from where another rig left the camera.
    bool IsArriving() const { return from_.has_value(); }

    static constexpr auto Fields() {
        using engine::Field;
        using Cam = OrbitalCam;
        return ListFields(
            Field("FOV", &Cam::FOV), Field("maxRadius", &Cam::maxRadius), Field("minRadius", &Cam::minRadius),
            Field("rangeOfMotion", &Cam::rangeOfMotion), Field("centerVerticalAngle", &Cam::centerVerticalAngle),
            Field("centerHorizontalAngle", &Cam::centerHorizontalAngle), Field("radius", &Cam::radius),
            Field("sensitivity", &Cam::sensitivity), Field("zoomSensitivity", &Cam::zoomSensitivity),
            Field("autoReturnSpring", &Cam::autoReturnSpring), Field("autoReturnDistance", &Cam::autoReturnDistance),
            Field("turnTime", &Cam::turnTime), Field("arriveTime", &Cam::arriveTime));
    }

protected:
    void Start() override;
    void Enabled() override;
    void Frame() override;

private:
    struct Pose {
        engine::Vec3 position;
        engine::Quat rotation;
        float fieldOfView = 0;
    };

    /// In the body's own space, with the view turned so far aside.
    engine::Vec3 LookPoint(float aside) const;
    Pose Wanted(float aside) const;
    /// How near to them a wall would bring the camera there.
    float Room(float aside) const;
    void ChooseSide();
    /// The nearest angle to one that has room enough, or else the most. Those on one side may be so much nearer.
    float Roomiest(float from, float enough, float onwards = 1, float back = 0) const;
    /// And hasn't walked on since.
    bool HasTurnedView() const;
    void SwingBack();
    void TurnByKeys();
    /// By so many degrees, to the right and up.
    void TurnBy(engine::Vec2 angles);
    void StayWhereBodyTurns();
    void AnglesFromView();
    void KeepInRange();
    void Place();

    engine::Ref<CamControl> camControl_;
    engine::Ref<engine::Camera> cam_;
    engine::Ref<engine::Object> target_;
    /// The body's marker has it.
    engine::Vec3 marked_;
    uint32_t view_ = 0;
    /// Where it comes from, while it does.
    std::optional<Pose> from_;
    float arriving_ = 0;
    engine::Vec2 swing_;
    float heading_ = 0;
    /// Where it comes to rest, in degrees from behind them.
    float side_ = 0;
    /// The same for a view that the player has turned to where a wall leaves no room.
    std::optional<float> turned_;
    bool isTurnedByKeys_ = false;
    /// Which way the player turned it last: 1 or -1.
    float dragged_ = 1;
    /// Seconds.
    float standing_ = 0;
    engine::Vec3 last_;
};

}  // namespace game
