#pragma once

#include "engine/scene/object.h"
#include "game/ui/data/ui_data_provider.h"

namespace game {

/// Shows the children that are named like the text of a key, and hides the others.
class StateView : public engine::Component, public IDataListener {
public:
    std::string variable;
    /// The name of the children shown when none is named like the text.
    std::string defaultState = "default";
    /// Shows all children in the first frame, so that each of them starts.
    bool precharge = false;

    static constexpr auto Fields() {
        return ListFields(engine::Field("variable", &StateView::variable),
                          engine::Field("defaultState", &StateView::defaultState),
                          engine::Field("precharge", &StateView::precharge));
    }

protected:
    void Start() override;
    void LateFrame() override;

private:
    void Follow();
    void Listener(const std::string& state);

    bool precharging_ = false;
};

}  // namespace game
