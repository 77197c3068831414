/*
 * Looks for either key in every frame and toggles the console once, even if both went down
 * together.
 */
#include "game/devtools/console/keyboard_input_view.h"

#include "engine/device/input.h"
#include "game/loader/loader_model.h"

namespace game {

void KeyboardInputView::Frame() {
    constexpr auto kLeftBracket = engine::Key('[');
    const engine::Input& input = engine::Input::Instance();
    LoaderModel& loader = LoaderModel::Instance();
    // A key that a field took counts only while the console is shown.
    const auto isAsked = [&](engine::Key key) {
        // Its own field leaves these keys to the console.
        return input.WentDown(key) || (loader.showConsole() && input.WasTaken(key));
    };
    if (isAsked(engine::Key::BackQuote) || isAsked(kLeftBracket)) loader.ToggleConsole();
}

}  // namespace game
