#pragma once

#include "engine/widgets/widget.h"

namespace game {

/// The sheet of paper that a conversation is held on: at the right of the screen, as wide as it may be without covering
/// the face, or in the lower part of an upright screen. It slides in whenever it is switched on.
class ConversationPage : public engine::Component {
public:
    /// Where it lies on a screen.
    static engine::Rect On(const engine::UiRoot& screen);
    /// The middle of what it leaves free, for the face: in screens, from the middle of one.
    static engine::Vec2 FaceOn(const engine::UiRoot& screen);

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
