#pragma once

#include "engine/device/input.h"
#include "engine/widgets/widget.h"

namespace engine {

class Button;

/// Leads the player over the whole screen with the keyboard: Tab and the arrow keys go from one thing to the next, Enter
/// or the space bar presses it. One is enough for all scenes. It goes where a finger could, so a page that lies over the
/// others keeps the focus while it is open; then it goes back to where it was. Unless somebody led it to where it is,
/// it goes on to what begins next, see `FocusStart`.
///
/// What is in focus is what the keys go to, see `TouchEvents::Select`. A frame shows it until the screen is touched; then
/// the next key, whichever of these it is, only shows it again.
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

    static constexpr auto Fields() {
        return ListFields(Field("frame", &KeyFocus::frame), Field("rightToLeft", &KeyFocus::rightToLeft));
    }

protected:
    // After all views, some of which move the focus by themselves.
    void LateFrame() override;
    void Enabled() override;
    void Disabled() override;

private:
    void OnKey(Key key);
    void Move(Key key);
    void Press(Object& thing);
    void Release();
    /// Follows pages that open and close.
    void Keep();
    void Choose(Object* thing);
    /// The focus comes to a thing that the keys haven't led it to. Where something begins soon it rather waits for that
    /// than stand beside the way, unless it is wanted there.
    void Land(Object& thing, bool isWanted);
    void Cover(Object& thing, const Object& by);
    /// What was in focus before that which has gone now; none when nothing leads back.
    Object* TakeBack(const std::vector<Object*>& things);
    void ShowFrame();

    struct Covered {
        Ref<Object> thing;
        /// By a page, not by what a talk brings.
        bool isUnderPage;
        /// In seconds since the start.
        double since;
    };

    bool isShown_ = false;
    /// The focus wasn't led to where it is, and nothing begins anywhere: the next beginning that shows up has it.
    bool isWaiting_ = false;
    /// It came while the player went about, and gives way once something else goes on; or the other way round.
    bool wasSceneOpen_ = false;
    /// What had it is gone, and it is beside the way only until something begins.
    bool isStandIn_ = false;
    /// Went down for the scene; held on, it repeats itself.
    Key forScene_ = Key::None;
    /// What had a use for the keys last, and has again once nothing goes on there, such as a talk.
    Ref<Object> scene_;
    Ref<Object> lastSelected_;
    /// What was in focus before something else took it, the last one last.
    std::vector<Covered> covered_;
    Ref<Object> pressed_;
    /// Seconds since the start, until another key goes down or what it brought has the focus.
    double pressedAt_ = INFINITY;
    // Where it was: pressing it may take it away.
    Ref<Object> holder_, next_;
    // The screen's size when it was last looked at, and since when it is that.
    uint32_t screen_ = 0;
    double resizedAt_ = -INFINITY;
};

/// On a page the focus begins with the first thing on or below an object that has this, or that shows one which has it,
/// else with the page's first. One that lies within another goes first.
class FocusStart : public Component {
public:
    /// Seconds since the application started.
    double Since() const { return since_; }

protected:
    void Enabled() override;

private:
    double since_ = 0;
};

/// Beside a button that does something with all things of a list, such as to check a sentence: the focus goes there once
/// the keys have taken the last one elsewhere, and down from the last line.
class FocusEnd : public Component {};

/// Beside an input field: the Tab key is the field's own while somebody types there, such as to complete a word.
class OwnTab : public Component {};

/// Beside a button: Escape clicks it while a finger could reach it. Of several, the one that came last.
class BackKey : public Component {
public:
    /// The button that it would click now; none when no finger could reach any.
    static Button* Answering();
    /// Escape has closed something else in this frame, and clicks no button.
    static void Take();
    /// It has done something in this frame.
    static bool IsTaken();

protected:
    void Enabled() override;
    void Disabled() override;
    void Frame() override;
};

}  // namespace engine
