#include "game/ui/widget_tool_view.h"

#include "game/core/store/expressions.h"
#include "game/ui/util.h"
#include "game/ui/widgets.h"

namespace game {

void WidgetToolView::Start() {
    Util::InjectProvider(*this);
    widget_ = Get<engine::Widget>();
    for (const std::string& key : Expressions::Instance().Keys(expression, dataProvider.get()))
        dataProvider->AddListener(key, engine::Bind<&WidgetToolView::Listener>(this), false);
    Listener();
}

void WidgetToolView::Listener() {
    Unregister();
    // A value that the expression can't take must not harm whoever sets it.
    engine::Guarded(Name(), [&] {
        const std::string id = Expressions::Instance().Evaluate(expression, dataProvider.get());
        Widgets::Instance().Add(id, widget_);
        prevName_ = id;
    });
}

void WidgetToolView::Unregister() {
    // Another view may have the id by now: two that swap theirs change one after the other.
    if (!prevName_.empty()) Widgets::Instance().Remove(std::exchange(prevName_, {}), widget_);
}

}  // namespace game
