/*
 * Puts choice questions on the conversation page and checks the outcome in three places: the label
 * texts, the active objects and the events an answer sends. A test shows a question, answers it by
 * tapping or by dispatching a voice result, lets time pass with app.Run and takes the collected
 * events. The right answer is reported as -1, a wrong one as its place among the wrong answers
 * counted from 0. An answer with an effect sends "begin" before that number and "complete" when
 * the effect has ended. Taken events are gone, so a later look at the list shows just what has
 * come since.
 */
#include "engine/audio/microphone.h"
#include "game/adventure/actions/questions/script_action_input_choice.h"
#include "game/adventure/actions/questions/script_action_input_word_scramble.h"
#include "game/learning/game_config_model.h"
#include "game/speech/spoken_answers.h"
#include "tests/game/presentation/conversation/talk_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

// The button's parent holds the markers, Stamp among them. The number comes along with "begin",
// while "complete" waits for the effect, which is over within the two seconds run here. The stamp
// outlasts "complete" and goes when the next question is shown.
TEST_F(TalkTest, TheRightAnswerIsMarkedAndItsEffectIsAnnounced) {
    Show(Choice());
    EXPECT_EQ(ui->questionLabel->Text(), "What would you like?");
    Tap(ui->button1);
    EXPECT_THAT(TakeEvents(), ElementsAre("begin", "-1"));
    const Object& answer = *ui->button1->object().Parent();
    EXPECT_TRUE(answer.Child("Stamp")->IsActive());
    app.Run(2);
    EXPECT_THAT(TakeEvents(), ElementsAre("complete"));
    EXPECT_TRUE(answer.Child("Stamp")->IsActive()) << "it stays as long as the answer is heard";
    Show(Choice());
    EXPECT_FALSE(answer.Child("Stamp")->IsActive());
}

// button1 has the right answer, so button3 has the second wrong one, number 1. A tapped wrong
// answer shows no marker, unlike a spoken one.
TEST_F(TalkTest, AWrongTapTellsWhichAnswerItWasWithoutAnEffect) {
    Show(Choice());
    Tap(ui->button3);
    EXPECT_THAT(TakeEvents(), ElementsAre("1"));
    EXPECT_FALSE(ui->button3->object().Parent()->Child("WrongAnswer")->IsActive());
    // A second is long enough for an effect to end, so a late "complete" would be noticed here.
    app.Run(1);
    EXPECT_THAT(events, IsEmpty());
}

TEST_F(TalkTest, ATapThatWasMeantForSomethingElseAnswersNothing) {
    // In the first round the page is hidden before the question and has to come in anew; in the
    // second it is already there and just changes its question. A tap is ignored after 0.35
    // seconds in the first case and after 0.1 in the second, and counts once another 0.4 have
    // passed.
    for (const bool isPageNew : {true, false}) {
        if (isPageNew) dispatcher.Dispatch(AdvEvent::HIDE_CONVERSATION_UI);
        dispatcher.Dispatch(AdvEvent::SHOW_CONVERSATION_UI, Choice());
        // The page stands there, but nobody has seen it.
        app.Run(isPageNew ? 0.35 : 0.1);
        Tap(ui->button1);
        EXPECT_THAT(TakeEvents(), IsEmpty()) << isPageNew;
        app.Run(0.4);
        Tap(ui->button1);
        EXPECT_THAT(TakeEvents(), ElementsAre("begin", "-1")) << isPageNew;
    }
}

