/*
 * Holds the links to the bars, containers, stars and labels for speed and accuracy, and lists them
 * by name; it does nothing with them itself.
 */
#pragma once

#include "engine/widgets/label.h"
#include "engine/widgets/progress_bar.h"
#include "engine/widgets/sprite.h"

namespace game {

/// What a `SpeedAccuracyModView` on the same object shows.
class AdventureModElements : public engine::Component {
public:
    // A link can be empty, so it has to be tested before use.
    engine::Ref<engine::ProgressBar> speedBar, accuracybar;
    engine::Ref<engine::Object> speedContainer, accuracyContainer;
    // For one, two and three stars.
    engine::Ref<engine::Sprite> accStar1, accStar2, accStar3;
    // Numbered like those for accuracy: the digit is the count of stars that the sprite stands
    // for.
    engine::Ref<engine::Sprite> speedStar1, speedStar2, speedStar3;
    engine::Ref<engine::Label> speedLabel, accuracyLabel;

    static constexpr auto Fields() {
        using engine::Field;
        using E = AdventureModElements;
        // Each string is spelled just like its member, `accuracybar` with its small b too. A
        // member added above needs its own entry here to be listed.
        return ListFields(Field("speedBar", &E::speedBar), Field("accuracybar", &E::accuracybar),
                          Field("speedContainer", &E::speedContainer),
                          Field("accuracyContainer", &E::accuracyContainer), Field("accStar1", &E::accStar1),
                          Field("accStar2", &E::accStar2), Field("accStar3", &E::accStar3),
                          Field("speedStar1", &E::speedStar1), Field("speedStar2", &E::speedStar2),
                          Field("speedStar3", &E::speedStar3), Field("speedLabel", &E::speedLabel),
                          Field("accuracyLabel", &E::accuracyLabel));
    }
};

}  // namespace game
