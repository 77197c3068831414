#pragma once

#include "engine/core/callback.h"
#include "engine/widgets/widget.h"

namespace engine {

class Sprite;

/// Where a bar's value grows to.
enum class BarDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
constexpr auto EnumMembers(BarDirection) {
    return std::array{EnumMember{"LeftToRight", 0}, EnumMember{"RightToLeft", 1}, EnumMember{"BottomToTop", 2},
                      EnumMember{"TopToBottom", 3}};
}

/// Shows a value of 0 to 1 along the widget of its object.
class ProgressBar : public Component {
public:
    /// Covers the part up to the value. A `Filled` sprite keeps its size and is filled instead.
    Ref<Widget> foreground;
    /// Stands at the value; may be none.
    Ref<Widget> thumb;
    /// Units that stay free between the widget's sides and the foreground.
    float inset = 0;
    /// So many equal steps from 0 to 1; 0 takes any value.
    int steps = 0;

    float Value() const { return value_; }
    /// Clamped to 0..1 and to the nearest step.
    void SetValue(float value);
    BarDirection Direction() const { return direction_; }
    void SetDirection(BarDirection direction);

    /// After each change of the value, from code too. A set made inside these notices doesn't raise them again.
    CallbackList<void()> onChange;
    /// The bar whose notices run now.
    static ProgressBar* Current();

    static constexpr auto Fields() {
        return ListFields(Field("foreground", &ProgressBar::foreground), Field("thumb", &ProgressBar::thumb),
                          Field("inset", &ProgressBar::inset), Field("steps", &ProgressBar::steps),
                          Field("value", &ProgressBar::value_), Field("direction", &ProgressBar::direction_));
    }

protected:
    void Created() override;
    /// Which part of the bar the foreground covers: from, to.
    virtual std::pair<float, float> Covered() const { return {0, value_}; }
    void Show();
    bool IsHorizontal() const { return direction_ < BarDirection::BottomToTop; }
    /// Does the value grow to the left or down?
    bool IsReversed() const {
        return direction_ == BarDirection::RightToLeft || direction_ == BarDirection::TopToBottom;
    }

    BarDirection direction_ = BarDirection::LeftToRight;

private:
    /// The foreground, if it is drawn by its fill amount.
    Sprite* Filled() const;
    float Allowed(float value) const;

    float value_ = 0;
    bool notifying_ = false;
};

}  // namespace engine
