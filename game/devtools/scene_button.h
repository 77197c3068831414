#pragma once

#include "engine/widgets/button.h"

namespace game {

/// The button beside it goes from one scene of samples to another.
class SceneButton : public engine::Component {
public:
    std::string scene;

    static constexpr auto Fields() { return ListFields(engine::Field("scene", &SceneButton::scene)); }

protected:
    void Start() override;

private:
    void Go();
};

}  // namespace game
