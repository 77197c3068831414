/*
 * Plays short adventure scripts built from rows and checks what prompts, corrections, messages and
 * item requests do to the subtitle, the popup and the place in the script. A test makes its rows
 * with the static helpers of the fixture, hands them to Play, then closes popups, gives answers or
 * lets time run, and compares Running() with the index of the element that should be up. Leaving
 * and returning in the middle of a script is tested the same way. The second fixture builds on the
 * first and gives items instead of answers, through a global that the script empties once it has
 * judged them.
 */
#include "engine/device/device.h"
#include "game/adventure/actions/questions/script_action_input_base.h"
#include "game/core/store/vars.h"
#include "game/learning/resources/resource_model.h"
#include "game/menus/manager_model.h"
#include "tests/game/adventure/script_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

using Row = ScriptTest::Row;

// Stands last in most scripts, so that Running() has an index to show once the rows under test are
// through.
const Row kDelay{{"action_name", "delay"}, {"param1", "1000"}};
// Like the choice below, this question can be asked only while param2 is filled; one test blanks
// that cell to have the question passed over.
const Row kSentence{
    {"action_name", "input_wordscramble"}, {"param1", "tea"}, {"param2", "one. two"}, {"param3", "one|two"}};

// The helpers return rows by value, so a test can change single cells, such as a condition, before
// it plays them.
class PromptsTest : public ScriptTest {
public:
    // The answer codes 999 and 1000 show these two texts instead of a scripted line. They are
    // worded unlike any line id, so a subtitle tells where it came from.
    PromptsTest() {
        globals.Set("sheet.strings.voice_hold_mic_button.text", "Hold the button.");
        globals.Set("sheet.strings.unrecognized_voice_choice.text", "Pardon?");
    }
    // The line is an id of script content, and its text here is the id with a full stop: "hello"
    // reads "hello." in the subtitle.
    static Row Prompt(const char* line) {
        return {{"action_name", "prompt"}, {"actor@Actors", "TOM"}, {"param1", line}};
    }
    // The number picks one of the lines, counted from 0. It is either a plain digit or a variable
    // in brackets, which is filled in when the row is played, so that one row can serve different
    // wrong answers.
    static Row Correction(const char* number, std::initializer_list<const char*> lines, const char* onComplete = "") {
        Row row{{"action_name", "prompt_correction"}, {"actor@Actors", "TOM"}, {"param1", number},
                {"on_complete_actions", onComplete}};
        // Counting up before use puts the first line into param2, since param1 holds the number.
        // With {"a", "b"}, "a" goes to param2 and "b" to param3, and number 1 picks "b".
        int i = 1;
        for (const char* line : lines) row.At("param" + std::to_string(++i)) = line;
        return row;
    }
    // The right answer is in param2 and two wrong ones are in param3, divided by a bar. Tests
    // therefore answer 0 or 1 for a wrong one, and -1 for the right one.
    static Row Choice(const char* onComplete = "") {
        return {{"action_name", "input_choice"}, {"param1", "tea"}, {"param2", "yes"}, {"param3", "no|never"},
                {"on_complete_actions", onComplete}};
    }
};

// Time alone doesn't end a prompt: after a whole second the first one is still running. Closing
// its popup starts the next prompt at once, with no step in between, and the subtitle is cleared
// only when no further line follows.
TEST_F(PromptsTest, APromptEndsWithItsPopup) {
    Play({Prompt("hello"), Prompt("bye"), kDelay});
    EXPECT_EQ(model.subtitle(), "hello.");
    EXPECT_EQ(globals.Get<ActorVO>("runtime.adv.speaker")->id(), "TOM");
    app.Run(1);
    EXPECT_EQ(Running(), 0);
    EXPECT_TRUE(ClosePopup());
    EXPECT_EQ(Running(), 1);
    EXPECT_EQ(model.subtitle(), "bye.");
    EXPECT_THAT(TakeNotes(), ElementsAre("prompt complete"));
    EXPECT_TRUE(ClosePopup());
    EXPECT_EQ(Running(), 2);
    EXPECT_EQ(model.subtitle(), "");
}

// One row carries both wordings. A filled param2 takes the place of param1 on Linux, while Android
// keeps param1.
TEST_F(PromptsTest, WhoeverHasAKeyboardIsToldAboutKeys) {
    Row prompt = Prompt("tap");
    prompt.At("param2") = "keys";
    for (const auto& [platform, text] : {std::pair{Platform::Linux, "keys."}, {Platform::Android, "tap."}}) {
        Device::Instance().platform = platform;
        Play({prompt, kDelay});
        EXPECT_EQ(model.subtitle(), text);
    }
}

