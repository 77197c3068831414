/*
 * Plays the page's questions about words and ratings by touch, key and spoken result, and checks
 * where the words end up and which number is dispatched. For sentences and sorting, a right answer
 * gives "begin" and then "-1", while a wrong one gives "0" alone; a rating gives its stars. The
 * fixtures build a record and show it, and their helpers look words up by text, because the pool
 * may be shuffled. Part of the state outlives a question: a wrong attempt is kept until the goal
 * is disengaged, so the order of the questions within a test matters. The last tests lay out words
 * in a bare cloud, without any question.
 */
#include "engine/widgets/touch/touch_events.h"
#include "game/learning/expressions/global_var_service.h"
#include "game/presentation/conversation/questions/word_drag_drop.h"
#include "game/presentation/conversation/questions/word_scramble_element_auto_resize.h"
#include "game/presentation/conversation/questions/word_tile.h"
#include "game/presentation/conversation/tag_translation.h"
#include "game/ui/texts/word_scramble_overlap_check.h"
#include "tests/game/presentation/conversation/talk_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

// Sentences

class ScrambleTest : public TalkTest {
public:
    // The text is the whole right sentence, the words are the tiles that make it, and the extra
    // ones are tiles too many. As the record asks for shuffling, a test can't rely on the order of
    // the pool.
    static std::shared_ptr<Params> Sentence(const std::string& text, std::initializer_list<std::string> words,
                                            std::initializer_list<std::string> extra = {}) {
        const auto record = std::make_shared<Params>();
        record->mode = Mode::WORDSCRAMBLE;
        record->question = Say("Where are you?", "¿Dónde estás?");
        record->wordScrambleCorrectAnswer = Say(text);
        record->correctAnswers = Say(words);
        record->incorrectAnswers = Say(extra);
        record->shuffle = true;
        return record;
    }
    // An attempt numbers the tiles as they are listed here, the right ones first and the extra
    // ones after them, however the pool is shuffled: "I" is 0, "am" 1, "here" 2 and "is" 3.
    static std::shared_ptr<Params> IAmHere() { return Sentence("I am here", {"I", "am", "here"}, {"is"}); }

    // A word is looked up when its turn comes, since the ones before it have left the pool by
    // then. A word that stands twice is therefore taken from the tiles that remain.
    void Build(std::initializer_list<std::string> words) {
        for (const std::string& word : words) {
            ViewsTest::Press(root.ToLocal(Word(Pool(), word).Get<Widget>()->WorldCenter()).XY());
            Release({0, 0});
            app.Run(0.05);
        }
    }
    // The list travels with the event as a recorder's result would, so a test needs no recording.
    void Speak(List<std::string> words) { dispatcher.Dispatch("ADV_SCRAMBLE_RESULT", Share(std::move(words))); }
    Object& Pool() { return ui->wordScrambleAvailableTable->object(); }
    Object& Built() { return ui->wordScrambleSentenceTable->object(); }
    // The tiles' numbers joined by "|", in the order of the sentence. It is empty when no attempt
    // is kept.
    std::string Attempt() { return *GlobalVarService::Instance().Get("WSCurrentSentenceIndices")->stringVar; }
};

TEST_F(ScrambleTest, TheWordsMakeASentenceInTheOrderOfTheTaps) {
    Show(IAmHere());
    EXPECT_EQ(ui->questionLabel->Text(), "¿Dónde estás?");
    Build({"I", "am", "here"});
    EXPECT_THAT(Words(Built()), ElementsAre("I", "am", "here"));
    Tap(ui->wordScrambleSubmitButton);
    EXPECT_THAT(TakeEvents(), ElementsAre("begin", "-1"));
    // A right sentence leaves no attempt behind, as there is nothing to bring back.
    EXPECT_EQ(Attempt(), "");
}

TEST_F(ScrambleTest, ADraggedWordLandsWhereItIsDropped) {
    // Measured anew for each drag, because the words in the sentence move whenever one joins or
    // leaves it.
    const auto middle = [&](Object& holder, const std::string& word) {
        return root.ToLocal(Word(holder, word).Get<Widget>()->WorldCenter()).XY();
    };
    // The stop half way lets the drag begin before the finger reaches its goal. The frames at the
    // end let the words settle before they are measured again.
    const auto drag = [&](Vec2 from, Vec2 to) {
        Press(from);
        Move((from + to) / 2);
        Move(to);
        Release(to);
        app.Run(0.1);
    };
    // The same steps run with both alignments of the learner's language. Left of a word means
    // before it in both, so the sentence itself still runs from left to right.
    for (const int alignment : {int(TextAlignment::Left), int(TextAlignment::Right)}) {
        globals.Set("prefs.nativeTextAlignment", alignment);
        Show(IAmHere());
        Build({"I", "here"});
        // The drop point lies half way between the two middles, so the new word has to go between
        // them.
        drag(middle(Pool(), "am"), (middle(Built(), "I") + middle(Built(), "here")) / 2);
        EXPECT_THAT(Words(Built()), ElementsAre("I", "am", "here"));
        // A drop 20 to the left of the first word's middle puts the dragged one in front of it.
        drag(middle(Built(), "here"), middle(Built(), "I") - Vec2{20, 0});
        EXPECT_THAT(Words(Built()), ElementsAre("here", "I", "am"));
        // Onwards, to just before a word that would close up under it.
        drag(middle(Built(), "here"), middle(Built(), "am") - Vec2{20, 0});
        // The drop point was measured while "here" still stood first. Taking it out closes the
        // gap, and that must not move the result one word further.
        EXPECT_THAT(Words(Built()), ElementsAre("I", "here", "am"));
        // Far to the right of the last word, the drop appends.
        drag(middle(Built(), "here"), middle(Built(), "am") + Vec2{100, 0});
        EXPECT_THAT(Words(Built()), ElementsAre("I", "am", "here"));
        // Dropped on a word of the pool, the tile leaves the sentence and the rest close up.
        drag(middle(Built(), "am"), middle(Pool(), "is"));
        EXPECT_THAT(Words(Built()), ElementsAre("I", "here"));
        // A finger that trembles is a tap.
        drag(middle(Pool(), "am"), middle(Pool(), "am") + Vec2{20, 0});
        // The finger moved by 20 and ended within the pool, yet the word went to the end of the
        // sentence, as a tap would send it.
        EXPECT_THAT(Words(Built()), ElementsAre("I", "here", "am"));
        Tap(ui->wordScrambleSubmitButton);
        // "I" is 0, "here" is 2 and "am" is 1, in the order in which they stand.
        EXPECT_EQ(Attempt(), "0|2|1");
        dispatcher.Dispatch(AdvEvent::GOAL_DISENGAGED);
    }
}

