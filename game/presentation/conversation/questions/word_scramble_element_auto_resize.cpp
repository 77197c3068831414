/*
 * Fits a word's tile to the cloud it lies in. Start records the tile's own measures, and
 * CheckTableWidth compares the room and the text with the last ones and resizes on a change.
 */
#include "game/presentation/conversation/questions/word_scramble_element_auto_resize.h"

#include "engine/widgets/layout/layout.h"

namespace game {

using engine::TextOverflow;
using engine::Widget;

void WordScrambleElementAutoResize::Start() {
    const Widget* tile = Get<Widget>();
    if (!myLabel || !tile) return;
    overflow_ = myLabel->Overflow();
    own_ = tile->widthBy.of ? 0 : tile->Width();
    // A tile of 120 with a label of 100 has 20 beside it; in a cloud of 90 the label then gets 70.
    beside_ = tile->widthBy.of ? tile->widthBy.plus : own_ - myLabel->Width();
    CheckTableWidth();
}

void WordScrambleElementAutoResize::CheckTableWidth() {
    const engine::Object* cloud = object().Parent();
    const Widget* around = cloud ? cloud->Get<Widget>() : nullptr;
    if (!around || !myLabel) return;
    // A cloud that is shown smaller has longer rows.
    int room = int(float(around->Width()) / cloud->LocalScale().x);
    if (own_ > 0) room = std::min(room, own_);
    // The exchange comes first so that the room is stored even when only the text differs.
    if (std::exchange(room_, room) == room && myLabel->Text() == labelContent_) return;
    labelContent_ = myLabel->Text();
    ResizeTextElement(room);
}

void WordScrambleElementAutoResize::ResizeTextElement(int width) {
    Widget* tile = Get<Widget>();
    if (!tile || !myLabel) return;
    const bool followsText(tile->widthBy.of);
    if (followsText)
        tile->widthBy.most = width;
    else
        tile->SetWidth(width);
    const int room = width - beside_;
    const bool isTooLong = myLabel->NaturalSize().x > float(room);
    // Once the text fits again, the label gets back the overflow it had at the start.
    myLabel->SetOverflow(isTooLong ? TextOverflow::Shrink : overflow_);
    if (isTooLong || !followsText) myLabel->SetWidth(room);
    if (auto* cloud = object().Parent()->Get<engine::Layout>()) cloud->RepositionSoon();
}

}  // namespace game
