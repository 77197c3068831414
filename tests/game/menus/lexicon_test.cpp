/*
 * Drives the lexicon's letter strip, word list and word page through its methods, console commands
 * and global values, then reads the scene's objects back. A test writes sheet cells under
 * sheet.lexicon, has them taken up by Setup or LanguageEvent::APPLIED where words or their
 * language change, and picks a letter or word. The active letter, the active word and the choice
 * of language are shared global values, so a step starts from what the one before it left. The
 * scene needs time to catch up, so many checks let the app run first; those without a run expect
 * the change at once.
 */
#include "game/menus/lexicon/lexicon.h"

#include "engine/audio/audio_source.h"
#include "engine/widgets/layout/scroll_view.h"
#include "game/content/language_service.h"
#include "game/core/events/dispatcher.h"
#include "game/core/store/string_table.h"
#include "game/learning/activities/progress.h"
#include "game/menus/lexicon/lexicon_widgets.h"
#include "game/menus/words/own_word.h"
#include "tests/game/menus/menus_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Starts with the sample course loaded, the lexicon set up and the scene of the menus open, so a
// test can ask for its parts straight away.
class LexiconTest : public MenusTest {
public:
    LexiconTest() {
        LoadCourse();
        lexicon.Setup();
        Open();
    }
    // Runs the app for a moment before it looks, so that a list changed just before is built anew.
    // The names come in the order of the children, which lets a test check sorting as well as
    // presence.
    std::vector<std::string> NamesBelow(const std::string& path) {
        app.Run(0.1);
        std::vector<std::string> names;
        for (const Object* child : Part("Lexicon", path).Children()) names.push_back(child->Name());
        return names;
    }
    std::vector<std::string> Words() { return NamesBelow("Words/View/Words"); }
    std::vector<std::string> Parts() { return NamesBelow("Info/Parts/View/Table"); }
    std::string Active(std::string_view key) { return globals.Get<std::string>(key); }
    // The cell is written before the word is made active, so that the page for apple is built from
    // the new text.
    void SetCell(const std::string& column, const std::string& text) {
        globals.Set("sheet.lexicon.apple." + column, text);
        globals.Set(Lexicon::ACTIVE_WORD, "apple");
    }

    Lexicon& lexicon = Lexicon::Instance();
};

// Needs no course or scene. The letter comes back small and without its accent (Élan gives e),
// leading signs are skipped ('tis gives t), a digit in front gives #, and a Korean syllable gives
// its first consonant. A word of nothing but signs has no letter to find and gives its first sign.
TEST_F(GameTest, AWordIsFoundUnderItsFirstLetter) {
    for (const auto& [word, letter] :
         {std::pair{"apple", "a"}, {"Apple", "a"}, {"Élan", "e"}, {"'tis", "t"}, {"7 o'clock", "#"}, {"한국", "ㅎ"}, {"...", "."}})
        EXPECT_EQ(Lexicon::GetFirstNonSymbolCharacter(word), letter) << word;
}

// The first opening chooses the letter and word by itself. A later one must keep the letter chosen
// meanwhile, so B has to survive closing and opening.
TEST_F(LexiconTest, ItOpensAtTheFirstWordAndStaysWhereItWas) {
    lexicon.Show(true);
    EXPECT_EQ(Active(Lexicon::ACTIVE_LETTER), "A");
    EXPECT_EQ(Active(Lexicon::ACTIVE_WORD), "apple");
    EXPECT_THAT(Words(), Contains("arrive"));
    globals.Set(Lexicon::ACTIVE_LETTER, "B");
    lexicon.Show(false);
    lexicon.Show(true);
    EXPECT_EQ(Active(Lexicon::ACTIVE_LETTER), "B");
    EXPECT_THAT(Words(), testing::Each(testing::StartsWith("b")));
    // The # stands first in this alphabet but isn't taken as the default, so the lexicon falls to
    // C.
    globals.Set(Lexicon::ALPHABET, Share(List<std::string>{"#", "C"}));
    lexicon.SetToDefaultLetterAndWord();
    EXPECT_EQ(Active(Lexicon::ACTIVE_LETTER), "C");
}

