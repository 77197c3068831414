#pragma once

#include "engine/widgets/progress_bar.h"

namespace game {

/// Thanks for all the stars: they fill once more, with the sound of this object if it has one.
class ReviewFeedback5StarFX : public engine::Component {
public:
    engine::Ref<engine::ProgressBar> fiveStarSlider;

    void GiveFeedback();

    static constexpr auto Fields() {
        return ListFields(engine::Field("fiveStarSlider", &ReviewFeedback5StarFX::fiveStarSlider));
    }

private:
    engine::Routine Fill();
};

}  // namespace game
