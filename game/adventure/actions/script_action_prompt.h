#pragma once

#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/actions/script_action_param.h"
#include "game/ui/menus/base_menu_view.h"

namespace game {

/// "prompt": a line that somebody says, in a popup that the player closes. Whoever has a keyboard gets the second line
/// in its place, where there is one.
class ScriptActionPrompt : public ScriptActionBase {
public:
    static constexpr std::string_view ActionKey = "prompt";

    explicit ScriptActionPrompt(const ScriptActionArguments& arguments);

    bool ValidateParams() override { return content != nullptr; }
    bool Execute() override;
    void Abort() override;

protected:
    struct Texts {
        /// As it is heard, and as the popup has it.
        std::string subtitle, message;
    };
    /// In the player's language of now.
    virtual Texts TextsOfLine() const;
    /// Says the line, and shows it to read.
    void Show();
    /// The line goes. The popup may still be closing.
    virtual void Clear();

    /// Who says it; may be none.
    std::shared_ptr<ActorVO> targetActor;
    std::shared_ptr<ScriptContentVO> content;
    bool speakerMale = true;
    bool targetMale = true;
    engine::Ref<BaseMenuView> thePopup;

private:
    SubtitleVO Line(std::string subtitle) const;
    void OnTranslated();
    void PopupComplete();
};

}  // namespace game
