#pragma once

#include "engine/scene/object.h"

namespace engine {

/// The player's ears in the 3D scene: sounds with a place are heard from its object. The one switched on last counts.
class AudioListener : public Component {
public:
    /// May be none.
    static AudioListener* Current();

protected:
    void Enabled() override;
    void Disabled() override;
};

}  // namespace engine
