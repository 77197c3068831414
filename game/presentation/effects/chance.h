#pragma once

#include <random>

namespace game {

/// Anywhere between the two.
inline float Chance(float from, float to) {
    static std::minstd_rand random{std::random_device()()};
    return std::uniform_real_distribution<float>(from, to)(random);
}

}  // namespace game
