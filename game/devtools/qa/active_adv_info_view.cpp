/*
 * Listens to the shared dispatcher and copies the adventure's current ids into three labels. One
 * event shows or hides the view, three others refresh the texts; both ways end in `SetInfo`, which
 * reads the model anew, since the events carry no values here.
 */
#include "game/devtools/qa/active_adv_info_view.h"

#include "game/core/events/dispatcher.h"
#include "game/services/qa_model.h"

namespace game {

using engine::Bind;

void ActiveAdvInfoView::Start() {
    init();
    Dispatcher& dispatcher = Dispatcher::Instance();
    dispatcher.AddListener(QAModelEvents::QA_UI_VISIBLE_CHANGED, Bind<&ActiveAdvInfoView::OnVisibilityChanged>(this));
    using Events = QAUIInterfaceEvents;
    for (const auto event : {Events::ACTIVITY_ID_CHANGED, Events::GOAL_ID_CHANGED, Events::MOD_TYPE_CHANGED})
        dispatcher.AddListener(event, Bind<&ActiveAdvInfoView::OnInfoChanged>(this));
}

void ActiveAdvInfoView::init() {
    BaseMenuView::init();
    // Stays hidden until the visibility event comes.
    SetVisible(false);
}

void ActiveAdvInfoView::OnVisibilityChanged() {
    if (QAModel::Instance().qaUIVisible())
        Show();
    else
        Hide();
    // Filled in either case, so the texts are current when the view appears.
    SetInfo();
}

void ActiveAdvInfoView::SetInfo() {
    const QAUIInterfaceModel& model = QAUIInterfaceModel::Instance();
    SetInfo(model.activityID(), model.modType(), model.goalID());
}

void ActiveAdvInfoView::SetInfo(const Text& activityID, const Text& mod, const Text& goalID) {
    const auto put = [](const engine::Ref<engine::Label>& label, const Text& text) {
        // A label that isn't set or is gone is skipped, and the others are still filled.
        if (label) label->SetText(text.value_or("(N/A)"));
    };
    put(activityIDLabel, activityID);
    put(modLabel, mod);
    put(goalIDLabel, goalID);
}

}  // namespace game
