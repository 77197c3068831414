#pragma once

#include "engine/scene/object.h"

namespace engine {

/// Looks along its object's forward. Screen points are in pixels from the lower left corner; their z is the distance in
/// front of the camera.
class Camera : public Component {
public:
    enum class Clear { Skybox, Color, Depth, Nothing };
    friend constexpr auto EnumMembers(Clear) {
        return std::array{EnumMember{"Skybox", 0}, EnumMember{"Color", 1}, EnumMember{"Depth", 2},
                          EnumMember{"Nothing", 3}};
    }

    /// Vertical, in degrees.
    float fieldOfView = 60;
    /// Width by height of the narrowest picture that `fieldOfView` is meant for: a narrower one shows as much to both
    /// sides, and more above and below.
    float leastAspect = 0;
    float near = 0.1f;
    float far = 1000;
    bool orthographic = false;
    /// Half the height that it sees when it is orthographic.
    float orthographicSize = 1;
    /// The part of the screen that it draws to, 0..1.
    Rect viewport{0, 0, 1, 1};
    /// In metres. Lights may end their shadows before that, see `Light`.
    float shadowDistance = INFINITY;
    /// Lower draws first.
    float depth = 0;
    Clear clear = Clear::Skybox;
    Color background = Color::Hex(0xFBF5E9);
    /// Bit n set: layer n is drawn.
    uint32_t cullingMask = Layers::kAll;
    /// Width by height; 0 takes the viewport's.
    float aspectOverride = 0;

    float Aspect() const;
    /// The field of view that its picture has.
    float SeenAngle() const;
    /// The `fieldOfView` with which its picture would have this one.
    float FieldOfViewFor(float seenAngle) const;
    Matrix View() const;
    Matrix Projection() const;
    /// In pixels.
    Rect PixelRect() const;
    Ray ScreenRay(Vec2 point) const;
    /// z is the distance in front; below 0 for what is behind.
    Vec3 WorldToScreen(Vec3 point) const;
    Vec3 ScreenToWorld(Vec3 point) const;
    /// x and y 0..1 in the viewport, z the distance in front.
    Vec3 ViewportToWorld(Vec3 point) const;
    /// What it sees at a distance: bottom left, top left, top right, bottom right, in the world.
    std::array<Vec3, 4> Corners(float distance) const;
    bool Sees(int layer) const { return cullingMask & (1u << layer); }

    /// The first camera that is on and whose object has the tag "MainCamera"; may be none.
    static Camera* Main();
    /// All that are on, lowest depth first.
    static std::vector<Camera*> All();

    static constexpr auto Fields() {
        return ListFields(
            Field("fieldOfView", &Camera::fieldOfView), Field("leastAspect", &Camera::leastAspect),
            Field("near", &Camera::near), Field("far", &Camera::far), Field("orthographic", &Camera::orthographic),
            Field("orthographicSize", &Camera::orthographicSize), Field("viewport", &Camera::viewport),
            Field("depth", &Camera::depth), Field("clear", &Camera::clear), Field("background", &Camera::background),
            Field("cullingMask", &Camera::cullingMask, {}, &Layers::ReadMask),
            Field("aspect", &Camera::aspectOverride));
    }

protected:
    void Enabled() override;
    void Disabled() override;
};

}  // namespace engine