// The flag of OpenToWord decides whether the language of the tags counts. With it and the state
// nw, apple is looked up as manzana and lands under M; without it the same word lands under A.
TEST_F(LexiconTest, ItOpensAtAWordInTheLanguageOfTheTags) {
    globals.Set("sheet.lexicon.apple.nw", "manzana");
    lexicon.Setup();
    lexicon.OpenToWord("apple", false);
    EXPECT_EQ(Active(Lexicon::ACTIVE_LETTER), "A");
    globals.Set("runtime.touchtag.state", "nw");
    lexicon.OpenToWord("apple", true);
    EXPECT_EQ(Active(Lexicon::ACTIVE_LETTER), "M");
    EXPECT_THAT(Words(), Contains("manzana"));
    EXPECT_TRUE(menus.showLexiconMenu);
    // The letter stands at M by now, so A shows that an unknown word moves the lexicon to a letter
    // of its own choosing instead of leaving it where it was.
    lexicon.OpenToWord("no such word", false);
    EXPECT_EQ(Active(Lexicon::ACTIVE_LETTER), "A");
}

// Apple and abacate both begin with A, so the change of language doesn't change the active letter.
// A list that was rebuilt for a new letter alone would go on showing the English words.
TEST_F(LexiconTest, TheListFollowsTheLanguageAlsoUnderTheSameLetter) {
    globals.Set("sheet.lexicon.apple.nw", "abacate");
    globals.Set("sheet.lexicon.ask.nw", "Élan");
    lexicon.Setup();
    lexicon.OpenToWord("apple", false);
    EXPECT_THAT(Words(), Contains("arrive"));
    Command("change_lexicon_language");
    EXPECT_EQ(Active(Lexicon::ACTIVE_LETTER), "A");
    EXPECT_THAT(Words(), Contains("abacate"));
    EXPECT_THAT(Words(), testing::Not(Contains("apple")));
    // Takes away the warnings logged so far, so that the last check speaks of opening Élan alone.
    TakeLog(LogLevel::Warning);
    lexicon.OpenToWord("ask", false);
    EXPECT_EQ(Active(Lexicon::ACTIVE_LETTER), "É");
    EXPECT_THAT(Words(), Contains("Élan")) << "its letter in the index is the plain one";
    EXPECT_THAT(TakeLog(LogLevel::Warning), IsEmpty());
}

TEST_F(LexiconTest, WhoSpeaksTheCoursesLanguageHasOneList) {
    // Gives every word its English text as the native one, apart from apple, whose text the caller
    // chooses. One differing word is thus enough to make two languages of it.
    const auto speak = [&](const std::string& apple) {
        for (const std::string& id : *globals.Get<Set<std::string>>(Lexicon::KEYS))
            globals.Set("sheet.lexicon." + id + ".nw", id == "apple" ? apple : Lexicon::Cell(id, "w"));
        Dispatcher::Instance().Dispatch(LanguageEvent::APPLIED);
        app.Run(0.1);
    };
    speak("manzana");
    lexicon.Show(true);
    // Native words are switched on while there is still a difference. When the next call makes all
    // texts equal, the button has to go and this choice has to fall back to false, as nobody could
    // undo it by the button any more.
    lexicon.SetLexiconLanguage(true);
    app.Run(0.1);
    EXPECT_TRUE(Part("Lexicon", "Language").IsActive());
    speak("apple");
    EXPECT_FALSE(Part("Lexicon", "Language").IsActive());
    EXPECT_FALSE(globals.Get<bool>(Lexicon::USE_NATIVE));
}

// Meanings share one cell and are split at the bar, so one more in front adds one part. The word
// stays active throughout, so it is the event that has to bring the page up to date.
TEST_F(LexiconTest, TheOpenWordsPageFollowsTheLanguage) {
    lexicon.OpenToWord("apple", false);
    const size_t before = Parts().size();
    globals.Set("sheet.lexicon.apple.d", "manzana|" + Lexicon::Cell("apple", "d"));
    Dispatcher::Instance().Dispatch(LanguageEvent::APPLIED);
    EXPECT_EQ(Parts().size(), before + 1);
}

