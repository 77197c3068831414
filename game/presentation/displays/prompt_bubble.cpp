#include "game/presentation/displays/prompt_bubble.h"

#include "game/core/store/globals.h"
#include "game/core/store/vars.h"
#include "game/presentation/displays/exploring_view.h"
#include "game/ui/menus/base_menu_view.h"
#include "game/ui/popups/confirm_view.h"

namespace game {

namespace {

constexpr float kGap = 6;

void SetHeight(engine::Label& label, float y) {
    const engine::Vec3 place = label.object().LocalPosition();
    label.object().SetLocalPosition({place.x, y, place.z});
}

}  // namespace

void PromptBubble::Start() {
    Globals::Instance().AddListener(Vars::Adventure::Current::SUBTITLE, engine::Bind<&PromptBubble::OnSubtitle>(this));
}

void PromptBubble::Count(int more) {
    Globals& globals = Globals::Instance();
    globals.Set(ExploringView::PROMPTS, globals.Get<int>(ExploringView::PROMPTS) + more);
}

void PromptBubble::OnSubtitle(const std::string& text) {
    // On its way out it keeps its words.
    const auto* popup = object().GetAbove<BaseMenuView>();
    if ((popup && !popup->Showing()) || text.empty() || !message || !translation) return;
    const auto* prompt = object().GetAbove<ConfirmView>();
    const bool isOther = text != (prompt ? prompt->GivenMessage() : message->Text());
    translation->object().SetActive(isOther);
    text_.Show(translation.Get(), isOther ? text : "");
}

void PromptBubble::LateFrame() {
    auto* bubble = Get<engine::Widget>();
    if (!bubble || !message) return;
    text_.Update();
    const auto* second = translation && translation->object().IsActiveSelf() ? translation.Get() : nullptr;
    const float first = float(message->Height()), other = second ? float(second->Height()) + kGap : 0;
    bubble->SetHeight(std::max(least, int(first + other) + 2 * edge));
    SetHeight(*message, other / 2);
    if (second) SetHeight(*translation, -(first + kGap) / 2);
}

}  // namespace game