// The question's own instructions may invite the player to speak. They give way to the
// choose_by_hand text when spoken answers are off or when there is no microphone.
TEST_F(TalkTest, WhereNobodySpeaksNothingIsSaidOfSpeaking) {
    globals.Set("sheet.strings.choose_by_hand.text", "Choose.");
    const auto record = Choice();
    record->instructions = Say("Choose, or say it.");
    engine::Microphone::Instance().SetDevices({"Desk"});
    app.Run(1);
    Show(record);
    EXPECT_EQ(ui->choiceInstructionsLabel->Text(), "Choose, or say it.");
    globals.Set(SpokenAnswers::IS_OFF, true);
    Show(record);
    EXPECT_EQ(ui->choiceInstructionsLabel->Text(), "Choose.") << "this question isn't answered aloud";
    // Speaking is allowed again, so that the missing microphone is the one reason left for the
    // other text.
    globals.Set(SpokenAnswers::IS_OFF, false);
    engine::Microphone::Instance().SetDevices({});
    app.Run(1);
    Show(record);
    EXPECT_EQ(ui->choiceInstructionsLabel->Text(), "Choose.");
}

// The right answer and five wrong ones make six. The right one takes button1 and "a", "b" and "c"
// the other three; the rest is left out and logged as an error. Without wrong answers button1
// stands alone.
TEST_F(TalkTest, FourAnswersHaveRoom) {
    Show(Choice({"a", "b", "c", "d", "e"}));
    EXPECT_EQ(ui->button4Label->Text(), "c");
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("What would you like?:: question has move than 4 listed answers, "
                                                      "this is not supported by the UI."));
    Show(Choice({}));
    EXPECT_TRUE(ui->button1->object().IsActive());
    EXPECT_FALSE(ui->button2->object().IsActive());
}

// Gives the texts in the order of the buttons. A label that is active but empty counts too, as an
// empty string.
std::vector<std::string> Shown(const ConversationUIHelper& ui) {
    std::vector<std::string> texts;
    for (const auto& label : {ui.button1Label, ui.button2Label, ui.button3Label, ui.button4Label})
        if (label->object().IsActive()) texts.push_back(label->Text());
    return texts;
}

// A wrong answer keeps the order for the next showing, even if the new record has another seed.
// The right answer lets go of it.
TEST_F(TalkTest, AfterAWrongAnswerTheQuestionComesBackInTheSameOrder) {
    const auto shuffled = [](int seed) {
        const auto record = Choice({"a", "b", "c"});
        record->shuffle = true;
        record->randomSeed = seed;
        return record;
    };
    Show(shuffled(1));
    const auto first = Shown(*ui);
    Show(shuffled(1));
    EXPECT_EQ(Shown(*ui), first) << "the same seed gives the same order";

    // Looks the button up by its text, since the shuffle decides where an answer stands.
    const auto tap = [&](const std::string& answer) {
        for (const auto& [button, label] : {std::pair{ui->button1, ui->button1Label},
                                            {ui->button2, ui->button2Label},
                                            {ui->button3, ui->button3Label},
                                            {ui->button4, ui->button4Label}})
            if (label->Text() == answer) return Tap(button);
    };
    int seed = 2;
    tap("a");
    for (; seed < 6; ++seed) {
        Show(shuffled(seed));
        EXPECT_EQ(Shown(*ui), first);
    }
    tap("A tea, please.");
    // Four answers have 24 orders, so a new seed may give the first one again by chance. It is
    // enough that one of the seeds 6 to 19 gives another.
    bool hasChanged = false;
    for (; seed < 20; ++seed) {
        Show(shuffled(seed));
        hasChanged |= Shown(*ui) != first;
    }
    EXPECT_TRUE(hasChanged);
}

// This question has two answers, so an order for it must hold 0 and 1 once each. The stored ones
// are too long, too short, double (1, 1) and out of range (0, 7). None of them may lose or repeat
// an answer.
TEST_F(TalkTest, AnOrderOfAnotherQuestionIsNotTaken) {
    const auto record = Choice({"a"});
    record->shuffle = true;
    for (const Array<int>& stored : {Array<int>{3, 1, 0, 2}, Array<int>{0}, Array<int>{1, 1}, Array<int>{0, 7}}) {
        globals.Set("adventure.choice_order", Share(stored));
        Show(record);
        EXPECT_THAT(Shown(*ui), testing::UnorderedElementsAre("A tea, please.", "a"));
    }
}

