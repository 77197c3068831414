#pragma once

#include "engine/widgets/tween.h"

namespace game {

/// Hidden until its event is raised: then it shows its object and plays a tween, and does something at the tween's end.
class TweenView : public engine::Component {
public:
    enum class AfterTweenOptions { CHANGE_VISIBILITY, FIRE_EVENT };
    friend constexpr auto EnumMembers(AfterTweenOptions) {
        return std::array{engine::EnumMember{"CHANGE_VISIBILITY", 0}, engine::EnumMember{"FIRE_EVENT", 1}};
    }
    struct AfterTweenActions {
        /// Hide the object, or raise the event that `data` names.
        AfterTweenOptions action = AfterTweenOptions::CHANGE_VISIBILITY;
        std::string data;

        static constexpr auto Fields() {
            return ListFields(engine::Field("action", &AfterTweenActions::action),
                              engine::Field("data", &AfterTweenActions::data));
        }
    };

    std::string eventName;
    /// None takes the one beside it.
    engine::Ref<engine::Tween> tween;
    std::vector<AfterTweenActions> onTweenFinish;

    static constexpr auto Fields() {
        return ListFields(engine::Field("eventName", &TweenView::eventName), engine::Field("tween", &TweenView::tween),
                          engine::Field("onTweenFinish", &TweenView::onTweenFinish));
    }

protected:
    void Start() override;

private:
    void Listener();
    void OnFinished();
};

}  // namespace game
