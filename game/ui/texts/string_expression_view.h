#pragma once

#include "game/ui/data/ui_data_provider.h"
#include "game/ui/texts/label_text.h"

namespace game {

/// Shows a text expression on the label beside it, and follows the keys that the expression reads when the view starts.
class StringExpressionView : public engine::Component, public IDataListener {
public:
    /// See `Expressions`: "You have #[runtime.lives]# lives".
    std::string expression;

    static constexpr auto Fields() {
        return ListFields(engine::Field("expression", &StringExpressionView::expression));
    }

protected:
    void Start() override;
    void LateFrame() override { text_.Update(); }

private:
    void Listener();

    LabelText text_;
};

}  // namespace game
