#pragma once

#include <optional>
#include <string_view>

#include "engine/core/fields.h"

namespace engine {

/// How something goes from 0 to 1 in the time from 0 to 1: a cubic Bezier with two control points, as in style sheets.
/// It may go beyond 0 and 1 on its way. In scene data it is a name or four numbers.
class Curve {
public:
    /// Straight.
    Curve() = default;
    /// The control points' x stay within 0..1.
    Curve(Vec2 first, Vec2 second);
    /// "linear", "ease", "ease_in", "ease_out", "ease_in_out", or one of the theme's own; none for any other name.
    static std::optional<Curve> Named(std::string_view name);

    /// Before 0 it gives 0, after 1 it gives 1.
    float operator()(float time) const;
    bool operator==(const Curve&) const = default;

private:
    Vec2 first_{0, 0};
    Vec2 second_{1, 1};
};

void ReadJson(const Json& json, Curve& curve);

}  // namespace engine
