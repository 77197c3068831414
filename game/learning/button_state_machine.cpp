/*
 * Registers a computed key whose value is worked out from three other keys in the global store,
 * which are read anew at each call.
 */
#include "game/learning/button_state_machine.h"

#include "game/core/store/composite_evaluator.h"

namespace game {

void ButtonStateMachine::Create(const std::string& buttonKey, std::string highlightedKey, std::string idKey,
                                std::string availableKey) {
    // The names are copied before the next line moves them into the machine; afterwards they could
    // no longer be relied on.
    List<std::string> keys{highlightedKey, idKey, availableKey};
    auto machine = Share(ButtonStateMachine{std::move(highlightedKey), std::move(idKey), std::move(availableKey)});
    CompositeEvaluator::Create(buttonKey, engine::Bind<&ButtonStateMachine::ButtonState>(machine), std::move(keys));
}

engine::Value ButtonStateMachine::ButtonState() const {
    Globals& globals = Globals::Instance();
    // Availability is asked first, so a highlighted activity that isn't available still reads
    // "disabled".
    if (!globals.Get<bool>(availableKey)) return "disabled";
    if (globals.Get<std::string>(highlightedKey) == globals.Get<std::string>(idKey)) return "highlighted";
    return "active";
}

}  // namespace game
