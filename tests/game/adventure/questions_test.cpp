/*
 * Plays short scripts of questions and checks what the page is given, what is noted and reported,
 * and which element runs afterwards. The helpers build rows, Play starts them, and Answer sends a
 * code: CORRECT, a special code for an answer that wasn't heard, or a number. Notes are emptied
 * when taken, so a bare TakeNotes() drops what came before the step under test. Globals and
 * accuracy totals outlive a single Play, so tests that loop leave the goal and clear or allow for
 * what earlier rounds left.
 */
#include "engine/audio/audio_types.h"
#include "game/adventure/actions/questions/script_action_input_choice.h"
#include "game/adventure/actions/questions/script_action_input_sorting.h"
#include "game/content/bundles/bundle_manager.h"
#include "game/learning/config_data_service.h"
#include "game/learning/game_config_model.h"
#include "game/presentation/displays/sound/voice_clip_view.h"
#include "tests/game/adventure/script_support.h"
#include "tests/support/bundle_files.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

using Row = ScriptTest::Row;

// Parameters are numbered from 1 in the order given, and cells not passed are left out of the row.
// An empty string keeps its place, so later ones don't move up.
Row Question(const char* action, std::initializer_list<const char*> params, const char* onComplete = "") {
    Row row{{"action_name", action}, {"actor@Actors", "TOM"}, {"on_complete_actions", onComplete}};
    int i = 0;
    for (const char* param : params) row.At("param" + std::to_string(++i)) = param;
    return row;
}
// The bar splits the wrong answers, so code 0 means "no" and 1 means "never"; CORRECT stands for
// "yes".
Row Choice(const char* question = "tea", const char* onComplete = "") {
    return Question("input_choice", {question, "yes", "no|never", "true", "help"}, onComplete);
}
Row Scramble(const char* question = "tea") {
    return Question("input_wordscramble", {question, "one. two", "one|two", "three"});
}
// A double bar parts the groups and a single one the words, in the order of the titles: cat and
// dog belong to animals, red to colours, and bus to neither.
Row Sorting(const char* question = "tea") {
    return Question("input_sorting", {question, "animals|colours", "cat|dog||red", "bus"});
}
// Gives the script somewhere to go: Running() turning from 0 to 1 shows that the question was
// left.
const Row kDelay{{"action_name", "delay"}, {"param1", "1000"}};
const Row kPrompt{{"action_name", "prompt"}, {"param1", "hello"}};

class QuestionsTest : public ScriptTest {
public:
    /// The lines with these ids have a recording.
    void Record(const std::vector<std::string>& ids) {
        std::vector<std::pair<std::string, std::string>> files;
        for (const std::string& id : ids) {
            files.emplace_back("assets/media/voice/en/adventure/" + id + ".ogg",
                               *Files::Read(SOURCE_DIR "/assets/sound/effects/tap.ogg"));
            recorded.insert(id);
        }
        WriteBundle(folder / "adv.bundle", files);
        BundleManager::Instance().Initialize();
    }
    // Returns a copy, so looking up a question without an entry leaves the stored map alone.
    // Something must be stored by then, as the result of Get is dereferenced.
    ScriptActionInputBase::IncorrectAnswers IncorrectAnswers() {
        return *globals.Get<ScriptActionInputBase::IncorrectAnswers>(ScriptActionInputBase::INCORRECT_ANSWERS);
    }
};

