#pragma once

#include "game/ui/texts/tally_digits.h"

namespace game {

/// How many words the player has met, on a counter with four rolling digits.
class WordCounterView : public TallyDigits {
public:
    int currentCount = 0;

    void SetScore(int count);
    /// One more, but never more than there are.
    void IncrementTally();
    /// As many as there are.
    void OnFixScore();

protected:
    void Enabled() override;
    void Start() override;

private:
    void SetTallyToNumber(int count);
};

}  // namespace game
