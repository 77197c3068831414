#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/log.h"

namespace game {

/// Comparisons as expressions have them: "a>=1&&b==2||c<3". Their outcomes are joined from left to right: "&&" doesn't
/// go before "||".
class Comparisons {
public:
    struct Comparison {
        std::string left;
        std::string operation;
        std::string right;
        /// The right side, when it is one.
        std::optional<int> number;
        /// Joined to what stands before it by "||" instead of "&&".
        bool isAlternative = false;
    };

    /// Spaces don't count. What has no two sides is logged and left out. `kind` is what the log calls the expression;
    /// it must outlive this.
    Comparisons(std::string_view text, std::string_view kind);

    auto begin() const { return comparisons_.begin(); }
    auto end() const { return comparisons_.end(); }

    /// Calls `isMet(comparison)` for each; false without any.
    template <std::predicate<const Comparison&> IsMet>
    bool Join(IsMet&& isMet) const;
    /// An operation that there isn't is logged, and false.
    template <class T>
    bool Compare(const T& a, std::string_view operation, const T& b) const;

private:
    void Add(std::string_view comparison, bool isAlternative);

    std::string_view kind_;
    std::vector<Comparison> comparisons_;
};

template <std::predicate<const Comparisons::Comparison&> IsMet>
bool Comparisons::Join(IsMet&& isMet) const {
    bool joined = false;
    for (const Comparison& comparison : comparisons_) {
        const bool met = isMet(comparison);
        joined = &comparison == &comparisons_.front() ? met : comparison.isAlternative ? joined || met : joined && met;
    }
    return joined;
}

template <class T>
bool Comparisons::Compare(const T& a, std::string_view operation, const T& b) const {
    if (operation == "==") return a == b;
    if (operation == "!=") return a != b;
    if (operation == ">=") return a >= b;
    if (operation == "<=") return a <= b;
    if (operation == ">") return a > b;
    if (operation == "<") return a < b;
    engine::Log::Error("Error in executing {} Expression: unknown operator: {}", kind_, operation);
    return false;
}

}  // namespace game
