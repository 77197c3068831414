#pragma once

#include "game/core/store/collections.h"
#include "game/ui/texts/tally_digits.h"

namespace game {

/// How many word families the player has met, on four rolling digits.
class WordCounterStandaloneView : public TallyDigits {
public:
    void SetScore(int count) { Roll(count); }
    void SetTallyToNumber(const std::shared_ptr<Dictionary<std::string, int>>& words) { SetScore(int(words->size())); }

protected:
    void Enabled() override;
    void Start() override;
};

}  // namespace game