TEST_F(QuestionsTest, ARightChoiceEndsItsElementWithinTheAnswer) {
    GameConfigModel::Instance().SetIsMale(false);
    Play({Choice(), kDelay});
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->mode, ConversationUIMode::CHOICE);
    EXPECT_EQ(shown->question->id(), "tea");
    EXPECT_EQ(shown->instructions->id(), "help");
    EXPECT_EQ(shown->correctAnswers.front()->id(), "yes");
    EXPECT_EQ(shown->incorrectAnswers[1]->id(), "never");
    EXPECT_EQ(shown->speaker->id(), "TOM");
    EXPECT_EQ(shown->inputIndex, 0);
    EXPECT_EQ(shown->inputCount, 1);
    EXPECT_TRUE(shown->shuffle);
    EXPECT_FALSE(shown->playerIsMale);
    EXPECT_EQ(globals.Get<std::string>("runtime.adv.mode"), "choice");
    EXPECT_THAT(*globals.Get<List<std::string>>("runtime.adv.options"), ElementsAre("yes.", "no.", "never."));
    EXPECT_EQ(model.subtitle(), "tea.");

    Answer(ScriptActionInputBase::CORRECT);
    // The answer is noted before the verdict, and the page is hidden last, as no question follows.
    // Everything from "[e54b00]You" on happens inside Answer, without a step of the app.
    EXPECT_THAT(TakeNotes(), ElementsAre("[1188d5]Tom[-]: tea.", "show", "pause", "[e54b00]You[-]: yes.", "right",
                                         "unpause", "hide"));
    EXPECT_TRUE(Element(0)->isComplete());
    EXPECT_EQ(Variable(AdvGlobals::LastCorrectAnswer), "true");
    EXPECT_THAT(reports->all, ElementsAre("GOAL_STEP/PLAY_COMPLETE/g_adv/1 QUESTION_ID=tea ANSWER_ID=yes"));
    EXPECT_EQ(model.subtitle(), "");
    Answer(0);
    app.Step();
    EXPECT_EQ(Running(), 1) << "a second tap answers nothing";
    EXPECT_THAT(TakeNotes(), IsEmpty());
}

TEST_F(QuestionsTest, AWrongChoiceLeavesItsNumberForTheCorrection) {
    // Code 1 counts from 0 in "no|never" and reports "never". The special codes name no answer, so
    // the report ends after the question and nothing is noted for a correction.
    const struct {
        int code;
        const char* report;
        size_t noted;
    } cases[] = {{1, "GOAL_STEP/PLAY_COMPLETE/g_adv/2 QUESTION_ID=tea ANSWER_ID=never", 1},
                 {ScriptActionInputBase::NOT_RECOGNIZED, "GOAL_STEP/PLAY_COMPLETE/g_adv/2 QUESTION_ID=tea", 0},
                 {ScriptActionInputBase::RECORDING_TOO_SHORT, "GOAL_STEP/PLAY_COMPLETE/g_adv/2 QUESTION_ID=tea", 0}};
    for (const auto& [code, report, noted] : cases) {
        Play({Choice(), kDelay});
        Answer(code);
        EXPECT_TRUE(Element(0)->isComplete());
        EXPECT_EQ(Variable(AdvGlobals::LastCorrectAnswer), "false");
        EXPECT_EQ(Variable(AdvGlobals::LastIncorrectAnswerIndex), std::to_string(code));
        EXPECT_EQ(reports->all.back(), report);
        EXPECT_EQ(IncorrectAnswers()["tea."].size(), noted);
        // Otherwise the "never" of the first round could be counted in the rounds that expect 0.
        globals.Set("runtime.adventure.incorrect_answers", nullptr);
        model.DisengageGoal();
    }
}

TEST_F(QuestionsTest, AQuestionWaitsForThePagesEffectAndForTheRecordingOfItsAnswer) {
    Record({"yes", "one. two"});
    RegisterAudioTypes();
    for (const Row& question : {Choice(), Scramble()})
        for (const bool effectFirst : {true, false}) {
            Play({question, kDelay});
            // A begun effect holds the question open, and so does the recording of the answer. The
            // verdict waits for both ends, whichever comes first.
            dispatcher.Dispatch(AdvEvent::FEEDBACK_BEGIN_EVENT);
            Answer(ScriptActionInputBase::CORRECT);
            const auto end = {AdvEvent::FEEDBACK_COMPLETE_EVENT, AdvEvent::RESPONSE_AUDIO_COMPLETE};
            dispatcher.Dispatch(*(effectFirst ? end.begin() : end.begin() + 1));
            EXPECT_FALSE(Element(0)->isComplete());
            EXPECT_THAT(TakeNotes(), Not(Contains("right")));
            dispatcher.Dispatch(*(effectFirst ? end.begin() + 1 : end.begin()));
            EXPECT_TRUE(Element(0)->isComplete());
            EXPECT_THAT(TakeNotes(), Contains("right"));
            model.DisengageGoal();
        }
}

