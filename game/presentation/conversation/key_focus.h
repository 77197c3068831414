#pragma once

#include "engine/device/input.h"
#include "engine/widgets/widget.h"

namespace game {

/// While its page is there, leads the player over the screen with the keyboard: Tab and the arrow keys go from one thing
/// to the next, Enter or the space bar presses it. A frame shows which one it is, until the screen is touched.
///
/// It is the object that the keys go to, see `TouchEvents::Select`. Sliders and words to drag take Enter by themselves.
class KeyFocus : public engine::Component {
public:
    /// Stands round the thing; its object is on only while it is to be seen.
    engine::Ref<engine::Widget> frame;
    /// It begins with the first thing below one of these, else with the page's first.
    std::vector<engine::Ref<engine::Object>> beginnings;

    static constexpr auto Fields() {
        return std::tuple(engine::Field("frame", &KeyFocus::frame),
                          engine::Field("beginnings", &KeyFocus::beginnings));
    }

protected:
    void Frame() override;
    void LateFrame() override;
    void Disabled() override;

private:
    using Object = engine::Object;

    const Object& Screen() const;
    /// What can be pressed now, in reading order.
    std::vector<Object*> Things() const;
    Object* InFocus() const;
    Object* First(const std::vector<Object*>& things) const;
    void Move(engine::Key key);
    void Press(Object& thing);
    void Release();

    bool isShown_ = false;
    engine::Ref<Object> pressed_;
    // Where it was: pressing it may take it away.
    engine::Ref<Object> holder_;
    int index_ = 0;
};

}  // namespace game
