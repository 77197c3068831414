/*
 * Goes from the ones upwards until no digits are left: 120 sets 0, 2 and 1, and a plain 0 still
 * sets the ones. Nothing rolls unless all four strips are assigned.
 */
#include "game/ui/texts/tally_digits.h"

#include "engine/core/log.h"

namespace game {

bool TallyDigits::Roll(int number) {
    const std::array digits{onesCounter, tensCounter, hundredsCounter, thousandsCounter};
    if (!std::ranges::all_of(digits, [](const auto& digit) { return bool(digit); })) {
        engine::Log::Error("TallyCounter missing assignments!");
        return false;
    }
    int rest = number;
    for (const auto& digit : digits) {
        digit->SetToPosition(rest % 10);
        rest /= 10;
        if (rest == 0) break;
    }
    return true;
}

}  // namespace game
