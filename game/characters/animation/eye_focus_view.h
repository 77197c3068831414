#pragma once

#include "engine/scene/object.h"

namespace game {

/// Turns the eyes below its object to whoever speaks; the speaker's own, and everybody's while nobody speaks, to the
/// player's camera. Who stands near the speaker takes the posture of a listener.
class EyeFocusView : public engine::Component {
protected:
    void Start() override;

private:
    void OnSpeaker(const engine::Value& speaker);
};

}  // namespace game
