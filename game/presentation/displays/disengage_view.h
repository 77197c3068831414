#pragma once

#include "engine/widgets/button.h"

namespace game {

/// The button that leaves a goal, shown below this object for as long as one is played.
class DisengageView : public engine::Component {
public:
    engine::Ref<engine::Button> button;

    void SetVisible(bool visible);

    static constexpr auto Fields() { return ListFields(engine::Field("button", &DisengageView::button)); }

protected:
    void Start() override;

private:
    void OnClick();
    void OnGoalChanged();
    void OnDisengaged() { SetVisible(false); }
};

}  // namespace game
