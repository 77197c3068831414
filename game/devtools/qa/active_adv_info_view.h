/*
 * Declares a menu view whose labels are filled from `QAUIInterfaceModel`, at an event or by a
 * direct call of `SetInfo`.
 */
#pragma once

#include "engine/widgets/label.h"
#include "game/adventure/qa_ui_interface_model.h"
#include "game/ui/menus/base_menu_view.h"

namespace game {

/// Shows testers which activity, mode and goal are played, while `QAModel` wants it.
class ActiveAdvInfoView : public BaseMenuView {
public:
    using Text = QAUIInterfaceModel::Text;

    // Set through `Fields`; any of them may be missing, and its text is then left out.
    engine::Ref<engine::Label> activityIDLabel, modLabel, goalIDLabel;

    void init() override;
    void OnVisibilityChanged();
    // Reads the three values from the model and hands them to the overload below.
    void SetInfo();
    /// "(N/A)" stands for none.
    void SetInfo(const Text& activityID, const Text& mod, const Text& goalID);

    static constexpr auto Fields() {
        using V = ActiveAdvInfoView;
        // The base's fields come along, so that those can still be set too.
        return CombinedFields(BaseMenuView::Fields(), ListFields(engine::Field("activityIDLabel", &V::activityIDLabel),
                                                                 engine::Field("modLabel", &V::modLabel),
                                                                 engine::Field("goalIDLabel", &V::goalIDLabel)));
    }

protected:
    void Start() override;

private:
    // A name without overloads, since `Bind` couldn't tell which `SetInfo` is meant.
    void OnInfoChanged() { SetInfo(); }
};

}  // namespace game
