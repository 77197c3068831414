/*
 * Writing `setValue` is enough to roll the strips, because `Frame` compares it with the number
 * shown last. 347 rolls them to 7 and 4.
 */
#include "game/ui/texts/tally_counter.h"

namespace game {

void TallyCounter::Frame() {
    if (setValue != curValue_) SetTallyToNumber(setValue);
}

void TallyCounter::SetTallyToNumber(int number) {
    if (!onesCounter || !tensCounter) return engine::Log::Error("TallyCounter missing assignments!");
    // Widened first, as the smallest int has no positive counterpart.
    const int64_t digits = std::abs(int64_t(number));
    onesCounter->SetToPosition(int(digits % 10));
    tensCounter->SetToPosition(int(digits / 10 % 10));
    setValue = curValue_ = number;
}

}  // namespace game