// Leaving ends the first prompt and returning starts the same element afresh with a popup of its
// own. The end of the old popup must neither wipe the new subtitle nor move the script on.
TEST_F(PromptsTest, APromptThatWasLeftTakesItsPopupAlong) {
    Play({Prompt("hello"), kDelay});
    app.Step();
    const ConfirmView* first = Popup();
    LeaveAndReturn();
    EXPECT_THAT(TakeNotes(), ElementsAre("prompt complete"));
    EXPECT_EQ(model.subtitle(), "hello.") << "the old popup's end doesn't clear the new line";
    app.Run(0.5);
    ASSERT_TRUE(Popup());
    // Only the addresses are compared, because the first popup may no longer exist by now.
    EXPECT_NE(Popup(), first);
    EXPECT_EQ(Running(), 0);
    EXPECT_TRUE(ClosePopup());
    EXPECT_EQ(Running(), 1);
    EXPECT_FALSE(Popup());
}

// With no screen left there is nobody to close a popup, so the prompt has to finish by itself or
// the script would stand at 0 for good.
TEST_F(PromptsTest, AScriptGoesOnWithoutAPopupToShow) {
    for (const UiRoot* screen : World::Instance().FindAll<UiRoot>()) DestroyNow(&screen->object());
    Play({Prompt("hello"), kDelay});
    app.Run(0.1);
    EXPECT_EQ(Running(), 1);
}

// The rewind(1) leads from the correction at 1 back to the choice at 0, so one script serves four
// rounds. The index is read anew in each: 1 gives "b.", 0 gives "a.", and 999 gives the fixed text
// without spoiling the 1 that follows.
TEST_F(PromptsTest, ACorrectionFollowsTheWrongAnswerOfEachRun) {
    Play({Choice(), Correction("[LAST_INCORRECT_ANSWER_INDEX]", {"a", "b"}, "rewind(1)"), kDelay});
    const std::pair<int, const char*> cases[] = {{1, "b."}, {0, "a."}, {999, "Pardon?"}, {1, "b."}};
    for (const auto& [code, text] : cases) {
        Answer(code);
        app.Step();
        ASSERT_EQ(Running(), 1);
        EXPECT_EQ(model.subtitle(), text);
        ASSERT_TRUE(ClosePopup());
        EXPECT_EQ(Running(), 0);
    }
}

TEST_F(PromptsTest, AWrongAnswerHasItsOwnCorrectionAlsoInATalkThatWasLeft) {
    // A value from some earlier answer. If the correction went by it, "a." would be shown instead
    // of "b.".
    variables.Set(AdvGlobals::LastIncorrectAnswerIndex, 0);
    Play({Choice(), Correction("[LAST_INCORRECT_ANSWER_INDEX]", {"a", "b"}, "rewind(1)"), kDelay});
    LeaveAndReturn();
    Answer(1);
    app.Step();
    EXPECT_EQ(model.subtitle(), "b.");
}

// The correction plays only while the last answer counts as wrong. Whoever leaves during it must
// come back to the choice at 0, not to the correction or to what follows it.
TEST_F(PromptsTest, AQuestionWhoseCorrectionWasLeftIsAskedAgain) {
    Row correction = Correction("[LAST_INCORRECT_ANSWER_INDEX]", {"a", "b"}, "rewind(1)");
    correction.At("conditional_expr") = "[LAST_CORRECT_ANSWER]==false";
    Play({Choice(), correction, kDelay});
    // The goal alone may be left, or the game, and then nothing is saved but the place in the script.
    for (const bool isClosed : {false, true}) {
        Answer(1);
        app.Step();
        ASSERT_EQ(Running(), 1);
        model.DisengageGoal();
        if (isClosed) {
            model.getGoalByID("g")->lastAnswer.reset();
            model.getGoalByID("g")->scriptElements[0]->actionData.reset();
        }
        // Both variables now contradict the wrong answer, as if another talk had changed them. A
        // return that trusted them would find the condition of the correction false and go past
        // the question.
        variables.Set(AdvGlobals::LastCorrectAnswer, true);
        variables.Set(AdvGlobals::LastIncorrectAnswerIndex, 7);
        // Called only to drop the notes so far, so that the check below sees just those of the
        // return.
        TakeNotes();
        Engage();
        EXPECT_EQ(Running(), 0);
        EXPECT_THAT(TakeNotes(), Not(Contains(HasSubstr("You")))) << "it wasn't answered rightly yet";
    }
    // After both returns the question still works: this wrong answer leads to the correction with
    // its first line.
    Answer(0);
    app.Step();
    EXPECT_EQ(Running(), 1);
    EXPECT_EQ(model.subtitle(), "a.");
}