TEST_F(QuestionsTest, LeavingDuringTheEffectDoesntCloseTheNextRunsGate) {
    for (const Row& question : {Choice(), Scramble(), Sorting()}) {
        Play({question, kDelay});
        dispatcher.Dispatch(AdvEvent::FEEDBACK_BEGIN_EVENT);
        Answer(ScriptActionInputBase::CORRECT);
        TakeNotes();
        // The end of the effect is never sent. If the wait outlived the visit, the next answer
        // would hang; instead Answer(0) completes the question at once.
        LeaveAndReturn();
        EXPECT_EQ(Variable(AdvGlobals::LastCorrectAnswer), "true");
        EXPECT_THAT(TakeNotes(), Not(Contains("right"))) << "it was left, not completed";
        Answer(0);
        EXPECT_TRUE(Element(0)->isComplete());
        EXPECT_THAT(TakeNotes(), Contains("unpause"));
        model.DisengageGoal();
    }
}

TEST_F(QuestionsTest, NothingIsHeardOfAQuestionThatWasLeft) {
    // The page would have stayed for the second one.
    Play({Choice(), Choice()});
    dispatcher.Dispatch(AdvEvent::FEEDBACK_BEGIN_EVENT);
    Answer(ScriptActionInputBase::CORRECT);
    EXPECT_EQ(model.subtitle(), "tea.");
    model.DisengageGoal();
    EXPECT_EQ(model.subtitle(), "");
}

TEST_F(QuestionsTest, AnEffectThatEndsLateAnswersNothing) {
    for (const Row& question : {Choice(), Scramble(), Sorting()}) {
        Play({question, kDelay});
        // Both ends arrive before there is an answer. They may finish only an answer already
        // given, so the question stays open without a verdict.
        dispatcher.Dispatch(AdvEvent::FEEDBACK_COMPLETE_EVENT);
        dispatcher.Dispatch(AdvEvent::RESPONSE_AUDIO_COMPLETE);
        EXPECT_EQ(Running(), 0);
        EXPECT_THAT(TakeNotes(), Not(Contains("wrong")));
        model.DisengageGoal();
    }
}

