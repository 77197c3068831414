#pragma once

#include "game/ui/tally_counter_positions.h"

namespace game {

/// How many words the player has met, on a counter with four rolling digits.
class WordCounterView : public engine::Component {
public:
    engine::Ref<TallyCounterPositions> onesCounter, tensCounter, hundredsCounter, thousandsCounter;

    int currentCount = 0;

    /// Digits that the number hasn't got stay as they are; those above the thousands aren't shown.
    void SetScore(int count);
    /// One more, but never more than there are.
    void IncrementTally();
    /// As many as there are.
    void OnFixScore();

    static constexpr auto Fields() {
        using engine::Field;
        using V = WordCounterView;
        return std::tuple(Field("onesCounter", &V::onesCounter), Field("tensCounter", &V::tensCounter),
                          Field("hundredsCounter", &V::hundredsCounter),
                          Field("thousandsCounter", &V::thousandsCounter));
    }

protected:
    void Enabled() override;
    void Start() override;

private:
    void SetTallyToNumber(int count);
};

}  // namespace game
