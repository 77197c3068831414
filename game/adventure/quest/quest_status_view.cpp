/*
 * Shows the selected quest as a scrolling list of steps, each copied from one of three templates
 * according to its state. The window follows the STATUS_VISIBLE flag in the store: closing or
 * showing it by id only sets the flag, and OnQuestStatusVisible then brings the view in line. Each
 * drawing throws the old rows away and builds new ones, so nothing should hold on to a row. A
 * tapped step is marked as started, the window closes, and the model plays the goal.
 */
#include "game/adventure/quest/quest_status_view.h"

#include <algorithm>

#include "engine/widgets/touch/activation.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/quest/quest_model.h"
#include "game/core/i_analytics_service.h"
#include "game/core/store/globals.h"
#include "game/core/store/provided.h"
#include "game/core/store/vars.h"
#include "game/learning/prefs.h"
#include "game/ui/ui_click_index.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {

/// As of a chosen row. Grey would say that it is off.
constexpr engine::Color kUnderWay = engine::Color::Hex(0xDCECF0);

}  // namespace

void QuestStatusView::Start() {
    init();
    SetVisible(false);
    Globals::Instance().AddListener(Vars::Quest::UI::STATUS_VISIBLE,
                                    Bind<&QuestStatusView::OnQuestStatusVisible>(this));
}

void QuestStatusView::init() {
    const auto missing = [this](std::string_view what) {
        Log::Error("Must provide a {} reference to {}", what, Type().name);
    };
    // Any of these three missing ends init before the base class is set up. The scroll view below
    // is optional, and drawQuest then leaves out fitting and scrolling.
    if (!closeButton) return missing("close button");
    if (!titleLabel) return missing("label");
    if (!stepListGrid) return missing("UIGrid");
    if (const engine::Object* parent = stepListGrid->object().Parent())
        stepScrollView_ = parent->Get<engine::ScrollView>();
    closeButton->onClick.AddOnce(Bind<&QuestStatusView::handleCloseClick>(this));
    BaseMenuView::init();
}

void QuestStatusView::LateFrame() {
    title_.Update();
    for (LabelText& step : steps_) step.Update();
}

void QuestStatusView::ShowById(bool isShown) { QuestModel::Instance().SetQuestStatusVisible(isShown); }

void QuestStatusView::handleCloseClick() {
    QuestModel::Instance().SetQuestStatusVisible(false);
    // In a talk there is no button to give back: its end brings it.
    QuestModel::Instance().SetQuestIconVisible(!AdvModel::Instance().activeGoal());
}

void QuestStatusView::OnQuestStatusVisible() {
    const QuestModel& model = QuestModel::Instance();
    // Three cases: the view differs from the flag and is updated, both are visible and the list is
    // redrawn, or both are hidden and nothing more happens.
    if (Showing() != model.questStatusVisible())
        UpdateView();
    else if (Showing() && model.selectedQuest)
        // Something else wanted it too: a step may have been done meanwhile.
        drawQuest(model.selectedQuest);
    else
        return;
    // This also runs when the window has just been hidden. The icon bar listens to the key and
    // redraws its badges.
    if (model.selectedQuest && model.selectedQuest->progress.ProgressViewed())
        Globals::Instance().Set(Vars::Quest::CURRENT_PROGRESS_VIEWED, true);
}

void QuestStatusView::UpdateView() {
    const QuestModel& model = QuestModel::Instance();
    if (!model.questStatusVisible()) return Hide();
    if (!stepListGrid || !titleLabel || !closeButton) return;
    Show();
    if (model.selectedQuest) drawQuest(model.selectedQuest);
    Provided<IAnalyticsService>::Instance().LogScreen("QuestUI");
}

void QuestStatusView::drawQuest(const std::shared_ptr<ActiveQuest>& quest) {
    // AddStep and FitList read the quest from this member, so it is set before either is called.
    quest_ = quest;
    // These texts belong to labels of the rows destroyed next, and LateFrame would go on updating
    // them.
    steps_.clear();
    for (engine::Object* child : stepListGrid->object().Children()) engine::Destroy(child);
    Write(title_, *titleLabel, quest->VO->title);

    const bool isFirstGoal = QuestModel::Instance().showGoalStatusAsGreyUntilAGoalisComplete;
    std::optional<size_t> firstOpen;
    for (size_t i = 0; i < quest->stepProgress.size(); ++i) {
        const ObjectiveState state = quest->stepProgress[i].state();
        // While the flag for new players is up no step counts as done, so even a rewarded one gets
        // the Current template and `firstOpen` is 0.
        const bool isDone = state == ObjectiveState::Rewarded && !isFirstGoal;
        const bool isOpen = state != ObjectiveState::NotAquired;
        const auto& original = !isOpen  ? QuestStepView_NotStarted
                               : isDone ? QuestStepView_Completed
                                        : QuestStepView_Current;
        if (original) AddStep(i, *original, isOpen);
        if (!isDone && !firstOpen) firstOpen = i;
    }
    stepListGrid->Reposition();
    RegisterWidgets();
    if (!stepScrollView_) return;
    FitList();
    stepScrollView_->ResetPosition();
    // The step before it stays in sight, which was mostly just done.
    const size_t top = std::max<size_t>(firstOpen.value_or(quest->stepProgress.size()), 1) - 1;
    stepScrollView_->MoveTo({0, stepListGrid->cellHeight * float(top)});
}

