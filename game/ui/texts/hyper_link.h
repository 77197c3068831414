#pragma once

#include "engine/widgets/label.h"
#include "engine/widgets/touch/touch_target.h"

namespace game {

/// Opens the links of the label beside it in the browser inside the application, which refuses what is no web address.
class HyperLink : public engine::Component, public engine::TouchTarget {
public:
    void OnClick() override;

protected:
    void Start() override { label_ = Get<engine::Label>(); }

private:
    engine::Ref<engine::Label> label_;
};

}  // namespace game