TEST_F(ScrambleTest, AWordInTheHandGoesWithItsQuestion) {
    Show(IAmHere());
    const Vec2 am = root.ToLocal(Word(Pool(), "am").Get<Widget>()->WorldCenter()).XY();
    // The drag has begun when the next question replaces the words. The finger then goes on to the
    // sentence and lets go there, which must neither bring "am" along nor take a new word.
    Press(am);
    Move(am + Vec2{0, 100});
    Show(Sentence("You are there", {"You", "are", "there"}));
    Move(root.ToLocal(Built().Position()).XY() + Vec2{50, -40});
    Release(root.ToLocal(Built().Position()).XY() + Vec2{50, -40});
    app.Run(0.1);
    EXPECT_THAT(Words(Built()), IsEmpty());
    EXPECT_THAT(Words(Pool()), UnorderedElementsAre("You", "are", "there"));
    EXPECT_TRUE(ui->wordScrambleAvailableTable->IsEnabled()) << "it lays its words out again";
}

TEST_F(ScrambleTest, TheOtherWordsStayWhereTheyAre) {
    Show(IAmHere());
    // The pool needs some frames to settle before its places can be compared.
    app.Run(0.1);
    const auto place = [&](const std::string& word) { return Word(Pool(), word).Position(); };
    const Vec3 is = place("is"), here = place("here");
    Build({"I", "am", "here"});
    // Three words have left the pool and it hasn't closed up, so the learner finds the remaining
    // one where it was.
    EXPECT_EQ(place("is"), is);
    Tap(ui->wordScrambleClearButton);
    app.Run(0.1);
    // A cleared word returns to the very place it came from, not to the next free one.
    EXPECT_EQ(place("here"), here);
}

TEST_F(ScrambleTest, NothingElseMovesWhileWordsAreTakenUpAndPutBack) {
    // Takes in whatever can be touched on the whole page, buttons as well as words, so a shift of
    // any of them is found.
    const auto places = [&] {
        std::map<const Object*, std::array<Vec3, 4>> all;
        for (const TouchArea* area : root.GetAllBelow<TouchArea>())
            all[&area->object()] = area->Get<Widget>()->Corners();
        return all;
    };
    // Calls the tile directly, down and then up, so no finger position plays a part. The pressed
    // word may move; for the others two opposite corners are compared, which catches a change of
    // size as well as of place.
    const auto press = [&](Object& word) {
        const auto before = places();
        for (const bool isDown : {true, false}) word.Get<WordTile>()->OnPress(isDown);
        app.Run(0.1);
        for (const auto& [object, corners] : places())
            for (const int corner : {0, 2})
                EXPECT_TRUE(object == &word || Distance(corners[corner], before.at(object)[corner]) < 0.01f)
                    << object->Name() << " after " << word.GetBelow<Label>()->Text();
    };
    // All eight tiles, the extra one included. The list is turned further from round to round and
    // isn't set back between the windows.
    std::vector<std::string> order{"Sorry,", "I'm", "here", "for", "the", "summer", "job.", "to"};
    // Three window shapes with a short and a long question make six cases. With three rounds of
    // eight words taken up and put back, that is 48 presses in each case.
    for (const auto& [width, height] : {std::pair{1280, 720}, {960, 720}, {640, 1100}})
        for (const char* asked : {"Why?",
                                  "Obrigado por vir! Ninguém consegue trabalhar sem café. – Desculpe, vim pelo "
                                  "trabalho de verão."}) {
            SCOPED_TRACE(Format("{} x {}: {}", width, height, asked));
            Screen::Instance().Resize(width, height);
            const auto record = Sentence("", {"Sorry,", "I'm", "here", "for", "the", "summer", "job."}, {"to"});
            record->question = Say(asked);
            Show(record);
            // After a failure no more rounds run, in the later cases either, so one shifted layout
            // doesn't fill the log.
            for (int i = 0; i < 3 && !HasFailure(); ++i) {
                std::ranges::rotate(order, order.begin() + 3);
                for (const std::string& word : order) press(Word(Pool(), word));
                // From the end: behind any other one the sentence closes up.
                while (!Built().Children().empty()) press(*Built().Children().back());
            }
        }
}

TEST_F(ScrambleTest, AWrongSentenceIsThereAgainWhenItsQuestionComesBack) {
    Show(IAmHere());
    Build({"I", "is", "here"});
    // Checked inside the event, because that is when the adventure reads these values.
    onAnswer = [&] {
        EXPECT_EQ(globals.Get<std::string>("temp.adventure.ws.correct"), "I am here");
        EXPECT_EQ(globals.Get<std::string>("temp.adventure.ws.incorrect"), "I is here");
        // "I" is 0, the extra "is" is 3 and "here" is 2.
        EXPECT_EQ(Attempt(), "0|3|2");
    };
    Tap(ui->wordScrambleSubmitButton);
    EXPECT_THAT(TakeEvents(), ElementsAre("0"));

    // The other question starts empty although it has an "is" too, and showing it doesn't wipe out
    // what is kept for the first one.
    Show(Sentence("You are there", {"You", "are", "there"}, {"is"}));
    EXPECT_THAT(Words(Built()), IsEmpty()) << "another question";
    // The record is made anew, so the page knows the question by what it contains and not by the
    // object.
    Show(IAmHere());
    EXPECT_THAT(Words(Built()), ElementsAre("I", "is", "here"));
    Tap(ui->wordScrambleClearButton);
    EXPECT_THAT(Words(Built()), IsEmpty());
    // Clearing also puts back the words that the page had laid out itself.
    EXPECT_EQ(Words(Pool()).size(), 4u);
    dispatcher.Dispatch(AdvEvent::GOAL_DISENGAGED);
    // With the goal the attempt goes as well, so the next goal doesn't begin with old words.
    EXPECT_EQ(Attempt(), "");
}

TEST_F(ScrambleTest, WhatWasntHeardChangesNothing) {
    // An empty name stands for a recognition that found no words; other names are sent as events
    // without a payload. The question is shown again afterwards, as it would come back after such
    // an answer.
    const auto say = [&](const std::string& event) {
        event.empty() ? Speak({}) : dispatcher.Dispatch(event);
        Show(IAmHere());
        return TakeEvents();
    };
    Show(IAmHere());
    Build({"I", "is"});
    // No words and an unrecognized voice give the same number, while a recording that is too short
    // has its own.
    EXPECT_THAT(say(""), ElementsAre("999"));
    EXPECT_THAT(say("ADV_VOICE_UNRECOGNIZED"), ElementsAre("999"));
    EXPECT_THAT(say("ADV_VOICE_TOO_SHORT"), ElementsAre("1000"));
    // The two words were never submitted and have still outlasted three rounds, so an unheard
    // answer costs the learner nothing.
    EXPECT_THAT(Words(Built()), ElementsAre("I", "is"));
}

