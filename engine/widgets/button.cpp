/*
 * Turns touches into clicks and shows the state in colours, pictures and a shift. The touch
 * callbacks set flags, GetState derives one state from them, and ShowState applies its looks to
 * the target and the content. Frame checks whether a held touch would still click and moves way_
 * between up and down. Created has to store the first looks before ShowState paints over them, as
 * they are the fallback for looks that aren't set.
 */
#include "engine/widgets/button.h"

#include "engine/core/clock.h"
#include "engine/widgets/notifying.h"
#include "engine/widgets/sprite.h"
#include "engine/widgets/touch/touch_events.h"

namespace engine {

namespace {
// For the whole way: a frame of 0.02 seconds moves it down by a third.
constexpr float kDownSeconds = 0.06f, kUpSeconds = 0.09f;
}  // namespace

Button* Button::Current() { return Notifying<Button>::Now(); }

void Button::Click() {
    if (!IsEnabled()) return;
    const Notifying<Button> current(*this);
    onClick();
}

Widget* Button::Target() const { return target.IsSet() ? target.Get() : Get<Widget>(); }

Button::State Button::GetState() const {
    // Disabled goes before pressed, and pressed before hover.
    if (!IsEnabled()) return State::Disabled;
    return isDown_ ? State::Pressed : isOver_ ? State::Hover : State::Normal;
}

void Button::Created() {
    Widget* widget = Target();
    if (widget && !normal) normal = widget->GetColor();
    if (const Sprite* sprite = dynamic_cast<Sprite*>(widget)) firstSprite_ = sprite->SpriteName();
    // A missing piece gets an entry too, so that the indices match those of content.
    for (const Ref<Widget>& piece : content) firstContent_.push_back(piece ? piece->GetColor() : Color());
    isReady_ = true;
    ShowState();
}
void Button::SetEnabled(bool enabled) {
    Component::SetEnabled(enabled);
    // Before Created has run, painting would put the disabled colour where the first one is still
    // to be read.
    if (isReady_) ShowState();
}
void Button::Enabled() { ShowState(); }
void Button::Disabled() {
    // Forgets the touch, so that it doesn't come back pressed when it is switched on again. It
    // jumps up without the glide.
    isHeld_ = isDown_ = isOver_ = false;
    way_ = 0;
    ShowState();
}

void Button::ShowState() {
    Widget* widget = Target();
    if (!widget) return;
    const State state = GetState();
    const Color plain = normal.value_or(widget->GetColor());
    const std::optional<Color>* color = state == State::Hover      ? &hover
                                        : state == State::Pressed  ? &pressed
                                        : state == State::Disabled ? &disabled
                                                                   : &normal;
    widget->SetColor(color->value_or(plain));
    // A sprite that had no name at first keeps its picture in all states.
    if (Sprite* sprite = dynamic_cast<Sprite*>(widget); sprite && !firstSprite_.empty()) {
        const std::string& own = state == State::Hover      ? hoverSprite
                                 : state == State::Pressed  ? pressedSprite
                                 : state == State::Disabled ? disabledSprite
                                                            : firstSprite_;
        sprite->SetSprite(own.empty() ? firstSprite_ : own);
    }
    const std::optional<Color>& onIt = state == State::Disabled  ? contentDisabled
                                       : state == State::Pressed ? contentPressed
                                                                 : contentNormal;
    // Without a content colour the pieces are left alone. Otherwise a state without its own colour
    // falls back to contentNormal, then to the piece's first colour; a piece added later has none
    // stored and keeps its current one.
    if (contentNormal || contentPressed || contentDisabled)
        for (size_t i = 0; i < content.size(); ++i)
            if (Widget* piece = content[i].Get())
                piece->SetColor(onIt                       ? *onIt
                                : contentNormal            ? *contentNormal
                                : i < firstContent_.size() ? firstContent_[i]
                                                           : piece->GetColor());
    widget->SetContentShift({0, -sink * way_});
}

void Button::Frame() {
    // A held touch that slides off lets the button up, and one that slides back presses it again.
    if (const bool down = isHeld_ && TouchEvents::Instance().WouldClick(object()); down != isDown_) {
        isDown_ = down;
        ShowState();
    }
    const float end = isDown_ ? 1.0f : 0.0f;
    if (way_ == end) return;
    const float step = Clock::Instance().UnscaledFrame() / (isDown_ ? kDownSeconds : kUpSeconds);
    way_ = isDown_ ? std::min(way_ + step, 1.0f) : std::max(way_ - step, 0.0f);
    if (Widget* widget = Target()) widget->SetContentShift({0, -sink * way_});
}

void Button::OnPress(bool down) {
    // Only the press is filtered: a release gets through with either button, so isHeld_ can't
    // stick.
    if (down && TouchEvents::Instance().IsSecondaryButton()) return;
    isHeld_ = isDown_ = down;
    ShowState();
}
void Button::OnHover(bool over) {
    isOver_ = over;
    ShowState();
}
void Button::OnClick() {
    if (!TouchEvents::Instance().IsSecondaryButton()) Click();
}

}  // namespace engine
