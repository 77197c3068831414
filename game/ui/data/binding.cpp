/*
 * Carries a resolved value to a label or a widget. Nothing is cached, so each call asks for the
 * value anew.
 */
#include "game/ui/data/binding.h"

#include "engine/widgets/touch/activation.h"
#include "game/ui/data/temp_global_model.h"
#include "game/ui/texts/label_text.h"

namespace game {

bool Binding::isValid() const { return local && TempGlobalModel::main().isValid(id, *local); }

void Binding::update() const {
    if (!local) return;
    TempGlobalModel& model = TempGlobalModel::main();
    if (label) LabelText().Show(label.Get(), model.resolve(id, *local));
    if (!isVisibleBinding || !widget) return;
    // The comparison is exact: "true", an empty text and NO_VALUE hide the widget.
    const bool visible = model.resolve(id, *local) == "1";
    engine::widgets::SetActive(widget->object(), visible);
    widget->SetEnabled(visible);
}

}  // namespace game
