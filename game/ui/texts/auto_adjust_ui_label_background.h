#pragma once

#include "engine/widgets/label.h"
#include "engine/widgets/sprite.h"

namespace game {

/// Makes the sprite beside it as large as the text of the label right above, and hides it while there is none.
class AutoAdjustUILabelBackground : public engine::Component {
public:
    /// Added to the text's width and height.
    engine::Vec2 backgroundMargin;

    void SetBounds();

    static constexpr auto Fields() {
        return ListFields(engine::Field("backgroundMargin", &AutoAdjustUILabelBackground::backgroundMargin));
    }

protected:
    void Start() override;
    void LateFrame() override;

private:
    engine::Ref<engine::Label> label_;
    engine::Ref<engine::Sprite> sprite_;
    std::string previousText_;
};

}  // namespace game
