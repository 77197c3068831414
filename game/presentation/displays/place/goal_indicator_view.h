#pragma once

#include "engine/widgets/widget.h"

namespace game {

class ActorView;

enum class GoalIndicatorState { PAST, PRESENT, FUTURE };

/// A goal's mark over its place: whether it is done, the one to do now, or still to come. A tap on a look that has a
/// button begins the goal.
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

    /// One of them shows.
    engine::Ref<engine::Object> past, present, future;
    /// In metres: from there on it gets smaller.
    float startScaleAt = 10;

    bool IsPresent() const { return present && present->IsActiveSelf(); }
    /// The mark as it is seen; none while it is hidden or pale.
    const engine::Widget* Seen() const {
        return wid_ && wid_->IsShown() && wid_->Alpha() == 1 ? buttonWid_.Get() : nullptr;
    }
    /// The mark that a tap on this person is for, if any; none while a goal is played. It shows right above them, or it
    /// is the one to do now and its talk is with them, wherever they are: a companion walks along. That one counts even
    /// while it only waits for the quest's page to be seen: whoever taps a person wants to talk.
    static GoalIndicatorView* Of(const ActorView& person);
    /// The mark without a button at this point of the screen, if any. It takes no tap itself.
    static const GoalIndicatorView* ShownAt(engine::Vec2 point);
    /// Where the player stands in its talk.
    engine::Vec3 TalkPlace() const;
    /// Over somebody who is at this place.
    bool StandsOver(engine::Vec3 place) const;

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
    bool IsTalkWith(std::string_view actorID) const;
    /// Of several at one place, the one with the highest is seen, or else the last in the panel.
    int Rank() const { return IsPresent() ? 2 : OnlyShows() ? -1 : future && future->IsActiveSelf() ? 1 : 0; }
    bool IsBehindAnother() const;
    bool IsOverNobody() const;
    void GoWithCaller();
    /// Without a button on its look, a talk that is still to come can't be taken early.
    bool OnlyShows() const;
    bool TakesTaps() const { return shouldBeVisible_ || (canBegin_ && IsPresent()); }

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
