#pragma once

#include "engine/widgets/label.h"
#include "engine/widgets/touch/touch_target.h"

namespace game {

/// A word that a tap turns into the learner's language, and a second one back.
class TagTranslation : public engine::Component, public engine::TouchTarget {
public:
    engine::Ref<engine::Label> word;
    /// Without a text there is nothing to turn to.
    engine::Ref<engine::Label> translation;

    void OnClick() override;
    /// A short word's translation may be long, and would break in the middle or be too small to read.
    void MakeRoom();

    static constexpr auto Fields() {
        return ListFields(engine::Field("word", &TagTranslation::word),
                          engine::Field("translation", &TagTranslation::translation));
    }

protected:
    void Frame() override { FitLines(); }

private:
    /// The tag may get another width, or another text.
    void FitLines();

    int width_ = 0;
    std::string text_;
};

}  // namespace game
