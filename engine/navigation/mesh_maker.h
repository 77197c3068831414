#pragma once

#include "engine/navigation/ground.h"

namespace engine {

/// The bytes of a `NavigationMesh`; the same ground gives the same ones. It takes its time, so places have theirs made
/// beforehand. Throws `std::runtime_error` where nobody could stand.
std::string MakeNavigationMesh(const Ground& ground);

}  // namespace engine