// Each case gives the elements before a question and the index at which a talk left at that
// question resumes. A plain prompt right before it is said again, so {one, two} resumes at 1. A
// prompt that was never said is passed over in favour of the one before it, index 0. One with an
// action on completion, or an earlier question, isn't repeated, so the talk resumes at the
// question itself, index 2. With nothing said before it, that is index 1.
TEST_F(PromptsTest, ATalkThatIsTakenUpAgainBeginsWithWhatItsQuestionIsAbout) {
    Row unsaid = Prompt("unsaid"), given = Prompt("given");
    // No value can meet both halves, so this prompt never plays.
    unsaid.At("conditional_expr") = "[LAST_CORRECT_ANSWER]==true&&[LAST_CORRECT_ANSWER]==false";
    // The action is all that sets this row apart from a plain prompt, and it is enough to keep it
    // from being played again.
    given.At("on_complete_actions") = "set_global(gift,1)";
    const struct {
        std::vector<Row> before;
        int resumed;
    } cases[] = {
        {{Prompt("one"), Prompt("two")}, 1},
        {{Prompt("one"), unsaid}, 0},
        {{Prompt("one"), given}, 2},
        {{Prompt("one"), Choice()}, 2},
        {{unsaid}, 1},
    };
    for (const auto& [before, resumed] : cases) {
        auto elements = before;
        elements.push_back(Choice());
        elements.push_back(Prompt("last"));
        Play(elements);
        const int question = int(before.size());
        // Plays up to the question by closing a popup where there is one and otherwise answering
        // rightly, which gets past an earlier choice. A negative index means there is nothing to
        // close or answer yet, so only time passes.
        for (; Running() < question; app.Run(0.1))
            if (Running() >= 0 && !ClosePopup()) Answer(-1);
        // The second round leaves from the resumed line rather than from the question, and must
        // not slide further back.
        for (int i = 0; i < 2; ++i) {
            LeaveAndReturn();
            EXPECT_EQ(Running(), resumed);
        }
        // One round for each element up to the question. There may be a round too many, as the
        // unsaid prompt is skipped without a popup, so the result of ClosePopup isn't checked.
        for (int i = resumed; i < question; ++i) {
            ClosePopup();
            app.Run(0.1);
        }
        ASSERT_EQ(Running(), question);
        Answer(-1);
        app.Run(0.1);
        EXPECT_EQ(Running(), question + 1);
        LeaveAndReturn();
        EXPECT_EQ(Running(), question + 1) << "a line stands for itself";
        // Ends the goal of this case before the next one is played.
        model.DisengageGoal();
    }
}

// An answer that the element still holds is not noted a second time on return. Once that data is
// gone, as after closing the game, the same return has to write it again.
TEST_F(PromptsTest, WhatWasAnsweredBeforeTheGameWasClosedCanStillBeRead) {
    Play({Choice(), Prompt("one"), Choice()});
    Answer(-1);
    app.Run(0.1);
    ASSERT_EQ(Running(), 1);
    TakeNotes();
    LeaveAndReturn();
    EXPECT_THAT(TakeNotes(), Not(Contains(HasSubstr("You")))) << "it stands there already";
    model.DisengageGoal();
    model.getGoalByID("g")->scriptElements[0]->actionData.reset();
    Engage();
    EXPECT_THAT(TakeNotes(), Contains(HasSubstr("You")));
    model.DisengageGoal();
}

// An empty param2 leaves nothing to ask, so the script goes straight to the delay at 1. Passing
// over a question must not leave an answer that a return would then note as the player's.
TEST_F(PromptsTest, WhatCouldNotBeAskedWasNotAnsweredEither) {
    // Taken by value, because the cell is blanked below and kSentence is constant.
    for (Row question : {Choice(), kSentence}) {
        question.At("param2") = "";
        Play({question, kDelay});
        app.Run(0.1);
        ASSERT_EQ(Running(), 1);
        TakeNotes();
        LeaveAndReturn();
        EXPECT_EQ(Running(), 1);
        EXPECT_THAT(TakeNotes(), Not(Contains(HasSubstr("You"))));
        model.DisengageGoal();
    }
}

