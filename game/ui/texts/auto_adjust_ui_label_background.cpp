/*
 * Compares the parent label's text with the last one seen, late in the frame, and measures it only
 * when the two differ. A change of the margin or the font alone therefore resizes nothing until
 * `SetBounds` is called.
 */
#include "game/ui/texts/auto_adjust_ui_label_background.h"

#include "game/ui/texts/ui_label_x.h"

namespace game {

void AutoAdjustUILabelBackground::Start() {
    const engine::Object* parent = object().Parent();
    label_ = parent ? parent->Get<engine::Label>() : nullptr;
    if (!label_) engine::Log::Error("LABEL BACKGROUND NOT A DIRECT CHILD OF UILABEL OBJECT!");
    sprite_ = Get<engine::Sprite>();
    if (!sprite_) engine::Log::Error("THIS BACKGROUND MUST HAVE SPRITE COMPONENT!");
}

void AutoAdjustUILabelBackground::LateFrame() {
    if (!label_ || !sprite_) return;
    if (label_->Text() != previousText_) {
        SetBounds();
        previousText_ = label_->Text();
    }
    // An empty text equals `previousText_` from the start, so this can't depend on a change.
    sprite_->SetEnabled(!previousText_.empty());
}

void AutoAdjustUILabelBackground::SetBounds() {
    if (!label_ || !sprite_) return;
    const engine::Vec3 size = UILabelX::GetTextBounds(*label_).Size();
    // Halves go to the even number.
    sprite_->SetSize(int(std::lrint(size.x + backgroundMargin.x)), int(std::lrint(size.y + backgroundMargin.y)));
}

}  // namespace game
