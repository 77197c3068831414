#pragma once

#include "game/core/collections.h"
#include "game/ui/tally_counter_positions.h"

namespace game {

/// How many word families the player has met, on four rolling digits.
class WordCounterStandaloneView : public engine::Component {
public:
    engine::Ref<TallyCounterPositions> onesCounter, tensCounter, hundredsCounter, thousandsCounter;

    /// Digits that the number hasn't got stay as they are.
    void SetScore(int count);
    void SetTallyToNumber(const std::shared_ptr<Dictionary<std::string, int>>& words) { SetScore(int(words->size())); }

    static constexpr auto Fields() {
        using engine::Field;
        using V = WordCounterStandaloneView;
        return std::tuple(Field("onesCounter", &V::onesCounter), Field("tensCounter", &V::tensCounter),
                          Field("hundredsCounter", &V::hundredsCounter),
                          Field("thousandsCounter", &V::thousandsCounter));
    }

protected:
    void Enabled() override;
    void Start() override;
};

}  // namespace game