TEST_F(ScrambleTest, AnEmptySentenceCantBeCheckedOrCleared) {
    Show(IAmHere());
    EXPECT_FALSE(ui->wordScrambleClearButton->IsEnabled());
    // The button is disabled while the sentence is empty, so the tap must not send an answer.
    Tap(ui->wordScrambleSubmitButton);
    EXPECT_THAT(TakeEvents(), IsEmpty());
    Build({"I"});
    EXPECT_TRUE(ui->wordScrambleSubmitButton->IsEnabled());
    EXPECT_TRUE(ui->wordScrambleClearButton->IsEnabled());
    Tap(ui->wordScrambleClearButton);
    // Coming back from a pause must not simply enable all the buttons; with an empty sentence
    // these two stay off.
    dispatcher.Dispatch(AdvEvent::PAUSE_CONVERSATION);
    dispatcher.Dispatch(AdvEvent::UNPAUSE_CONVERSATION);
    EXPECT_FALSE(ui->wordScrambleSubmitButton->IsEnabled());
    EXPECT_FALSE(ui->wordScrambleClearButton->IsEnabled());
}

TEST_F(ScrambleTest, AnAssessmentRemembersNothing) {
    const auto activity = std::make_shared<ActivityVO>();
    // In ordinary practice this wrong sentence would be kept as "3". In an assessment the attempt
    // stays empty, so the learner gets no help from an earlier try.
    activity->is_assesment = true;
    AdvModel::Instance().activity = activity;
    Show(IAmHere());
    Build({"is"});
    Tap(ui->wordScrambleSubmitButton);
    EXPECT_EQ(Attempt(), "");
}

TEST_F(ScrambleTest, AWordCanStandTwiceInASpokenSentence) {
    Show(Sentence("the cat and the dog", {"the", "cat", "and", "the", "dog"}, {"a"}));
    // There are two tiles with "the", so the third one heard has no tile left and is dropped, and
    // "bird" has none at all. The remaining five make the right sentence.
    Speak({"the", "cat", "and", "the", "the", "dog", "bird"});
    EXPECT_THAT(Words(Built()), ElementsAre("the", "cat", "and", "the", "dog"));
    EXPECT_THAT(events, IsEmpty()) << "it can be read first";
    // The answer is sent only after a short pause, which 0.6 covers.
    app.Run(0.6);
    EXPECT_THAT(TakeEvents(), ElementsAre("begin", "-1"));
}

TEST_F(ScrambleTest, WordsThatSoundTheSameComeInTheSentencesOrder) {
    // The recorder names the first one that sounds so.
    Show(Sentence("Is it? It is. Is it the bus?", {"Is", "it?", "It", "is.", "Is", "it", "the", "bus?"}, {"The"}));
    // A heard word takes the next tile in the sentence that sounds like it. The second "it?"
    // becomes "It", the second "Is" becomes "is." and the last "it?" becomes "it". The "the" takes
    // the tile of the sentence and not the extra "The".
    Speak({"Is", "it?", "it?", "Is", "Is", "it?", "the", "bus?"});
    EXPECT_THAT(Words(Built()), ElementsAre("Is", "it?", "It", "is.", "Is", "it", "the", "bus?"));
    app.Run(0.6);
    EXPECT_THAT(TakeEvents(), ElementsAre("begin", "-1"));
}

TEST_F(ScrambleTest, WordsThatAreWrittenOtherwiseSoundTheSameToo) {
    Show(Sentence("No, I don't know.", {"No,", "I", "don't", "know."}, {"not"}));
    // "No," is heard twice. The first takes its own tile and the second takes "know.", which
    // sounds the same.
    Speak({"No,", "I", "don't", "No,"});
    EXPECT_THAT(Words(Built()), ElementsAre("No,", "I", "don't", "know."));
    // A new result replaces the sentence and isn't added to it. After "don't" the next tile that
    // sounds like "No," is "know.", although "No," itself is free.
    Speak({"I", "don't", "No,"});
    EXPECT_THAT(Words(Built()), ElementsAre("I", "don't", "know.")) << "the next one in the sentence";
}

TEST_F(ScrambleTest, ASpokenSentenceAnswersItsOwnQuestionOnly) {
    Show(IAmHere());
    Speak({"I", "am"});
    // The next question comes before the pause is over. The answer that was waiting must be
    // dropped, or it would count for a question it wasn't spoken to.
    Show(Sentence("You are there", {"You", "are", "there"}));
    app.Run(1);
    EXPECT_THAT(events, IsEmpty());
}

TEST_F(ScrambleTest, AShuffledListHasAnotherOrderWhereItCan) {
    const auto words = Say({"a", "b", "c"});
    // A plain shuffle of three would return the old order once in six times, so fifty tries would
    // miss that in about one run of nine thousand.
    for (int i = 0; i < 50; ++i) {
        const auto shuffled = ConversationUIView::scrambleList(words);
        EXPECT_NE(shuffled, words);
        EXPECT_THAT(shuffled, testing::UnorderedElementsAreArray(words));
    }
    // Two words have just one other order, so the result is certain.
    const auto two = Say({"a", "b"});
    EXPECT_THAT(ConversationUIView::scrambleList(two), ElementsAre(two[1], two[0]));
    EXPECT_EQ(ConversationUIView::scrambleList({}).size(), 0u);
    // Three times the same line has no other order. The function has to return it as it is and not
    // look for a different one for ever.
    const Params::Lines same{words[0], words[0], words[0]};
    EXPECT_EQ(ConversationUIView::scrambleList(same), same);
}

// Sorting

class SortingTest : public TalkTest {
public:
    // The keys of the sorted answers name the boxes, here 0 for "animals" and 1 for "food";
    // "distractors" gets none. The words are made anew for the lists below, so the page has to
    // match them by what they say and not by object.
    static std::shared_ptr<Params> Animals() {
        const auto record = std::make_shared<Params>();
        record->mode = Mode::SORTING;
        record->question = Say("What is what?", "¿Qué es qué?");
        record->sortingAnswers["animals"] = Say({"cat", "dog"});
        record->sortingAnswers["food"] = Say({"bread"});
        record->sortingAnswers["distractors"] = Say({"car"});
        record->correctAnswers = Say({"cat", "dog", "bread"});
        record->incorrectAnswers = Say({"car"});
        record->shuffle = true;
        return record;
    }
    Object& Pool() { return ui->sortingAvailableTable->object(); }
    // Counts from 0 and passes over cells of an earlier question that are still waiting to be
    // removed. The number must be below that of the categories.
    Object& Cell(int i) {
        std::vector<Object*> cells;
        for (Object* cell : ui->sortingCategoryGrid->object().Children())
            if (!cell->IsDoomed()) cells.push_back(cell);
        return *cells[size_t(i)];
    }
    Object& Words(int cell) { return Cell(cell).GetBelow<UIWordCloud>(true)->object(); }
    // The base class is named because the function above hides its namesake there.
    std::vector<std::string> In(int cell) { return TalkTest::Words(Words(cell)); }
    /// For the taps, which count from the middle of the first screen.
    Vec2 MiddleOf(const Object& object) {
        // A narrower window has its middle further left: at a width of 960 the shift is (960 -
        // 1280) / 2 = -160, at 1280 it is 0. The height isn't corrected, so this holds for windows
        // 720 high.
        return root.ToLocal(object.GetBelow<Widget>()->WorldCenter()).XY() +
               Vec2{float(Screen::Instance().Width() - 1280) / 2, 0};
    }
    void Drag(Object& from, const std::string& word, Vec2 to) {
        const Vec2 begin = MiddleOf(Word(from, word));
        // A short move upwards picks the word up before the finger goes to its goal in one step.
        Press(begin);
        Move(begin + Vec2{0, 30});
        Move(to);
        Release(to);
        app.Run(0.1);
    }
    // Takes the word from the pool, so one that already lies in a box can't be moved with this.
    void Sort(const std::string& word, int cell) { Drag(Pool(), word, MiddleOf(Cell(cell))); }
};

