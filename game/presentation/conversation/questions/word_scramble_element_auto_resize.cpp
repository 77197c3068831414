#include "game/presentation/conversation/questions/word_scramble_element_auto_resize.h"

namespace game {

using engine::Widget;

void WordScrambleElementAutoResize::Start() {
    if (!myLabel) return;
    labelContent_ = myLabel->Text();
    CheckTableWidth();
}

void WordScrambleElementAutoResize::Frame() {
    if (myLabel && myLabel->Text() != labelContent_) CheckTableWidth();
}

void WordScrambleElementAutoResize::CheckTableWidth() {
    const engine::Object* cloud = object().Parent();
    const Widget* around = cloud ? cloud->Get<Widget>() : nullptr;
    const Widget* tile = Get<Widget>();
    if (around && tile && around->Width() < tile->Width()) ResizeTextElement(around->Width());
}

void WordScrambleElementAutoResize::ResizeTextElement(int width) {
    Widget* tile = Get<Widget>();
    if (!tile || !myLabel) return;
    // What lies beside the text stays: a tag's hole.
    const int beside = tile->Width() - myLabel->Width();
    tile->ClearAnchors();
    tile->widthBy = {};
    tile->SetWidth(width);
    myLabel->SetOverflow(engine::TextOverflow::Shrink);
    myLabel->SetWidth(width - beside);
}

}  // namespace game
