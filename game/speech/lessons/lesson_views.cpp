/*
 * Draws the practice's texts as coloured pieces and runs the small effects around them. Prompt and
 * Phonemes listen to the store; a change goes through their Listener to Show, which colours the
 * label and has the backgrounds made, and then to SetGrounds, which tints those. PiecesView's
 * LateFrame runs the same Listener when the label's size changes, so a Listener must be repeatable
 * at any time and take all it needs from the store. CorrectEffects stands apart from this: it
 * starts on "CORRECT" and answers with "ACK" once effect and voices are over.
 */
#include "game/speech/lessons/lesson_views.h"

#include <algorithm>

#include "engine/audio/audio_source.h"
#include "engine/core/clock.h"
#include "engine/text/text.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/ui_root.h"
#include "game/core/events/dispatcher.h"
#include "game/core/store/text_ids.h"
#include "game/speech/lessons/content_state_machine.h"
#include "game/speech/lessons/phoneme_converter.h"
#include "game/speech/lessons/pronunciation.h"
#include "game/speech/lessons/pronunciation_vars.h"
#include "game/speech/lessons/state_machine.h"
#include "game/ui/texts/font_view.h"
#include "game/ui/texts/string_key.h"

namespace game::pronunciation {

using engine::Bind;
using engine::Color;
using Vars = PronunciationVars;

namespace {

/// Seconds, and how often.
constexpr double kInstructionTime = 3;
constexpr int kInstructionTimes = 3;

/// Somebody says the line, or the player listens to their own recording. What sounds over and over is the place.
bool IsAnybodyHeard() {
    // Without a lesson's object nobody counts as heard, so CorrectEffects isn't held up.
    const engine::Object* lesson = Pronunciation::Instance().context();
    return lesson && std::ranges::any_of(lesson->GetAllBelow<engine::AudioSource>(),
                                         [](const auto* source) { return source->Playing() && !source->loop; });
}

}  // namespace

// SetWordColor fills `indices` with where the pieces lie in the text, and AddWordBackgrounds needs
// them, so the label comes first. Without a `background` template only the coloured text remains.
void PiecesView::Show(const std::string& text, const std::string& key, const List<std::string>& pieces,
                      const List<Color>& colors, const List<bool>& highlighted, const Data::Timing* timings) {
    List<LabelUtils::Indices> indices;
    label_->SetText(LabelUtils::SetWordColor(text, key, pieces, colors, defaultTextColor, {}, indices));
    DestroyOldBackgrounds();
    if (!background) return;
    backgrounds_ = LabelUtils::AddWordBackgrounds(object(), *background, *label_, indices, highlighted, timings);
    // Taken after the text is set, so that LateFrame notices only later changes of size and
    // doesn't rebuild what was just built.
    width_ = label_->Width();
    height_ = label_->Height();
}

// Colours and backgrounds are paired by index, and the shorter list ends the loop. A colour with
// no alpha is skipped, which keeps the template's own look.
void PiecesView::SetGrounds(const List<Color>& colors) {
    for (size_t i = 0; i < colors.size() && i < backgrounds_.size(); ++i) {
        if (colors[i].a == 0 || !backgrounds_[i]) continue;
        backgrounds_[i]->lowlight = backgrounds_[i]->special_lowlight = colors[i];
        // Tells the background the present audio time again, so that it needn't wait for the next
        // change of AUDIO_TIME after getting new colours.
        backgrounds_[i]->OnTimeChanged(Globals::Instance().Get<float>(Vars::AUDIO_TIME));
    }
}

void PiecesView::DestroyOldBackgrounds() {
    // Destroyed at once and not at the end of the frame, so the old pieces are gone before Show
    // adds new ones.
    for (const auto& behind : backgrounds_)
        if (behind) engine::DestroyNow(&behind->object());
    backgrounds_.clear();
}

void PiecesView::LateFrame() {
    if (!label_ || (label_->Width() == width_ && label_->Height() == height_)) return;
    // The pieces are made anew, and the same one keeps the focus.
    engine::TouchEvents& touches = engine::TouchEvents::Instance();
    const auto focused = std::ranges::find_if(backgrounds_, [&](const engine::Ref<LabelBackground>& behind) {
        return behind && &behind->object() == touches.Selected();
    });
    if (focused == backgrounds_.end()) return Listener();
    // Kept as a number, because Listener empties backgrounds_ and the iterator doesn't outlive
    // that. If there are fewer pieces afterwards, nothing is selected.
    const auto piece = size_t(focused - backgrounds_.begin());
    Listener();
    if (piece < backgrounds_.size()) touches.Select(&backgrounds_[piece]->object());
}

void Prompt::Created() {
    // Finds label_, without which Listener does nothing, so it comes before the listeners are
    // added.
    PiecesView::Created();
    Globals& globals = Globals::Instance();
    for (const auto key : {Vars::TEXT, Vars::TEXT_AUDIO, Vars::RATINGS, Vars::WORST})
        globals.AddListener(key, Bind<&Prompt::Listener>(this), false);
    globals.AddListener(Vars::HIGHLIGHT, Bind<&Prompt::Listener>(this));
}

void Prompt::Listener() {
    // Changes are passed over while the object is inactive. Enabled calls Listener, which catches
    // up with the store.
    if (!label_ || !object().IsActive()) return;
    Globals& globals = Globals::Instance();
    const std::string text = globals.Get<std::string>(Vars::TEXT);
    const auto ratings = globals.Get<Array<bool>>(Vars::RATINGS);
    const int worst = globals.Get<int>(Vars::WORST);
    const auto highlight = globals.Get<Set<std::string>>(Vars::HIGHLIGHT);
    List<std::string> pieces = Data::Words();
    List<bool> highlighted;
    for (std::string& piece : pieces) {
        // Pieces and key are both lowered so that they match, while the label keeps the text's own
        // capitals. HIGHLIGHT has to hold lower-case words to be found here.
        piece = engine::text::Lower(piece);
        highlighted.push_back(highlight->Has(piece));
    }
    Show(text, engine::text::Lower(text), pieces, GetColors(*ratings, worst), highlighted, Data::Timings().get());
    SetGrounds(Choose(*ratings, worst, correctGround, incorrectGround, worstGround));
}

// A rating of true means that the word was said wrong. Ratings {false, true, true} with worst 2
// give correct, incorrect and worstOne; with a worst of -1 no word gets worstOne. Empty ratings
// give no colours at all.
List<Color> Prompt::Choose(const Array<bool>& ratings, int worst, const Color& correct, const Color& incorrect,
                           const Color& worstOne) {
    List<Color> colors;
    for (size_t i = 0; i < ratings.size(); ++i)
        colors.push_back(!ratings[i] ? correct : int(i) == worst ? worstOne : incorrect);
    return colors;
}

void Phonemes::Created() {
    PiecesView::Created();
    Globals::Instance().AddListener(Vars::PHONEMES, Bind<&Phonemes::Listener>(this));
    Globals::Instance().AddListener(Vars::PHONEME_SCORES, Bind<&Phonemes::Listener>(this));
}

void Phonemes::Listener() {
    if (!label_) return;
    Globals& globals = Globals::Instance();
    List<std::string> pieces;
    // Each sound stands between single backslashes, and one that the converter doesn't know leaves
    // just the two of them. Without sounds the text is two backslashes as well, so the label is
    // never empty.
    for (const std::string& phoneme : *globals.Get<Array<std::string>>(Vars::PHONEMES))
        pieces.push_back("\\" + PhonemeConverter::Arp2Ipa(phoneme).value_or("") + "\\");
    const std::string text = pieces.empty() ? "\\\\" : engine::text::Join(pieces, " ");
    const auto scores = globals.Get<Array<float>>(Vars::PHONEME_SCORES);
    Show(text, text, pieces, GetColors(*scores), {}, nullptr);
    SetGrounds(Blend(*scores, incorrectGround, correctGround));
}

// A score of 0 gives `worst`, 1 gives `best`, and 0.5 the colour halfway between.
List<Color> Phonemes::Blend(const Array<float>& scores, const Color& worst, const Color& best) {
    List<Color> colors;
    for (const float score : scores) colors.push_back(engine::Lerp(worst, best, score));
    return colors;
}

// The background's `piece` is the sound's index in the lesson's data. An index that yields no
// sound plays nothing.
void PlaySound::OnClick() {
    const std::string phoneme = Data::GetPhonemeAt(Get<LabelBackground>()->piece);
    if (!phoneme.empty()) Dispatcher::Instance().Dispatch("PLAY_PHONEME_AUDIO", phoneme);
}

void Instructions::Enabled() {
    auto* label = object().GetBelow<engine::Label>(true);
    if (!label) return engine::Log::Error("Instructions has no label below it");
    if (!label->Get<FontView>()) label->object().Add<FontView>();
    Globals& globals = Globals::Instance();
    text_.Show(label, globals.Get<std::string>(StringKey(TextIds::pronunciationMicInstruction)));
    logSeen_ = true;
    startTime_ = engine::Clock::Instance().GameTime();
    if (globals.Get<int>(Vars::INSTRUCTIONS_SEEN) > kInstructionTimes) object().SetActive(false);
}

void Instructions::Frame() {
    Globals& globals = Globals::Instance();
    // Counted in the first frame after Enabled and only once, so an object that is switched off
    // before its first frame doesn't add to the count.
    if (std::exchange(logSeen_, false))
        globals.Set(Vars::INSTRUCTIONS_SEEN, globals.Get<int>(Vars::INSTRUCTIONS_SEEN) + 1);
    if (engine::Clock::Instance().GameTime() > startTime_ + kInstructionTime) object().SetActive(false);
}

void Face::LateFrame() {
    SetPosition();
    object().SetActive(false);
}

// Writes the widget's place as shares of the screen, with the screen's middle as zero. On a screen
// from x = -400 with a width of 800, a centre at 200 becomes (200 + 400) / 800 = 0.75 and is
// stored as 0.25. The size is the distance between two opposite corners, made positive, and z
// isn't scaled.
void Face::SetPosition() {
    const auto* root = object().GetAbove<engine::UiRoot>();
    const auto* widget = Get<engine::Widget>();
    if (!root || !widget) return engine::Log::Error("Face is no widget of a screen");
    const engine::Rect screen = root->LocalRect();
    const auto seen = [&](engine::Vec3 point) {
        const engine::Vec3 at = root->object().ToLocal(point);
        return engine::Vec3{(at.x - screen.x) / screen.width, (at.y - screen.y) / screen.height, at.z};
    };
    const auto corners = widget->Corners();
    const engine::Vec3 center = seen(widget->WorldCenter()), size = seen(corners[2]) - seen(corners[0]);
    Globals::Instance().Set(Vars::FACE_POSITION, engine::Vec3{center.x - 0.5f, center.y - 0.5f, center.z});
    Globals::Instance().Set(Vars::FACE_SIZE,
                            engine::Vec3{std::abs(size.x), std::abs(size.y), std::abs(size.z)});
}

// Measured only when switched on; a target that moves or grows later isn't followed until the next
// time. The world position is divided by the screen's y scale on all axes, which takes the screen
// to be scaled evenly.
void MatchFXToTransform::Enabled() {
    const auto* root = object().GetAbove<engine::UiRoot>();
    if (!root || !target) return engine::Log::Error("MatchFXToTransform misses target or a screen above it");
    object().SetLocalScale({float(target->Width()), float(target->Height()), 1});
    object().SetLocalPosition(target->WorldCenter() / root->object().LocalScale().y);
}

void CorrectEffects::Created() {
    // This component has to lie outside `parent`: below it, it would be inactive from here on, and
    // OnCorrect would return early.
    if (parent) parent->SetActive(false);
    Dispatcher::Instance().AddListener("CORRECT", Bind<&CorrectEffects::OnCorrect>(this));
}

void CorrectEffects::OnCorrect() {
    if (!object().IsActive()) return;
    playing_ = true;
    if (parent) parent->SetActive(true);
    // The last one's may still be under way.
    if (fx) fx->Play();
}

void CorrectEffects::Frame() {
    // Waits for the particles as well as the voices. Without an `fx`, silence alone ends it.
    if (!playing_ || (fx && fx->Alive()) || IsAnybodyHeard()) return;
    // Cleared before "ACK" goes out, so one right attempt is acknowledged once.
    playing_ = false;
    if (fx) fx->Stop();
    if (parent) parent->SetActive(false);
    // Unless the lesson has gone on already.
    if (StateMachine::Now() == StateMachine::State::Gameplay &&
        ContentStateMachine::Instance().contentState() == ContentStateMachine::ContentState::CORRECT)
        Dispatcher::Instance().Dispatch("ACK");
}

}  // namespace game::pronunciation
