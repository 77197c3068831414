#pragma once

#include <optional>

#include "engine/widgets/touch/touch_target.h"
#include "engine/widgets/widget.h"

namespace engine {

/// What a click calls, in order.
class ClickList : public CallbackList<void()> {
public:
    /// Not when it is there already.
    void AddOnce(Entry callback) {
        if (!Has(callback)) Add(std::move(callback));
    }
    /// In place of all that were there.
    void Set(Entry callback) {
        Clear();
        Add(std::move(callback));
    }
};

/// Calls its list when it is clicked, and shows what state it is in. Switched off it looks so, and takes the touches
/// without doing anything.
class Button : public Component, public TouchTarget {
public:
    enum class State { Normal, Hover, Pressed, Disabled };

    ClickList onClick;
    /// The button whose list is being called; none outside of that.
    static Button* Current();
    /// Calls the list, unless it is off.
    void Click();

    State GetState() const;
    /// Shows it at once, also while nobody can see it.
    void SetEnabled(bool enabled);

    /// What shows the state; the object's own widget when none is set.
    Ref<Widget> target;
    /// The target's colours. Without a normal one, the colour that it has at first; without another, the normal one.
    std::optional<Color> normal, hover, pressed, disabled;
    /// The target's pictures, when it is a `Sprite`. Without one for a state, the first picture stays.
    std::string hoverSprite, pressedSprite, disabledSprite;
    /// What lies on it and changes colour with it: words and signs.
    std::vector<Ref<Widget>> content;
    std::optional<Color> contentNormal, contentPressed, contentDisabled;
    /// How far what lies on it sinks while it is pressed, in units.
    float sink = 0;

    /// Call it after a change of the looks.
    void ShowState();

    void OnPress(bool down) override;
    void OnHover(bool over) override;
    void OnClick() override;
    KeyUse UseOfKeys() const override { return IsEnabled() ? KeyUse::Press : KeyUse::None; }

    static constexpr auto Fields() {
        return ListFields(
            Field("target", &Button::target), Field("normal", &Button::normal), Field("hover", &Button::hover),
            Field("pressed", &Button::pressed), Field("disabled", &Button::disabled),
            Field("hoverSprite", &Button::hoverSprite), Field("pressedSprite", &Button::pressedSprite),
            Field("disabledSprite", &Button::disabledSprite), Field("content", &Button::content),
            Field("contentNormal", &Button::contentNormal), Field("contentPressed", &Button::contentPressed),
            Field("contentDisabled", &Button::contentDisabled), Field("sink", &Button::sink));
    }

protected:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Frame() override;

private:
    Widget* Target() const;

    /// Knows the looks that it has at first.
    bool isReady_ = false;
    bool isHeld_ = false;
    /// Letting go would click it.
    bool isDown_ = false;
    bool isOver_ = false;
    /// 0 up, 1 down.
    float way_ = 0;
    std::string firstSprite_;
    std::vector<Color> firstContent_;
};

}  // namespace engine
