#pragma once

#include <stdexcept>

namespace game {

/// A look can't be read from some place on. What stands before that place holds.
struct AppearanceError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

}  // namespace game
