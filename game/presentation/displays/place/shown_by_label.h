#pragma once

#include "game/adventure/adv_model.h"

namespace game {

/// What stands in a place only in adventures whose sheet has this label, such as the hands of a clock.
class ShownByLabel : public engine::Component {
public:
    std::string label;

    static constexpr auto Fields() { return engine::ListFields(engine::Field("label", &ShownByLabel::label)); }

protected:
    void Start() override {
        const auto& sheets = AdvModel::Instance().dataProvider;
        const std::string key = "this.mysheet.Labels." + label + ".translation";
        object().SetActive(sheets && sheets->Get<bool>(key));
    }
};

}  // namespace game
