#include "game/services/account/password_eye.h"

#include "engine/widgets/button.h"

namespace game {

void PasswordEye::Start() {
    if (auto* button = Get<engine::Button>()) button->onClick.Add(engine::Bind<&PasswordEye::OnClick>(this));
}

void PasswordEye::Disabled() {
    if (!input) return;
    input->isPassword = true;
    // Brings what is shown up to date.
    input->OnSelect(false);
}

void PasswordEye::OnClick() {
    if (!input) return;
    input->isPassword = !input->isPassword;
    // The focus brings what is shown up to date.
    input->SetFocused(true);
}

}  // namespace game
