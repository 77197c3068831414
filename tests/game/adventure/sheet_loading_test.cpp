/*
 * Checks how the model takes in a sheet: which mistakes end the adventure with a message, which
 * are only logged, and what may not stay behind when another sheet is read. The tests alter the
 * fixture's adv_breakfast sheet or a copy of it, pass it to Read as text, and look at the model,
 * the globals and the log. Read makes sure that an Adventure module is there first. A sheet that
 * can't be played takes that module away, and this is how a test sees that the adventure was given
 * up.
 */
#include "game/content/language_service.h"
#include "game/content/variations/variation_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/store/vars.h"
#include "game/adventure/quest/quest_model.h"
#include "tests/game/adventure/script_support.h"
#include "tests/support/http_server.h"
#include "tests/support/shipped_sheets.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

namespace {

class SheetLoadingTest : public ScriptTest {
public:
    SheetLoadingTest() {
        // Quitting replaces all scenes.
        root.KeepAcrossScenes();
        globals.Set("sheet.strings.load_failed.text", std::string("It can't be opened."));
    }
    /// Reads the sheet in a module that is there, as at a launch.
    void Read(const std::string& text) {
        // A failed read has removed the module, so it is added again where it is missing. That
        // lets one test read several sheets in a row.
        if (!modules.Contains("Adventure")) modules.Add("Adventure", Object::New("module"), {}, {}, {});
        model.id = "adv";
        // Cleared so that the message of an earlier read can't pass for that of this one.
        model.loadError.clear();
        model.ParseSheet(text);
    }
    void Read(const Json& sheet) { Read(sheet.Dump()); }
    // Hides the IsOver of ScriptTest, which asks for the active goal. Here the adventure is over
    // once its module is gone.
    bool IsOver() const { return !modules.Contains("Adventure"); }

