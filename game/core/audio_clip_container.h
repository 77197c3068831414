#pragma once

#include <memory>

namespace engine {
class AudioClip;
}

namespace game {

/// Carries a recorded clip through the store.
struct AudioClipContainer {
    std::shared_ptr<engine::AudioClip> clip;
};

}  // namespace game
