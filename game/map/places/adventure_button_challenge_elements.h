#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "engine/widgets/texture_view.h"

namespace game {

/// What a place of the map is made of. All may be missing but `progress`.
class AdventureButtonChallengeElements : public engine::Component {
public:
    using Object = engine::Ref<engine::Object>;
    using Sprite = engine::Ref<engine::Sprite>;
    using Icons = std::vector<engine::Ref<engine::TextureView>>;

    Icons icons, bw_icons;
    engine::Ref<engine::Label> progressLabel, adventureTitle;
    engine::Ref<engine::Button> button;
    /// Holds the stars.
    Object AchievementDisplay;
    /// Shown while it is locked.
    Object BoughtButLocked;
    Sprite achieve1, achieve2, achieve3;
    Sprite accuracy1, accuracy2, accuracy3;
    Sprite speed1, speed2, speed3;
    Object disabledState, activeState;
    /// A badge, with `timer` on it, while the activity waits.
    Object corner;
    Object progress;
    Sprite timer;
    /// Calls the player while it is on.
    engine::Ref<engine::Component> highlight;

    static constexpr auto Fields() {
        using engine::Field;
        using Elements = AdventureButtonChallengeElements;
        return ListFields(
            Field("icons", &Elements::icons), Field("bw_icons", &Elements::bw_icons),
            Field("progressLabel", &Elements::progressLabel), Field("adventureTitle", &Elements::adventureTitle),
            Field("button", &Elements::button), Field("AchievementDisplay", &Elements::AchievementDisplay),
            Field("BoughtButLocked", &Elements::BoughtButLocked), Field("achieve1", &Elements::achieve1),
            Field("achieve2", &Elements::achieve2), Field("achieve3", &Elements::achieve3),
            Field("accuracy1", &Elements::accuracy1), Field("accuracy2", &Elements::accuracy2),
            Field("accuracy3", &Elements::accuracy3), Field("speed1", &Elements::speed1),
            Field("speed2", &Elements::speed2), Field("speed3", &Elements::speed3),
            Field("disabledState", &Elements::disabledState), Field("activeState", &Elements::activeState),
            Field("corner", &Elements::corner), Field("progress", &Elements::progress),
            Field("timer", &Elements::timer), Field("highlight", &Elements::highlight));
    }
};

}  // namespace game
