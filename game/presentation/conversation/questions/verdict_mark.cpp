/*
 * Switches an answer or a page between plain, right and wrong. The plain colour and the words'
 * right edge are saved on leaving None and put back on return.
 */
#include "game/presentation/conversation/questions/verdict_mark.h"

namespace game {

using engine::Color;
using engine::Ref;

namespace {

constexpr Color kRight{0xDD / 255.0f, 0xEB / 255.0f, 0xD6 / 255.0f};
constexpr Color kWrong{0xF6 / 255.0f, 0xDD / 255.0f, 0xD2 / 255.0f};

/// Between an answer's words and its stamp.
constexpr float kGap = 8;

void Show(const Ref<engine::Object>& object, bool isShown) {
    if (object) object->SetActive(isShown);
}

}  // namespace

void VerdictMark::Show(Verdict verdict) {
    if (verdict == shown_) return;
    const bool wasPlain = std::exchange(shown_, verdict) == Verdict::None;
    engine::Widget* tinted = card ? card->Get<engine::Widget>() : ground.Get();
    if (tinted) {
        // Only when coming from None: on the way from Right to Wrong, the tint itself would be
        // saved as the plain colour.
        if (wasPlain) plain_ = card && card->normal ? *card->normal : tinted->GetColor();
        const Color color = verdict == Verdict::Right ? kRight : verdict == Verdict::Wrong ? kWrong : plain_;
        if (card) {
            // Disabled as well, so that the tint stays when the button can't be pressed.
            card->normal = card->disabled = color;
            card->ShowState();
        } else {
            tinted->SetColor(color);
        }
    }
    if (words && stamp) {
        if (wasPlain) wordsEnd_ = words->rightAnchor;
        // Ends the words 8 units left of the stamp.
        words->rightAnchor = verdict == Verdict::Right ? engine::Anchor{stamp, 0, -kGap} : wordsEnd_;
    }
    // Qualified, since the member Show hides the function.
    game::Show(stamp, verdict == Verdict::Right);
    game::Show(rightWord, verdict == Verdict::Right);
    game::Show(wrongWord, verdict == Verdict::Wrong);
    game::Show(before, verdict == Verdict::None);
}

}  // namespace game
