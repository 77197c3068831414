#pragma once

#include "engine/widgets/widget.h"

namespace game {

enum class GoalIndicatorState { PAST, PRESENT, FUTURE };

/// A goal's mark over its place: whether it is done, the one to do now, or still to come. A tap begins the goal.
///
/// It shows while the adventure shows its marks, once the player has seen what the quest is about, but not while its
/// goal is played or somebody waits for an answer. Far away it is smaller, behind something in the scene it is pale, and
/// behind a button or another mark it goes, or when the one below it isn't drawn.
class GoalIndicatorView : public engine::Component {
public:
    /// After the camera has found its place.
    static constexpr int kLateOrder = 11;
    /// Ends the key of the saved flag that the quest's page has been seen, for the activity in its play mode.
    static constexpr std::string_view PERSISTENCE_SHOWN_QUEST_UI_BOOL = "_shownQuestStatusUI";
    /// A mark hovers over the head of who waits there.
    static constexpr engine::Vec3 kAboveActor{0, 2.35f, 0};

    std::string goalID;
    /// What the mark's first widget follows in the scene.
    engine::Ref<engine::Object> anchor;

    /// One of them shows. One without a widget of its own shows nothing, and its goal can't be begun here.
    engine::Ref<engine::Object> past, present, future;
    /// In metres: from there on it gets smaller.
    float startScaleAt = 10;

    bool IsPresent() const { return present && present->IsActiveSelf(); }
    /// The mark as it is seen; none while it is hidden or pale.
    const engine::Widget* Seen() const {
        return wid_ && wid_->IsShown() && wid_->Alpha() == 1 ? buttonWid_.Get() : nullptr;
    }
    /// Whether the mark shows right above this point of the scene. The one to do now counts there even while it only
    /// waits for the quest's page to be seen: whoever taps a person wants to talk.
    bool StandsOver(engine::Vec3 place) const;
    /// Whether this is the mark to do now, and its talk is with this actor, wherever they are: a companion walks along.
    bool IsTalkWith(std::string_view actorID) const;

    bool SeenQuestUI() const;
    /// Changes nothing without an activity.
    void SetSeenQuestUI(bool seen);

    void DetermineState();
    void SwitchState(GoalIndicatorState state);
    void setVisible(bool visible);
    void OnVisibilityChanged();
    void OnQuestUIVisibilityChanged();
    void onClick();

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("past", &GoalIndicatorView::past), Field("present", &GoalIndicatorView::present),
                          Field("future", &GoalIndicatorView::future),
                          Field("startScaleAt", &GoalIndicatorView::startScaleAt));
    }

protected:
    void Start() override;
    void LateFrame() override;

private:
    void init();
    void SetScaleReference(const engine::Ref<engine::Object>& look);
    void SetTouchable(bool touchable);
    bool IsBehindAnother() const;
    bool IsOverNobody() const;
    void GoWithCaller();
    bool TakesTaps() const { return buttonWid_ && (shouldBeVisible_ || (canBegin_ && IsPresent())); }

    engine::Ref<engine::Widget> wid_;
    bool shouldBeVisible_ = true;
    /// Whether nothing but the quest's page is missing.
    bool canBegin_ = false;
    bool isTouchable_ = true;
    bool wasTalkOn_ = false;
    /// In the clock's seconds.
    double talkEnded_ = -INFINITY;
    /// Of the look that shows, with its full size.
    engine::Ref<engine::Widget> buttonWid_;
    int fullWidth_ = 1, fullHeight_ = 1;
};

}  // namespace game
