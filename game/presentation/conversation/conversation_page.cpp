#include "game/presentation/conversation/conversation_page.h"

#include "engine/widgets/tween.h"
#include "engine/widgets/ui_root.h"

namespace game {

namespace {

constexpr float kShare = 0.61f, kLeastWidth = 560, kMostWidth = 800;
constexpr float kNarrowestScreen = 960;

/// It grows with the screen.
float Margin(float screenWidth, float least, float most) {
    return std::clamp(std::round(least + (screenWidth - kNarrowestScreen) * 0.05f), least, most);
}

}  // namespace

float ConversationPage::WidthFor(float screenWidth) {
    return std::round(std::clamp(screenWidth * kShare, kLeastWidth, kMostWidth));
}

void ConversationPage::Enabled() {
    FitScreen();
    if (way) engine::Tween::PlayGroup(*way, 0);
}

void ConversationPage::Frame() { FitScreen(); }

void ConversationPage::FitScreen() {
    const engine::UiRoot* screen = object().GetAbove<engine::UiRoot>();
    engine::Widget* page = Get<engine::Widget>();
    if (!screen || !page || std::exchange(fittedTo_, screen->LocalRect()) == screen->LocalRect()) return;
    const float width = screen->Width();
    page->SetSize(int(WidthFor(width)), screen->Height());
    object().SetLocalPosition({width / 2, 0, 0});
    if (!content) return;
    content->leftAnchor.absolute = Margin(width, 36, 44);
    content->rightAnchor.absolute = -Margin(width, 28, 64);
}

}  // namespace game
