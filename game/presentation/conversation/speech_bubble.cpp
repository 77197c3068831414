/*
 * Shows a question with an optional line in the learner's language, and buttons to translate and
 * to replay. Arrange decides which label plays which part, and must run before FitLines has
 * anything to fit. From then on FitLines reads the label heights in every late frame, so new texts
 * and a tap on the translation need no layout call of their own.
 */
#include "game/presentation/conversation/speech_bubble.h"

#include "game/adventure/adv_event.h"
#include "game/core/events/dispatcher.h"
#include "game/core/store/vars.h"
#include "game/learning/prefs.h"

namespace game {

using engine::Bind;
using engine::Label;

namespace {

constexpr float kLineGap = 2, kButtonGap = 12;

void LookLike(Label& label, const Label& model) {
    label.SetFont(model.GetFont());
    label.SetFontSize(model.FontSize());
    label.SetMostHeight(model.MostHeight());
    label.SetColor(model.GetColor());
}

}  // namespace

void SpeechBubble::Start() {
    translate->onClick.Add(Bind<&SpeechBubble::OnTranslate>(this));
    replay->onClick.Add(Bind<&SpeechBubble::OnReplay>(this));
    Globals& globals = Globals::Instance();
    globals.AddListener(Vars::Adventure::UI::SHOW_REPLAY, Bind<&SpeechBubble::UpdateReplay>(this));
    globals.AddListener(Prefs::voiceEnabled, Bind<&SpeechBubble::UpdateReplay>(this));
}

void SpeechBubble::Arrange(Other other, bool isTight) {
    isTight_ = isTight;
    // With Said, the question label holds the learner's language and said the asked line.
    // Otherwise question is the asked line, and translation, if there is one, goes with it.
    const bool isNative = other == Other::Said;
    LookLike(*question, isNative ? *translation : *said);
    asked_ = isNative ? said : question;
    native_ = isNative ? question : other == Other::Translation ? translation : nullptr;
    // Taking turns in one place, both lines get the same limit.
    if (native_) native_->SetMostHeight(isTight ? said->MostHeight() : belowMost);
    for (const engine::Ref<Label>& label : {question, said, translation}) label->object().SetActive(label == asked_);
    translate->object().SetActive(native_ != nullptr);
    // Alone it stands at the end.
    engine::Widget& replayed = *replay->Get<engine::Widget>();
    replayed.rightAnchor = native_ ? engine::Anchor{&translate->object(), 0, -kButtonGap}
                                   : translate->Get<engine::Widget>()->rightAnchor;
}

void SpeechBubble::FitLines() {
    engine::Widget* box = Get<engine::Widget>();
    if (!asked_ || !box) return;
    const bool isNativeShown = native_ && native_->object().IsActiveSelf();
    const float asked = float(asked_->Height()), native = native_ ? float(native_->Height()) : 0;
    // The tight form counts the higher line even while it is hidden, so that a tap does not change
    // the height.
    const float height = isTight_ ? std::max(asked, native) : asked + (isNativeShown ? kLineGap + native : 0);
    // By default a single line of 40 gets (112 - 40) / 2 = 36 on both sides, 112 in all. Lines of
    // 60 and 40 with the gap make 102, where 5 would be left, so the edge of 22 applies and the
    // box grows to 146.
    const float free = std::max(isTight_ ? tightEdge : edge, ((isTight_ ? tightLeast : least) - height) / 2);
    const auto inMiddle = [&](float line) { return engine::Anchor{&object(), 1, -free - (height - line) / 2}; };
    asked_->topAnchor = isTight_ ? inMiddle(asked) : engine::Anchor{&object(), 1, -free};
    if (native_) native_->topAnchor = isTight_ ? inMiddle(native) : engine::Anchor{&asked_->object(), 0, -kLineGap};
    box->SetHeight(int(height + 2 * free));
}

void SpeechBubble::OnTranslate() {
    if (!native_) return;
    const bool isShown = native_->object().IsActiveSelf();
    native_->object().SetActive(!isShown);
    // In the tight form exactly one of the two is in sight.
    if (isTight_) asked_->object().SetActive(isShown);
}

void SpeechBubble::OnReplay() { Dispatcher::Instance().Dispatch(AdvEvent::PLAY_LAST_AUDIO); }

void SpeechBubble::UpdateReplay() {
    Globals& globals = Globals::Instance();
    replay->SetEnabled(globals.Get<bool>(Vars::Adventure::UI::SHOW_REPLAY) && globals.Get<bool>(Prefs::voiceEnabled));
}

}  // namespace game
