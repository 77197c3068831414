#pragma once

#include "engine/widgets/label.h"

namespace game {

/// For trying the overlay by hand: the space key highlights the label in every style that shows, escape ends that.
class TutorialTestView : public engine::Component {
public:
    engine::Ref<engine::Label> label;

    static constexpr auto Fields() { return ListFields(engine::Field("label", &TutorialTestView::label)); }

protected:
    void Frame() override;
};

}  // namespace game