// Order depends on the reader's language and on the reading in the column nr, where there is one.
// Tree stays the open word through all three sets, so the active letter can be seen to follow it.
TEST_F(LexiconTest, WordsStandWhereTheirLanguageSortsThemAndFollowItsChange) {
    const auto speak = [&](std::vector<std::array<const char*, 3>> words) {
        // Empties the native text of every word first, or words of the set before would still
        // stand in the list.
        for (const std::string& id : *globals.Get<Set<std::string>>(Lexicon::KEYS))
            globals.Set("sheet.lexicon." + id + ".nw", "");
        for (const auto& [id, word, reading] : words) {
            globals.Set("sheet.lexicon." + std::string(id) + ".nw", word);
            globals.Set("sheet.lexicon." + std::string(id) + ".nr", reading);
        }
        Dispatcher::Instance().Dispatch(LanguageEvent::APPLIED);
    };
    lexicon.OpenToWord("tree", false);
    lexicon.SetLexiconLanguage(true);
    LanguageService::Instance().Init();
    globals.Set(Prefs::nativeLanguage, "Spanish");
    globals.Set(Lexicon::ACTIVE_LETTER, "M");
    speak({{"tree", "mañana", ""}, {"apple", "mapa", ""}, {"tomorrow", "mano", ""}});
    // In Spanish ñ is a letter of its own between n and o. Taken as a plain n it would put mañana
    // before mano, and by its character code it would come after mapa.
    EXPECT_THAT(Words(), ElementsAre("mano", "mañana", "mapa"));
    globals.Set(Prefs::nativeLanguage, "");
    globals.Set(Lexicon::ACTIVE_LETTER, "ㄴ");
    speak({{"tree", "나무", ""}, {"apple", "사과", ""}, {"tomorrow", "내일", ""}});
    EXPECT_THAT(Words(), ElementsAre("나무", "내일"));
    // Written with signs that don't say how they sound.
    speak({{"tree", "木", "き"}, {"yesterday", "昨日", "きのう"}, {"apple", "りんご", ""}, {"ticket", "切符", "きっぷ"}});
    // The readings decide here: き, きっぷ, きのう. The small っ sorts as つ, which comes before の, so 切符
    // stands before 昨日. The word りんご has no reading of its own, begins with り and belongs to
    // another letter.
    EXPECT_THAT(Words(), ElementsAre("木", "切符", "昨日"));
    EXPECT_EQ(Active(Lexicon::ACTIVE_LETTER), "き");
}

// Meanings and examples take turns for as long as both last, so three of one and two of the other
// end with a meaning. The cells ch and i are emptied first to keep their parts out of the count.
TEST_F(LexiconTest, AWordsPageHasWhatTheSheetHas) {
    SetCell("ch", "");
    SetCell("i", "");
    SetCell("d", "one|two|three");
    SetCell("ex", "first|second");
    EXPECT_THAT(Parts(), ElementsAre("Definition", "Example", "Definition", "Example", "Definition"));
    // Even with no meaning and no example left the page keeps one Definition.
    SetCell("d", "");
    SetCell("ex", "");
    EXPECT_THAT(Parts(), ElementsAre("Definition"));
    // This can't be read as JSON. The page must come up without a chart, and the last check of the
    // test wants no exception logged for it either.
    SetCell("ch", "?@?@");
    EXPECT_THAT(Parts(), ElementsAre("Definition"));
    SetCell("ch", R"([{"t": "x", "c": [{"r": ["a"]}]}, {"t": "y", "c": [{"t": "1", "r": []}, {"t": "1", "r": []}]}])");
    EXPECT_THAT(Parts(), ElementsAre("Definition", "Chart", "Forms")) << "two columns have one title";
    EXPECT_TRUE(TakeLog(LogLevel::Exception).empty());
}

// Three columns are more than one line of cards holds, so the third wraps. The check of the cells
// compares the lower edge of each label with that of its card, with y growing upwards.
TEST_F(LexiconTest, AChartsCellsStayOnTheirCards) {
    globals.Set("sheet.config.lexicon_use_empty_icon_chart.value", true);
    lexicon.Show(true);
    SetCell("ch", R"([{"t": "now", "c": [{"t": "one", "r": ["go", "go", "goes"]}, {"t": "all", "r": ["go"]},
                                         {"t": "past", "r": ["went", "-", "went", "went"]}]}])");
    app.Run(0.1);
    Object& columns = Part("Lexicon", "Info/Parts/View/Table/Chart/Columns");
    ASSERT_EQ(columns.Children().size(), 3u);
    std::vector<float> ends;
    for (const Object* card : columns.Children()) {
        const float bottom = card->Get<Widget>()->Corners()[0].y;
        for (const Label* cell : card->GetAllBelow<Label>()) EXPECT_GT(cell->Corners()[0].y, bottom) << cell->Text();
        ends.push_back(bottom);
    }
    // The first card has three cells and the second has one, yet cards of one line end at the same
    // height.
    EXPECT_EQ(ends[0], ends[1]);
    EXPECT_LT(columns.Children()[2]->Get<Widget>()->Corners()[1].y, ends[0]) << "the next line of cards";
    // The dash among the forms of the past becomes an object named Empty, as the setting at the
    // start of the test asks.
    EXPECT_TRUE(columns.Children()[2]->Child("Cells/Empty"));
}

