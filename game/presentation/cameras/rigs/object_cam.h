#pragma once

#include "engine/widgets/touch/touch_target.h"
#include "game/presentation/cameras/rigs/held_buttons.h"

namespace game {

/// Circles a thing with the mouse: turned while a button is held, nearer and further with the wheel. Shift makes the
/// wheel fast, Control slow. It hears the wheel itself, unless the scene has somebody else for what no widget takes.
class ObjectCam : public engine::Component, public engine::TouchTarget {
public:
    /// Made when there is none.
    engine::Ref<engine::Object> target;
    float radius = 15;
    float minRadius = 0.75f;
    float maxRadius = 1000;
    /// From the highest to the lowest view, in degrees.
    float rangeOfMotion = 90;
    float centerVerticalAngle = 85;
    float centerHorizontalAngle = -90;
    /// Degrees for each unit of the mouse's axes.
    float sensitivity = 2;
    /// The part of the way that a unit of the wheel's axis goes.
    float zoomSensitivity = 0.16f;
    // From the centre, in degrees.
    float xPos = 0;
    float yPos = 0;

    void OnScroll(float steps) override { wheel_ = steps; }

    static constexpr auto Fields() {
        using engine::Field;
        using Cam = ObjectCam;
        return ListFields(
            Field("target", &Cam::target), Field("radius", &Cam::radius), Field("minRadius", &Cam::minRadius),
            Field("maxRadius", &Cam::maxRadius), Field("rangeOfMotion", &Cam::rangeOfMotion),
            Field("centerVerticalAngle", &Cam::centerVerticalAngle),
            Field("centerHorizontalAngle", &Cam::centerHorizontalAngle), Field("sensitivity", &Cam::sensitivity),
            Field("zoomSensitivity", &Cam::zoomSensitivity));
    }

protected:
    void Start() override;
    void Frame() override;

private:
    void Read();

    HeldButtons buttons_;
    /// Since the last frame.
    float wheel_ = 0;
};

}  // namespace game
