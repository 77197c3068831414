#pragma once

#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/actions/script_action_param.h"

namespace game {

/// "focus": the camera looks at somebody's face, or at a thing, for so many seconds.
class ScriptActionFocus : public ScriptActionBase {
public:
    static constexpr std::string_view ActionKey = "focus";

    explicit ScriptActionFocus(const ScriptActionArguments& arguments)
        : theActor(arguments.params[0].Actor), theItem(arguments.params[1].ScriptItem),
          focusTime(arguments.params[2].Integer) {}

    bool ValidateParams() override { return (theActor || theItem) && focusTime >= 0; }
    bool Execute() override;

private:
    /// Goes before the thing.
    std::shared_ptr<ActorVO> theActor;
    std::shared_ptr<ScriptItemVO> theItem;
    int focusTime;
};

}  // namespace game
