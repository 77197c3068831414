#pragma once

#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/actions/script_action_param.h"
#include "game/ui/menus/base_menu_view.h"

namespace game {

/// "system_message": the game speaks to the player, in a window of its own.
class ScriptActionSystemMessage : public ScriptActionBase {
public:
    static constexpr std::string_view ActionKey = "system_message";

    explicit ScriptActionSystemMessage(const ScriptActionArguments& arguments)
        : content(arguments.params[0].String), contentSC(arguments.params[1].ScriptContent()),
          showOnlyFirstTime(arguments.params[2].Boolean), targetActor(arguments.actor) {}

    bool ValidateParams() override { return !content.empty(); }
    bool Execute() override;
    void Abort() override;

private:
    /// The goal was played to its end before, or is played for stars.
    static bool WasSeen();
    std::string Text() const;

    std::string content;
    /// Goes before the text.
    std::shared_ptr<ScriptContentVO> contentSC;
    bool showOnlyFirstTime;
    std::shared_ptr<ActorVO> targetActor;
    engine::Ref<BaseMenuView> thePopup;
};

}  // namespace game
