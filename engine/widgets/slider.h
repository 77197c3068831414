#pragma once

#include "engine/widgets/progress_bar.h"
#include "engine/widgets/touch/touch_target.h"

namespace engine {

/// A bar whose value follows the finger, and the arrow keys while it is selected. Its object needs a `TouchArea`.
class Slider : public ProgressBar, public TouchTarget {
public:
    void OnPress(bool pressed) override;
    void OnDrag(Vec2 way) override;
    void OnKey(Key key) override;
    KeyUse UseOfKeys() const override { return KeyUse::Own; }

protected:
    /// The finger is at 0..1 along the bar, where the value would be the same.
    virtual void Follow(float along, bool justPressed);

private:
    void FollowTouch(bool justPressed);
};

}  // namespace engine
