#pragma once

#include "game/learning/activities/activity_state.h"
#include "game/presentation/displays/results/adventure_mod_elements.h"
#include "game/ui/menus/base_menu_view.h"

namespace game {

/// Where a run under a play mode stands: for each mode a bar with three stars on it, lit as long as they are won. Its
/// time begins with the first frame that can be played.
class SpeedAccuracyModView : public BaseMenuView {
public:
    void init() override;
    void OnReady();
    void setState(std::shared_ptr<ActivityState> state);
    void PlaceStars();
    void UpdateStars();
    /// At 0..1 of the bar's length.
    static void placeStar(engine::Object& star, float part);

protected:
    void Start() override;
    void Frame() override;

private:
    /// The bar of a mode that is played alone stands in the first row.
    void PlaceRows();

    engine::Ref<AdventureModElements> elements_;
    std::shared_ptr<ActivityState> state_;
};

}  // namespace game