TEST_F(SortingTest, AKeyTakesAWordRoundAllPlaces) {
    Show(Animals());
    Object& cat = Word(Pool(), "cat");
    // From the pool the key leads to the first box, then the second, back to the pool and round
    // again.
    for (const Object* place : {&Words(0), &Words(1), &Pool(), &Words(0)}) {
        cat.Get<WordDragDrop>()->OnKey(Key::Enter);
        app.Run(0.1);
        EXPECT_EQ(cat.Parent(), place);
    }
}

TEST_F(SortingTest, AKeyThatIsHeldTakesAWordOnce) {
    Show(Animals());
    Object& cat = Word(Pool(), "cat");
    // Keys go to what is selected, so the word has to be in focus first.
    TouchEvents::Instance().Select(&cat);
    // Checked after each press, not just at the end: if a held key counted again, the word would
    // pass the second box and the pool and be back in the first one after four.
    for (int i = 0; i < 4; ++i) {
        Input::Instance().FeedKey(Key::Enter, true);
        app.Run(0.1);
        EXPECT_EQ(cat.Parent(), &Words(0));
    }
}

TEST_F(SortingTest, WordsAreDraggedToTheirPlace) {
    Show(Animals());
    EXPECT_THAT(TalkTest::Words(Pool()), UnorderedElementsAre("cat", "dog", "bread", "car"));
    // Two categories share the width, so the distractors take up no column. The tolerance of 1
    // leaves room for rounding.
    const float width = ui->sortingCategoryGrid->cellWidth;
    EXPECT_NEAR(width, float(ui->sortingCategoryGrid->Get<Widget>()->Width()) / 2, 1);
    Sort("cat", 0);
    Sort("dog", 0);
    Sort("bread", 1);
    EXPECT_THAT(In(0), UnorderedElementsAre("cat", "dog"));
    Tap(ui->sortingSubmitButton);
    // "car" still lies in the pool. A distractor belongs there, so the answer is right.
    EXPECT_THAT(TakeEvents(), ElementsAre("begin", "-1"));
    // After a right answer nothing is kept that would have to be laid out again.
    EXPECT_TRUE((globals.Get<Dictionary<std::string, std::string>>("adventure.correctlySortedWords")->empty()));
}

TEST_F(SortingTest, ManyWordsShrinkSoThatAllHaveRoom) {
    const auto record = Animals();
    record->question = Say("I am buying so many things for my new flat now. What do I put where?");
    // Six distractors and the three words with a place make nine, too many for the pool at full
    // size.
    record->incorrectAnswers = Say({"sandwich", "blanket", "Monday", "umbrella", "station", "breakfast"});
    Show(record);
    // The first corner is a lower one, so a word is inside as long as its own isn't below that of
    // the room.
    const auto bottom = [](const Object& object) { return object.Get<Widget>()->Corners()[0].y; };
    const Object& room = *Pool().Parent()->Parent();
    const auto areInside = [&] {
        return std::ranges::all_of(Pool().Children(), [&](Object* word) { return bottom(*word) >= bottom(room); });
    };
    EXPECT_LT(Pool().LocalScale().x, 1);
    EXPECT_TRUE(areInside());
    // A word is as large as the others, wherever it lies.
    Sort("cat", 0);
    // The word keeps a scale of one, and its cloud carries the shrinking. As box and pool have the
    // same scale, a word doesn't change its size on the way.
    EXPECT_EQ(Word(Words(0), "cat").LocalScale(), Vec3::One());
    EXPECT_EQ(Words(0).LocalScale(), Pool().LocalScale());
    EXPECT_TRUE(areInside());
}

TEST_F(SortingTest, AllThatBelongsInABoxIsSeenThereAndNothingElseMoves) {
    const auto record = std::make_shared<Params>();
    record->mode = Mode::SORTING;
    record->question = Say("I'm buying things for my own flat now. What goes where?");
    const std::pair<const char*, std::array<const char*, 3>> groups[] = {
        {"Bedroom", {"bed", "pillow", "blanket"}}, {"Kitchen", {"cup", "fridge", "spoon"}},
        {"Bathroom", {"soap", "towel", "shower"}}};
    for (const auto& [title, words] : groups)
        for (const char* word : words) {
            record->sortingAnswers[title].push_back(Say(word));
            record->correctAnswers.push_back(Say(word));
        }
    // The key is there but empty, so all nine words have a box.
    record->sortingAnswers["distractors"] = {};
    for (const int width : {1280, 960}) {
        Screen::Instance().Resize(width, 720);
        Show(record);
        // Holds the words that are still in the pool, by their text. The sorted ones drop out of
        // the comparison, and the others are held against their places in the full pool.
        const auto places = [&] {
            std::map<std::string, Vec3> all;
            for (const Object* word : Pool().Children())
                all[word->GetBelow<Label>(true)->Text()] = word->Get<Widget>()->WorldCenter();
            return all;
        };
        const auto before = places();
        const float scale = Pool().LocalScale().x;
        for (int cell = 0; cell < 3; ++cell)
            for (const char* word : groups[cell].second) {
                // After each of the nine moves, the rest of the pool must lie where it was.
                Sort(word, cell);
                for (const auto& [text, place] : places())
                    EXPECT_LT(Distance(place, before.at(text)), 0.001f) << text << " after " << word;
            }
        // The room that the sorted words leave isn't used to enlarge the others, which would shift
        // them.
        EXPECT_EQ(Pool().LocalScale().x, scale);
        for (int cell = 0; cell < 3; ++cell) {
            ASSERT_EQ(In(cell).size(), 3u) << cell << " at " << width;
            for (const Object* word : Words(cell).Children())
                EXPECT_GE(word->Get<Widget>()->Corners()[0].y, Cell(cell).Get<Widget>()->Corners()[0].y) << width;
        }
        // The shifted middle is needed here, as the plain Tap doesn't allow for the window of 960.
        ViewsTest::Tap(MiddleOf(ui->sortingClearButton->object()));
        app.Run(0.1);
        // All nine are back in the pool at their first places, so clearing restores the layout and
        // not just the list.
        for (const auto& [text, place] : places()) EXPECT_LT(Distance(place, before.at(text)), 0.001f) << text;
    }
}

