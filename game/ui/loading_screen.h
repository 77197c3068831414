#pragma once

#include "engine/widgets/tween.h"

namespace game {

/// A loading overlay that fades out by the alpha tween beside it, which is off at first, and is hidden then.
class LoadingScreen : public engine::Component {
public:
    void FadeOut();
    void OnFinished() { object().SetActive(false); }

protected:
    void Created() override;
};

}  // namespace game
