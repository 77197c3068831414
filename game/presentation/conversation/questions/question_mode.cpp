/*
 * Gives the kinds of question what they share: choosing a line's text by language and by who
 * speaks to whom, putting it on labels, and passing the answer on. `Join` must come first, since
 * the texts depend on the view that it stores. Showing the verdict and sending the answer are
 * separate steps, so that a mode can show the one before the event of the other changes the page.
 */
#include "game/presentation/conversation/questions/question_mode.h"

#include "game/adventure/adv_event.h"
#include "game/core/i_language_service.h"
#include "game/core/store/provided.h"
#include "game/presentation/conversation/conversation_ui_view.h"
#include "game/presentation/conversation/questions/verdict_mark.h"
#include "game/presentation/displays/line_bubble.h"
#include "game/speech/microphone_data.h"
#include "game/speech/spoken_answers.h"
#include "game/ui/effect_sounds.h"
#include "game/ui/pictures/mirror_view.h"
#include "game/ui/texts/string_key.h"

namespace game {

using engine::Object;

// Both references are set before `Bind`, whose overrides reach their widgets through `Ui()`.
void QuestionMode::Join(ConversationUIView& view, const ConversationUIHelper& ui) {
    view_ = view;
    ui_ = ui;
    Bind();
}

// Who speaks to whom

std::string QuestionMode::AskedText(const ScriptContentVO& line) const {
    return line.textInstructed(view_->speakerIsMale(), view_->playerIsMale());
}
std::string QuestionMode::AskedInNative(const ScriptContentVO& line) const {
    const std::string native = line.textNative(view_->speakerIsMale(), view_->playerIsMale());
    return native.empty() ? AskedText(line) : native;
}
std::string QuestionMode::Instructions(const ScriptContentVO& line, std::string_view silentId) const {
    Globals& globals = Globals::Instance();
    const bool isSpoken = MicrophoneData::Instance().MicActive() && !globals.Get<bool>(SpokenAnswers::IS_OFF);
    const std::string silent = isSpoken ? "" : globals.Get<std::string>(StringKey(std::string(silentId)));
    // `silent` is empty when the player can answer aloud, and also when the text of that id is
    // empty. Both cases fall back to the line's own instructions.
    return silent.empty() ? AskedInNative(line) : silent;
}
std::string QuestionMode::AskedByKind(const ScriptContentVO& line) const {
    return line.textByKind(view_->speakerIsMale(), view_->playerIsMale());
}
// The player speaks here, so the two trade places: with a male speaker and a female player,
// `AskedText` passes (true, false) and this passes (false, true).
std::string QuestionMode::AnswerText(const ScriptContentVO& line) const {
    return line.textInstructed(view_->playerIsMale(), view_->speakerIsMale());
}
std::string QuestionMode::AnswerByKind(const ScriptContentVO& line) const {
    return line.textByKind(view_->playerIsMale(), view_->speakerIsMale());
}
std::string QuestionMode::AnswerInNative(const ScriptContentVO& line) const {
    return line.textNative(view_->playerIsMale(), view_->speakerIsMale());
}
// The text has to match exactly, with either of the two as the speaker. The translation isn't
// compared.
bool QuestionMode::Says(const ScriptContentVO& line, const std::string& text) const {
    return text == AnswerText(line) || text == AskedText(line);
}

// What stands on the page

std::string QuestionMode::Prepare(const std::string& text, Label& label, int maxCharactersInLine) {
    const float multiplier = Globals::Instance().Get<float>("sheet.config.arabic_line_width_multiplier.value");
    return Provided<ILanguageService>::Instance().HandleText(text, label, maxCharactersInLine, multiplier);
}

void QuestionMode::SetPrepared(const engine::Ref<Label>& label, const std::string& text, int maxCharactersInLine) {
    if (!text.empty()) View().ShowText(label.Get(), text, maxCharactersInLine);
}

void QuestionMode::ShowQuestion(const engine::Ref<Label>& label, const ScriptContentVO& line, const std::string& text,
                                int maxCharactersInLine) {
    SetPrepared(label, text, maxCharactersInLine);
    auto* bubble = object().GetBelow<LineBubble>(true);
    if (!bubble) return;
    // The bubble gets whichever text isn't on the label: the translation when the asked text
    // shows, else the asked text. Without a translation `AskedInNative` returns the asked text
    // again, both are equal, and the bubble gets an empty text instead of a repetition.
    const std::string asked = AskedText(line), other = text == asked ? AskedInNative(line) : asked;
    bubble->inTurns = HasWords();
    bubble->Translate(other == text ? "" : other);
}

Object& QuestionMode::AddWord(Object& holder, const engine::Ref<Object>& original, const std::string& text) {
    Object& word = ConversationUIView::AddCopy(holder, original, text);
    if (Globals::Instance().Get<int>("prefs.nativeTextAlignment") == int(engine::TextAlignment::Right))
        MirrorView::Mirror(word);
    return word;
}

// Answers

void QuestionMode::SendAnswer(int code) { Dispatcher::Instance().Dispatch(AdvEvent::ANSWER_CHOSEN, code); }

void QuestionMode::ShowVerdict(const Button& button, bool isRight) {
    EffectSounds::Instance().Play(isRight ? "right answer" : "wrong answer");
    // Climbs from the button to the root without stopping at the first mark, so marks on several
    // levels all show the verdict.
    for (const Object* at = &button.object(); at; at = at->Parent())
        if (VerdictMark* mark = at->Get<VerdictMark>()) mark->Show(isRight ? Verdict::Right : Verdict::Wrong);
}

}  // namespace game