TEST_F(SortingTest, ABoxHasRoomForWrongWordsToo) {
    const auto record = std::make_shared<Params>();
    record->mode = Mode::SORTING;
    record->question = Say("My menu fell on the floor. What goes where?");
    record->sortingAnswers["Drinks"] = Say({"coffee", "water", "tea", "juice"});
    record->sortingAnswers["Food"] = Say({"apple", "sandwich", "cake"});
    record->sortingAnswers["distractors"] = Say({"bus", "Monday"});
    record->correctAnswers = Say({"coffee", "water", "tea", "juice", "apple", "sandwich", "cake"});
    record->incorrectAnswers = Say({"bus", "Monday"});
    // At this width the taps are shifted by (1152 - 1280) / 2 = -64.
    Screen::Instance().Resize(1152, 720);
    Show(record);
    // The one word that is never sorted. It is the measure of whether the pool keeps still while
    // the other eight leave it.
    const Object& tea = Word(Pool(), "tea");
    const Vec3 place = tea.Get<Widget>()->WorldCenter();
    size_t sorted = 0;
    // Eight words go into the box for food, though just three belong there. None may stick out
    // below, whatever the learner chooses.
    for (const char* word : {"apple", "sandwich", "cake", "juice", "Monday", "coffee", "water", "bus"}) {
        Sort(word, 1);
        ASSERT_EQ(In(1).size(), ++sorted);
        for (const Object* laid : Words(1).Children())
            EXPECT_GE(laid->Get<Widget>()->Corners()[0].y, Cell(1).Get<Widget>()->Corners()[0].y) << word;
        EXPECT_LT(Distance(tea.Get<Widget>()->WorldCenter(), place), 0.001f) << "who sorts on finds it, after " << word;
    }
}

TEST_F(SortingTest, TheCoursesLanguageTakesTheQuestionsPlaceAndNoRoomFromTheWords) {
    const auto record = Animals();
    record->question = Say("What goes where?", "¿Qué va en cada sitio? Puede que alguna palabra no tenga sitio.");
    Show(record);
    // The bubble is two levels above the label and holds the lines as well as the button that
    // translates them.
    const Object& bubble = *ui->questionLabel->object().Parent()->Parent();
    const auto read = [&] { return bubble.Child("Lines")->GetBelow<Label>()->Text(); };
    const int height = bubble.Get<Widget>()->Height();
    EXPECT_EQ(read(), record->question->text_L1[0]);
    // The first tap turns to the course's language and the second back. The texts differ much in
    // length, yet the height must stay, since a growing bubble would take room from the words
    // below.
    for (const bool isTurned : {true, false}) {
        Tap(*bubble.Child("Translate"));
        app.Run(0.1);
        EXPECT_EQ(read(), isTurned ? "What goes where?" : record->question->text_L1[0]);
        EXPECT_EQ(bubble.Get<Widget>()->Height(), height);
    }
}

TEST_F(SortingTest, WhatWasRightStaysInItsPlace) {
    Show(Animals());
    Sort("cat", 0);
    Sort("bread", 1);
    // One wrong word in a box, and "dog" stays in the pool. So the answer is wrong in two ways,
    // and just one of them concerns a box.
    Sort("car", 1);
    onAnswer = [&] {
        const auto wrong =
            globals.Get<Dictionary<std::string, List<std::string>>>("adventure.incorrectlySortedWords");
        // The boxes with wrong words are listed, not the words left lying. So "food" is the single
        // entry, with "car" in it.
        EXPECT_EQ(wrong->size(), 1u);
        EXPECT_THAT((*wrong)["food"], ElementsAre("car"));
    };
    Tap(ui->sortingSubmitButton);
    EXPECT_THAT(TakeEvents(), ElementsAre("0"));
    Show(Animals());
    // The two right words are laid out again, while "car" has gone back to the pool to join "dog".
    EXPECT_THAT(In(0), ElementsAre("cat"));
    EXPECT_THAT(In(1), ElementsAre("bread"));
    EXPECT_THAT(TalkTest::Words(Pool()), UnorderedElementsAre("dog", "car"));
    // Clearing takes out the kept words as well, so the learner can begin anew.
    Tap(ui->sortingClearButton);
    EXPECT_EQ(TalkTest::Words(Pool()).size(), 4u);
    EXPECT_THAT(In(0), IsEmpty());
}

TEST_F(SortingTest, AWordInTheHandIsNotSorted) {
    Show(Animals());
    Sort("cat", 0);
    Sort("bread", 1);
    // Raw touches count from a corner of the window and not from its middle, hence half of 1280 by
    // 720 on top.
    const Vec2 dog = MiddleOf(Word(Pool(), "dog")) + Vec2{640, 360};
    // Beginning and moving come in frames of their own, so the word is picked up and held while
    // the button is tapped.
    Input::Instance().FeedTouch({1, Touch::Phase::Began, dog});
    app.Step(0.02);
    Input::Instance().FeedTouch({1, Touch::Phase::Moved, dog + Vec2{0, 60}});
    app.Step(0.02);
    Tap(ui->sortingSubmitButton);
    // Two words lie in the right boxes, and the third is still in the air. That leaves the sorting
    // incomplete.
    EXPECT_THAT(TakeEvents(), ElementsAre("0"));
}

TEST_F(SortingTest, AWordInTheHandGoesWithItsQuestion) {
    Show(Animals());
    const Vec2 dog = MiddleOf(Word(Pool(), "dog"));
    Press(dog);
    Move(dog + Vec2{0, 60});
    // The goal ends in mid-drag and the very same question is shown again. The finger's further
    // way must not drop a word in the box, and "dog" must be back in the pool, once.
    dispatcher.Dispatch(AdvEvent::GOAL_DISENGAGED);
    Show(Animals());
    Move(MiddleOf(Cell(0)));
    Release(MiddleOf(Cell(0)));
    app.Run(0.1);
    EXPECT_THAT(In(0), IsEmpty());
    EXPECT_THAT(TalkTest::Words(Pool()), UnorderedElementsAre("cat", "dog", "bread", "car"));
}

TEST_F(SortingTest, AQuestionWithoutDistractorsHasOnlyItsCategories) {
    const auto record = Animals();
    record->sortingAnswers["distractors"] = {};
    record->incorrectAnswers = {};
    Show(record);
    // The second cell is the last category, with none for the empty distractors.
    EXPECT_EQ(Cell(1).GetBelow<Label>()->Text(), "food");
    Tap(ui->sortingSubmitButton);
    EXPECT_THAT(TakeEvents(), IsEmpty()) << "nothing is sorted yet";
    EXPECT_FALSE(ui->sortingClearButton->IsEnabled());
    Sort("cat", 0);
    app.Step();
    EXPECT_TRUE(ui->sortingClearButton->IsEnabled());
    // One sorted word of three is enough to submit; the answer is then simply wrong.
    Tap(ui->sortingSubmitButton);
    EXPECT_THAT(TakeEvents(), ElementsAre("0"));
}

