#pragma once

#include <span>
#include <vector>

namespace engine {

/// A sound of one channel at another rate. What is too high for the lower of both is left out, as a device does it.
std::vector<float> Resampled(std::span<const float> samples, int from, int to);

}  // namespace engine