TEST_F(TalkTest, ASpokenAnswerIsFoundAsItIsReadAndAsItIsHeard) {
    const auto record = Choice();
    const auto teacher = std::make_shared<ActorVO>();
    teacher->gender = "female";
    record->speaker = teacher;
    // The player is male and the teacher female. What he reads is said by a man to a woman, the
    // second text; what he hears from her is said by a woman to a man, the third. Either must be
    // found as the right answer.
    record->playerIsMale = true;
    // Speaker male or female, addressee male or female.
    record->correctAnswers.front()->text_IL = {"mm", "I read this", "I hear this", "ff"};
    // With cheat on, the right answer's label carries a colour tag. A result that brings the tag
    // along has to match as well.
    GameConfigModel::Instance().cheat = true;
    for (const char* option : {"I read this", "I hear this", "[006600]I read this"}) {
        Show(record);
        EXPECT_EQ(ui->button1Label->Text(), "[006600]I read this");
        dispatcher.Dispatch("ADV_START_RECORDING");
        dispatcher.Dispatch("ADV_VOICE_RESULT", std::string(option));
        EXPECT_THAT(TakeEvents(), ElementsAre("begin", "-1")) << option;
    }
    Show(record);
    dispatcher.Dispatch("ADV_VOICE_RESULT", std::string("something else"));
    EXPECT_THAT(TakeEvents(), ElementsAre("999")) << "the page must not wait for ever";
}

// The player is male and the actor female, so the answers are expected in their "mf" form, both on
// the page and in the recorder's options.
TEST_F(TalkTest, TheRecorderListensForWhatThePlayerReads) {
    ScriptActionArguments arguments;
    arguments.actor = std::make_shared<ActorVO>();
    arguments.actor->SetId("GRACE");
    arguments.actor->gender = "female";
    GameConfigModel::Instance().SetIsMale(true);
    const auto line = [](const std::string& id) {
        const Line made = Say(id);
        made->text_IL = {id + " mm", id + " mf", id + " fm", id + " ff"};
        return made;
    };
    const auto execute = [&](ScriptActionBase& action) {
        action.scriptElement = AdvModel::Instance().activeScriptElement();
        action.Execute();
        app.Run(0.1);
        // Returns a copy, as the next action puts its own options under the same key.
        return *globals.Get<List<std::string>>("runtime.adv.options");
    };
    arguments.params[0].ScriptContents = {line("question")};
    arguments.params[1].ScriptContents = {line("right")};
    arguments.params[2].ScriptContents = {line("wrong")};
    EXPECT_THAT(execute(*std::make_shared<ScriptActionInputChoice>(arguments)), ElementsAre("right mf", "wrong mf"));
    EXPECT_THAT(Shown(*ui), ElementsAre("right mf", "wrong mf"));

    // For a word scramble the options hold the wrong line alone; the right sentence is found under
    // scrambleCorrect.
    EXPECT_THAT(execute(*std::make_shared<ScriptActionInputWordScramble>(arguments)), ElementsAre("wrong mf"));
    EXPECT_THAT(Words(ui->wordScrambleAvailableTable->object()), ElementsAre("wrong mf"));
    EXPECT_EQ(globals.Get<std::string>("runtime.adv.scrambleCorrect"), "right mf");
}

// The marker's end lies between the two checks: nothing has come after 0.4 seconds, and "complete"
// is there after 0.6.
TEST_F(TalkTest, AWrongSpokenAnswerShowsItsMarkerForHalfASecond) {
    Show(Choice());
    dispatcher.Dispatch("ADV_VOICE_RESULT", std::string("I am tea."));
    EXPECT_THAT(TakeEvents(), ElementsAre("begin", "0"));
    EXPECT_TRUE(ui->button2->object().Parent()->Child("WrongAnswer")->IsActive());
    app.Run(0.4);
    EXPECT_THAT(events, IsEmpty());
    app.Run(0.2);
    EXPECT_THAT(TakeEvents(), ElementsAre("complete"));

    dispatcher.Dispatch("ADV_VOICE_RESULT", std::string("I am tea."));
    TakeEvents();
    Show(Choice());
    EXPECT_FALSE(ui->button2->object().Parent()->Child("WrongAnswer")->IsActive());
    app.Run(1);
    EXPECT_THAT(events, IsEmpty()) << "its end is nothing to the next question";
}

