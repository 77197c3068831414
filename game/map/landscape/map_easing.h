#pragma once

#include <cmath>

namespace game {

/// The way of whatever moves on the map, 0..1 over 0..1: it starts and ends softly, half of it lies behind at half the
/// time, and it is never quite at an end.
inline float Eased(float time) { return 1 / (1 + std::exp(-12 * (time - 0.5f))); }

}  // namespace game
