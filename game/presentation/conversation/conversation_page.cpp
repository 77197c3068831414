/*
 * Works out where the conversation's page lies and keeps its widget there. On gives the place and
 * FaceOn the middle of what is left free, both from the screen's size alone. FitScreen applies the
 * place when the page is switched on and whenever the screen's rectangle has changed.
 */
#include "game/presentation/conversation/conversation_page.h"

#include "engine/widgets/tween.h"
#include "engine/widgets/ui_root.h"

namespace game {

namespace {

constexpr float kShare = 0.61f, kLeastWidth = 560, kMostWidth = 800;
constexpr float kNarrowestScreen = 960;
/// Below the face.
constexpr float kHeight = 720;

/// It grows with the screen.
float Margin(float screenWidth, float least, float most) {
    // On the left, 1060 gives 36 + 100 * 0.05 = 41; from 1120 on it stays at 44.
    return std::clamp(std::round(least + (screenWidth - kNarrowestScreen) * 0.05f), least, most);
}

}  // namespace

engine::Rect ConversationPage::On(const engine::UiRoot& screen) {
    const engine::Rect whole = screen.LocalRect();
    if (screen.IsUpright()) return {whole.x, whole.y, whole.width, kHeight};
    // A width of 1000 gives 610, one of 900 is raised from 549 to 560, and one of 1600 is held at
    // 800.
    const float width = std::round(std::clamp(whole.width * kShare, kLeastWidth, kMostWidth));
    return {whole.Right() - width, whole.y, width, whole.height};
}

engine::Vec2 ConversationPage::FaceOn(const engine::UiRoot& screen) {
    const engine::Rect whole = screen.LocalRect(), page = On(screen);
    if (screen.IsUpright()) return {0, page.height / whole.height / 2};
    // A page of 800 on a screen of 1600 leaves the left half free, whose middle is 0.25 of a
    // screen left of the centre.
    return {-page.width / whole.width / 2, 0};
}

void ConversationPage::Enabled() {
    FitScreen();
    if (way) engine::Tween::PlayGroup(*way, 0);
}

void ConversationPage::Frame() { FitScreen(); }

void ConversationPage::FitScreen() {
    const engine::UiRoot* screen = object().GetAbove<engine::UiRoot>();
    engine::Widget* page = Get<engine::Widget>();
    // Notes the new rectangle while comparing the old one. Without a screen or a widget nothing is
    // noted, so the next frame tries again.
    if (!screen || !page || std::exchange(fittedTo_, screen->LocalRect()) == screen->LocalRect()) return;
    const float width = screen->Width();
    const engine::Rect place = On(*screen);
    page->SetSize(int(place.width), int(place.height));
    object().SetLocalPosition({place.Right(), place.Center().y, 0});
    if (!content) return;
    content->leftAnchor.absolute = Margin(width, 36, 44);
    content->rightAnchor.absolute = -Margin(width, 28, 64);
}

}  // namespace game
