/*
 * Picks the key to follow, then either listens to it or reads it once.
 */
#include "game/ui/data/bool_view.h"

#include "game/ui/util.h"

namespace game {

void BoolView::Start() {
    Util::InjectProvider(*this);
    // A filled field wins; the object's name is read only when the field is empty.
    if (variable.empty()) variable = Util::GetParameter("visible", Name());
    switch (changeValueWhen) {
        case ChangeValueEvent::ON_CHANGE:
            return dataProvider->AddListener(variable, engine::Bind<&BoolView::Listener>(this));
        case ChangeValueEvent::ON_START:
            return Listener(dataProvider->Get<bool>(variable));
    }
    throw std::logic_error(engine::Format("Unsupported change event {}", int(changeValueWhen)));
}

}  // namespace game
