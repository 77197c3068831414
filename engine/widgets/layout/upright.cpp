/*
 * Switches an object between its own shape and the one for an upright screen by swapping values
 * with the widget, so that doing the same swap again brings the former ones back.
 */
#include "engine/widgets/layout/upright.h"

#include "engine/widgets/tween.h"
#include "engine/widgets/ui_root.h"

namespace engine {

void Upright::Fit() {
    const UiRoot* screen = object().GetAbove<UiRoot>();
    // Goes on just when the screen has turned since the last call; all below would otherwise pile
    // up with each frame.
    if (!screen || std::exchange(isOn_, screen->IsUpright()) == screen->IsUpright()) return;
    Object& self = object();
    // One that is still coming in belongs where it will be.
    const auto* entrance = Get<TweenPosition>();
    if (isOn_) ownPlace = entrance ? entrance->to : self.LocalPosition();
    if (Widget* widget = Get<Widget>()) SwapShape(*widget);
    // The way back divides: a scale of 0.8 is undone by 1.25.
    const float larger = isOn_ ? scale : 1 / scale;
    self.SetLocalPosition(isOn_ ? self.LocalPosition() + Vec3(move) : ownPlace);
    self.SetLocalScale(self.LocalScale() * Vec3{larger, larger, 1});
    self.SetLocalRotation(self.LocalRotation() * Quat::FromEuler({0, 0, isOn_ ? turn : -turn}));
}

void Upright::SwapShape(Widget& widget) {
    // Read before SetSize replaces them, as they are kept for the next swap.
    const int otherWidth = widget.Width(), otherHeight = widget.Height();
    std::swap(widget.leftAnchor, left);
    std::swap(widget.rightAnchor, right);
    std::swap(widget.bottomAnchor, bottom);
    std::swap(widget.topAnchor, top);
    widget.SetSize(width > 0 ? width : otherWidth, height > 0 ? height : otherHeight);
    width = otherWidth;
    height = otherHeight;
}

}  // namespace engine
