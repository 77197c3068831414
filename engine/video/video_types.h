#pragma once

namespace engine {

/// Makes "VideoPlayer" known to scene data.
void RegisterVideoTypes();

}  // namespace engine
