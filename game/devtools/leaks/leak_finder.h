#pragma once

#include <map>

#include "engine/core/held_size.h"

namespace game {

/// Estimates where memory stays: what the program's types keep for the whole run, and what each kind of component holds
/// in its fields. `HeldSize` says how.
class LeakFinder {
public:
    /// By the type's name.
    using Sizes = std::map<std::string, int64_t>;

    /// Searches all that lives and logs the twenty largest of both kinds. The frame takes as long as that takes.
    static void FindLeaks();
    /// The largest first, a line each.
    static std::string GetTop(const Sizes& sizes, int count);

private:
    static Sizes FindStaticFieldSizes(engine::HeldSize& held);
    static Sizes FindComponentFieldSizes(engine::HeldSize& held);
};

}  // namespace game