    ModuleManagerService& modules = ModuleManagerService::Instance();
    Json sheet = Sheet("adv_breakfast");
};

TEST_F(SheetLoadingTest, ASheetThatCantBePlayedIsLeftWithAWord) {
    // Gives the text of the sheet without one page; the fixture's own sheet stays whole for the
    // next case.
    const auto without = [&](const char* page) {
        Json less = sheet;
        less.IfObject()->Erase(page);
        return less.Dump();
    };
    // Labels becomes a single object instead of an array of rows. A page of the wrong shape spoils
    // the whole sheet, although the page may be missing altogether, as the next test shows.
    Json noRows = sheet;
    noRows.At("Labels") = Json(JsonObject{{"id", "x"}});
    // Empty text is told apart from text that can't be used: only the first gives the message
    // about the internet, while broken JSON and an array at the top count as bad data.
    const std::pair<std::string, std::string> cases[] = {
        {"", "Couldn't load adventure spreadsheet JSON -- is internet available?"},
        {"{\"Config\": ", "Error loading unit data."},
        {"[]", "Error loading unit data."},
        {noRows.Dump(), "Error loading unit data."},
        {without("Config"), "Missing Config page in spreadsheet"},
        {without("Actors"), "Missing Actors page in spreadsheet"},
        {without("Goals"), "Missing Goals page in spreadsheet"},
        {without("ScriptElements"), "Missing Script Elements page in spreadsheet"},
        {without("ScriptContent"), "Missing Script Content page in spreadsheet"},
    };
    for (const auto& [text, message] : cases) {
        Read(text);
        EXPECT_EQ(model.loadError, message);
        EXPECT_THAT(TakeLog(LogLevel::Error), Contains(message));
        EXPECT_FALSE(model.saveOnExit);
        EXPECT_TRUE(IsOver()) << message;
        // The step gives the popup time to come up. Closing it matters for the next case too,
        // which would otherwise find this one and pass by mistake.
        app.Step();
        EXPECT_TRUE(ClosePopup()) << message;
    }
}

TEST_F(SheetLoadingTest, PagesThatNobodyNeedsMayBeMissing) {
    for (const char* page : {"Labels", "Screens", "Quest", "ScriptItems", "AmbientAnimations"})
        sheet.IfObject()->Erase(page);
    // As some tools write them.
    sheet.At("CONFIG") = std::move(sheet.At("Config"));
    sheet.IfObject()->Erase("Config");
    Read(sheet);
    // Config is a page whose lack ends the adventure, so being still there shows that the name in
    // capitals was accepted.
    EXPECT_FALSE(IsOver());
    EXPECT_TRUE(model.spreadSheetLoaded);
    EXPECT_THAT(model.labels, IsEmpty());
    EXPECT_THAT(model.screens, IsEmpty());
    EXPECT_THAT(model.scriptItems, IsEmpty());
    EXPECT_THAT(model.ambientAnimations, IsEmpty());
    // The four goals are those of the shipped sheet, so a change to its Goals page changes this
    // number.
    EXPECT_THAT(model.goals, SizeIs(4));
}

TEST_F(SheetLoadingTest, OfLinesWithTheSameIdTheFirstCounts) {
    // Two of the four rows count: the second c1 is dropped with a warning, and the row with an
    // empty id with another.
    Json::Array lines{Line("c1", "First."), Line("c1", "Second."), Line("", "Nobody's."), Line("c2", "Other.")};
    sheet.At("ScriptContent") = std::move(lines);
    // The script goes as well, since its elements name lines that were just replaced.
    sheet.At("ScriptElements") = Json::Array();
    Read(sheet);
    EXPECT_THAT(model.scriptContent, SizeIs(2));
    EXPECT_EQ(model.getScriptContentByID("c1")->textInstructed(), "First.");
    const auto warnings = TakeLog(LogLevel::Warning);
    EXPECT_THAT(warnings, Contains("Duplicate ID found in ScriptContent: c1"));
    EXPECT_THAT(warnings, Contains(HasSubstr("ScriptContent doesn't have an id [ScriptContent id=")));
}

TEST_F(SheetLoadingTest, ItsHelpFollowsTheLanguageWhileItIsPlayed) {
    VariationService::Instance().LoadVariationFile();
    modules.Add("Adventure", Object::New("module"), {}, {}, {});
    Load("adv_breakfast", sheet);
    QuestModel& quests = QuestModel::Instance();
    // A reference into the model's map. It is read again after each change of language, so the
    // lines have to be translated in place.
    const auto& line = model.scriptContent.begin()->second;
    model.SetSubtitleText(line->textInstructed());
    std::string told;
    // Copies the name at the moment of the event. Once told equals the goal, the model had its new
    // text before the listeners were called.
    dispatcher.AddListener(AdvEvent::TRANSLATED,
                           Callback<void()>::Of([&] { told = model.goals.front()->name_native; }));
    for (const auto& [language, code] : {std::pair("French", "fr"), {"Spanish", "es"}, {"Arabic", "ar"}}) {
        const Json help = Sheet(std::string(code) + "_adv_breakfast");
        // The first row of the help's page is compared with the model's first goal or quest, so
        // both sheets must keep the same order.
        const auto first = [&](const char* page, const char* cell) { return help[page].Items().front()[cell].Text(); };
        const std::string goal = first("Goals", "name_native");
        // The translation may arrive some steps later, so the test steps on until the event has
        // told the expected name.
        LanguageService::Instance().SetLanguage(language);
        ::StepUntil(app, [&] { return told == goal; });
        EXPECT_EQ(quests.GetGoalName(*model.goals.front()), goal);
        EXPECT_EQ(quests.QuestList.front()->title, first("Quest", "title_native"));
        // This line hides the outer one, which is used again after the loop.
        for (const Json& line : help["ScriptContent"].Items())
            EXPECT_EQ(model.getScriptContentByID(line["id"].Text())->text_L1[0],
                      line["text_L1_translation_spkr_male_to_addressee_male"].Text());
        EXPECT_EQ(model.configValues.audio_url_prefix_native, first("Config", "value"));
        // The subtitle was set once, before the loop, and still has to follow each change of
        // language.
        EXPECT_EQ(globals.Get<std::string>(Vars::Adventure::Current::TRANSLATION), line->textNative());
    }
}

TEST_F(SheetLoadingTest, SettingsThatCantBeBoundEndTheAdventure) {
    // Changes the value in the row with this id, in a copy. An id that the page doesn't have would
    // change nothing.
    const auto withSetting = [&](const char* id, const char* value) {
        Json changed = sheet;
        for (Json& row : *changed.At("Config").If<Json::Array>())
            if (row["id"].Text() == id) row.At("value") = value;
        return changed;
    };
    Read(withSetting("hint_count", "three"));
    EXPECT_TRUE(IsOver());
    const auto errors = TakeLog(LogLevel::Error);
    EXPECT_THAT(errors, Contains(HasSubstr("hint_count error: Cannot convert three to Int32")));
    EXPECT_THAT(errors, Contains("Configs failed to load"));
    EXPECT_THAT(TakeLog(LogLevel::Warning), Contains(HasSubstr("Available configs:\nfirst_goal\ncompanion_actor\n")));

    // This value can be bound, as it is only text, but it names nobody on the Actors page, so
    // another check ends the adventure with its own message.
    Read(withSetting("companion_actor", "nobody"));
    EXPECT_TRUE(IsOver());
    EXPECT_THAT(TakeLog(LogLevel::Error),
                Contains("Config Error: Could not find Companion Actor: nobody\nPlease specify a valid Actor id."));
}

TEST_F(SheetLoadingTest, ACellThatCantBeReadCostsThatCellOnly) {
    (*sheet.At("ScriptElements").If<Json::Array>())[2].At("camera_type") = "SIDEWAYS";
    Read(sheet);
    EXPECT_FALSE(IsOver());
    // The message counts rows from 1, so the element at index 2 is in row 3.
    EXPECT_THAT(TakeLog(LogLevel::Warning), Contains(HasSubstr("row 3, column camera_type")));
    // The other cells of the same row are read as always.
    EXPECT_EQ(model.scriptElements[2]->goalStr, sheet["ScriptElements"].Items()[2]["goal@Goals"].Text());
}

TEST_F(SheetLoadingTest, TheNextAdventureTakesNothingFromTheLast) {
    sheet.At("Labels") = Json::Array{JsonObject{{"id", "door"}, {"translation", "puerta"}}};
    Read(sheet);
    EXPECT_EQ(model.getLabelValueByKey("door"), "puerta");
    // The sheet's rows are also put into the globals, under the id that Read gives the model.
    EXPECT_EQ(globals.Get<std::string>("sheet.adventure_activities.adv.data.Labels.door.translation"), "puerta");
    sheet.At("Labels") = Json::Array{JsonObject{{"id", "door"}, {"translation", "porte"}}};
    Read(sheet);
    EXPECT_EQ(model.getLabelValueByKey("door"), "porte");
    // The second sheet defines the same door under the same path, so the first one's entries must
    // be gone by then.
    EXPECT_THAT(TakeLog(LogLevel::Error), Not(Contains(HasSubstr("already defined"))));

    // Has the model look up the sheet of this activity in the objectives, and gives the name that
    // it ends up with.
    const auto find = [&](const std::string& id) {
        model.id = id;
        model.ProcessAdventureData();
        return model.sheet;
    };
    // Of the two rows for a1 the first counts. There is no row for a3, so its lookup leaves the
    // name empty.
    ObjectivesModel::Instance().SetJson(R"({"adventure_activities": [{"id": "a1", "json_data_sheet": "first"},
                                             {"id": "a1", "json_data_sheet": "second"}, {"id": "a2"}]})");
    EXPECT_EQ(find("a1"), "first");
    EXPECT_EQ(find("a3"), "") << "an activity without a sheet doesn't play the last one's";
    // The lookup of a3 has emptied the name. This puts "first" back, so that the next check has
    // something to be kept.
    find("a1");
    ObjectivesModel::Instance().SetJson("{");
    // When the objectives can't be read, the name stays as it was, unlike after a lookup that
    // finds nothing.
    EXPECT_EQ(find("a2"), "first");
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("Error loading spreadsheet."));
}

}  // namespace
