/*
 * Works out what a camera sees and converts points between viewport, screen and world. Cameras
 * enter a shared list when they are switched on and leave it when switched off; Main and All read
 * that list. Screen points pass through PixelRect into viewport ones, and the conversions share
 * SeenAngle and Aspect with Projection, so that picking agrees with the picture.
 */
#include "engine/render/camera.h"

#include "engine/device/screen.h"

namespace engine {

namespace {
std::vector<Camera*>& On() {
    static std::vector<Camera*> cameras;
    return cameras;
}

/// The angle of a picture that shows so many times as much.
float Widened(float angle, float times) {
    // The tangent of the half angle grows, not the angle: for 60 degrees and 2 times, tan(30) =
    // 0.577 becomes 1.155, which is 49.1 degrees, so the result is 98.2.
    if (times == 1) return angle;
    return 2 * std::atan(std::tan(angle * kDegreesToRadians * 0.5f) * times) * kRadiansToDegrees;
}
}  // namespace

void Camera::Enabled() { On().push_back(this); }
void Camera::Disabled() { std::erase(On(), this); }

Camera* Camera::Main() {
    for (Camera* camera : On())
        if (camera->object().Tag() == "MainCamera") return camera;
    return nullptr;
}

std::vector<Camera*> Camera::All() {
    std::vector<Camera*> cameras = On();
    // Stable, so that cameras of equal depth keep the order in which they were switched on.
    std::ranges::stable_sort(cameras, {}, &Camera::depth);
    return cameras;
}

Rect Camera::PixelRect() const {
    const Screen& screen = Screen::Instance();
    const auto width = float(screen.Width()), height = float(screen.Height());
    return {viewport.x * width, viewport.y * height, viewport.width * width, viewport.height * height};
}

float Camera::Aspect() const {
    if (aspectOverride > 0) return aspectOverride;
    const Rect pixels = PixelRect();
    // A viewport without area gives 1, which spares the callers a division by 0.
    return pixels.width > 0 && pixels.height > 0 ? pixels.width / pixels.height : 1;
}

// A leastAspect of 1.5 on a picture of 0.75 shows 2 times as much in height; from 1.5 upwards the
// angle stays as it is.
float Camera::SeenAngle() const { return Widened(fieldOfView, std::max(leastAspect / Aspect(), 1.0f)); }

float Camera::FieldOfViewFor(float seenAngle) const {
    return Widened(seenAngle, 1 / std::max(leastAspect / Aspect(), 1.0f));
}

// The object's scale is left out, so it doesn't distort the view.
Matrix Camera::View() const { return Matrix::Place(object().Position(), object().Rotation(), Vec3::One()).Inverse(); }

Matrix Camera::Projection() const {
    return orthographic ? Matrix::Orthographic(orthographicSize, Aspect(), near, far)
                        : Matrix::Perspective(SeenAngle(), Aspect(), near, far);
}

Vec3 Camera::ViewportToWorld(Vec3 point) const {
    const float halfHeight =
        orthographic ? orthographicSize : std::tan(SeenAngle() * kDegreesToRadians * 0.5f) * point.z;
    const Vec3 seen{(point.x * 2 - 1) * halfHeight * Aspect(), (point.y * 2 - 1) * halfHeight, point.z};
    return object().Position() + object().Rotation() * seen;
}

Vec3 Camera::ScreenToWorld(Vec3 point) const {
    const Rect pixels = PixelRect();
    if (pixels.width <= 0 || pixels.height <= 0) return object().Position();
    return ViewportToWorld({(point.x - pixels.x) / pixels.width, (point.y - pixels.y) / pixels.height, point.z});
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
    const Vec3 seen = object().Rotation().Inverse() * (point - object().Position());
    // A point beside the eye lies at no place of the screen; any number will do but infinity.
    const float depth = std::abs(seen.z) < 1e-6f ? 1e-6f : seen.z;
    const float halfHeight = orthographic ? orthographicSize : std::tan(SeenAngle() * kDegreesToRadians * 0.5f) * depth;
    const Rect pixels = PixelRect();
    return {pixels.x + (seen.x / (halfHeight * Aspect()) + 1) * 0.5f * pixels.width,
            pixels.y + (seen.y / halfHeight + 1) * 0.5f * pixels.height, seen.z};
}

Ray Camera::ScreenRay(Vec2 point) const {
    const Vec3 start = ScreenToWorld({point, near});
    if (orthographic) return {start, object().Forward()};
    // The point at distance 1 gives the direction from the eye through the pixel; the ray itself
    // starts at `near`.
    return {start, (ScreenToWorld({point, 1}) - object().Position()).Normalized()};
}

std::array<Vec3, 4> Camera::Corners(float distance) const {
    return {ViewportToWorld({0, 0, distance}), ViewportToWorld({0, 1, distance}), ViewportToWorld({1, 1, distance}),
            ViewportToWorld({1, 0, distance})};
}

}  // namespace engine
