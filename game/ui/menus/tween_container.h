#pragma once

#include "engine/widgets/tween.h"

namespace game {

/// The tweens with which a menu comes and goes. Only one menu may refer to it.
class TweenContainer : public engine::Component {
public:
    std::vector<engine::Ref<engine::Tween>> tweensIn;
    std::vector<engine::Ref<engine::Tween>> tweensOut;

    static constexpr auto Fields() {
        return ListFields(engine::Field("tweensIn", &TweenContainer::tweensIn),
                          engine::Field("tweensOut", &TweenContainer::tweensOut));
    }
};

}  // namespace game
