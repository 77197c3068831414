#pragma once

#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/actions/script_action_param.h"
#include "game/ui/menus/base_menu_view.h"

namespace game {

/// "inventory_choice": somebody asks for a thing, and the player takes it out of the bag, which stays open until it is
/// the right one.
class ScriptActionInventory : public ScriptActionBase {
public:
    static constexpr std::string_view ActionKey = "inventory_choice";

    explicit ScriptActionInventory(const ScriptActionArguments& arguments);

    bool ValidateParams() override { return targetActor && targetItem; }
    bool Execute() override;
    void Abort() override;
    void Finish() override;
    /// What is asked for; none when the script names no such thing.
    const std::shared_ptr<ResourceVO>& Thing() const { return targetItem; }

private:
    void Ask();
    void onSelect(const std::string& selectedID);
    void Judge(const std::string& selectedID);
    void ShowNotRight();
    void IncorrectPopupComplete();
    void CleanUp();

    /// Never none, as the next one: a missing line says nothing.
    std::shared_ptr<ScriptContentVO> requestContent;
    std::shared_ptr<ScriptContentVO> notRightContent;
    std::shared_ptr<ResourceVO> targetItem;
    std::shared_ptr<ActorVO> targetActor;
    bool speakerMale = true;
    bool targetMale = true;
    engine::Ref<BaseMenuView> thePopup;
};

}  // namespace game
