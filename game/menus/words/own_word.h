#pragma once

#include "engine/widgets/touch/touch_target.h"
#include "game/ui/texts/label_text.h"

namespace game {

/// One of the words that the player has met: a tap turns it into the player's language, a second one back. It has its
/// word from its object's name.
class OwnWord : public engine::Component, public engine::TouchTarget {
public:
    engine::Ref<engine::Label> label;
    /// Of the translation.
    engine::Color translated;

    void OnClick() override;

    static constexpr auto Fields() {
        return ListFields(engine::Field("label", &OwnWord::label), engine::Field("translated", &OwnWord::translated));
    }

protected:
    void Disabled() override;

private:
    void Show(bool translation);

    std::optional<engine::Color> color_;
    bool isTranslated_ = false;
};

}  // namespace game
