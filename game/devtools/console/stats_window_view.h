#pragma once

#include "engine/widgets/label.h"

namespace game {

/// Shows how many frames a second there are.
class StatsWindowView : public engine::Component {
public:
    engine::Ref<engine::Label> fps;

    static constexpr auto Fields() { return ListFields(engine::Field("fps", &StatsWindowView::fps)); }

protected:
    void Frame() override;

private:
    float smoothedFrame_ = 0;
};

}  // namespace game