TEST_F(SortingTest, ATapTurnsAWordIntoTheLearnersLanguage) {
    const auto record = Animals();
    // The tiles take their translation from the words in the list of right answers, so it is set
    // there and not in the categories.
    record->correctAnswers.front()->text_L1.fill("gato");
    Show(record);
    Object& cat = Word(Pool(), "cat");
    Tap(cat);
    // A tap hides one child and shows the other, so the word's own text stays in the tile.
    EXPECT_FALSE(cat.Child("Text")->IsActive());
    EXPECT_EQ(cat.Child("Translation")->Get<Label>()->Text(), "gato");
    // If the tap had left the word in focus, this key would send it to the first box.
    Input::Instance().FeedKey(Key::Enter, true);
    app.Run(0.1);
    EXPECT_EQ(cat.Parent(), &Pool()) << "the tap was no choice";
    Sort("cat", 0);
    // The word is found by its hidden text, and it moved with the translation still showing. That
    // is why the next tap brings the text back.
    EXPECT_THAT(In(0), ElementsAre("cat")) << "it is still the same word";
    Tap(cat);
    EXPECT_TRUE(cat.Child("Text")->IsActive());
}

TEST_F(SortingTest, AWordOfTheLearnersLanguageIsNotBroken) {
    const auto record = Animals();
    record->correctAnswers.back()->text_L1.fill("コーヒー");
    Show(record);
    Object& bread = Word(Pool(), "bread");
    Tap(bread);
    // The processed text has no line break in it, although this script may be broken between any
    // two letters.
    EXPECT_EQ(bread.Child("Translation")->Get<Label>()->ProcessedText(), "コーヒー");
}

TEST_F(SortingTest, AWordWithALongTranslationStaysReadableWhereverItLies) {
    const auto record = std::make_shared<Params>();
    record->mode = Mode::SORTING;
    record->question = Say("What goes where?");
    for (const auto& [title, word] : {std::pair("Bedroom", "bed"), {"Kitchen", "cup"}, {"Bathroom", "towel"}}) {
        record->sortingAnswers[title] = Say({word});
        record->correctAnswers.push_back(record->sortingAnswers[title].front());
    }
    record->correctAnswers.back()->text_L1.fill("serviette de toilette");
    record->sortingAnswers["distractors"] = {};
    Show(record);
    Sort("towel", 2);
    // A wrong box for "bed" makes the answer wrong, so the question comes back with "towel"
    // already in its box.
    Sort("bed", 1);
    Tap(ui->sortingSubmitButton);
    Show(record);
    Object& towel = Word(Words(2), "towel");
    // From wide to narrow and back, so that nothing from the narrow layout remains.
    for (const int width : {1280, 960, 1280}) {
        Screen::Instance().Resize(width, 720);
        app.Run(0.1);
        // The long translation must not make the word itself smaller, in whichever window.
        EXPECT_EQ(towel.GetBelow<Label>()->Layout().size, 32) << width;
        EXPECT_EQ(towel.GetBelow<Label>()->ProcessedText(), "towel") << width;
        towel.Get<TagTranslation>()->OnClick();
        app.Run(0.1);
        // The translation is much longer than the word and still has to be shown whole in the box.
        EXPECT_FALSE(towel.GetBelow<Label>()->Layout().isCut) << width;
        // Turns the word back, so the next width starts with it again.
        towel.Get<TagTranslation>()->OnClick();
    }
}

TEST_F(SortingTest, ATranslationOfTwoArabicWordsIsShownWhole) {
    const auto record = Animals();
    record->correctAnswers.front()->text_L1.fill("حوض استحمام");
    Show(record);
    Object& cat = Word(Pool(), "cat");
    Tap(cat);
    app.Run(0.1);
    // The translation has a space in it and may take a second line, but nothing of it may be cut
    // off.
    EXPECT_FALSE(cat.GetBelow<Label>()->Layout().isCut);
}

/// Nine words in a window that shows four of them.
class UprightSortingTest : public SortingTest {
public:
    UprightSortingTest() {
        // The window is turned before the question is shown, so the page lays itself out upright
        // from the start.
        Screen::Instance().Resize(640, 1100);
        const auto record = std::make_shared<Params>();
        record->mode = Mode::SORTING;
        record->question = Say("I have my own flat now. What goes where?");
        for (const auto& [title, words] :
             {std::pair("Bedroom", Say({"bed", "pillow", "blanket"})), {"Kitchen", Say({"cup", "fridge", "spoon"})},
              {"Bathroom", Say({"soap", "towel", "shower"})}}) {
            record->sortingAnswers[title] = words;
            // Here the same objects stand in the category and in the list of right answers.
            record->correctAnswers.insert(record->correctAnswers.end(), words.begin(), words.end());
        }
        record->sortingAnswers["distractors"] = {};
        Show(record);
    }
    /// Where the test's fingers count from the middle of a screen of 1280 by 720.
    Vec2 At(const Object& object) {
        // Half of 640 by 1100 is 320 by 550, and half of 1280 by 720 is 640 by 360. The difference
        // of -320 and 190 moves the point from one middle to the other.
        return root.ToLocal(object.Get<Widget>()->WorldCenter()).XY() + Vec2{320 - 640, 550 - 360};
    }
    // Needs at least one point. The first move stays on the spot, the release is at the last
    // point, and a whole second follows so that a scrolled list comes to rest.
    void Finger(std::initializer_list<Vec2> way) {
        Press(*way.begin());
        for (const Vec2 point : way) Move(point);
        Release(*std::prev(way.end()));
        app.Run(1);
    }
    const ScrollView& List() { return *Pool().GetAbove<ScrollView>(); }
};

TEST_F(UprightSortingTest, WordsAreAsLargeAsAnswersAndTheNextOnesCloseUp) {
    EXPECT_GT(Pool().LocalScale().x, 0.97f);
    // The words don't shrink to fit as they do in a wide window; the list scrolls instead.
    EXPECT_FALSE(List().Fits());
    for (int i = 0; i < 9; ++i) {
        // The leftmost word is in sight. When it leaves, the others close up, so the next round
        // finds one there again.
        const Object& first = **std::ranges::min_element(
            Pool().Children(), {}, [](const Object* word) { return word->Get<Widget>()->WorldCenter().x; });
        Finger({At(first), At(Cell(i % 3))});
        // The words go to the three boxes in turn, whether or not they belong there: after i = 0
        // to 2 a box has one, after 3 to 5 two, and at the end three.
        EXPECT_EQ(In(i % 3).size(), size_t(i / 3 + 1));
    }
    EXPECT_THAT(TalkTest::Words(Pool()), IsEmpty());
    EXPECT_EQ(Words(0).LocalScale(), Pool().LocalScale());
}

