#pragma once

#include <array>

#include "engine/core/enums.h"
#include "engine/scene/object.h"
#include "game/core/store/globals.h"
#include "game/core/store/vars.h"
#include "game/learning/neighbours/i_manager_model.h"

namespace game {

struct SkillLevelVO;

/// What to do with the bag.
enum class InventoryUIState { CLOSE, OPEN, CLOSE_UNLOCK, OPEN_LOCK };
constexpr auto EnumMembers(InventoryUIState) {
    using engine::EnumMember;
    return std::array{EnumMember{"CLOSE", 0}, EnumMember{"OPEN", 1}, EnumMember{"CLOSE_UNLOCK", 2},
                      EnumMember{"OPEN_LOCK", 3}};
}

/// The menus that lie over the map and over activities. It has no widgets: each menu follows its flag in the store.
class ManagerModel : public IManagerModel {
    using Menu = Vars::UI::Menu;

public:
    static constexpr std::string_view moduleName = "BramUI";

    static ManagerModel& Instance();
    void Begin();

    /// With the scene's root. The loading screen goes once.
    void StartUI();
    /// The save is being reset: the scene goes. The model stays for the next one.
    void QuitUI();
    /// The scene's root; none while it isn't loaded.
    engine::Object* context();

    /// Whether something is to be seen. Each set tells the followers, also one that changes nothing.
    template <auto Key>
    class Flag {
    public:
        operator bool() const { return Globals::Instance().Get<bool>(*Key); }
        Flag& operator=(bool visible) {
            Globals::Instance().Set(*Key, visible);
            return *this;
        }
    };
    Flag<&Menu::GAME_MENU_VISIBLE> showGameMenu;
    Flag<&Menu::SHARE_MENU_VISIBLE> showShareMenu;
    /// These two are one.
    Flag<&Menu::OPTION_BUTTON_VISIBLE> showOptionButton;
    Flag<&Menu::EXIT_BUTTON_VISIBLE> showExitButton;
    Flag<&Menu::RESOURCES_VISIBLE> showResources;
    Flag<&Menu::INV_BUTTON_VISIBLE> showInvButton;
    Flag<&Menu::SETTINGS_MENU_VISIBLE> showSettingsMenu;
    Flag<&Menu::DICTIONARY_VISIBLE> showDictionaryMenu;
    Flag<&Menu::PROFILE_MENU_VISIBLE> showProfileMenu;
    Flag<&Menu::LEXICON_VISIBLE> showLexiconMenu;
    bool showInventoryPanel() const;
    /// Ignored while the bag is open and locked.
    void SetShowInventoryPanel(bool show);
    /// It stays open until somebody unlocks it, see `ToggleInventory`.
    bool isInventoryLocked() const { return lockInventoryPanel; }

    /// With the buttons round it. The learned words are closed either way.
    void ToggleGameMenu(bool visible) override;
    void CloseGameMenu() { ToggleGameMenu(false); }
    /// All that the player has open, the page to sign in too. It comes before another module gets the focus, or they
    /// would lie over the next place. A locked bag stays.
    void CloseMenus();
    // These close the game menu, also when they hide.
    void SetSettingsMenuVisibility(bool visible);
    void SetProfileMenuVisibility(bool visible);
    /// A locked bag stays open until it is unlocked.
    void ToggleInventory(InventoryUIState state);

    void SetAudioVoice(bool on);
    void SetAudioSFX(bool on);
    void SetGender(bool isMale) override;
    /// By the name that the player sees. An unknown one gets a warning.
    void SetSkillLevel(const std::string& name);
    void SetSkillLevel(const std::shared_ptr<SkillLevelVO>& level);
    void QA_EnableQAMenu(bool on);

    /// Where the setting "env.playIntro" is on and there is a video for speakers of the native language.
    void PlayIntro() override;
    void QuitFocusedModule();
    /// For developers: what comes out is logged. Throws `ExpressionError`.
    void ExecuteExpression(const std::string& expression);

private:
    bool lockInventoryPanel = false;
    engine::Ref<engine::Object> context_;
};

}  // namespace game