TEST_F(LexiconTest, AWordsKindMayStandInTheReadersLanguage) {
    SetCell("d", "اسم");
    // The blank in front belongs to the test: the label of the kind must equal that of the
    // definition, whose cell has none.
    SetCell("p", " اسم");
    ASSERT_THAT(Parts(), Contains("Definition"));
    const auto* definition = Part("Lexicon", "Info/Parts/View/Table/Definition").GetBelow<Label>(true);
    EXPECT_EQ(Part("Lexicon", "Info/Kind/Text").Get<Label>()->Text(), definition->Text()) << "in display order too";
}

TEST_F(LexiconTest, AWordIsSaidWhereItHasASoundAndVoicesAreOn) {
    globals.Set(Prefs::voiceEnabled, true);
    menus.showLexiconMenu = true;
    Object& listen = Part("Lexicon", "Info/Listen");
    globals.Set(Lexicon::ACTIVE_WORD, "apple");
    ASSERT_TRUE(listen.IsActive());
    Click(listen);
    const auto* voice = Menu("Lexicon").Get<AudioSource>();
    ASSERT_TRUE(voice);
    EXPECT_TRUE(voice->Playing());
    globals.Set(Prefs::voiceEnabled, false);
    // No frame runs between the change of the setting and this check, so the button has to follow
    // the value itself.
    EXPECT_FALSE(listen.IsActive());
    globals.Set(Prefs::voiceEnabled, true);
    EXPECT_TRUE(listen.IsActive());
    globals.Set(Lexicon::ACTIVE_WORD, "no such word");
    EXPECT_FALSE(listen.IsActive());
}

// A word added to the sample course needs a sound file named after its id, or this fails and names
// the id.
TEST_F(LexiconTest, EachWordOfTheCourseCanBeHeard) {
    for (const std::string& id : *globals.Get<Set<std::string>>(Lexicon::KEYS))
        EXPECT_TRUE(Files::Exists(SOURCE_DIR "/assets/sound/words/" + id + ".ogg")) << id;
}

TEST_F(LexiconTest, TheStripGoesToALetterThatIsOutOfSight) {
    lexicon.Show(true);
    app.Run(0.6);
    const Object& strip = Part("Lexicon", "Letters/View");
    const auto place = [&] { return strip.Get<ScrollView>()->Offset().y; };
    EXPECT_NEAR(place(), 0, 0.01);
    // B is in sight from the start, so the strip must not move for it. T lies further down and
    // makes it scroll.
    lexicon.OpenToWord("boat", false);
    EXPECT_NEAR(place(), 0, 0.01);
    lexicon.OpenToWord("tomorrow", false);
    EXPECT_GT(place(), 0);
    const auto isSeen = [&](const std::string& letter) {
        app.Run(0.1);
        return strip.Get<Panel>()->Shows(strip.Child("Letters/" + letter)->Position());
    };
    EXPECT_TRUE(isSeen("T"));
    // Also in the alphabet of another language, and back.
    globals.Set(Lexicon::Sheet::NATIVE_ALPHABET, "A B C D E F G H I J L M N O P Q R S T U V Y Z");
    globals.Set("sheet.lexicon.suitcase.nw", "maleta");
    lexicon.Setup();
    lexicon.OpenToWord("suitcase", false);
    // OpenToWord left the lexicon in English, so the first switch leads to maleta under M and the
    // next one back to suitcase under S.
    for (const std::string letter : {"M", "S", "M", "S"}) {
        Command("change_lexicon_language");
        EXPECT_TRUE(isSeen(letter)) << letter;
    }
}

