#pragma once

#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/widget.h"

namespace game {

/// On a label of a thing in the scene: the part of it that can go higher, to leave another label's word free, and
/// aside, to stay within the window. A tap on it turns all labels to the other language.
class VocabLabelTag : public engine::Component {
public:
    engine::Ref<engine::Widget> tag;

    /// Where it would be if it hadn't moved, in the space of the object above the label.
    engine::Rect Place() const;
    /// Goes there little by little, so that nothing jumps.
    void Rise(float height) { goal_ = height; }
    /// At once, as its thing moves too.
    void GoAside(float way);

    static constexpr auto Fields() { return ListFields(engine::Field("tag", &VocabLabelTag::tag)); }

protected:
    void Start() override;
    void LateFrame() override;

private:
    void Translate();

    engine::Ref<engine::TouchArea> area_;
    float height_ = 0, aside_ = 0;
    float goal_ = 0;
};

}  // namespace game
