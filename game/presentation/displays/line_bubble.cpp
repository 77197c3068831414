#include "game/presentation/displays/line_bubble.h"

#include "engine/widgets/ui_root.h"
#include "game/core/store/globals.h"
#include "game/core/store/vars.h"
#include "game/ui/popups/confirm_view.h"

namespace game {

namespace {

constexpr float kGap = 6, kButtonGap = 12;
/// Between the bubble and the screen's sides.
constexpr int kMargin = 30;

void SetHeight(engine::Label& label, float y) {
    const engine::Vec3 place = label.object().LocalPosition();
    label.object().SetLocalPosition({place.x, y, place.z});
}

}  // namespace

void LineBubble::Start() {
    if (translate) translate->onClick.AddOnce(engine::Bind<&LineBubble::OnTranslate>(this));
    Globals::Instance().AddListener(Vars::Adventure::Current::SUBTITLE, engine::Bind<&LineBubble::OnSubtitle>(this));
}

void LineBubble::OnSubtitle(const std::string& text) {
    const auto* prompt = object().GetAbove<ConfirmView>();
    // On its way out it keeps its words.
    if ((prompt && !prompt->Showing()) || text.empty() || !message || !translation) return;
    const bool isSaid = !prompt || text == prompt->GivenMessage();
    const std::string other =
        isSaid ? Globals::Instance().Get<std::string>(Vars::Adventure::Current::TRANSLATION) : text;
    text_.Show(translation.Get(), other);
    message->object().SetActive(true);
    translation->object().SetActive(!isSaid);
    if (!translate) return;
    const bool hasButton = isSaid && !other.empty() && other != text;
    translate->object().SetActive(hasButton);
    if (replay)
        replay->rightAnchor = hasButton ? engine::Anchor{&translate->object(), 0, -kButtonGap}
                                        : translate->Get<engine::Widget>()->rightAnchor;
}

void LineBubble::OnTranslate() {
    const bool isShown = translation->object().IsActiveSelf();
    translation->object().SetActive(!isShown);
    if (inTurns) message->object().SetActive(isShown);
}

void LineBubble::LateFrame() {
    auto* bubble = Get<engine::Widget>();
    if (!bubble || !message) return;
    if (const auto* screen = object().GetAbove<engine::UiRoot>(); screen && mostWidth > 0)
        bubble->SetWidth(std::min(mostWidth, int(screen->Width()) - 2 * kMargin));
    text_.Update();
    const float first = float(message->Height()), second = translation ? float(translation->Height()) : 0;
    const bool isBelow = !inTurns && translation && translation->object().IsActiveSelf();
    const float height = isBelow ? first + kGap + second : inTurns ? std::max(first, second) : first;
    bubble->SetHeight(std::max(least, int(height) + 2 * edge));
    SetHeight(*message, isBelow ? (height - first) / 2 : 0);
    if (translation) SetHeight(*translation, isBelow ? (second - height) / 2 : 0);
}

}  // namespace game
