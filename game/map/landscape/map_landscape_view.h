#pragma once

#include "engine/widgets/button.h"

namespace game {

/// Lets the player look at the map as it would stand on a table: the way of the skill level as a land in three
/// dimensions takes the place of the paper, until the same button brings that back. The land is made when it is asked for
/// and goes with the look, also when the player leaves the map.
class MapLandscapeView : public engine::Component {
public:
    void Toggle() { Show(!IsShown()); }
    void Show(bool shown);
    bool IsShown() const { return bool(shown_); }

    engine::Ref<engine::Button> button;
    engine::Ref<engine::Object> paper;
    /// The land's template, with a `MapAdventuresData`, and a camera on which a `MapCamView` is.
    std::string landscape;

    static constexpr auto Fields() {
        using View = MapLandscapeView;
        return ListFields(engine::Field("button", &View::button), engine::Field("paper", &View::paper),
                          engine::Field("landscape", &View::landscape));
    }

protected:
    void Start() override;
    void Disabled() override { Show(false); }

private:
    engine::Routine ShowNextPlace();

    engine::Ref<engine::Object> shown_;
};

}  // namespace game
