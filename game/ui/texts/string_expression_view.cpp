#include "game/ui/texts/string_expression_view.h"

#include "game/core/store/expressions.h"
#include "game/ui/util.h"

namespace game {

void StringExpressionView::Start() {
    Util::InjectProvider(*this);
    for (const std::string& key : Expressions::Instance().Keys(expression, dataProvider.get()))
        dataProvider->AddListener(key, engine::Bind<&StringExpressionView::Listener>(this), false);
    Listener();
}

void StringExpressionView::Listener() {
    // A value that the expression can't take must not harm whoever sets it.
    engine::Guarded(Name(), [&] {
        text_.Show(Get<engine::Label>(), Expressions::Instance().Evaluate(expression, dataProvider.get()));
    });
}

}  // namespace game
