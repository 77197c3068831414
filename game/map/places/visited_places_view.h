#pragma once

#include "engine/widgets/label.h"
#include "engine/widgets/layout/layout.h"
#include "game/core/store/collections.h"

namespace game {

/// A stamp for each place of the course, in the order of its skill levels, and how many of them the player has visited.
class VisitedPlacesView : public engine::Component {
public:
    /// With an `AdventureButtonChallengeElements`.
    engine::Ref<engine::Object> stampTemplate;
    engine::Ref<engine::Layout> grid;
    /// May be missing.
    engine::Ref<engine::Label> count;

    static constexpr auto Fields() {
        using engine::Field;
        using View = VisitedPlacesView;
        return ListFields(Field("stampTemplate", &View::stampTemplate), Field("grid", &View::grid),
                          Field("count", &View::count));
    }

protected:
    void Start() override;

private:
    void OnObjectives();
    void ShowCount();

    List<std::string> places_;
};

}  // namespace game