// The next question is shown while the answer to the first is still being handled. Two seconds
// would be enough for the old effect to end, yet no "complete" may follow.
TEST_F(TalkTest, TheAnswerMayBringTheNextQuestion) {
    Show(Choice());
    onAnswer = [&] {
        onAnswer = nullptr;
        dispatcher.Dispatch(AdvEvent::SHOW_CONVERSATION_UI, Choice({"x", ""}));
    };
    dispatcher.Dispatch("ADV_VOICE_RESULT", std::string("A tea, please."));
    app.Run(2);
    EXPECT_THAT(events, ElementsAre("begin", "-1")) << "the effect went with its question";
    EXPECT_THAT(Shown(*ui), ElementsAre("A tea, please.", "x", "")) << "nothing is left of the question before";
}

TEST_F(TalkTest, TheLearnersLanguageIsOneTapAway) {
    Show(Choice());
    const Object& lines = *ui->questionLabel->object().Parent();
    const Object& translate = *lines.Parent()->Child("Translate");
    EXPECT_FALSE(lines.Child("Translation")->IsActive());
    Tap(translate);
    EXPECT_TRUE(lines.Child("Translation")->IsActive());
    EXPECT_EQ(lines.Child("Translation")->Get<Label>()->Text(), "¿Qué te apetece?");
    Tap(translate);
    EXPECT_FALSE(lines.Child("Translation")->IsActive());

    Tap(translate);
    // The translation is left open on purpose: a record without a question must hide both it and
    // its button.
    const auto unasked = Choice();
    unasked->question = nullptr;
    Show(unasked);
    EXPECT_FALSE(translate.IsActive() || lines.Child("Translation")->IsActive()) << "that was the question before";
}

TEST_F(TalkTest, ASecondTapInTheSamePlaceHidesALongTranslation) {
    const auto record = Choice();
    record->question =
        Say("Thank you for coming! Would you like a tea or a coffee before we begin?",
            "Merci d'être venue ! Voudrais-tu un thé ou un café avant que nous commencions, ou plutôt un "
            "grand verre d'eau avec beaucoup de glaçons ?");
    Show(record);
    const Object& bubble = *ui->questionLabel->object().Parent()->Parent();
    // The point is taken before the first tap and kept. If the long translation moved the button
    // away as it opens, the second tap would miss it.
    const Vec2 point = root.ToLocal(bubble.Child("Translate")->Get<Widget>()->WorldCenter()).XY();
    for (const bool isShown : {true, false}) {
        ViewsTest::Tap(point);
        app.Run(0.1);
        EXPECT_EQ(bubble.Child("Lines/Translation")->IsActive(), isShown);
    }
}

TEST_F(TalkTest, AnInstructionIsReadInTheLearnersLanguageFirst) {
    const auto record = Choice();
    // For instructions the two languages change places: the learner's text is in the question's
    // label, and the translation shows the other.
    record->question->isInstructions = true;
    Show(record);
    const Object& lines = *ui->questionLabel->object().Parent();
    EXPECT_TRUE(ui->questionLabel->object().IsActive());
    EXPECT_EQ(ui->questionLabel->Text(), "¿Qué te apetece?");
    EXPECT_FALSE(lines.Child("Translation")->IsActive());
    Tap(*lines.Parent()->Child("Translate"));
    EXPECT_TRUE(lines.Child("Translation")->IsActive());
    EXPECT_EQ(lines.Child("Translation")->Get<Label>()->Text(), "What would you like?");
}

}  // namespace
