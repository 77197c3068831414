/*
 * Ties a switch to a boolean key of the store. A tap only flips the key, and the picture follows
 * through the listener, so both stay in step. With an empty key, nothing is connected.
 */
#include "game/menus/settings/settings_toggle.h"

#include "game/core/store/globals.h"
#include "game/ui/input/command_view.h"

namespace game {

void SettingsToggle::Start() {
    if (variable.empty()) return;
    Globals::Instance().AddListener(variable, engine::Bind<&SettingsToggle::Show>(this));
    if (button && !button->Get<CommandView>()) button->onClick.AddOnce(engine::Bind<&SettingsToggle::Turn>(this));
}

void SettingsToggle::Turn() { Globals::Instance().Set(variable, !Globals::Instance().Get<bool>(variable)); }

}  // namespace game
