#pragma once

#include "engine/widgets/widget.h"
#include "game/ui/data/ui_data_provider.h"

namespace game {

/// Registers the widget beside it for the tutorial, under an id that is the value of a text expression.
class WidgetToolView : public engine::Component, public IDataListener {
public:
    std::string expression;

    static constexpr auto Fields() { return ListFields(engine::Field("expression", &WidgetToolView::expression)); }

protected:
    void Start() override;
    void Destroyed() override { Unregister(); }

private:
    void Listener();
    void Unregister();

    engine::Ref<engine::Widget> widget_;
    /// Empty when it isn't registered.
    std::string prevName_;
};

}  // namespace game
