/*
 * Keeps one button in the grid for each active quest and fits its badge, highlight and click to
 * that quest. Start subscribes to the store, and a change of the watched keys leads to redrawFull,
 * which reads the model afresh. A click selects the quest, raises the status window's flag and
 * lowers the icons' own. That second flag is what OnVisibleChanged answers to: it shows or hides
 * the bar and adds or removes the idle listener.
 */
#include "game/adventure/quest/quest_icon_bar_view.h"

#include "engine/widgets/touch/activation.h"
#include "game/core/events/dispatcher.h"
#include "game/core/store/vars.h"
#include "game/learning/game_config_model.h"
#include "game/adventure/quest/quest_icon.h"
#include "game/adventure/quest/quest_model.h"
#include "game/ui/ui_click_index.h"
#include "game/ui/input/button_press_view.h"
#include "game/ui/tutorial/tutorial_service.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {

/// "Tutorial" while the player learns what it is for.
constexpr std::string_view kTouchTags = "runtime.touchtag.enabled";

}  // namespace

void QuestIconBarView::Start() {
    init();
    Globals& globals = Globals::Instance();
    for (std::string_view key : {Vars::Quest::CURRENT, Vars::Quest::CURRENT_PROGRESS_VIEWED, kTouchTags})
        globals.AddListener(key, Bind<&QuestIconBarView::redrawFull>(this));
    globals.AddListener(Vars::Quest::UI::ICON_VISIBLE, Bind<&QuestIconBarView::OnVisibleChanged>(this));
}

void QuestIconBarView::init() {
    // The grid must be found before redrawFull runs, which gives up without one.
    grid_ = object().GetBelow<engine::Grid>(true);
    Show();
    redrawFull();
    BaseMenuView::init();
}

void QuestIconBarView::redrawFull() {
    const QuestModel& model = QuestModel::Instance();
    if (!model.questIconVisible() || !grid_) return;
    if (!icon) return Log::Error("There is no icon for the quests of \"{}\"", Name());
    // This goes before MakeIcons, because the highlights are found through the buttons that
    // MakeIcons destroys.
    RemoveHighlight();
    // Those that are there stay: the focus may be on one.
    if (activeQuestButtons_.size() != model.active.size()) MakeIcons(model.active.size());
    // Buttons and quests are paired by position. Both counts are equal by now, so the index stays
    // within the list.
    size_t next = 0;
    for (const auto& [questId, quest] : model.active) {
        engine::Object& button = *activeQuestButtons_[next++];
        if (QuestIcon* badges = button.Get<QuestIcon>()) {
            const ObjectiveState state = quest->progress.state();
            badges->SetObjectiveState(state);
            const bool isNews = state == ObjectiveState::New || state == ObjectiveState::Updated;
            if (isNews && Globals::Instance().Get<std::string>(kTouchTags) != "Tutorial") Highlight(button);
        } else {
            Log::Error("The quest's icon \"{}\" has no QuestIcon", icon->Name());
        }
        if (UIClickIndex* click = button.Get<UIClickIndex>()) {
            click->stringId = questId;
            click->clickStringIdCallback = Bind<&QuestIconBarView::handleIconClick>(this);
        }
    }
}

void QuestIconBarView::MakeIcons(size_t count) {
    // The exchange empties the member at once, so the loop below counts from zero and makes
    // exactly `count` new buttons.
    for (const auto& button : std::exchange(activeQuestButtons_, {})) engine::Destroy(button.Get());
    while (activeQuestButtons_.size() < count) {
        engine::Object& button = engine::widgets::AddChild(grid_->object(), *icon);
        button.SetName(button.Name() + "?tool=quest_button");
        button.SetActive(true);
        activeQuestButtons_.emplace_back(&button);
    }
    grid_->Reposition();
    RegisterWidgets();
}

void QuestIconBarView::Highlight(engine::Object& button) {
    auto* widget = button.Get<engine::Widget>();
    if (!widget) return;
    TutorialService& tutorial = TutorialService::Instance();
    tutorial.AddHighlight(HighlightStyle::PARTICLES, widget, ParticlesVO{ParticleFill::EDGE, ParticleShape::CIRCLE});
    tutorial.AddHighlight(HighlightStyle::ARROW, widget, ArrowVO{.angle = 0, .offset = 1});
    // A button that stays is highlighted again at later redraws, so the press view is added only
    // if it has none yet.
    if (!button.Get<ButtonPressView>()) button.Add<ButtonPressView>().widget = widget;
    tutorial.AddHighlight(HighlightStyle::PRESS, widget);
}

void QuestIconBarView::RemoveHighlight() {
    for (const auto& button : activeQuestButtons_)
        if (auto* widget = button ? button->Get<engine::Widget>() : nullptr) TutorialService::Instance().Remove(widget);
}

// An id that is no longer active does nothing. The selection is set before the flags, since the
// status window draws the selected quest when its flag changes.
void QuestIconBarView::handleIconClick(const std::string& questId) {
    QuestModel& model = QuestModel::Instance();
    const auto* quest = model.active.Find(questId);
    if (!quest) return;
    model.selectedQuest = *quest;
    model.SetQuestStatusVisible(true);
    model.SetQuestIconVisible(false);
}

void QuestIconBarView::OnVisibleChanged() {
    const auto onIdle = Bind<&QuestIconBarView::OnIdle>(this);
    Dispatcher& events = Dispatcher::Instance();
    // Taking the listener off first keeps it single when the flag is reported as visible twice in
    // a row.
    events.RemoveListener(BramblewickEvent::UI_IDLE, onIdle);
    if (QuestModel::Instance().questIconVisible()) {
        Show();
        redrawFull();
        events.AddListener(BramblewickEvent::UI_IDLE, onIdle);
    } else {
        RemoveHighlight();
        Hide();
    }
}

void QuestIconBarView::OnIdle() {
    const QuestModel& model = QuestModel::Instance();
    if (!model.selectedQuest || !model.questIconVisible()) return;
    ObjectiveProgress& progress = model.selectedQuest->progress;
    if (progress.state() == ObjectiveState::Rewarded) return;
    // Updated counts as news in redrawFull, so the button is highlighted there unless the touch
    // tags say "Tutorial". A rewarded quest never gets this far.
    progress.SetState(ObjectiveState::Updated);
    redrawFull();
}

}  // namespace game
