#pragma once

#include "engine/widgets/label.h"
#include "engine/widgets/touch/touch_target.h"

namespace game {

/// The text of the label beside it can be selected with the mouse and copied without its markup: Ctrl+A takes all of
/// it, Ctrl+C copies, also when the text is another one by then. A finger scrolls as ever. Its object needs a
/// `TouchArea`.
class CopyableText : public engine::Component, public engine::TouchTarget {
public:
    engine::Color selectionColor = engine::Color::Hex(0x4496B8, 0.6f);

    const std::string& Selection() const { return selection_; }

    void OnPress(bool pressed) override;
    void OnDrag(engine::Vec2 delta) override;
    void OnKey(engine::Key key) override;

    static constexpr auto Fields() {
        return ListFields(engine::Field("selectionColor", &CopyableText::selectionColor));
    }

protected:
    void LateFrame() override;

private:
    void Select(int from, int to);
    int PlaceOfTouch() const;

    int from_ = 0;
    std::string selection_;
    /// What the marks belong to; empty without marks.
    std::string marked_;
};

}  // namespace game