// The three attempts have the right words in another order, one word too few and a wrong last
// word. Each must give the index 0, as the correction has a single line and another index would
// find none.
TEST_F(PromptsTest, ASentenceNeedsOneCorrectionHoweverItIsWrong) {
    Play({kSentence, Correction("[LAST_INCORRECT_ANSWER_INDEX]", {"a"}, "rewind(1)"), kDelay});
    for (const char* built : {"here now I am", "I am here", "I am here again"}) {
        // Both sentences are passed through globals, so they have to be set before the answer is
        // given.
        globals.Set("temp.adventure.ws.correct", "I am here now");
        globals.Set("temp.adventure.ws.incorrect", built);
        Answer(0);
        app.Step();
        ASSERT_EQ(Running(), 1) << built;
        EXPECT_EQ(model.subtitle(), "a.");
        ASSERT_TRUE(ClosePopup());
        EXPECT_EQ(Running(), 0) << "it is asked again";
    }
}

// The number is a fixed 0 here, so nothing in the row itself keeps "a." from being shown after 999
// or 1000. The fixed texts must win, and the 0 after each of them shows that they don't stick.
TEST_F(PromptsTest, WhatWasntHeardIsntCorrected) {
    Play({kSentence, Correction("0", {"a"}, "rewind(1)"), kDelay});
    const std::pair<int, const char*> cases[] = {{999, "Pardon?"}, {0, "a."}, {1000, "Hold the button."}, {0, "a."}};
    for (const auto& [code, text] : cases) {
        Answer(code);
        app.Step();
        ASSERT_EQ(Running(), 1);
        EXPECT_EQ(model.subtitle(), text);
        ASSERT_TRUE(ClosePopup());
    }
}

// The message comes first and rewinds to the choice like a correction would; the wrong answer
// after it must still find its own line.
TEST_F(PromptsTest, AWrongAnswerIsCorrectedAlsoAfterAHoldTheButtonMessage) {
    Play({Choice(), Correction("[LAST_INCORRECT_ANSWER_INDEX]", {"a", "b"}, "rewind(1)"), kDelay});
    const std::pair<int, const char*> cases[] = {{1000, "Hold the button."}, {1, "b."}};
    for (const auto& [code, text] : cases) {
        Answer(code);
        app.Step();
        EXPECT_EQ(model.subtitle(), text);
        ClosePopup();
    }
}

// The language changes while a popup is open. Instructions and the fixed message are themselves in
// the player's language, so popup and subtitle change and there is no translation. An ordinary
// line keeps its text "b." and only its translation becomes "Non.".
TEST_F(PromptsTest, WhatIsBeingSaidIsReadInThePlayersNewLanguage) {
    Play({Choice(), Correction("[LAST_INCORRECT_ANSWER_INDEX]", {"tip", "b"}, "rewind(1)"), kDelay});
    ScriptContentVO &tip = *model.scriptContent["tip"], &line = *model.scriptContent["b"];
    // With this flag the player's own text is shown as the line itself instead of as its
    // translation.
    tip.isInstructions = true;
    // Sets the three texts as one language would have them; it is called once before the answer
    // and once more for the new language.
    const auto speak = [&](const char* tipText, const char* lineText, const char* fixedText) {
        tip.text_L1.fill(tipText);
        line.text_L1.fill(lineText);
        globals.Set("sheet.strings.voice_hold_mic_button.text", std::string(fixedText));
    };
    for (const auto& [code, text, translation] :
         {std::tuple{0, "Regarde !", ""}, {1000, "Appuie.", ""}, {1, "b.", "Non."}}) {
        speak("¡Mira!", "No.", "Mantén pulsado.");
        Answer(code);
        app.Step();
        speak("Regarde !", "Non.", "Appuie.");
        dispatcher.Dispatch(AdvEvent::TRANSLATED);
        ASSERT_TRUE(Popup());
        EXPECT_EQ(Popup()->GivenMessage(), text);
        EXPECT_EQ(model.subtitle(), text);
        EXPECT_EQ(globals.Get<std::string>(Vars::Adventure::Current::TRANSLATION), translation);
        ClosePopup();
    }
}

