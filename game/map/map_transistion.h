#pragma once

#include "engine/widgets/tween.h"

namespace game {

/// Travels over the map once, from one place to another, and then goes.
class MapTransistion : public engine::Component {
public:
    void SetPath(engine::Object& start, engine::Object& end);
    void OnTweenComplete();

    engine::Ref<engine::TweenTransform> tween;
    /// Made at the arrival. May be none.
    engine::Ref<engine::Object> endEffect;
    engine::Ref<engine::Object> end;

    static constexpr auto Fields() {
        return ListFields(engine::Field("tween", &MapTransistion::tween),
                          engine::Field("endEffect", &MapTransistion::endEffect));
    }
};

}  // namespace game
