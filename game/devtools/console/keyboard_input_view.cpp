#include "game/devtools/console/keyboard_input_view.h"

#include "engine/device/input.h"
#include "game/loader/loader_model.h"

namespace game {

void KeyboardInputView::Frame() {
    constexpr auto kLeftBracket = engine::Key('[');
    const engine::Input& input = engine::Input::Instance();
    if (input.WentDown(engine::Key::BackQuote) || input.WentDown(kLeftBracket)) LoaderModel::Instance().ToggleConsole();
}

}  // namespace game
