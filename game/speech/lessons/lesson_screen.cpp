/*
 * Keeps a lesson's page in step with the global store. Start subscribes Update to the keys that
 * describe the lesson, and Update switches the page's parts and texts by the state machine's
 * present state, leaving the practice to UpdatePractice. LateFrame runs beside that for what it
 * has to look up itself: the screen's shape, whether the microphone is there, and where the focus
 * of the keys belongs. isMicrophoneThere_ joins the two paths, since LateFrame refreshes it and
 * calls Update when it changes. LeadToMicrophone goes by whether `speak` is switched on, so it
 * follows what Update decided last.
 */
#include "game/speech/lessons/lesson_screen.h"

#include "engine/core/clock.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/ui_root.h"
#include "game/core/store/globals.h"
#include "game/core/store/text_ids.h"
#include "game/presentation/displays/exploring_view.h"
#include "game/speech/adv_voice_recorder.h"
#include "game/speech/lessons/data.h"
#include "game/speech/lessons/lesson_buttons.h"
#include "game/speech/lessons/pronunciation_vars.h"
#include "game/speech/lessons/recorder.h"
#include "game/speech/microphone_data.h"
#include "game/speech/spoken_answers.h"
#include "game/ui/texts/string_key.h"

namespace game::pronunciation {

using engine::Bind;
using Content = ContentStateMachine::ContentState;
using State = StateMachine::State;
using Vars = PronunciationVars;

namespace {

// Seconds of game time between two looks, so that the microphone isn't asked after in every frame.
constexpr double kLookForMicrophone = 1;

std::string Text(const std::string& id) { return Globals::Instance().Get<std::string>(StringKey(id)); }

// An error wins over the count of lines: a lesson that breaks off after three said lines still
// ends with lessonAway. Otherwise a single said line is enough for lessonDone.
const char* EndText(State state) {
    if (state == State::Error) return TextIds::lessonAway;
    return Globals::Instance().Get<int>(Vars::LINES_SAID) > 0 ? TextIds::lessonDone : TextIds::lessonUnsaid;
}

/// What came of the player's attempt, or why there can't be any.
std::string InstructionFor(Content state, bool isMicrophoneThere) {
    switch (state) {
        case Content::CORRECT:
            return Text(TextIds::talkRight);
        case Content::UNREGOGNIZED_1:
        case Content::UNRECOGNIZED_2:
        case Content::UNRECOGNIZED_WORD_1:
            // Length is asked first, so whether the button was only tapped matters just for
            // attempts that weren't too long.
            if (Globals::Instance().Get<bool>(SpokenAnswers::IS_TOO_LONG)) return Text(TextIds::talkTooLong);
            return Text(Recorder::Instance().WasTap() ? TextIds::voiceHoldMicButton : TextIds::lessonUnheard);
        case Content::INCORRECT_1:
        case Content::INCORRECT_2:
            return Text(TextIds::lessonAgain);
        default:
            return isMicrophoneThere ? "" : Text(TextIds::lessonOnlyListen);
    }
}

}  // namespace

void LessonScreen::Start() {
    Globals& globals = Globals::Instance();
    // Set before the first Update, which picks texts by it. LateFrame then reports only departures
    // from this value.
    isMicrophoneThere_ = MicrophoneData::Instance().MicActive();
    for (const auto key : {Vars::OVERALL_STATE, Vars::CONTENT_STATE, Vars::CURRENT, Vars::RECORDING_STATE, Vars::WORST})
        globals.AddListener(key, Bind<&LessonScreen::Update>(this), false);
    Update();
}

void LessonScreen::SetIsShown(bool isShown) { Globals::Instance().Set(ExploringView::CONVERSATION, isShown); }

void LessonScreen::LateFrame() {
    const auto* root = object().GetAbove<engine::UiRoot>();
    // The exchange stores the new rectangle while the old one is compared, so `face` is switched
    // on once for each change and not in every frame. A Face there measures itself and switches
    // its object off, which makes it ready for the next change.
    if (root && std::exchange(screen_, root->LocalRect()) != root->LocalRect() && face) face->SetActive(true);
    for (LabelText* text :
         {&introLine_, &instructionText_, &translationText_, &soundTranslation_, &microphoneLine_, &endLine_})
        text->Update();
    LeadToMicrophone();
    // What stands above runs in every frame, what follows about once a second. Update is called
    // only when the answer differs from the last one.
    const double now = engine::Clock::Instance().GameTime();
    if (now < nextLook_) return;
    nextLook_ = now + kLookForMicrophone;
    const bool isThere = MicrophoneData::Instance().MicActive();
    if (std::exchange(isMicrophoneThere_, isThere) != isThere) Update();
}

void LessonScreen::LeadToMicrophone() {
    const bool isAsked = speak->IsActiveSelf();
    // One that is pulled out and comes back makes no new line.
    if (isAsked && !isMicrophoneThere_) return;
    const int line = isAsked ? Globals::Instance().Get<int>(Vars::CURRENT) : -1;
    if (std::exchange(askedFor_, line) == line || !isAsked) return;
    // On "Next", whoever holds a key to speak would pass the line over.
    engine::TouchEvents::Instance().Select(&speak->GetBelow<RecordingButton>()->object());
}

void LessonScreen::Update() {
    const State state = StateMachine::Now();
    intro->SetActive(state == State::Intro);
    microphone->SetActive(state == State::SelectMic || state == State::MicInactive);
    sound->SetActive(state == State::ChangeFocus);
    practice->SetActive(state == State::Gameplay);
    end->SetActive(state == State::Complete || state == State::Error);
    instruction->object().SetActive(state == State::Gameplay);
    // Update only ever hides this. When it shows is up to TellHowToSpeak.
    if (howToSpeak && state != State::Gameplay) howToSpeak->SetActive(false);
    if (soundWords) soundWords->SetText(Globals::Instance().Get<std::string>(Vars::TEXT));
    if (sound->IsActiveSelf()) soundTranslation_.Show(soundTranslation.Get(), Translation(), 0);
    // Not the same question as isMicrophoneThere_: a device may be listed while MicActive says no,
    // and then the choice and the level still show, so that the player can pick another.
    const bool hasAny = !engine::Microphone::Instance().Devices().empty();
    if (intro->IsActiveSelf())
        introLine_.Show(introText.Get(), hasAny
                                             ? Text(TextIds::lessonIntro)
                                             : Text(TextIds::noMicDetected) + "\n" + Text(TextIds::lessonOnlyListen));
    if (microphone->IsActiveSelf()) {
        microphoneLine_.Show(microphoneText.Get(),
                             Text(isMicrophoneThere_ ? TextIds::lessonMicrophone : TextIds::noMicDetected));
        for (const auto& part : {microphoneChoice, microphoneLevel})
            if (part) part->SetActive(hasAny);
    }
    if (end->IsActiveSelf()) endLine_.Show(endText.Get(), Text(EndText(state)));
    const int steps = int(Globals::Instance().Get<Set<std::string>>("sheet.pronunciation.Pronunciation")->size());
    // CURRENT counts from 0, so the first of 5 steps reads "1/5".
    if (count) count->SetText(engine::Format("{}/{}", Globals::Instance().Get<int>(Vars::CURRENT) + 1, steps));
    speak->SetActive(state == State::Gameplay && ContentStateMachine::Instance().IsPrompt());
    if (state == State::Gameplay) UpdatePractice();
}

void LessonScreen::UpdatePractice() {
    const ContentStateMachine& content = ContentStateMachine::Instance();
    // The machine tells its new state last.
    const Content state = content.contentState();
    const bool isPrompt = content.IsPrompt();
    // A prompt has no result yet and a right attempt needs no second one, so this shows for the
    // other results only.
    retry->SetActive(!isPrompt && state != Content::CORRECT);
    next->SetActive(content.LeadsOn());
    sounds->SetActive(!Globals::Instance().Get<Array<std::string>>(Vars::PHONEMES)->empty());
    // After a right attempt the sounds of the last wrong one stay, and their word with them.
    if (const std::string worst = Data::Worst(); worstWord && !worst.empty()) worstWord->SetText(worst);
    instructionText_.Show(instruction.Get(), InstructionFor(state, isMicrophoneThere_), 0);
    translationText_.Show(translation.Get(), Translation(), 0);
    TellHowToSpeak();
    UpdateMicrophone();
}

void LessonScreen::TellHowToSpeak() {
    if (!howToSpeak) return;
    const int line = Globals::Instance().Get<int>(Vars::CURRENT);
    const bool isAsked = ContentStateMachine::Instance().IsPrompt() && isMicrophoneThere_;
    if (isAsked && line == toldAt_) return;
    // It shows from the beginning of each line, and gives way to what came of the attempt.
    howToSpeak->SetActive(false);
    if (!isAsked) return;
    toldAt_ = line;
    howToSpeak->SetActive(true);
}

// Reached only through UpdatePractice, so outside the practice the store keeps the last value
// written here.
void LessonScreen::UpdateMicrophone() {
    using Look = AdvVoiceRecorder::ButtonVisibility;
    Globals::Instance().Set(SpokenAnswers::VISIBILITY, isMicrophoneThere_ ? Look::enabled : Look::disabled);
}

// Follows two keys through the store: with CURRENT at 2,
// "sheet.pronunciation.Pronunciation.2.content_id" gives an id, and the columns are read below
// "sheet.pronunciation.ScriptContent." and that id. The result is empty when TEXT is neither
// version of the whole line.
std::string LessonScreen::Translation() {
    Globals& globals = Globals::Instance();
    const std::string step =
        engine::Format("sheet.pronunciation.Pronunciation.{}.content_id", globals.Get<int>(Vars::CURRENT));
    const std::string line = "sheet.pronunciation.ScriptContent." + globals.Get<std::string>(step);
    // Its worst word alone doesn't mean what the line means.
    const auto isText = [&](const char* column) {
        return globals.Get<std::string>(line + column) == globals.Get<std::string>(Vars::TEXT);
    };
    if (!isText(".text_IL_spkr_male_to_addressee_male") && !isText(".text_IL_spkr_female_to_addressee_male")) return "";
    const std::string native = globals.Get<std::string>(line + ".text_L1_translation_spkr_male_to_addressee_male");
    // The comparison is with the male speaker's text even if TEXT matched the female speaker's,
    // because the translation comes from the male speaker's column too.
    return native == globals.Get<std::string>(line + ".text_IL_spkr_male_to_addressee_male") ? "" : native;
}

}  // namespace game::pronunciation
