/*
 * Holds references to the parts of a place's button and lists them by name for the engine. It has
 * no behaviour: beyond the field list there is only data, and `id` is the one plain value among
 * the references.
 */
#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "engine/widgets/texture_view.h"

namespace game {

/// The parts of a place's button in scenes of an earlier layout. Nothing reads them; see
/// `AdventureButtonChallengeElements`.
class AdventureButtonElements : public engine::Component {
public:
    engine::Ref<engine::Label> progressLabel;
    engine::Ref<engine::Button> button;
    int id = 0;
    std::vector<engine::Ref<engine::Object>> backgrounds, costDisplays;
    engine::Ref<engine::Component> shine, highlight;
    std::vector<engine::Ref<engine::TextureView>> icons;

    // All eight members are listed, each under its own name. The string doesn't follow when a
    // member is renamed, so the two have to be changed together.
    static constexpr auto Fields() {
        using engine::Field;
        using Elements = AdventureButtonElements;
        return ListFields(Field("progressLabel", &Elements::progressLabel), Field("button", &Elements::button),
                          Field("id", &Elements::id), Field("backgrounds", &Elements::backgrounds),
                          Field("costDisplays", &Elements::costDisplays), Field("shine", &Elements::shine),
                          Field("highlight", &Elements::highlight), Field("icons", &Elements::icons));
    }
};

}  // namespace game
