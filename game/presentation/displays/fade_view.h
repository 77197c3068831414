#pragma once

#include "game/presentation/effects/fade.h"

namespace game {

/// Hides with a fade of the screen that people are put elsewhere. Stands beside a `Fade`.
class FadeView : public engine::Component {
public:
    void FadeToSolid();
    void FadeToTransparent();

protected:
    void Start() override;

private:
    void OnSolid();
    void OnTransparent();

    engine::Ref<Fade> fade_;
};

}  // namespace game
