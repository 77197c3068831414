#pragma once

namespace game::pronunciation {

/// Makes the component types of the pronunciation lessons known.
void RegisterLessonsTypes();

}  // namespace game::pronunciation