TEST_F(UprightSortingTest, ADragAlongTheWordsMovesThemUntilItLeavesTheList) {
    // The word closest to the middle of the visible part, so that there is room to drag to either
    // side.
    const auto middleOne = [&] {
        const float middle = Pool().GetAbove<DropContainer>()->Get<Widget>()->WorldCenter().x;
        return *std::ranges::min_element(Pool().Children(), {}, [&](const Object* word) {
            return std::abs(word->Get<Widget>()->WorldCenter().x - middle);
        });
    };
    const Object* word = middleOne();
    const Vec2 from = At(*word);
    // The way is 150 to the side and just 10 down, so the finger never leaves the list. The list
    // scrolls and the word stays in the pool.
    Finger({from, from - Vec2{60, 0}, from - Vec2{150, 10}});
    EXPECT_LT(List().Offset().x, -100);
    EXPECT_EQ(word->Parent(), &Pool());
    // Chosen again, since the list has moved and the first word may be out of sight.
    word = middleOne();
    const Vec2 now = At(*word);
    // It starts sideways like a scroll, then leaves the list upwards. From there on the finger
    // carries the word, and the drop in the last box counts.
    Finger({now, now + Vec2{40, 0}, now + Vec2{80, 100}, At(Cell(2))});
    EXPECT_EQ(word->Parent(), &Words(2));
}

TEST_F(UprightSortingTest, AWordThatAKeyTakesElsewhereIsSeenThere) {
    // A copy, because each key takes a word out of the list that would otherwise be walked
    // through.
    const std::vector<Object*> words(Pool().Children().begin(), Pool().Children().end());
    for (Object* word : words) {
        word->Get<WordDragDrop>()->OnKey(Key::Enter);
        // The box scrolls to its new word over some frames, so its place is judged after a second.
        app.Run(1);
        ASSERT_EQ(word->Parent(), &Words(0));
        EXPECT_TRUE(word->GetAbove<Panel>()->Shows(word->Get<Widget>()->WorldCenter())) << word->GetBelow<Label>()->Text();
    }
    // Nine words are more than the box can show, so the checks above did need the scrolling.
    EXPECT_FALSE(Words(0).GetAbove<ScrollView>()->Fits());
    // So is the one in focus, however the window is turned.
    TouchEvents::Instance().Select(words.back());
    for (const auto& [width, height] : {std::pair(1280, 720), {640, 1100}}) {
        Screen::Instance().Resize(width, height);
        app.Run(1);
        EXPECT_TRUE(words.back()->GetAbove<Panel>()->Shows(words.back()->Get<Widget>()->WorldCenter())) << width;
    }
}

TEST_F(UprightSortingTest, AWideWindowHasItsColumnsAgain) {
    Screen::Instance().Resize(1280, 720);
    app.Run(0.2);
    EXPECT_TRUE(List().Fits());
    // The first and the last box stand side by side again, not one below the other.
    EXPECT_EQ(Cell(0).Get<Widget>()->WorldCenter().y, Cell(2).Get<Widget>()->WorldCenter().y);
    for (const Object* word : Pool().Children())
        EXPECT_TRUE(Pool().GetAbove<Panel>()->LocalRect().Contains(
            Pool().GetAbove<Panel>()->object().ToLocal(word->Get<Widget>()->WorldCenter()).XY()));
}

TEST_F(UprightSortingTest, SortedWordsAreInSightHoweverOftenTheWindowIsTurned) {
    for (int i = 0; i < 3; ++i) {
        const Object& first = **std::ranges::min_element(
            Pool().Children(), {}, [](const Object* word) { return word->Get<Widget>()->WorldCenter().x; });
        Finger({At(first), At(Cell(0))});
    }
    // The panel around the words is what shifts when the box is scrolled.
    Object &words = Words(0), &list = words.GetAbove<Panel>()->object();
    for (const auto& [width, height] : {std::pair(1280, 720), {420, 860}, {960, 720}, {640, 1100}}) {
        Screen::Instance().Resize(width, height);
        app.Run(0.5);
        // Measured in the space of the panel's parent, so that a shift of the panel itself shows
        // up in the numbers.
        const auto places = [&] {
            std::vector<float> all;
            for (const Object* word : words.Children())
                all.push_back(list.Parent()->ToLocal(word->Get<Widget>()->WorldCenter()).x);
            return all;
        };
        const auto shown = places();
        // In a wide window the shift to the side is undone by hand and the words are laid out
        // afresh. If that changes their places, the turn had left an old shift behind.
        if (width > height) list.SetLocalPosition({0, list.LocalPosition().y, 0});
        words.Get<UIWordCloud>()->Reposition();
        EXPECT_THAT(shown, testing::Pointwise(testing::FloatNear(0.1f), places())) << width;
    }
}

// Rating

class RatingTest : public TalkTest {
public:
    void Ask() {
        const auto record = std::make_shared<Params>();
        record->mode = Mode::FEEDBACK;
        record->question = Say("Did you like it?");
        // The question stands in as its own right answer, as a rating has none.
        record->correctAnswers = {record->question};
        Show(record);
    }
    void Touch(float along) {
        const Rect bar = ui->ratingSlider->Get<Widget>()->LocalRect();
        // The part of the way along the bar: 0 is its left end and 1 its right one, at half its
        // height.
        const Vec3 at = ui->ratingSlider->object().ToWorld({bar.x + along * bar.width, bar.Center().y, 0});
        ViewsTest::Tap(root.ToLocal(at).XY());
    }
};

TEST_F(RatingTest, ATouchGivesItsStar) {
    // The part is multiplied by five and rounded up: 0.25 gives 1.25 and so 2 stars, 0.5 gives 2.5
    // and so 3, and 0.9999 stays at 5.
    for (const auto& [along, rating] :
         {std::pair{0.05f, 1}, {0.25f, 2}, {0.5f, 3}, {0.7f, 4}, {0.9f, 5}, {0.9999f, 5}}) {
        Ask();
        Touch(along);
        EXPECT_THAT(TakeEvents(), ElementsAre(std::to_string(rating))) << along;
        // The slider moves to the full star, so a touch at 0.5 leaves it at 0.6.
        EXPECT_NEAR(ui->ratingSlider->Value(), float(rating) / 5, 0.001f);
    }
    Ask();
    // The very end gives 5 and not a sixth star.
    ui->ratingSlider->SetValue(1);
    EXPECT_THAT(TakeEvents(), ElementsAre("5"));
}

TEST_F(RatingTest, EachQuestionTakesOneRating) {
    for (int i = 0; i < 2; ++i) {
        Ask();
        onAnswer = [&] { EXPECT_TRUE(globals.Get<bool>("runtime.rating.sent")); };
        // Three inputs follow one another, and the first one wins: 0.5 gives 3. The later touch
        // and the button must stay silent until the next question.
        Touch(0.5f);
        Touch(0.9f);
        Tap(ui->ratingNAButton);
        EXPECT_THAT(TakeEvents(), ElementsAre("3"));
    }
    Ask();
    // The button answers with 0, which no star gives, and it closes the question just as a touch
    // does.
    Tap(ui->ratingNAButton);
    Touch(0.5f);
    EXPECT_THAT(TakeEvents(), ElementsAre("0"));
}