// Checks three ways to a list: opening a word, switching the language, and showing the lexicon
// after the word was changed while it was closed. Sixty words are too many for the view, so zz50
// is seen only if the list scrolls to it.
TEST_F(LexiconTest, TheOpenWordIsInSightHoweverTheListCame) {
    Set<std::string> ids;
    for (int i = 0; i < 60; ++i) {
        const std::string id = "zz" + std::to_string(i);
        globals.Set("sheet.lexicon." + id + ".w", id);
        globals.Set("sheet.lexicon." + id + ".nw", "y" + id);
        ids.Add(id);
    }
    globals.Set(Lexicon::WORDS_BY_LETTER, Share(Lexicon::WordsByLetter{{"z", ids}}));
    globals.Set(Lexicon::NATIVE_WORDS_BY_LETTER, Share(Lexicon::WordsByLetter{{"y", ids}}));
    const Object& list = Part("Lexicon", "Words/View/Words");
    const auto sees = [&](const std::string& word) {
        app.Run(0.6);
        // A row that is out of sight may have no object at all, so it is looked up anew and
        // checked for null. The point tested lies a little inside the row, not on its corner.
        const Object* row = list.Child(word);
        return row && list.Parent()->Get<Panel>()->Shows(row->ToWorld({10, -30, 0}));
    };
    lexicon.OpenToWord("zz50", false);
    EXPECT_TRUE(sees("zz50"));
    Command("change_lexicon_language");
    EXPECT_TRUE(sees("yzz50"));
    lexicon.Show(false);
    app.Run(0.5);
    globals.Set(Lexicon::ACTIVE_WORD, "zz3");
    lexicon.Show(true);
    EXPECT_TRUE(sees("yzz3"));
}

TEST_F(LexiconTest, ATypedLetterIsOpened) {
    lexicon.Show(true);
    app.Run(0.6);
    // A small letter opens its capital, an accent is dropped, and a blank changes nothing, which
    // is why B is expected twice.
    for (const auto& [typed, letter] : {std::pair{"t", "T"}, {"B", "B"}, {" ", "B"}, {"é", "E"}}) {
        Input::Instance().FeedText(typed);
        app.Step();
        EXPECT_EQ(Active(Lexicon::ACTIVE_LETTER), letter) << typed;
    }
    lexicon.Show(false);
    app.Run(0.5);
    // Once the lexicon is closed typing must not reach it, so the E of the last round stays.
    Input::Instance().FeedText("t");
    app.Step();
    EXPECT_EQ(Active(Lexicon::ACTIVE_LETTER), "E");
}

// The translation of apple comes from the lexicon's sheet and those of meet and oh from the string
// table, while unheard has none and keeps its text. A second tap turns a word back.
TEST_F(LexiconTest, ATapTurnsAnOwnWordIntoThePlayersLanguage) {
    globals.Set("sheet.lexicon.apple.nw", "manzana");
    globals.Set(StringTable::KeyOf("word_meet"), "conocer");
    globals.Set(StringTable::KeyOf("word_oh"), "oh");
    using Counts = Dictionary<std::string, int>;
    globals.Set(Progress::Words::dict, Share(Counts{{"apple", 1}, {"meet", 2}, {"oh", 1}, {"unheard", 1}}));
    menus.showDictionaryMenu = true;
    app.Run(0.5);
    const auto tap = [&](const std::string& word) {
        Object& tag = Part("Words", "List/Words/View/Tags/" + word);
        tag.Get<OwnWord>()->OnClick();
        return tag.GetBelow<Label>()->Text();
    };
    // The translation of oh reads the same as the English, so its colour is the one sign that the
    // tap did something.
    const auto colour = [&] { return Part("Words", "List/Words/View/Tags/oh").GetBelow<Label>()->GetColor(); };
    const Color english = colour();
    EXPECT_EQ(tap("oh"), "oh");
    EXPECT_FALSE(colour() == english) << "it is translated all the same";
    tap("oh");
    EXPECT_EQ(colour(), english);
    EXPECT_EQ(tap("apple"), "manzana");
    EXPECT_EQ(tap("meet"), "conocer");
    EXPECT_EQ(tap("unheard"), "unheard");
    EXPECT_EQ(tap("apple"), "apple");
    // The word meet is left translated here. After closing and opening, one tap must translate it
    // again, not turn it back.
    menus.showDictionaryMenu = false;
    app.Run(0.5);
    menus.showDictionaryMenu = true;
    app.Run(0.5);
    EXPECT_EQ(tap("meet"), "conocer") << "it began in English again";
}

TEST_F(LexiconTest, OnATallScreenTheWordsPageLiesBelowTheList) {
    const Widget& page = *Menu("Lexicon/Out/In/Page").Get<Widget>();
    const Widget &words = *Part("Lexicon", "Words").Get<Widget>(), &info = *Part("Lexicon", "Info").Get<Widget>();
    lexicon.Show(true);
    app.Run(0.6);
    // Kept to check that the wide layout comes back exactly after the tall one.
    const int height = page.Height();
    Screen::Instance().Resize(500, 900);
    app.Run(0.2);
    EXPECT_GT(page.Height(), height);
    EXPECT_EQ(page.object().LocalScale().x, 1);
    EXPECT_GT(info.Width(), page.Width() * 3 / 4);
    for (const Label* text : info.object().GetAllBelow<Label>())
        EXPECT_LE(text->Corners()[2].x, page.Corners()[2].x) << text->Text();
    // The lower edge of the list may touch the upper edge of the page, so a tiny difference from
    // rounding is allowed.
    EXPECT_GE(words.Corners()[0].y, info.Corners()[1].y - 1e-4f);
    EXPECT_THAT(Words(), Contains("arrive"));
    Screen::Instance().Resize(1280, 720);
    app.Run(0.2);
    EXPECT_EQ(page.Height(), height);
    EXPECT_GT(info.Corners()[0].x, words.Corners()[2].x);
}

