#pragma once

#include "engine/scene/object.h"
#include "engine/widgets/touch/touch_target.h"

namespace game {

/// Says which one of many was clicked. Whoever makes rows puts one on each, with a callback.
class UIClickIndex : public engine::Component, public engine::TouchTarget {
public:
    int index = -1;
    std::string stringId;
    engine::Callback<void(int)> clickIndexCallback;
    engine::Callback<void(const std::string&)> clickStringIdCallback;

    void OnClick() override {
        clickIndexCallback(index);
        clickStringIdCallback(stringId);
    }

    static constexpr auto Fields() {
        return ListFields(engine::Field("index", &UIClickIndex::index),
                          engine::Field("stringId", &UIClickIndex::stringId));
    }
};

}  // namespace game
