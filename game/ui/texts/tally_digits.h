#pragma once

#include "game/ui/texts/tally_counter_positions.h"

namespace game {

/// A number on four rolling digits.
class TallyDigits : public engine::Component {
public:
    engine::Ref<TallyCounterPositions> onesCounter, tensCounter, hundredsCounter, thousandsCounter;

    static constexpr auto Fields() {
        using engine::Field;
        using V = TallyDigits;
        return ListFields(Field("onesCounter", &V::onesCounter), Field("tensCounter", &V::tensCounter),
                          Field("hundredsCounter", &V::hundredsCounter),
                          Field("thousandsCounter", &V::thousandsCounter));
    }

protected:
    /// Digits that the number hasn't got stay as they are; those above the thousands aren't shown. False, and logged,
    /// when a digit is missing.
    bool Roll(int number);
};

}  // namespace game
