#pragma once

#include "engine/widgets/layout/grid.h"
#include "game/ui/menus/base_menu_view.h"

namespace game {

/// The icons of the player's quests, over the adventure. A tap on one opens the list of its steps. An icon with news is
/// highlighted, and one of an unfinished quest becomes news when the player idles.
class QuestIconBarView : public BaseMenuView {
public:
    /// What each icon is a copy of: a widget with a `QuestIcon` and a `UIClickIndex`.
    engine::Ref<engine::Object> icon;

    void init() override;
    void redrawFull();
    void handleIconClick(const std::string& questId);
    void OnVisibleChanged();
    void OnIdle();

    static constexpr auto Fields() {
        return CombinedFields(BaseMenuView::Fields(), ListFields(engine::Field("icon", &QuestIconBarView::icon)));
    }

protected:
    void Start() override;

private:
    void MakeIcons(size_t count);
    void Highlight(engine::Object& button);
    void RemoveHighlight();

    engine::Ref<engine::Grid> grid_;
    List<engine::Ref<engine::Object>> activeQuestButtons_;
};

}  // namespace game
