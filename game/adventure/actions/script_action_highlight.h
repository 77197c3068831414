#pragma once

#include "engine/widgets/widget.h"
#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/actions/script_action_param.h"

namespace game {

/// "highlight": points at a widget: "arrow", "particles", "label" with a text, "modal" until it is pressed, "clear".
/// "block" stops all touches, or lets them through again.
class ScriptActionHighlight : public ScriptActionBase {
public:
    static constexpr std::string_view ActionKey = "highlight";

    explicit ScriptActionHighlight(const ScriptActionArguments& arguments);

    bool ValidateParams() override { return true; }
    bool Execute() override;
    void Abort() override;
    void LetGo() override;

private:
    /// False when it waits for a press.
    bool Point();
    std::string Text() const;
    void OnPressChanged();

    /// The widget's id.
    std::string name;
    /// In lower case.
    std::string highlight;
    std::string param3, param4;
    std::shared_ptr<ScriptContentVO> param5;
    std::shared_ptr<ActorVO> targetActor;
    engine::Ref<engine::Widget> widget;
};

}  // namespace game
