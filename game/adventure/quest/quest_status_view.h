#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/layout/grid.h"
#include "engine/widgets/layout/scroll_view.h"
#include "game/adventure/quest/active_quest.h"
#include "game/ui/menus/base_menu_view.h"
#include "game/ui/texts/label_text.h"

namespace game {

/// The steps of a quest, and how far the player is. A tap on one that is open plays it, also when it is done already.
class QuestStatusView : public BaseMenuView {
public:
    engine::Ref<engine::Button> closeButton;
    engine::Ref<engine::Label> titleLabel;
    /// Below the scroll view that shows the steps.
    engine::Ref<engine::Grid> stepListGrid;
    /// What the steps are copies of. Those that can be chosen have a `UIClickIndex`.
    engine::Ref<engine::Object> QuestStepView_Completed, QuestStepView_Current, QuestStepView_NotStarted;

    void init() override;
    void ShowById(bool isShown) override;
    void OnQuestStatusVisible();
    void UpdateView();
    void drawQuest(const std::shared_ptr<ActiveQuest>& quest);
    void handleCloseClick();

    static constexpr auto Fields() {
        using engine::Field;
        using View = QuestStatusView;
        return CombinedFields(
            BaseMenuView::Fields(),
            ListFields(Field("closeButton", &View::closeButton), Field("titleLabel", &View::titleLabel),
                       Field("stepListGrid", &View::stepListGrid),
                       Field("QuestStepView_Completed", &View::QuestStepView_Completed),
                       Field("QuestStepView_Current", &View::QuestStepView_Current),
                       Field("QuestStepView_NotStarted", &View::QuestStepView_NotStarted)));
    }

protected:
    void Start() override;
    void LateFrame() override;

private:
    /// The room of the list is what its steps need, up to what the template gives it.
    void FitList();
    void AddStep(size_t index, const engine::Object& original, bool canBeChosen);
    void Write(LabelText& text, engine::Label& label, const std::string& words) const;
    /// A new player sees which step is under way.
    void ColourButtons(engine::Button& button, bool isStarted);
    void handleStepClick(int index);

    engine::Ref<engine::ScrollView> stepScrollView_;
    int mostHeight_ = 0;
    std::shared_ptr<ActiveQuest> quest_;
    /// Of the buttons, once one of them got another one.
    std::optional<engine::Color> defaultColor_;
    LabelText title_;
    List<LabelText> steps_;
};

}  // namespace game
