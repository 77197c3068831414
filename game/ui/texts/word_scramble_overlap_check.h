#pragma once

#include "engine/widgets/widget.h"

namespace game {

/// Gives the widgets right below it one height when they lie over another widget.
class WordScrambleOverlapCheck : public engine::Component {
public:
    int resizeButtonHeight = 90;
    engine::Ref<engine::Object> overWidget;

    void CheckForOverlap();
    void ResizeElements();

    static constexpr auto Fields() {
        return ListFields(engine::Field("resizeButtonHeight", &WordScrambleOverlapCheck::resizeButtonHeight),
                          engine::Field("overWidget", &WordScrambleOverlapCheck::overWidget));
    }
};

}  // namespace game
