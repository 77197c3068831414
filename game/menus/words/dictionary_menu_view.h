#pragma once

#include "engine/widgets/layout/layout.h"
#include "engine/widgets/layout/scroll_view.h"
#include "game/ui/menus/flag_menu_view.h"

namespace game {

/// The word families that the player has met, in alphabetical order, and how often.
class DictionaryMenuView : public FlagMenuView {
public:
    static constexpr std::string_view OPEN = "DictionaryMenuView.OPEN";
    static constexpr std::string_view CLOSE = "DictionaryMenuView.CLOSE";

    /// With a label for the word, then one for the count.
    engine::Ref<engine::Object> wordTemplate;
    engine::Ref<engine::ScrollView> scrollView;
    engine::Ref<engine::Layout> grid;
    /// Says that there is no word yet. May be missing.
    engine::Ref<engine::Label> nothing;

    /// New ones are added, the others counted anew.
    void SetupWords();
    void Clear();
    void SelfOpen();
    void SelfHide();

    static constexpr auto Fields() {
        using engine::Field;
        using V = DictionaryMenuView;
        return CombinedFields(FlagMenuView::Fields(),
                              ListFields(Field("wordTemplate", &V::wordTemplate), Field("scrollView", &V::scrollView),
                                         Field("grid", &V::grid), Field("nothing", &V::nothing)));
    }

protected:
    std::string_view Flag() const override { return Vars::UI::Menu::DICTIONARY_VISIBLE; }
    void OnVisibilityChange(bool visible) override;
    void LateFrame() override;

private:
    /// Entries by their words.
    Dictionary<std::string, engine::Ref<engine::Object>> wordsInGrid;
    bool reposition = false;
};

/// The same in the journal.
class LearnedWordsView : public DictionaryMenuView {
protected:
    std::string_view Flag() const override { return Vars::UI::Menu::PROFILE_MENU_VISIBLE; }
};

}  // namespace game
