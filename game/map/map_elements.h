#pragma once

#include "engine/widgets/button.h"
#include "game/ui/menus/tween_container.h"

/// What a page of the map is marked with, so that `MapDexView` can put the views on it.
namespace game {

/// On the page's own object.
class MapPanelElements : public engine::Component {
public:
    /// With which the page comes and goes.
    std::vector<engine::Ref<TweenContainer>> tweens;
    /// Travels from one place to the next, with a `MapTransistion`. May be none.
    engine::Ref<engine::Object> transition;
    /// Large enough to cover any screen, with the paper that it is on. May be none.
    engine::Ref<engine::Widget> picture;

    static constexpr auto Fields() {
        return ListFields(engine::Field("tweens", &MapPanelElements::tweens),
                          engine::Field("transition", &MapPanelElements::transition),
                          engine::Field("picture", &MapPanelElements::picture));
    }
};

/// The places right below it belong to one objective: the first path to the skill level's first, and so on.
class MapDifficultyPath : public engine::Component {};

class MapNextElements : public engine::Component {
public:
    engine::Ref<engine::Button> button;
    static constexpr auto Fields() { return ListFields(engine::Field("button", &MapNextElements::button)); }
};
class MapPrevElements : public engine::Component {
public:
    engine::Ref<engine::Button> button;
    static constexpr auto Fields() { return ListFields(engine::Field("button", &MapPrevElements::button)); }
};

}  // namespace game
