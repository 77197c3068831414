/*
 * Looks at three keys in each frame: F works for everybody, T and Y only while the debug controls
 * and the sheet's developer mode are both on.
 */
#include "game/presentation/conversation/questions/keyboard_input_view.h"

#include "engine/device/input.h"
#include "game/adventure/adv_model.h"
#include "game/core/store/globals.h"
#include "game/learning/game_config_model.h"
#include "game/presentation/displays/words/vocab_label_model.h"

namespace game::Adv {

namespace {
constexpr std::string_view kDebugControls = "runtime.qa.debug_controls_enabled";
}  // namespace

void KeyboardInputView::Start() {
    // Looked at once: a sheet that loads after this doesn't turn the controls on.
    if (AdvModel::Instance().spreadSheetLoaded) Globals::Instance().Set(kDebugControls, true);
}

void KeyboardInputView::Frame() {
    using engine::Key;
    const engine::Input& input = engine::Input::Instance();
    AdvModel& adventure = AdvModel::Instance();
    const auto isHeldByDeveloper = [&](Key key) {
        return input.IsHeld(key) && Globals::Instance().Get<bool>(kDebugControls) &&
               adventure.configValues.dev_mode_enabled;
    };
    // F counts once for each press, so holding it doesn't run through the modes. T and Y act in
    // every frame that they are held.
    if (input.WentDown(Key::F)) VocabLabelModel::Instance().RotateMode();
    if (isHeldByDeveloper(Key::T)) GameConfigModel::Instance().cheat = true;
    if (isHeldByDeveloper(Key::Y)) adventure.CHEAT_FinishGoal();
}

}  // namespace game::Adv
