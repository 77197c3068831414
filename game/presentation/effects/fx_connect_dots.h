#pragma once

#include "engine/core/routine.h"
#include "engine/scene/object.h"

namespace game {

/// Leads its particles from dot to dot.
class FX_ConnectDots : public engine::Component {
public:
    int numOfLoops = 1;
    /// In the units of `distance`, a second.
    float speed = 0;
    std::vector<engine::Ref<engine::Object>> dots;
    /// How long the way to each dot counts.
    std::vector<float> distance;
    /// All loops have run.
    bool isDone = false;

    engine::Routine ConnectTheDots();

    static constexpr auto Fields() {
        using engine::Field;
        using Fx = FX_ConnectDots;
        return ListFields(Field("numOfLoops", &Fx::numOfLoops), Field("speed", &Fx::speed), Field("dots", &Fx::dots),
                          Field("distance", &Fx::distance));
    }

protected:
    void Enabled() override;
    void Disabled() override;

private:
    void SetLoop(bool loop);

    engine::RoutineHandle run_;
};

}  // namespace game