void QuestStatusView::FitList() {
    const auto* panel = stepScrollView_->Get<engine::Panel>();
    engine::Widget* area = panel ? panel->area.Get() : nullptr;
    if (!area) return;
    // The template's height is measured once, before it is first changed; otherwise one short list
    // would lower the limit for all later ones. With a limit of 400 and cells of 90, three steps
    // get 270 and six get 400 instead of 540.
    if (mostHeight_ == 0) mostHeight_ = area->Height();
    area->SetHeight(std::min(mostHeight_, int(stepListGrid->cellHeight * float(quest_->stepProgress.size()))));
}

void QuestStatusView::AddStep(size_t index, const engine::Object& original, bool canBeChosen) {
    // The index comes from `stepProgress`, so `VO->steps` must have the same order and at least as
    // many entries.
    const QuestStepVO& step = *quest_->VO->steps[index];
    engine::Object& item = engine::widgets::AddChild(stepListGrid->object(), original);
    item.SetActive(true);
    // A step that isn't open gets no callback, even if its template has a UIClickIndex.
    if (UIClickIndex* click = canBeChosen ? item.Get<UIClickIndex>() : nullptr) {
        click->index = int(index);
        click->clickIndexCallback = Bind<&QuestStatusView::handleStepClick>(this);
    }
    if (auto* button = item.GetBelow<engine::Button>()) {
        // The step's id goes into the name: a button "Go" of step "g1" becomes
        // "Go?tool=g1_button".
        button->object().SetName(engine::Format("{}?tool={}_button", button->Name(), step.id()));
        ColourButtons(*button, step.isStarted);
    }
    if (auto* label = item.GetBelow<engine::Label>()) Write(steps_.emplace_back(), *label, step.descriptionStr);
}

void QuestStatusView::Write(LabelText& text, engine::Label& label, const std::string& words) const {
    // A quest may have no words in the player's language. They begin where the page does all the same.
    const bool isMirrored =
        Globals::Instance().Get<int>(Prefs::nativeTextAlignment) == int(engine::TextAlignment::Right);
    label.SetAlignment(isMirrored ? engine::TextAlignment::Right : engine::TextAlignment::Left);
    text.Show(&label, words);
}

void QuestStatusView::ColourButtons(engine::Button& button, bool isStarted) {
    const auto colour = [](engine::Button& one, const std::optional<engine::Color>& normal) {
        one.normal = normal;
        one.ShowState();
    };
    if (isStarted && QuestModel::Instance().showGoalStatusAsGreyUntilAGoalisComplete) {
        // The normal colour is remembered before the first change and not overwritten later, so a
        // button that is already tinted can't become the default.
        if (!defaultColor_) defaultColor_ = button.normal;
        colour(button, kUnderWay);
        colour(*closeButton, closeButton->disabled);
    } else if (defaultColor_) {
        // Until some button has been tinted there is nothing to restore, and the buttons keep the
        // colours of their templates.
        colour(button, defaultColor_);
        colour(*closeButton, closeButton->hover);
    }
}

// A negative index is refused too: as size_t, -1 becomes the largest value and fails the
// comparison with the size.
void QuestStatusView::handleStepClick(int index) {
    // The window that goes takes no second tap.
    if (!Showing() || !quest_ || size_t(index) >= quest_->VO->steps.size()) return;
    // The pointer is copied, so the step stays alive through the calls below, whatever they do to
    // the quest.
    const auto step = quest_->VO->steps[size_t(index)];
    step->isStarted = true;
    // The window closes before the goal starts, so handleCloseClick still decides about the icon
    // by the goal that was active until now.
    handleCloseClick();
    QuestModel::Instance().GoToActivity(step->id());
}

}  // namespace game
