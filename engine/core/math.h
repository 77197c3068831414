#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>

/// Space is left-handed: x right, y up, z forward. Angles are degrees; a positive turn about up goes from forward to
/// right. Normalizing a zero vector gives zero. Interpolation clamps its weight to 0..1.
namespace engine {

inline constexpr float kDegreesToRadians = std::numbers::pi_v<float> / 180.0f;
inline constexpr float kRadiansToDegrees = 180.0f / std::numbers::pi_v<float>;

inline float Clamp01(float value) { return std::clamp(value, 0.0f, 1.0f); }
inline float Lerp(float from, float to, float weight) { return from + (to - from) * Clamp01(weight); }

struct Vec2 {
    float x = 0, y = 0;

    constexpr bool operator==(const Vec2&) const = default;
    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vec2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(float s) { return *this = *this * s; }
    float Length() const { return std::sqrt(x * x + y * y); }
    Vec2 Normalized() const {
        const float length = Length();
        return length > 1e-5f ? *this / length : Vec2{};
    }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z) : x(x), y(y), z(z) {}
    constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}

    constexpr bool operator==(const Vec3&) const = default;
    constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    constexpr Vec3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vec3 operator/(float s) const { return {x / s, y / s, z / s}; }
    /// Member by member.
    constexpr Vec3 operator*(Vec3 o) const { return {x * o.x, y * o.y, z * o.z}; }
    constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    constexpr Vec3& operator-=(Vec3 o) { return *this = *this - o; }
    constexpr Vec3& operator*=(float s) { return *this = *this * s; }
    constexpr float SquaredLength() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(SquaredLength()); }
    Vec3 Normalized() const {
        const float length = Length();
        return length > 1e-5f ? *this / length : Vec3{};
    }
    constexpr Vec2 XY() const { return {x, y}; }

    static constexpr Vec3 One() { return {1, 1, 1}; }
    static constexpr Vec3 Right() { return {1, 0, 0}; }
    static constexpr Vec3 Up() { return {0, 1, 0}; }
    static constexpr Vec3 Forward() { return {0, 0, 1}; }
};

struct Vec4 {
    float x = 0, y = 0, z = 0, w = 0;
    constexpr bool operator==(const Vec4&) const = default;
};

constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vec3 Cross(Vec3 a, Vec3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline Vec2 Lerp(Vec2 a, Vec2 b, float weight) { return a + (b - a) * Clamp01(weight); }
inline Vec3 Lerp(Vec3 a, Vec3 b, float weight) { return a + (b - a) * Clamp01(weight); }
inline float Distance(Vec3 a, Vec3 b) { return (a - b).Length(); }
/// 0 to 180; 0 when either is a zero vector.
float AngleBetween(Vec3 a, Vec3 b);
/// Moves at most `step` towards the target and never past it.
Vec3 MoveTowards(Vec3 from, Vec3 to, float step);

/// Red, green, blue and alpha, 0..1 each.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    constexpr bool operator==(const Color&) const = default;
    constexpr Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }
    /// 0xRRGGBB.
    static constexpr Color Hex(uint32_t rgb, float alpha = 1) {
        return {float((rgb >> 16) & 255) / 255.0f, float((rgb >> 8) & 255) / 255.0f, float(rgb & 255) / 255.0f, alpha};
    }
};
inline Color Lerp(const Color& a, const Color& b, float weight) {
    const float w = Clamp01(weight);
    return {a.r + (b.r - a.r) * w, a.g + (b.g - a.g) * w, a.b + (b.b - a.b) * w, a.a + (b.a - a.a) * w};
}

/// x and y are the lower left corner.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    constexpr bool operator==(const Rect&) const = default;
    constexpr float Right() const { return x + width; }
    constexpr float Top() const { return y + height; }
    constexpr Vec2 Center() const { return {x + width * 0.5f, y + height * 0.5f}; }
    constexpr bool Contains(Vec2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
};

/// A turn. `a * b` applies b in a's own frame.
struct Quat {
    float x = 0, y = 0, z = 0, w = 1;

    constexpr bool operator==(const Quat&) const = default;
    Quat operator*(const Quat& o) const;
    Vec3 operator*(Vec3 v) const;
    constexpr Quat Inverse() const { return {-x, -y, -z, w}; }
    Quat Normalized() const;
    /// Degrees, 0..360 each: the turn is first z, then x, then y.
    Vec3 Euler() const;

    static Quat FromEuler(Vec3 degrees);
    static Quat AroundAxis(Vec3 axis, float degrees);
    /// Looks along `forward`; the identity for a zero vector.
    static Quat Look(Vec3 forward, Vec3 up = Vec3::Up());
    static Quat FromTo(Vec3 from, Vec3 to);
};
/// The short way round.
Quat Slerp(const Quat& from, const Quat& to, float weight);
float AngleBetween(const Quat& a, const Quat& b);

/// Columns of four; a point is transformed as matrix * point.
struct Matrix {
    float m[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};  // m[column][row]

    bool operator==(const Matrix&) const = default;
    Matrix operator*(const Matrix& o) const;
    Vec4 operator*(const Vec4& v) const;
    Vec3 Point(Vec3 p) const {
        return {m[0][0] * p.x + m[1][0] * p.y + m[2][0] * p.z + m[3][0],
                m[0][1] * p.x + m[1][1] * p.y + m[2][1] * p.z + m[3][1],
                m[0][2] * p.x + m[1][2] * p.y + m[2][2] * p.z + m[3][2]};
    }
    Vec3 Direction(Vec3 d) const {
        return {m[0][0] * d.x + m[1][0] * d.y + m[2][0] * d.z, m[0][1] * d.x + m[1][1] * d.y + m[2][1] * d.z,
                m[0][2] * d.x + m[1][2] * d.y + m[2][2] * d.z};
    }
    Vec3 Translation() const { return {m[3][0], m[3][1], m[3][2]}; }
    /// The identity where there is none.
    Matrix Inverse() const;

    static Matrix Place(Vec3 position, const Quat& rotation, Vec3 scale);
    /// Left-handed, depth -1..1, vertical field of view in degrees.
    static Matrix Perspective(float fieldOfView, float aspect, float near, float far);
    static Matrix Orthographic(float halfHeight, float aspect, float near, float far);
};

struct Ray {
    Vec3 origin;
    Vec3 direction;
    Vec3 At(float distance) const { return origin + direction * distance; }
};

/// A box along the axes. The default one is empty and grows with what it takes in.
struct Bounds {
    Vec3 min{INFINITY, INFINITY, INFINITY};
    Vec3 max{-INFINITY, -INFINITY, -INFINITY};

    bool IsEmpty() const { return min.x > max.x; }
    void Add(Vec3 p) {
        min = {std::min(min.x, p.x), std::min(min.y, p.y), std::min(min.z, p.z)};
        max = {std::max(max.x, p.x), std::max(max.y, p.y), std::max(max.z, p.z)};
    }
    void Add(const Bounds& o) {
        if (o.IsEmpty()) return;
        Add(o.min);
        Add(o.max);
    }
    Vec3 Center() const { return IsEmpty() ? Vec3{} : (min + max) * 0.5f; }
    Vec3 Size() const { return IsEmpty() ? Vec3{} : max - min; }
    Bounds Transformed(const Matrix& matrix) const;
};

}  // namespace engine