// Blank lines aren't counted: of "a", "" and "c" the number 1 gives "c" and 2 gives nothing. The
// second correction therefore passes without a popup and the delay at 2 is reached.
TEST_F(PromptsTest, ACorrectionWithoutItsLineIsSkipped) {
    // The lines that are there stand together.
    Play({Correction("1", {"a", "", "c"}), Correction("2", {"a", "", "c"}), kDelay});
    EXPECT_EQ(model.subtitle(), "c.");
    ClosePopup();
    app.Step();
    EXPECT_EQ(Running(), 2);
}

// In an assessment the right answer is added to the correction: "yes" for the choice, and for
// sorting each group with its items. In param3 a double bar divides the groups and a single one
// the items, so cat and dog belong to animals and red to colours. Without a question before it,
// only the line is shown.
TEST_F(PromptsTest, AnAssessmentTellsTheRightAnswer) {
    const Row sorting{{"action_name", "input_sorting"}, {"param1", "tea"}, {"param2", "animals|colours"},
                      {"param3", "cat|dog||red"}};
    const std::pair<std::vector<Row>, const char*> cases[] = {
        {{Choice()}, "a.yes."}, {{sorting}, "a.animals.: cat., dog.\ncolours.: red."}, {{}, "a."}};
    for (const auto& [before, text] : cases) {
        std::vector<Row> elements = before;
        elements.push_back(Correction("0", {"a"}));
        elements.push_back(kDelay);
        Play(elements);
        model.activity->is_assesment = true;
        // Play has already started the first element, which in the last case is the correction
        // itself. Leaving and returning starts it again with the flag set.
        LeaveAndReturn();
        if (!before.empty()) Answer(0);
        app.Step();
        EXPECT_EQ(model.subtitle(), text);
        ClosePopup();
        EXPECT_EQ(Running(), int(elements.size()) - 1);
        EXPECT_THAT(TakeLog(LogLevel::Error), Not(Contains(HasSubstr("ScriptContent does not contain"))));
        model.DisengageGoal();
    }
}

// This correction has no rewind, yet after 999 and 1000 the script returns to the choice at 0. A
// real wrong answer goes on to 2 and must be the last case, since the question isn't asked again
// after it.
TEST_F(PromptsTest, AnAssessmentAsksAgainWhatWasntHeard) {
    const std::tuple<int, const char*, int> cases[] = {
        {999, "Pardon?", 0}, {1000, "Hold the button.", 0}, {1, "b.yes.", 2}};
    Play({Choice(), Correction("[LAST_INCORRECT_ANSWER_INDEX]", {"a", "b"}), kDelay});
    model.activity->is_assesment = true;
    for (const auto& [answer, text, next] : cases) {
        Answer(answer);
        app.Step();
        EXPECT_EQ(model.subtitle(), text);
        ASSERT_TRUE(ClosePopup());
        EXPECT_EQ(Running(), next) << answer;
    }
}

// The "true" in param3 makes the message a single one. It stays away in the second play although
// that has another mode, and the script still goes on to the delay.
TEST_F(PromptsTest, AMessageMayShowOnceOnly) {
    const Row once{{"action_name", "system_message"}, {"param1", "Hello, [PLAYER_NAME]"}, {"param3", "true"}};
    Play({once, kDelay});
    app.Step();
    ASSERT_TRUE(Popup());
    EXPECT_TRUE(ClosePopup());
    EXPECT_EQ(Running(), 1);
    model.DisengageGoal();
    Play({once, kDelay}, "SPEED");
    app.Step();
    EXPECT_FALSE(Popup());
    EXPECT_EQ(Running(), 1);
}

// Adds two items and a bag to the prompts; here a request is answered by a pick instead of by a
// number.
class InventoryTest : public PromptsTest {
public:
    InventoryTest() {
        for (const char* id : {"wallet", "map"})
            ResourceModel::Instance().createResource(std::make_shared<ResourceVO>(id));
    }
    // By default the wallet is wanted, so the map is a wrong pick. An empty wrongLine makes the
    // request go on without a popup after a wrong one.
    static Row Ask(const char* item = "wallet", const char* wrongLine = "not_that") {
        return {{"action_name", "inventory_choice"}, {"actor@Actors", "TOM"}, {"param1", "please"},
                {"param2", wrongLine}, {"param3", item}};
    }
    // Writes the item where the script looks for it and lets it run long enough to judge the pick,
    // so tests can check the outcome right away.
    void Pick(const char* item) {
        globals.Set("runtime.inventory.added_item", item);
        app.Run(0.1);
    }
    // Empty once the script has judged the pick.
    std::string LastPick() { return globals.Get<std::string>("runtime.inventory.added_item"); }
    bool IsBagOpen() { return ManagerModel::Instance().showInventoryPanel(); }
    void OnPageHidden() { ++hides; }
    int hides = 0;
};

