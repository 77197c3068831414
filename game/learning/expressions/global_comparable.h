#pragma once

#include <compare>

#include "game/learning/expressions/expression.h"

namespace game {

/// One side of a comparison of script variables. Two whole numbers or two fractions are compared as such; texts are
/// equal or not, and neither greater nor smaller; whatever else meets is compared as truth values, which most sides
/// don't have: a text equals a number.
class GlobalComparable {
public:
    explicit GlobalComparable(std::optional<std::string> text) : s(std::move(text)) {}
    explicit GlobalComparable(int number) : i(number) {}
    explicit GlobalComparable(float number) : f(number) {}
    explicit GlobalComparable(bool flag) : b(flag) {}

    bool operator==(const GlobalComparable& o) const {
        if (HasInt() && o.HasInt()) return i == o.i;
        if (HasFloat() && o.HasFloat()) return f == o.f;
        return s && o.s ? *s == *o.s : b == o.b;
    }
    std::partial_ordering operator<=>(const GlobalComparable& o) const {
        if (HasInt() && o.HasInt()) return i <=> o.i;
        if (HasFloat() && o.HasFloat()) return f <=> o.f;
        return std::partial_ordering::unordered;
    }

private:
    bool HasInt() const { return i != ExpressionResult::kNoInt; }
    bool HasFloat() const { return f != ExpressionResult::kNoFloat; }

    int i = ExpressionResult::kNoInt;
    float f = ExpressionResult::kNoFloat;
    std::optional<std::string> s;
    bool b = false;
};

}  // namespace game