TEST_F(RatingTest, ARatingMayBringTheNextQuestion) {
    Ask();
    onAnswer = [&] {
        onAnswer = nullptr;
        Ask();
    };
    // The answer is dispatched while the value is being set, so the next question is shown before
    // this call returns. Whatever the slider still did for the old rating would fall on the new
    // one.
    ui->ratingSlider->SetValue(0.5f);
    EXPECT_THAT(TakeEvents(), ElementsAre("3"));
    EXPECT_EQ(ui->ratingSlider->Value(), 0) << "nobody has touched the new one";
}

// Where words lie

class WordCloudTest : public TalkTest {
public:
    WordCloudTest() {
        // With a padding of 5 on all sides, a word of 100 by 40 takes up 110 by 50. Two fit in a
        // row of 250, and a third would need 330.
        cloud.Get<Widget>()->SetSize(250, 100);
        words.padding = {5, 5};
    }
    void Add(std::initializer_list<int> widths) {
        for (const int width : widths) Make("word", &cloud).SetSize(width, 40);
        // The layout is asked for here directly, so the places can be read without running a
        // frame.
        words.Reposition();
    }
    /// The left edge and the upper one of each word.
    std::vector<std::pair<float, float>> Places() {
        std::vector<std::pair<float, float>> places;
        for (const Object* word : cloud.Children()) {
            // The rectangle's edges are added to the position, so the result doesn't depend on
            // where in the word its own origin lies.
            const Rect rect = word->Get<Widget>()->LocalRect();
            places.emplace_back(word->LocalPosition().x + rect.x, word->LocalPosition().y + rect.Top());
        }
        return places;
    }
    // Declared before the component that is added to it, because members are made in this order.
    Object& cloud = Make("cloud").object();
    UIWordCloud& words = cloud.Add<UIWordCloud>();
};

TEST_F(WordCloudTest, WordsFlowInCenteredRows) {
    Add({100, 100, 100});
    // The two in the first row leave 30 free, 15 on each side, so they start at 15 + 5 = 20 and
    // 130. The third has (250 - 110) / 2 + 5 = 75, one row of 50 lower.
    EXPECT_THAT(Places(), ElementsAre(std::pair(20.f, -5.f), std::pair(130.f, -5.f), std::pair(75.f, -55.f)));
    words.centerCloudChildren = false;
    words.Reposition();
    // Without centering the rows start at the padding, and the next word follows 110 further on.
    EXPECT_THAT(Places(), ElementsAre(std::pair(5.f, -5.f), std::pair(115.f, -5.f), std::pair(5.f, -55.f)));
    // Its place is the right upper corner then.
    words.mirrored = true;
    words.Reposition();
    // The rows now end at the right edge, but within a row the words still run from left to right:
    // -220 + 5 = -215 and then -105.
    EXPECT_THAT(Places(), ElementsAre(std::pair(-215.f, -5.f), std::pair(-105.f, -5.f), std::pair(-105.f, -55.f)));
    // As a list, the first word stands at the right edge and the next one to its left, so the
    // order itself is mirrored.
    words.isList = true;
    words.Reposition();
    EXPECT_THAT(Places(), ElementsAre(std::pair(-105.f, -5.f), std::pair(-215.f, -5.f), std::pair(-105.f, -55.f)));
}

TEST_F(WordCloudTest, AWordWiderThanTheCloudStandsInARowOfItsOwn) {
    words.centerCloudChildren = false;
    Add({300});
    // The row is broken before a word that doesn't fit, even when nothing stands in it yet. So the
    // word starts at the second row's height, -55, and sticks out to the right.
    EXPECT_THAT(Places(), ElementsAre(std::pair(5.f, -55.f)));
}

TEST_F(WordCloudTest, ATileShrinksToItsCloud) {
    Widget& tile = Make("tile", &cloud);
    Label& label = Make<Label>("text", &tile.object());
    label.SetText("extraordinarily long words");
    label.SetSize(360, 100);
    With<WordScrambleElementAutoResize>(tile.object(), [&](auto& resize) { resize.myLabel = label; });
    app.Run(0.1);
    // The cloud's width is the limit for the tile. The label gives way by as much and keeps 250 -
    // 210 = 40 for the rest of the tile.
    EXPECT_EQ(tile.Width(), 250);
    EXPECT_EQ(label.Width(), 210) << "what stands beside the text stays";
    // The label is narrower than its text needs, so it is set to shrink the text and not to cut
    // it.
    EXPECT_EQ(label.Overflow(), TextOverflow::Shrink);
}

TEST_F(WordCloudTest, WidgetsThatLieOverAnotherGetOneHeight) {
    Widget& watched = Make("watched");
    Object& row = Make("row").object();
    Widget& button = Make("button", &row);
    With<WordScrambleOverlapCheck>(row, [&](auto& check) { check.overWidget = watched.object(); });
    // The check has no loop of its own in this test; laying out the cloud is what sets it off for
    // this object.
    words.boundsCheckObject = row;
    row.SetLocalPosition({0, 300, 0});
    words.Reposition();
    // At 300 the row lies clear of the watched widget, so the button has its full height.
    EXPECT_EQ(button.Height(), 100);
    row.SetLocalPosition({0, 50, 0});
    words.Reposition();
    // At 50 the two overlap, and the button in the row becomes lower.
    EXPECT_EQ(button.Height(), 90);
}

TEST_F(WordCloudTest, AWordInAListIsPickedUpAcrossItsWay) {
    Object& list = Make("list").object();
    list.Add<Panel>();
    ScrollView& scroll = list.Add<ScrollView>();
    // A move along the list scrolls it, so picking a word up is tied to the other direction:
    // sideways in a vertical list, up or down in a horizontal one.
    for (const auto& [movement, expected] : {std::pair{Scrolling::Vertical, DragItem::Restriction::Horizontal},
                                             {Scrolling::Horizontal, DragItem::Restriction::Vertical}}) {
        scroll.movement = movement;
        Object& word = Make("word", &list).object();
        WordDragDrop& drag = word.Add<WordDragDrop>();
        DragScroll& part = word.Add<DragScroll>();
        drag.StartDragging();
        // While the word is carried, its scrolling part is off. Otherwise the list would move
        // under the finger together with the word.
        EXPECT_FALSE(part.IsEnabled());
        drag.OnDragEnd();
        // The end of the drag must switch it on again, or the list couldn't be scrolled by this
        // word any more.
        EXPECT_TRUE(part.IsEnabled());
        EXPECT_EQ(drag.restriction, expected);
    }
}

}  // namespace
