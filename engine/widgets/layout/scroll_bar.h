#pragma once

#include "engine/widgets/slider.h"

namespace engine {

/// Shows which part of something is in sight, and moves it: its value is 0 at the beginning and 1 at the end, its
/// foreground is the handle.
class ScrollBar : public Slider {
public:
    ScrollBar() { direction_ = BarDirection::TopToBottom; }

    /// Can't be seen while everything is in sight.
    bool hideWhenFull = true;

    KeyUse UseOfKeys() const override { return KeyUse::None; }

    /// The part in sight, 0..1. The handle stays long enough to be held.
    float Size() const { return size_; }
    void SetSize(float size);

    static constexpr auto Fields() {
        return CombinedFields(ProgressBar::Fields(), ListFields(Field("size", &ScrollBar::size_),
                                                                Field("hideWhenFull", &ScrollBar::hideWhenFull)));
    }

protected:
    void Created() override;
    void Follow(float along, bool justPressed) override;
    std::pair<float, float> Covered() const override;

private:
    float HandleLength() const { return std::max(size_, 0.1f); }
    bool IsHidden() const { return hideWhenFull && size_ >= 1; }
    void ShowSize();

    float size_ = 1;
    float grabbed_ = 0;
};

}  // namespace engine
