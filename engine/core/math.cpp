/*
 * Computes turns as quaternions, 4x4 matrices and the boxes carried through them. Most turns are
 * built by AroundAxis and joined by the quaternion product, and Place writes a turn into matrix
 * columns. A zero axis or a singular matrix yields the identity.
 */
#include "engine/core/math.h"

namespace engine {

float AngleBetween(Vec3 a, Vec3 b) {
    const float lengths = std::sqrt(a.SquaredLength() * b.SquaredLength());
    if (lengths < 1e-15f) return 0;
    // Rounding can push the cosine just past 1, where acos gives NaN.
    return std::acos(std::clamp(Dot(a, b) / lengths, -1.0f, 1.0f)) * kRadiansToDegrees;
}

Vec3 MoveTowards(Vec3 from, Vec3 to, float step) {
    const Vec3 way = to - from;
    const float distance = way.Length();
    // The zero test matters for a negative step, which passes the first test and would divide by
    // zero.
    if (distance <= step || distance == 0) return to;
    return from + way * (step / distance);
}

Quat Quat::operator*(const Quat& o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
            w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
}

Vec3 Quat::operator*(Vec3 v) const {
    const Vec3 u{x, y, z};
    // Equals q * v * inverse for a unit quaternion only. A quarter turn about up has u = (0,
    // 0.707, 0) and w = 0.707; forward gives t = (1.414, 0, 0), and the sum is (1, 0, 0), right.
    const Vec3 t = Cross(u, v) * 2.0f;
    return v + t * w + Cross(u, t);
}

Quat Quat::Normalized() const {
    const float length = std::sqrt(x * x + y * y + z * z + w * w);
    if (length < 1e-10f) return {};
    return {x / length, y / length, z / length, w / length};
}

Quat Quat::FromEuler(Vec3 degrees) {
    // The rightmost factor acts first. Euler takes apart this same order, so the two must change
    // together.
    return AroundAxis({0, 1, 0}, degrees.y) * AroundAxis({1, 0, 0}, degrees.x) * AroundAxis({0, 0, 1}, degrees.z);
}

Vec3 Quat::Euler() const {
    const Quat q = Normalized();
    // Of the matrix Ry * Rx * Rz: row 1 column 2 is -sin x.
    const float sinX = 2 * (q.w * q.x - q.y * q.z);
    Vec3 angles;
    // With x at 90 degrees up or down, y and z turn about the same line and cannot be told apart.
    // z stays 0 and y takes both: y 50, z 20 at x 90 comes back as y 30. This also keeps asin
    // within its range.
    if (std::abs(sinX) > 0.99999f) {
        angles.x = std::copysign(90.0f, sinX);
        angles.y = std::atan2(2 * (q.w * q.y - q.x * q.z), 1 - 2 * (q.y * q.y + q.z * q.z)) * kRadiansToDegrees;
    } else {
        angles.x = std::asin(sinX) * kRadiansToDegrees;
        angles.y = std::atan2(2 * (q.x * q.z + q.w * q.y), 1 - 2 * (q.x * q.x + q.y * q.y)) * kRadiansToDegrees;
        angles.z = std::atan2(2 * (q.x * q.y + q.w * q.z), 1 - 2 * (q.x * q.x + q.z * q.z)) * kRadiansToDegrees;
    }
    const auto wrap = [](float angle) { return angle < 0 ? angle + 360.0f : angle; };
    return {wrap(angles.x), wrap(angles.y), wrap(angles.z)};
}

Quat Quat::AroundAxis(Vec3 axis, float degrees) {
    const Vec3 unit = axis.Normalized();
    if (unit == Vec3{}) return {};
    // The product applies a quaternion from both sides, so it holds half the angle: 90 degrees
    // about up is (0, 0.707, 0, 0.707).
    const float half = degrees * kDegreesToRadians * 0.5f;
    const float s = std::sin(half);
    return {unit.x * s, unit.y * s, unit.z * s, std::cos(half)};
}

Quat Quat::Look(Vec3 forward, Vec3 up) {
    const Vec3 z = forward.Normalized();
    if (z == Vec3{}) return {};
    Vec3 x = Cross(up, z).Normalized();
    // An up along forward, or a zero one, leaves no right axis. Looking straight up or down, the
    // substitute keeps right at (1, 0, 0).
    if (x == Vec3{})
        x = Cross(std::abs(z.y) < 0.9f ? Vec3::Up() : Vec3{0, 0, -std::copysign(1.0f, z.y)}, z).Normalized();
    const Vec3 y = Cross(z, x);
    const float trace = x.x + y.y + z.z;
    Quat q;
    // Each branch takes the root for a component that is not near zero, and s is four times it, so
    // the divisions stay sound. A half turn about up has w = 0 and trace -1; the y branch gives s
    // = 4 and (0, 1, 0, 0).
    if (trace > 0) {
        const float s = std::sqrt(trace + 1) * 2;
        q = {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
    } else if (x.x > y.y && x.x > z.z) {
        const float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
        q = {s / 4, (x.y + y.x) / s, (z.x + x.z) / s, (y.z - z.y) / s};
    } else if (y.y > z.z) {
        const float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
        q = {(x.y + y.x) / s, s / 4, (y.z + z.y) / s, (z.x - x.z) / s};
    } else {
        const float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
        q = {(z.x + x.z) / s, (y.z + z.y) / s, s / 4, (x.y - y.x) / s};
    }
    return q.Normalized();
}

Quat Quat::FromTo(Vec3 from, Vec3 to) {
    const Vec3 a = from.Normalized(), b = to.Normalized();
    if (a == Vec3{} || b == Vec3{}) return {};
    const float d = Dot(a, b);
    // Opposite vectors have no usable cross product, and any axis at right angles will do. The
    // helper vector is one that a does not lie along.
    if (d < -0.99999f) {
        const Vec3 axis = Cross(std::abs(a.x) < 0.9f ? Vec3::Right() : Vec3::Up(), a);
        return AroundAxis(axis, 180);
    }
    const Vec3 c = Cross(a, b);
    // The cross product has length sin and w is 1 + cos, whose ratio is the tangent of half the
    // angle, so normalizing halves it without trigonometry.
    return Quat{c.x, c.y, c.z, 1 + d}.Normalized();
}

Quat Slerp(const Quat& from, const Quat& to, float weight) {
    const float t = Clamp01(weight);
    float d = from.x * to.x + from.y * to.y + from.z * to.z + from.w * to.w;
    // q and -q are the same turn; flipping one when the dot is negative takes the shorter arc.
    const float sign = d < 0 ? -1.0f : 1.0f;
    d *= sign;
    float a = 1 - t, b = t * sign;
    // For nearly equal turns sin(angle) nears zero, so the plain linear weights stay and the final
    // normalizing corrects the length.
    if (d < 0.9995f) {
        const float angle = std::acos(d);
        a = std::sin((1 - t) * angle) / std::sin(angle);
        b = std::sin(t * angle) / std::sin(angle) * sign;
    }
    return Quat{from.x * a + to.x * b, from.y * a + to.y * b, from.z * a + to.z * b, from.w * a + to.w * b}
        .Normalized();
}

float AngleBetween(const Quat& a, const Quat& b) {
    const float d = std::abs(a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w);
    // Angles under about 0.16 degrees read as 0.
    return d > 0.999999f ? 0 : 2 * std::acos(std::min(d, 1.0f)) * kRadiansToDegrees;
}

Matrix Matrix::operator*(const Matrix& o) const {
    Matrix result;
    // Each result column is o's column sent through this matrix, so o acts first on a point.
    for (int column = 0; column < 4; ++column)
        for (int row = 0; row < 4; ++row)
            result.m[column][row] = m[0][row] * o.m[column][0] + m[1][row] * o.m[column][1] +
                                    m[2][row] * o.m[column][2] + m[3][row] * o.m[column][3];
    return result;
}

Vec4 Matrix::operator*(const Vec4& v) const {
    return {m[0][0] * v.x + m[1][0] * v.y + m[2][0] * v.z + m[3][0] * v.w,
            m[0][1] * v.x + m[1][1] * v.y + m[2][1] * v.z + m[3][1] * v.w,
            m[0][2] * v.x + m[1][2] * v.y + m[2][2] * v.z + m[3][2] * v.w,
            m[0][3] * v.x + m[1][3] * v.y + m[2][3] * v.z + m[3][3] * v.w};
}

Matrix Matrix::Inverse() const {
    // Gauss-Jordan in double: thin scales (a UI root's) stay invertible.
    double a[4][8];
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column) {
            // Indices swap here: a is row first, m is column first. The right half starts as the
            // identity and ends as the inverse.
            a[row][column] = m[column][row];
            a[row][column + 4] = row == column ? 1 : 0;
        }
    for (int i = 0; i < 4; ++i) {
        int pivot = i;
        // Taking the largest entry as pivot limits rounding errors and copes with a zero on the
        // diagonal, as when a matrix swaps two axes.
        for (int row = i + 1; row < 4; ++row)
            if (std::abs(a[row][i]) > std::abs(a[pivot][i])) pivot = row;
        if (std::abs(a[pivot][i]) < 1e-30) return {};
        if (pivot != i) std::swap(a[pivot], a[i]);
        const double scale = 1 / a[i][i];
        for (double& value : a[i]) value *= scale;
        // Clears the column above and below the pivot, so no back substitution is needed.
        for (int row = 0; row < 4; ++row) {
            if (row == i) continue;
            const double factor = a[row][i];
            for (int column = 0; column < 8; ++column) a[row][column] -= factor * a[i][column];
        }
    }
    Matrix result;
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column) result.m[column][row] = float(a[row][column + 4]);
    return result;
}

