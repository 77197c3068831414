#pragma once

#include "engine/device/input.h"
#include "engine/widgets/touch/back_key.h"
#include "engine/widgets/touch/focus_order.h"
#include "engine/widgets/widget.h"

namespace engine {

/// Leads the player over the whole screen with the keyboard: Tab and the arrow keys go from one thing to the next,
/// Enter or the space bar presses it. One is enough for all scenes.
///
/// The focus goes where a finger could. Where the player has led it, it stays. A page that lies over that has it while
/// it is open, and then it is back where it was. Where nobody has led it, it goes on to what begins next, see
/// `FocusStart`; so it does after a press, to what that has brought.
///
/// What is in focus is what the keys go to, see `TouchEvents::Select`. A frame shows it until the screen is touched;
/// then the next key, whichever of these it is, only shows it again. Where the focus has just come by itself, Enter
/// does nothing until the player could have seen that.
class KeyFocus : public Component {
public:
    /// Stands round the thing, on a panel of its own; its object is on only while it is to be seen.
    Ref<Widget> frame;
    /// Things of one row follow each other from the right.
    bool rightToLeft = false;

    /// Something is in focus, and the player sees it.
    static bool HasFocus();
    /// What lies behind all widgets has a use for keys, see `TouchEvents::fallback`, and a finger could get there. Then
    /// it has the arrow keys until another key brings the focus, which Escape gives up again.
    static bool IsSceneOpen();
    /// For who has an own use for Enter and the space bar, see `TouchTarget::KeyUse`: one of them went down, and isn't
    /// only held on, nor too early to be meant for what has just come into focus.
    static bool IsPress(Key key);

    static constexpr auto Fields() {
        return ListFields(Field("frame", &KeyFocus::frame), Field("rightToLeft", &KeyFocus::rightToLeft));
    }

protected:
    // After all views, some of which move the focus by themselves.
    void LateFrame() override;
    void Enabled() override;
    void Disabled() override;

private:
    /// How the focus has come to where it is. While a finger could get there, that says what takes it away.
    enum class State {
        /// Nobody sees where it is, until a key asks.
        Hidden,
        /// The player or a view has led it there: only what a press brings takes it.
        Led,
        /// By itself, when something had begun: the same.
        Begun,
        /// While the player went about: whatever begins, and when they no longer go about.
        InScene,
        /// While nothing went on: whatever begins, and when the player goes about.
        Idle,
        /// The same, in place of what has gone. Whoever goes on pressing means what begins next, and not this, as long
        /// as something may begin.
        StandIn
    };
    /// Where the focus was before something else took it.
    struct Before {
        Ref<Object> thing;
        /// In seconds since the start: what begins later goes first. Behind a page nothing does.
        double at;
    };

    void OnKey(Key key);
    void Move(Key key);
    void Press(Object& thing);
    /// Of what is held, if anything is. It clicks that when it was meant, and a finger would click it, too.
    void LetGo(bool isMeant);
    /// Tells the thing, and goes on from there once it has gone elsewhere or was chosen.
    void Tell(Object& thing, bool down, bool clicks);
    /// Goes on by itself, from what is covered or gone and to what begins.
    void Follow();
    /// Where something has begun that a press has brought, beside the page of what was pressed.
    std::vector<Object*> Answers(const Object& pressed, focus::Reach reach) const;
    /// Something begins soon, such as the next line of a talk, and this only stands beside the way.
    bool IsTooEarlyFor(const Object& thing) const;
    void Show(Object* thing, State state);
    void ShowFrame();

    State state_ = State::Hidden;
    std::vector<Before> before_;
    Ref<Object> lastSelected_;
    /// Went down to lead the focus, and leads it further while it is held.
    Key leading_ = Key::None;
    /// Held down by a key.
    Ref<Object> pressed_;
    /// Pressed last, and when, in seconds since the start, until what it brought has the focus.
    Ref<Object> asked_;
    double pressedAt_ = -INFINITY;
    /// For how many seconds the player has seen the focus where it came by itself; long where they have led it.
    float seen_ = INFINITY;
    /// Whoever presses the same key again so soon means what was there before: nobody sees and answers as fast.
    static constexpr float kGlance = 0.25f;
    /// What had a use for the keys last, and has again once nothing goes on there, such as a talk.
    Ref<Object> scene_;
    // The screen's size when it was last looked at, and since when it is that.
    uint32_t screen_ = 0;
    double resizedAt_ = -INFINITY;
};

/// Beside an input field: the Tab key is the field's own while somebody types there, such as to complete a word.
class OwnTab : public Component {};

}  // namespace engine
