/*
 * Maps time to progress along a cubic Bezier and reads such curves from JSON. ReadJson takes a
 * name, which Curve::Named looks up among the built-in and the theme's curves, or four numbers.
 * Evaluation first searches for the place on the curve whose x is the time, and then gives its y.
 */
#include "engine/widgets/curve.h"

#include <map>

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/files/files.h"

namespace engine {

namespace {

Curve FromNumbers(const Json& json) {
    float numbers[4] = {};
    // The order is x and y of the first control point, then of the second.
    if (json.Items().size() != 4) throw JsonError("a curve is a name or four numbers");
    for (size_t i = 0; i < 4; ++i) ReadJson(json.Items()[i], numbers[i]);
    return {{numbers[0], numbers[1]}, {numbers[2], numbers[3]}};
}

// The theme's curves come after the built-in ones and replace those of the same name. Without the
// file the five here remain.
struct NamedCurves {
    std::map<std::string, Curve, std::less<>> curves{{"linear", {}},
                                                     {"ease", {{0.25f, 0.1f}, {0.25f, 1}}},
                                                     {"ease_in", {{0.42f, 0}, {1, 1}}},
                                                     {"ease_out", {{0, 0}, {0.58f, 1}}},
                                                     {"ease_in_out", {{0.42f, 0}, {0.58f, 1}}}};
    NamedCurves() {
        const std::string path = Files::Instance().BuiltIn() + "/theme/tokens.json";
        const auto text = Files::Read(path);
        if (!text) return;
        Guarded(path, [&] {
            const Json theme = Json::Parse(*text);
            for (const auto& [name, value] : theme["curves"].Members())
                curves.insert_or_assign(name, FromNumbers(value));
        });
    }
};

/// One coordinate of a Bezier from 0 to 1.
float Bezier(float first, float second, float t) {
    // The end points are fixed at 0 and 1, so the term of the first one drops out. For "ease" t =
    // 0.5 gives x = 0.3125 and y = 0.5375: at time 0.3125 it is a little past half.
    const float u = 1 - t;
    return 3 * u * u * t * first + 3 * u * t * t * second + t * t * t;
}

}  // namespace

// With x within 0..1 the curve never turns back in time, which the search in operator() needs. y
// is free, so that it can overshoot.
Curve::Curve(Vec2 first, Vec2 second) : first_(Clamp01(first.x), first.y), second_(Clamp01(second.x), second.y) {}

std::optional<Curve> Curve::Named(std::string_view name) {
    const auto& curves = Single<NamedCurves>().curves;
    const auto found = curves.find(name);
    return found == curves.end() ? std::nullopt : std::optional(found->second);
}

float Curve::operator()(float time) const {
    if (time <= 0) return 0;
    if (time >= 1) return 1;
    // On the straight curve x and y are equal, so no search is needed.
    if (*this == Curve()) return time;
    // x only grows along the curve, so halving finds the place.
    float low = 0, high = 1;
    // 24 halvings narrow t to about 0.00000006, near the limit of a float.
    for (int i = 0; i < 24; ++i) {
        const float middle = (low + high) / 2;
        (Bezier(first_.x, second_.x, middle) < time ? low : high) = middle;
    }
    return Bezier(first_.y, second_.y, (low + high) / 2);
}

void ReadJson(const Json& json, Curve& curve) {
    // Null and empty text mean the straight curve, while an unknown name throws.
    if (json.IsNull() || (json.IsText() && json.Text().empty())) {
        curve = {};
    } else if (json.IsText()) {
        const auto named = Curve::Named(json.Text());
        if (!named) throw JsonError(Format("there is no curve \"{}\"", json.Text()));
        curve = *named;
    } else {
        curve = FromNumbers(json);
    }
}

}  // namespace engine