TEST_F(InventoryTest, ThePageOfTheLastQuestionDoesntHideWhatIsAskedFor) {
    // Has to listen before Play, since the event is sent as soon as the request starts. It must
    // come once, and the subtitle set by the request must outlast it.
    dispatcher.AddListener(AdvEvent::HIDE_CONVERSATION_UI, Bind<&InventoryTest::OnPageHidden>(this));
    Play({Ask(), kDelay});
    EXPECT_EQ(hides, 1);
    EXPECT_EQ(model.subtitle(), "please.");
}

// A wrong pick is taken out of the global, shown its line and followed by the same request once
// the popup is closed. The right one ends the element, closes the bag and clears the subtitle.
TEST_F(InventoryTest, SomebodyAsksUntilItIsTheRightThing) {
    Play({Ask(), kDelay}, "ACCURACY");
    EXPECT_EQ(model.subtitle(), "please.");
    ManagerModel::Instance().ToggleInventory(InventoryUIState::CLOSE);
    EXPECT_TRUE(IsBagOpen()) << "it stays open until something was given";
    Pick("map");
    EXPECT_EQ(LastPick(), "");
    EXPECT_EQ(model.subtitle(), "not_that.");
    ASSERT_TRUE(ClosePopup());
    EXPECT_EQ(model.subtitle(), "please.");
    Pick("wallet");
    EXPECT_EQ(Running(), 1);
    EXPECT_FALSE(IsBagOpen());
    EXPECT_EQ(model.subtitle(), "");
    EXPECT_THAT(reports->all, ElementsAre("GOAL_STEP/PLAY_COMPLETE/g_adv/2 QUESTION_ID=please",
                                          "GOAL_STEP/PLAY_COMPLETE/g_adv/1 QUESTION_ID=please"));
    // The wrong pick settles how the request is counted; the right one after it doesn't add a
    // correct answer.
    EXPECT_EQ(model.activityState->GetTotalWrong(), 1);
    EXPECT_EQ(model.activityState->GetTotalCorrect(), 0);
}

// A pick must be used up by the request that judged it. Otherwise the wallet would be held against
// the second request, which wants the map, and bring up the line for wrong things.
TEST_F(InventoryTest, EachPickIsJudgedOnceAlsoWhenTheScriptGoesBack) {
    Play({Ask("wallet"), Ask("map"), kDelay});
    Pick("wallet");
    ASSERT_EQ(Running(), 1);
    EXPECT_TRUE(IsBagOpen()) << "the next one asks for something too";
    EXPECT_FALSE(Popup()) << "the wallet isn't judged again";
    Pick("map");
    EXPECT_EQ(Running(), 2);
    model.DisengageGoal();

    Row back = Ask("map");
    // Now the second request leads back to the first, where the map that has just been accepted
    // would be wrong if it were judged again.
    back.At("on_complete_actions") = "rewind(1)";
    Play({Ask("wallet"), back, kDelay});
    Pick("wallet");
    Pick("map");
    EXPECT_EQ(Running(), 0);
    EXPECT_FALSE(Popup());
}

// The item is there before the request begins. It is accepted without a new pick and then removed
// like any other.
TEST_F(InventoryTest, OneThatNobodyHasJudgedCountsAtOnce) {
    Pick("wallet");
    Play({Ask(), kDelay});
    app.Run(0.1);
    EXPECT_EQ(Running(), 1);
    EXPECT_EQ(LastPick(), "");
}

TEST_F(InventoryTest, WithoutAWordForWrongThingsItJustAsksAgain) {
    Play({Ask("wallet", ""), kDelay});
    Pick("map");
    EXPECT_FALSE(Popup());
    EXPECT_EQ(Running(), 0);
    Pick("wallet");
    EXPECT_EQ(Running(), 1);
}

// Leaves while the line for a wrong pick is still up, so both the popup and the bag have to go. A
// right pick after that must not complete the element that was left.
TEST_F(InventoryTest, WhoLeavesClosesTheBag) {
    Play({Ask(), kDelay});
    Pick("map");
    ASSERT_TRUE(Popup());
    model.DisengageGoal();
    app.Run(0.5);
    EXPECT_FALSE(IsBagOpen());
    EXPECT_FALSE(Popup());
    Pick("wallet");
    EXPECT_FALSE(Element(0)->isComplete());
}

}  // namespace
