#pragma once

#include "game/ui/texts/tally_counter_positions.h"

namespace game {

/// Rolls two strips of digits to the last two digits of a number.
class TallyCounter : public engine::Component {
public:
    engine::Ref<TallyCounterPositions> onesCounter;
    engine::Ref<TallyCounterPositions> tensCounter;
    /// Shown from the next frame on. The one that the scene gives isn't rolled to.
    int setValue = 0;

    void SetValue(int value) { SetTallyToNumber(value); }
    void SetTallyToNumber(int number);

    static constexpr auto Fields() {
        return ListFields(engine::Field("onesCounter", &TallyCounter::onesCounter),
                          engine::Field("tensCounter", &TallyCounter::tensCounter),
                          engine::Field("setValue", &TallyCounter::setValue));
    }

protected:
    void Start() override { curValue_ = setValue; }
    void Frame() override;

private:
    int curValue_ = 0;
};

}  // namespace game
