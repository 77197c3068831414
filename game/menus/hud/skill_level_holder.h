/*
 * Holds the references to the label, the background sprite and the icon of one entry, and lists
 * them by name for the engine; it has no behaviour of its own.
 */
#pragma once

#include "engine/widgets/label.h"
#include "engine/widgets/sprite.h"
#include "engine/widgets/texture_view.h"

namespace game {

/// The parts of one skill level's entry.
class SkillLevelHolder : public engine::Component {
public:
    engine::Ref<engine::Label> label;
    engine::Ref<engine::Sprite> background;
    engine::Ref<engine::TextureView> icon;

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("label", &SkillLevelHolder::label), Field("background", &SkillLevelHolder::background),
                          Field("icon", &SkillLevelHolder::icon));
    }
};

}  // namespace game