TEST_F(QuestionsTest, WithoutVoicesACompletionThatRewindsRunsOneElementOnly) {
    RegisterAudioTypes();
    Record({"yes", "tea"});
    Object::New("Voice").Add<VoiceClipView>();
    app.Step();
    globals.Set(Prefs::voiceEnabled, false);
    Play({Choice(), Choice("tea", "rewind(1)"), kDelay});
    Answer(ScriptActionInputBase::CORRECT);
    app.Step();
    ASSERT_EQ(Running(), 1);
    // With voices off nothing delays the completion, so rewind(1) goes from element 1 back to 0
    // within this call. Had the script also gone forward, the time that passes below would show
    // it.
    Answer(ScriptActionInputBase::CORRECT);
    EXPECT_EQ(Running(), 0);
    app.Run(0.2);
    EXPECT_EQ(Running(), 0) << "the script didn't go on beside it";
    EXPECT_EQ(shown->inputIndex, 0);
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

TEST_F(QuestionsTest, AMissingQuestionIsOneWithoutWords) {
    for (const Row& question : {Choice(""), Choice("a@scriptcontent"), Scramble(""), Question("feedback", {})}) {
        Play({question, kDelay});
        EXPECT_FALSE(shown->question);
        ASSERT_FALSE(shown->correctAnswers.empty()) << "or the page has nothing to ask";
        EXPECT_THAT(TakeNotes(), ElementsAre("show"));
        for (const int code : {ScriptActionInputBase::CORRECT, 0}) {
            Answer(code);
            app.Run(0.1);
            EXPECT_TRUE(Element(0)->isComplete());
            LeaveAndReturn();
            model.getGoalByID("g")->reset(true);
            LeaveAndReturn();
        }
        EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
        model.DisengageGoal();
        TakeNotes();
    }
}

TEST_F(QuestionsTest, ThePageStaysForTheNextQuestionOnly) {
    const Row message{{"action_name", "system_message"}, {"param1", "hello"}};
    // A question next in line keeps the page, also behind delays. A prompt between hides it after
    // a wrong answer but not after a right one, while a prompt and a message hide it even then.
    // With no question to come it is hidden.
    const struct {
        std::vector<Row> after;
        int code;
        bool hides;
    } cases[] = {{{Choice()}, 0, false},
                 {{kPrompt, Choice()}, 0, true},
                 {{kPrompt, Choice()}, ScriptActionInputBase::CORRECT, false},
                 {{kPrompt, message, Choice()}, ScriptActionInputBase::CORRECT, true},
                 {{kDelay, kDelay, Choice()}, 0, false},
                 {{kDelay}, 0, true},
                 {{}, ScriptActionInputBase::CORRECT, true}};
    for (const auto& [after, code, hides] : cases) {
        std::vector<Row> elements{Choice()};
        elements.insert(elements.end(), after.begin(), after.end());
        Play(elements);
        TakeNotes();
        Answer(code);
        const auto heard = TakeNotes();
        EXPECT_EQ(std::ranges::count(heard, "hide"), hides) << after.size() << " elements after " << code;
        model.DisengageGoal();
    }
}

TEST_F(QuestionsTest, ThePageGoesWithAQuestionThatIsPassedOver) {
    const Row correction{{"action_name", "prompt_correction"}, {"conditional_expr", "[LAST_CORRECT_ANSWER]==false"}};
    Row broken = Choice(), unasked = Choice();
    // Neither is asked after a right answer: the one has no answer to offer, and the condition of
    // the other is false.
    broken.At("param2") = "";
    unasked.At("conditional_expr") = "[LAST_CORRECT_ANSWER]==false";
    for (const Row& next : {broken, unasked}) {
        for (const auto& [behind, isNeeded] : {std::pair(kDelay, true), {kPrompt, false}, {Choice(), true}}) {
            // Elements 1 to 3 are passed over, so the script lands on 4, the one that varies. A
            // delay or a question there keeps the page, a prompt lets it go.
            Play({Choice(), correction, next, correction, behind, Choice()});
            TakeNotes();
            Answer(ScriptActionInputBase::CORRECT);
            app.Run(0.1);
            EXPECT_EQ(Running(), 4);
            EXPECT_EQ(std::ranges::count(TakeNotes(), "hide"), !isNeeded);
            model.DisengageGoal();
        }
    }
}

TEST_F(QuestionsTest, OnlyTheFirstAnswerCountsForAccuracy) {
    Play({Choice("tea", "if_global_matches([LAST_CORRECT_ANSWER]==false,rewind(1))"), kDelay}, "ACCURACY");
    const ActivityState& state = *model.activityState;
    Answer(0);
    Element(0)->SetIsComplete(false);
    LeaveAndReturn();
    EXPECT_EQ(state.GetTotalWrong(), 1);
    // reset(false) restarts the goal but remembers the first answer, so the right one that follows
    // doesn't count. reset(true) below forgets it, and the same answer then brings the total to 1.
    model.getGoalByID("g")->reset(false);
    LeaveAndReturn();
    Answer(ScriptActionInputBase::CORRECT);
    EXPECT_EQ(state.GetTotalCorrect(), 0);
    model.getGoalByID("g")->reset(true);
    LeaveAndReturn();
    Answer(ScriptActionInputBase::CORRECT);
    EXPECT_EQ(state.GetTotalCorrect(), 1) << "the goal began anew";
    EXPECT_EQ(state.GetTotalWrong(), 1);
}

TEST_F(QuestionsTest, WhatWasntHeardIsNoMistake) {
    int right = 0;
    for (const Row& question : {Choice(), Scramble()})
        for (const int code : {ScriptActionInputBase::NOT_RECOGNIZED, ScriptActionInputBase::RECORDING_TOO_SHORT}) {
            Play({question, kDelay}, "ACCURACY");
            // These codes set the last answer to false but don't use up the first answer: after
            // reset(false) the right one still counts, unlike in the test above.
            Answer(code);
            EXPECT_TRUE(Element(0)->isComplete());
            EXPECT_EQ(Variable(AdvGlobals::LastCorrectAnswer), "false") << "it is asked again";
            EXPECT_TRUE(IncorrectAnswers().empty());
            LeaveAndReturn();
            model.getGoalByID("g")->reset(false);
            LeaveAndReturn();
            Answer(ScriptActionInputBase::CORRECT);
            EXPECT_EQ(model.activityState->GetTotalWrong(), 0);
            // The total carries over between plays: 1 after the first of four rounds, 4 after the
            // last.
            EXPECT_EQ(model.activityState->GetTotalCorrect(), ++right);
            model.getGoalByID("g")->reset(true);
            model.DisengageGoal();
        }
}

TEST_F(QuestionsTest, ARatingsLineCanBeHeard) {
    Record({"tea"});
    Play({Question("feedback", {"tea"}), kDelay});
    EXPECT_TRUE(model.showReplay());
    EXPECT_EQ(model.subtitle(), "");
    Answer(ScriptActionInputBase::NOT_RECOGNIZED);
    EXPECT_THAT(reports->all, IsEmpty()) << "that is no rating";
}

TEST_F(QuestionsTest, AQuestionLooksTheSameEachTimeButInThePlayModes) {
    for (const char* mode : {"NORMAL", "SPEED"}) {
        Play({Choice(), kDelay}, mode);
        const int seed = shown->randomSeed;
        LeaveAndReturn();
        // NORMAL must repeat the seed and SPEED must change it. The string_view makes == compare
        // letters, not pointers.
        EXPECT_EQ(shown->randomSeed == seed, std::string_view(mode) == "NORMAL");
        model.DisengageGoal();
    }
}

TEST_F(QuestionsTest, SortingTellsWhatWentWhere) {
    Play({Sorting(), Sorting(), kDelay});
    EXPECT_EQ(shown->mode, ConversationUIMode::SORTING);
    EXPECT_EQ(shown->correctAnswers.size(), 3u);
    EXPECT_EQ(shown->incorrectAnswers.front()->id(), "bus");
    std::vector<std::string> titles;
    for (const auto& [title, words] : shown->sortingAnswers) titles.push_back(title);
    EXPECT_THAT(titles, ElementsAre("animals.", "colours.", "distractors"));

    using Placed = Dictionary<std::string, List<std::string>>;
    // The misplaced words must be set by category before the answer, since code 0 tells only that
    // something was wrong. They become one entry, with commas between words and semicolons between
    // categories.
    globals.Set(ScriptActionInputSorting::SORTING_INCORRECT_WORDS,
                Share(Placed{{"animals.", {"red.", "bus."}}, {"colours.", {"dog."}}}));
    Answer(0);
    EXPECT_THAT(IncorrectAnswers()["tea."], ElementsAre("animals.:red.,bus.;colours.:dog."));
    EXPECT_EQ(Variable(AdvGlobals::LastIncorrectAnswerIndex), "0") << "it is an older question's";
    app.Step();
    TakeNotes();
    Answer(ScriptActionInputBase::CORRECT);
    EXPECT_THAT(TakeNotes(), Contains("[e54b00]You[-]: animals.:cat.,dog.;colours.:red.;distractors:"));
}

TEST_F(QuestionsTest, SortingLeavesOutWhatHasNoPlace) {
    // Five titles meet four groups (1|2, 3, 4 and 5); one title comes twice and another is the
    // name used for distractors. Three groups with three words remain, and the question is still
    // asked.
    Play({Question("input_sorting", {"tea", "a|a|distractors|b|c", "1|2||3||4||5"}), kDelay});
    EXPECT_THAT(TakeLog(LogLevel::Warning),
                Contains(HasSubstr("Sorting categories (5) does not match word groups (4)")));
    EXPECT_EQ(shown->sortingAnswers.size(), 3u);
    EXPECT_EQ(shown->correctAnswers.size(), 3u);
    model.DisengageGoal();
    Play({Question("input_sorting", {"tea", "a", ""}), kDelay});
    app.Step();
    EXPECT_EQ(Running(), 1) << "there is nothing to sort";
}

TEST_F(QuestionsTest, AWrongSentenceIsNotedUnderTheRightOne) {
    Play({Scramble(), kDelay});
    EXPECT_EQ(shown->wordScrambleCorrectAnswer->id(), "one. two");
    EXPECT_THAT(*globals.Get<List<std::string>>("runtime.adv.options"), ElementsAre("one.", "two.", "three."));
    EXPECT_EQ(globals.Get<std::string>("runtime.adv.scrambleCorrect"), "one. two.");
    EXPECT_EQ(globals.Get<std::string>("runtime.adv.mode"), "scramble");
    // Both sentences must be set before the answer. The wrong one is filed under the right one,
    // not under the question, and the right one is emptied afterwards.
    globals.Set("temp.adventure.ws.correct", "I am here");
    globals.Set("temp.adventure.ws.incorrect", "here am I");
    Answer(0);
    EXPECT_THAT(IncorrectAnswers()["I am here"], ElementsAre("here am I"));
    EXPECT_EQ(globals.Get<std::string>("temp.adventure.ws.correct"), "");
    EXPECT_EQ(reports->all.back(), "GOAL_STEP/PLAY_COMPLETE/g_adv/2 QUESTION_ID=tea ANSWER_ID=one. two");
    model.DisengageGoal();

    // The first needs "two." twice with one such piece, the second uses a word that is no piece,
    // and the third leads to no line.
    for (const char* sentence : {"two. one. two", "four", "nothing@scriptcontent"}) {
        Play({Question("input_wordscramble", {"tea", sentence, "one|two", "three"}), kDelay});
        app.Step();
        EXPECT_EQ(Running(), 1) << "nobody could build it";
        model.DisengageGoal();
    }
}

TEST_F(QuestionsTest, ARatingIsReportedAndTheScriptGoesOnAfterAPause) {
    ConfigDataService::Instance().Add("rating_pause", "2");
    const Row rating = Question("feedback", {"tea", "", "", "", "help"});
    Play({rating, rating, kDelay});
    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(globals.Get<bool>("runtime.rating.sent")) << "each one may be answered";
        globals.Set("runtime.rating.sent", true);
        // The 4 is reported and starts the pause; the 5 is ignored. After 1.5 of 2 the rating
        // still runs, and after 2.5 the script has gone on.
        Answer(4);
        Answer(5);
        app.Run(1.5);
        ASSERT_EQ(Running(), i);
        app.Run(1);
        ASSERT_EQ(Running(), i + 1);
    }
    const std::string report = "FEEDBACK/PLAY//4 QUESTION_ID=tea";
    EXPECT_THAT(reports->all, ElementsAre(report, report));
}

TEST_F(QuestionsTest, ARatingThatWasLeftInItsPauseEndsNothing) {
    ConfigDataService::Instance().Add("rating_pause", "2");
    Play({Question("feedback", {"tea"}), kDelay, kDelay});
    Answer(4);
    app.Run(1);
    model.DisengageGoal();
    app.Run(2);
    EXPECT_THAT(TakeLog(LogLevel::Error), Not(Contains(HasSubstr("atal")))) << "nobody is told of an impossible state";
    Engage();
    // The new answer gets a whole pause: nothing moves at 1.5, and at 2.5 the script is at 1. Had
    // the abandoned pause still ended something, it could be further on.
    Answer(3);
    app.Run(1.5);
    EXPECT_EQ(Running(), 0);
    app.Run(1);
    EXPECT_EQ(Running(), 1);
}

}  // namespace
