#pragma once

#include "game/ui/tutorial/tutorial_service.h"

namespace game {

/// Covers the screen around the first widget of the style MODAL, so that only this one can be reached. The mask is built at
/// each event of the style, and when the screen changes its size; else it stays where it is. A widget that is destroyed
/// takes its mask along.
///
/// All children are destroyed at the start: the template belongs elsewhere.
class ModalView : public engine::Component {
public:
    /// One of the mask's four sides: a widget that takes touches, on the root. Its panels go to the band `Mask`, or to the
    /// highlighted widget's when that is higher.
    engine::Ref<engine::Object> blocker;
    /// Shades what a button's picture leaves clear of its rectangle: a sprite in the mask's colour, whose picture the
    /// view sets. Without one the rectangle stays bright.
    engine::Ref<engine::Object> corners;

    void init();
    void OnModal();
    void SetButton(const TutorialService::Widget& widget);
    void Clear();

    static constexpr auto Fields() {
        return ListFields(engine::Field("blocker", &ModalView::blocker), engine::Field("corners", &ModalView::corners));
    }

protected:
    void Start() override;
    void Frame() override;

private:
    void SetTransform(const engine::Widget& widget);
    void ShadeCorners(const engine::Widget& widget, engine::Object& mask);

    engine::Ref<engine::Object> current;
    TutorialService::Widget widget_;
    uint32_t builtFor_ = 0;
};

}  // namespace game
