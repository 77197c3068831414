#pragma once

#include "engine/widgets/widget.h"

namespace game {

/// The sheet of paper that a conversation is held on: at the right of the screen, as wide as it may be without covering
/// the face. It slides in whenever it is switched on.
class ConversationPage : public engine::Component {
public:
    /// In units, on a screen that is so wide. The face stands in the middle of what is left.
    static float WidthFor(float screenWidth);

    /// What the page holds, between its margins.
    engine::Ref<engine::Widget> content;
    /// Its tweens lead the page in.
    engine::Ref<engine::Object> way;

    static constexpr auto Fields() {
        return ListFields(engine::Field("content", &ConversationPage::content),
                          engine::Field("way", &ConversationPage::way));
    }

protected:
    void Enabled() override;
    void Frame() override;

private:
    void FitScreen();

    engine::Rect fittedTo_;
};

}  // namespace game
