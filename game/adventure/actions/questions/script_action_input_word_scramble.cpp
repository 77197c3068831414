/*
 * Asks the player to build a sentence from word tiles, some of which may be left over.
 * ValidateParams first checks that the tiles can make the sentence at all. Execute then gives the
 * page the tiles and the sentence, and puts their texts in the store for spoken answers. Respond
 * either teaches the sentence and gives its recording, or moves the page's two sentences from the
 * store into the statistics.
 */
#include "game/adventure/actions/questions/script_action_input_word_scramble.h"

#include <algorithm>
#include <set>

#include "engine/text/text.h"
#include "game/adventure/adv_model.h"
#include "game/speech/adv_voice_recorder.h"
#include "game/speech/spoken_answers.h"

namespace game {

ScriptActionInputWordScramble::ScriptActionInputWordScramble(const ScriptActionArguments& arguments)
    : ScriptActionInputBase(arguments), correctAnswer(arguments.params[1].ScriptContent()),
      words(arguments.params[2].ScriptContents), distractors(arguments.params[3].ScriptContents) {}

bool ScriptActionInputWordScramble::ValidateParams() {
    if (!correctAnswer || words.empty()) return false;
    // A tile may hold several words, so tiles and sentence are both split at spaces and compared
    // word by word. The tiles "the big" and "dog" can therefore make "the big dog".
    const auto wordsOf = [&](const ScriptContentVO& line) {
        return engine::text::Split(line.textByKind(PlayerIsMale(), ActorIsMale()), " ", engine::text::Empty::Drop);
    };
    // A multiset counts repeated words: a sentence with "the" twice needs it twice among the
    // tiles. Distractors count as well, since the player can use them like the other tiles.
    std::multiset<std::string> there;
    for (const Lines* tiles : {&words, &distractors})
        for (const auto& tile : *tiles)
            for (std::string& word : wordsOf(*tile)) there.insert(std::move(word));
    const auto sentence = wordsOf(*correctAnswer);
    // The test for an empty sentence is needed because all_of is true for an empty list.
    return !sentence.empty() && std::ranges::all_of(sentence, [&](const std::string& word) {
        const auto found = there.find(word);
        if (found == there.end()) return false;
        // Erasing by iterator takes away one copy; erasing by value would remove every equal word
        // and fail a sentence that repeats it.
        there.erase(found);
        return true;
    });
}

bool ScriptActionInputWordScramble::Execute() {
    ScriptActionInputBase::Execute();
    ConversationUIParams params = NewParams(ConversationUIMode::WORDSCRAMBLE);
    params.wordScrambleCorrectAnswer = correctAnswer;
    params.correctAnswers = words;
    params.incorrectAnswers = distractors;
    params.shuffle = true;

    const bool player = params.playerIsMale;
    List<std::string> options;
    for (const Lines* tiles : {&words, &distractors})
        for (const auto& tile : *tiles) options.push_back(tile->textInstructed(player, ActorIsMale()));
    Globals& globals = Globals::Instance();
    globals.Set(SpokenAnswers::MODE, AdvModel::Instance().IsAssessment() ? "scrambleAssessment" : "scramble");
    globals.Set(SpokenAnswers::OPTIONS, Share(std::move(options)));
    globals.Set(SpokenAnswers::SENTENCE, correctAnswer->textInstructed(player, ActorIsMale()));

    const std::string text = Question().textInstructed(ActorIsMale(), player);
    Show(std::move(params), text);
    SayQuestion(text);
    return true;
}

std::string ScriptActionInputWordScramble::Respond() {
    if (isCorrectAnswer()) {
        LearnWords(correctAnswer->textInstructed(PlayerIsMale(), ActorIsMale()));
        return GetAudioUrl(*correctAnswer, PlayerIsMale(), ActorIsMale());
    }
    // The page has left both sentences here.
    Globals& globals = Globals::Instance();
    constexpr std::string_view kCorrect = "temp.adventure.ws.correct", kIncorrect = "temp.adventure.ws.incorrect";
    AddIncorrectAnswer(globals.Get<std::string>(kCorrect), globals.Get<std::string>(kIncorrect));
    // Both are emptied after they were read, so that a later question doesn't find this one's
    // sentences.
    globals.Set(kCorrect, "");
    globals.Set(kIncorrect, "");
    return {};
}

void ScriptActionInputWordScramble::OnRecorded() {
    // A wrong answer leaves the recorder button's visibility as it was.
    if (isCorrectAnswer())
        Globals::Instance().Set(SpokenAnswers::VISIBILITY, AdvVoiceRecorder::ButtonVisibility::enabled);
}
std::string ScriptActionInputWordScramble::AnswerText() const {
    return correctAnswer->textByKind(PlayerIsMale(), ActorIsMale());
}

}  // namespace game
