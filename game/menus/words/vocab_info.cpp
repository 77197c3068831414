/*
 * Shows and speaks the word of a tapped picture. The picture hands itself to the labels found in
 * the world; a label notes the tapped point and the time to disappear, then sets its text and
 * plays the clip. From then on Frame keeps it at that point, and LateFrame moves it inside the
 * panel.
 */
#include "game/menus/words/vocab_info.h"

#include "engine/assets/resources.h"
#include "engine/core/clock.h"
#include "engine/scene/world.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/core/store/globals.h"
#include "game/learning/prefs.h"
#include "game/menus/lexicon/lexicon.h"

namespace game {

namespace {
constexpr double kSeconds = 4;
}  // namespace

void VocabInfo::OnClick() {
    for (VocabInfoLabel* label : engine::World::Instance().FindAll<VocabInfoLabel>()) label->Show(*this);
}

void VocabInfoLabel::Start() {
    track3DPosition_ = Get<UITrack3DPosition>();
    voice_ = object().Add<engine::AudioSource>();
    voice_->isSpeech = true;
}

void VocabInfoLabel::Show(const VocabInfo& info) {
    if (!track3DPosition_ || !uiTextLabel) return;
    current_ = &info;
    // Kept in the picture's own space, so the label stays on the same spot when the picture moves;
    // Frame turns it back into a world position.
    tapped_ = info.object().ToLocal(engine::TouchEvents::Instance().LastHit().point).XY();
    // A new tap starts the time afresh: one at 10 seconds shows the word until 14, another at 12
    // extends that to 16.
    until_ = engine::Clock::Instance().GameTime() + kSeconds;
    uiTextLabel->SetText(Lexicon::Cell(info.infoId, "w"));
    track3DPosition_->SetShowing(true);
    // Comes after the text is shown, so switching voices off silences the word but does not hide
    // it.
    if (!Globals::Instance().Get<bool>(Prefs::voiceEnabled)) return;
    voice_->SetClip(engine::Resources::Instance().LoadClip("sound/words/" + info.infoId));
    voice_->Play();
}

void VocabInfoLabel::Frame() {
    if (!track3DPosition_ || !current_) return;
    if (engine::Clock::Instance().GameTime() > until_) track3DPosition_->SetShowing(false);
    track3DPosition_->TrackPosition(current_->object().ToWorld(tapped_), VocabInfo::labelOffset);
}

void VocabInfoLabel::LateFrame() {
    // A word that hangs on something at the edge is read all the same.
    if (const auto* screen = object().GetAbove<engine::Panel>()) screen->ConstrainInside(object());
}

}  // namespace game
