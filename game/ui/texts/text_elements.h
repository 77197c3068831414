#pragma once

#include "engine/widgets/label.h"
#include "game/core/store/collections.h"

namespace game {

/// What `TextView` keeps with each of its text boxes.
class TextElements : public engine::Component {
public:
    /// The arrow from the box to its widget; none while the box lies on the widget.
    engine::Ref<engine::Object> arrowTip, arrowShaft;

    /// The text as it was asked for and as it goes on a label, which is costly to find out.
    struct Prepared {
        std::string text;
        float multiplier = 0;
        std::string shown;
    };
    Dictionary<engine::Ref<engine::Label>, Prepared> labels;
};

}  // namespace game