// Twenty-one meanings make the page longer than its view, so there is something to scroll back
// from.
TEST_F(LexiconTest, AWordsPageBeginsAtItsTop) {
    std::string many = "a meaning";
    for (int i = 0; i < 20; ++i) many += "|another one";
    for (const std::string id : {"apple", "arrive"}) globals.Set("sheet.lexicon." + id + ".d", many);
    ScrollView& page = *Part("Lexicon", "Info/Parts/View").Get<ScrollView>();
    lexicon.Show(true);
    for (const auto& [width, height] : {std::pair(1280, 720), {700, 1100}, {700, 1000}}) {
        Screen::Instance().Resize(width, height);
        app.Run(0.6);
        // Show opens at apple, so arrive goes first and both steps are a real change of word.
        for (const std::string id : {"arrive", "apple"}) {
            globals.Set(Lexicon::ACTIVE_WORD, id);
            app.Step();
            EXPECT_NEAR(page.Offset().y, 0, 1) << id << " at " << height;
            // A place far beyond the end stops at the end. Having really scrolled down matters:
            // the next word's check for zero would otherwise prove nothing.
            page.MoveTo({0, 1e6}, 0);
            EXPECT_GT(page.Offset().y, 100);
        }
    }
}

// Rows exist for the part in view and a little around it, so with 2000 words there must stay fewer
// than 40 objects however the list is moved.
TEST_F(LexiconTest, OfALongListOnlyWhatIsSeenIsThere) {
    Set<std::string> ids;
    for (int i = 0; i < 2000; ++i) {
        const std::string id = "zz" + std::to_string(i);
        globals.Set("sheet.lexicon." + id + ".w", id);
        ids.Add(id);
    }
    globals.Set(Lexicon::WORDS_BY_LETTER, Share(Lexicon::WordsByLetter{{"z", ids}}));
    menus.showLexiconMenu = true;
    globals.Set(Lexicon::ACTIVE_LETTER, "Z");
    const Object& list = Part("Lexicon", "Words/View/Words");
    auto& view = *list.Parent()->Get<ScrollView>();
    // Asks the panel about each row, since a row that exists may still lie outside the view.
    const auto seen = [&] {
        app.Run(0.1);
        std::vector<std::string> names;
        for (const Object* word : list.Children())
            if (list.Parent()->Get<Panel>()->Shows(word->ToWorld({10, -30, 0}))) names.push_back(word->Name());
        return names;
    };
    const auto atFirst = seen();
    // The words keep the order of their numbers here; sorted as plain text, zz10 would follow zz1.
    EXPECT_THAT(std::vector(atFirst.begin(), atFirst.begin() + 3), ElementsAre("zz0", "zz1", "zz2"));
    for (int i = 0; i < 10; ++i) {
        // Ten moves of 62 * 3 add up to 1860, far enough to bring zz32 into sight and take zz20
        // out of it.
        view.MoveBy({0, 62 * 3});
        app.Step();
        EXPECT_LT(list.ChildCount(), 40u);
    }
    EXPECT_THAT(seen(), Contains("zz32"));
    EXPECT_THAT(seen(), testing::Not(Contains("zz20")));
    view.MoveTo({0, 1e6}, 0);
    EXPECT_EQ(seen().back(), "zz1999");
    view.ResetPosition();
    EXPECT_EQ(seen(), atFirst);
    globals.Set(Lexicon::ACTIVE_WORD, "zz2");
    EXPECT_EQ(seen(), atFirst) << "it is in sight";
    // This word is far from the top, so making it active has to scroll the list and create its
    // rows, unlike zz2 above.
    globals.Set(Lexicon::ACTIVE_WORD, "zz1000");
    EXPECT_THAT(seen(), Contains("zz1000"));
    globals.Set(Lexicon::ACTIVE_LETTER, "B");
    EXPECT_THAT(Words(), testing::Each(testing::StartsWith("b")));
}

}  // namespace