Matrix Matrix::Place(Vec3 position, const Quat& q, Vec3 scale) {
    Matrix result;
    // The columns are where the scaled axes land, so a point is scaled, then turned, then moved.
    const Vec3 x = q * Vec3{scale.x, 0, 0}, y = q * Vec3{0, scale.y, 0}, z = q * Vec3{0, 0, scale.z};
    const Vec3 columns[4] = {x, y, z, position};
    for (int column = 0; column < 4; ++column) {
        result.m[column][0] = columns[column].x;
        result.m[column][1] = columns[column].y;
        result.m[column][2] = columns[column].z;
    }
    return result;
}

Matrix Matrix::Perspective(float fieldOfView, float aspect, float near, float far) {
    const float f = 1 / std::tan(fieldOfView * kDegreesToRadians * 0.5f);
    Matrix result;
    result.m[0][0] = f / aspect;
    result.m[1][1] = f;
    // With m[2][3] copying z into w, near 1 and far 3 give 2z - 3 over z: -1 at z = 1, and 1 at z
    // = 3.
    result.m[2][2] = (far + near) / (far - near);
    result.m[2][3] = 1;
    result.m[3][2] = -2 * far * near / (far - near);
    result.m[3][3] = 0;
    return result;
}

Matrix Matrix::Orthographic(float halfHeight, float aspect, float near, float far) {
    Matrix result;
    result.m[0][0] = 1 / (halfHeight * aspect);
    result.m[1][1] = 1 / halfHeight;
    // No division by z follows, as w stays 1: near 1 and far 3 give z - 2, again -1 to 1.
    result.m[2][2] = 2 / (far - near);
    result.m[3][2] = -(far + near) / (far - near);
    return result;
}

Bounds Bounds::Transformed(const Matrix& matrix) const {
    Bounds result;
    // An empty box has infinite corners, which would turn into NaN when multiplied by zero.
    if (IsEmpty()) return result;
    // The three bits pick min or max per axis: corner 5 is max x, min y, max z. After a turn any
    // corner may be outermost, so all eight go in.
    for (int corner = 0; corner < 8; ++corner)
        result.Add(matrix.Point({corner & 1 ? max.x : min.x, corner & 2 ? max.y : min.y, corner & 4 ? max.z : min.z}));
    return result;
}

}  // namespace engine
