/*
 * Keeps references to the console's widgets and has no behaviour of its own. ConsoleView gets this
 * component in Start() and works on the widgets through it, testing a reference before use, so
 * that a missing button or label only turns off its own part.
 */
#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/input_field.h"
#include "engine/widgets/layout/scroll_view.h"

namespace game {

/// The widgets of the developer's console.
class ConsoleHelper : public engine::Component {
public:
    engine::Ref<engine::ScrollView> historyScrollview;
    engine::Ref<engine::Label> historyLabel;
    engine::Ref<engine::Panel> historyPanel;
    engine::Ref<engine::ScrollBar> scrollbar;
    engine::Ref<engine::Button> scrollupButton, scrolldownButton, submitButton, closeButton;
    engine::Ref<engine::InputField> commandInput;

    // The texts are the names by which the fields are known outside the code; renaming a member
    // doesn't change them.
    static constexpr auto Fields() {
        using engine::Field;
        using H = ConsoleHelper;
        return ListFields(Field("historyScrollview", &H::historyScrollview), Field("historyLabel", &H::historyLabel),
                          Field("historyPanel", &H::historyPanel), Field("scrollbar", &H::scrollbar),
                          Field("scrollupButton", &H::scrollupButton), Field("scrolldownButton", &H::scrolldownButton),
                          Field("submitButton", &H::submitButton), Field("closeButton", &H::closeButton),
                          Field("commandInput", &H::commandInput));
    }
};

}  // namespace game
