#pragma once

#include "engine/widgets/layout/layout.h"

namespace game {

/// The skill levels to choose from, as the content's setting "skill_level_info" lists them: "text|activity||…", each
/// with the activity that the map then goes to.
class SkillSelectPopupView : public engine::Component {
public:
    engine::Ref<engine::Layout> LevelButtonGrid;
    /// What each choice is a copy of, with a `StringView` and a `CommandView`.
    engine::Ref<engine::Object> ButtonTemplate;

    static constexpr auto Fields() {
        return ListFields(engine::Field("LevelButtonGrid", &SkillSelectPopupView::LevelButtonGrid),
                          engine::Field("ButtonTemplate", &SkillSelectPopupView::ButtonTemplate));
    }

protected:
    void Start() override;
};

}  // namespace game
