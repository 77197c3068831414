/*
 * Turns an adventure's sheet into the model's records. StartSpreadsheetDownload fetches the merged
 * text through LoadSheet, ParseSheet reads its pages into record lists, FinishSetup binds the
 * configs and resolves the records, and ChooseLoadingPath goes on to the items. With no sheet name
 * the fetch and the parsing are left out. A change of language fetches the same sheet again, but
 * only copies texts into the records that are there. Both fetches remember launch_ before they
 * wait and drop their result when that launch no longer runs.
 */
#include "engine/text/text.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_finite_controller.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/arg_manager.h"
#include "game/adventure/configs_fields.h"
#include "game/adventure/records/sheet_page.h"
#include "game/content/variations/patches_service.h"
#include "game/content/variations/variation_service.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/timing_service.h"
#include "game/core/store/globals_jsonx.h"
#include "game/core/store/vars.h"
#include "game/learning/activities/objectives_model.h"
#include "game/adventure/quest/quest_model.h"

namespace game {

using engine::Json;
using engine::JsonError;
using engine::Log;

namespace {

void LogParseError(const std::exception& error) { Log::Warning("CONTENT WARNING: {}", error.what()); }

/// A page of the sheet; null when there is none of this name.
const Json& PageOf(const Json& sheet, std::string_view name) {
    // Static because a reference to it is returned. Callers can't tell a page that is absent from
    // one that is null.
    static const Json kNone;
    const Json* page = sheet.Members().Find(name);
    // An exact name wins; failing that, the first key that differs only in case, so "goals" serves
    // for "Goals".
    for (const auto& [key, value] : sheet.Members())
        if (!page && engine::text::EqualsIgnoringCase(key, name)) page = &value;
    if (!page || page->IsNull()) return kNone;
    if (!page->IsArray()) throw JsonError(engine::Format("the page {} holds no rows", name));
    return *page;
}

// The quest joins the list before its cells are read, so a column with an error costs a warning
// and not the whole quest.
List<std::shared_ptr<QuestVO>> ReadQuests(const Json& page) {
    List<std::shared_ptr<QuestVO>> quests;
    for (const Json& row : page.Items()) {
        const auto& quest = quests.emplace_back(std::make_shared<QuestVO>());
        engine::ReadMembers(
            row.Members(), *quest,
            [](const std::string& column, const JsonError& error) {
                Log::Warning("CONTENT WARNING: {} (Quest, column {})", error.what(), column);
            },
            [](const std::string&) {});
    }
    return quests;
}

/// The lines by id. Of several with the same one the first counts.
Dictionary<std::string, std::shared_ptr<ScriptContentVO>> ById(List<std::shared_ptr<ScriptContentVO>> lines) {
    Dictionary<std::string, std::shared_ptr<ScriptContentVO>> byId;
    for (auto& line : lines) {
        // Of three lines with the ids "a", "" and "a" only the first gets in; the other two are
        // logged and dropped.
        if (line->id().empty())
            Log::Warning("ScriptContent doesn't have an id {}", line->ToString());
        else if (byId.Has(line->id()))
            Log::Warning("Duplicate ID found in ScriptContent: {}", line->id());
        else
            byId[line->id()] = std::move(line);
    }
    return byId;
}

/// The pages that an adventure may have. What it can't do without has a message for when it isn't there.
constexpr std::array<std::pair<std::string_view, std::string_view>, 10> kPages{{
    {"Config", "Missing Config page in spreadsheet"},
    {"Actors", "Missing Actors page in spreadsheet"},
    {"Goals", "Missing Goals page in spreadsheet"},
    {"ScriptElements", "Missing Script Elements page in spreadsheet"},
    {"ScriptContent", "Missing Script Content page in spreadsheet"},
    {"Labels", ""},
    {"Screens", ""},
    {"Quest", ""},
    {"ScriptItems", ""},
    {"AmbientAnimations", ""},
}};

}  // namespace

void AdvModel::ProcessAdventureData() {
    const std::string& text = ObjectivesModel::Instance().json();
    if (text.empty()) return;
    Log::Info("Load adventure specific spreadsheet data.");
    try {
        const Json objectives = Json::Parse(text);
        // Cleared only after the text has parsed: broken JSON leaves the earlier name, while a
        // list without this id leaves an empty one.
        sheet.clear();
        for (const Json& row : objectives["adventure_activities"].Items()) {
            if (row["id"].Text() != id) continue;
            sheet = row["json_data_sheet"].Text();
            break;
        }
    } catch (const JsonError&) {
        Log::Exception(std::current_exception(), "the objectives sheet");
        Log::Error("Error loading spreadsheet.");
    }
}

void AdvModel::StartSpreadsheetDownload(const std::string& sheetName) {
    QuestModel::Instance().Clear();
    // Without a name there is nothing to fetch, so the setup runs on emptied records and lets
    // config errors pass.
    if (sheetName.empty()) {
        ZeroOut();
        if (FinishSetup(true)) ChooseLoadingPath();
        return;
    }
    // The outer timing covers download and parsing, the inner one the download alone; ParseSheet
    // stops both.
    TimingService::Instance().Restart("Google Sheet");
    TimingService::Instance().Restart("Google Sheet Download");
    LoadSheet(sheetName).Drop();
}

// The name is taken by value, since the caller's string may be gone when the coroutine resumes.
engine::Task<> AdvModel::LoadSheet(std::string sheetName) {
    const int launch = launch_;
    std::optional<std::string> merged;
    try {
        merged = co_await PatchesService::Instance().GenerateSheetFromBlobsAsync(
            VariationService::Instance().getPatches(sheetName));
    } catch (...) {
        Log::Exception(std::current_exception(), sheetName);
    }
    // The adventure may have been left or started anew during the wait, and an old result must not
    // overwrite its records.
    if (!IsRunning(launch)) co_return;
    try {
        // A download that threw or gave nothing arrives as an empty text, which ParseSheet reports
        // as a failed load.
        ParseSheet(merged.value_or(""));
    } catch (...) {
        FailLoading(std::current_exception(), sheetName);
    }
}

void AdvModel::OnLanguageApplied() {
    // Without goals no sheet has been read yet, and there are no records to put new texts into.
    if (!sheet.empty() && !goals.empty() && IsRunning(launch_)) Translate().Drop();
}

// Unlike in LoadSheet, an error here is only logged: when the fetch or the parsing fails, the
// adventure goes on with the texts it has.
engine::Task<> AdvModel::Translate() {
    const int launch = launch_;
    try {
        const auto merged = co_await PatchesService::Instance().GenerateSheetFromBlobsAsync(
            VariationService::Instance().getPatches(sheet));
        if (merged && IsRunning(launch)) TakeTexts(Json::Parse(*merged));
    } catch (...) {
        Log::Exception(std::current_exception(), sheet);
    }
}

// Records are matched by id and changed in place, so pointers to them stay good and progress isn't
// lost. Rows without a counterpart are passed over.
void AdvModel::TakeTexts(const Json& pages) {
    for (const Json& row : PageOf(pages, "Goals").Items())
        if (const auto goal = getGoalByID(row["id"].Text())) goal->name_native = row["name_native"].Text();
    for (const Json& row : PageOf(pages, "ScriptItems").Items())
        if (const auto item = getScriptItemByID(row["id"].Text())) item->text_L1 = row["text_L1"].Text();
    for (const auto& line : ReadPage<ScriptContentVO>(PageOf(pages, "ScriptContent"), "ScriptContent")) {
        const auto* mine = scriptContent.Find(line->id());
        if (!mine) continue;
        // The new line goes through the same step that ResolveAllData gave the present one, so
        // that the copied fields match what loading would have left.
        line->ResolveData();
        (*mine)->text_L1 = line->text_L1;
        (*mine)->audio_L1 = line->audio_L1;
        (*mine)->faceAnim_L1 = line->faceAnim_L1;
    }
    for (const Json& row : PageOf(pages, "Config").Items())
        if (row["id"].Text() == "audio_url_prefix_native") configValues.audio_url_prefix_native = row["value"].Text();
    // Derived from the prefix, so it has to follow the loop that may replace it.
    configValues.face_anim_url_prefix_native = NativeAnimPath(configValues.audio_url_prefix_native);
    QuestModel::Instance().TakeTexts(ReadQuests(PageOf(pages, "Quest")));
    // The subtitle on display stays, but its translation was stored in the old language and is set
    // anew.
    if (const std::string said = subtitle(); !said.empty())
        Globals::Instance().Set(Vars::Adventure::Current::TRANSLATION, TranslationOf(said));
    // Sent last, so that listeners find the new texts already in place.
    Dispatcher::Instance().Dispatch(AdvEvent::TRANSLATED);
}

void AdvModel::DownloadSpreadsheet(const std::string& sheetName) {
    StartSpreadsheetDownload(sheetName.empty() ? sheet : sheetName);
}

void AdvModel::ZeroOut() {
    configs.clear();
    labels.clear();
    actors.clear();
    goals.clear();
    scriptElements.clear();
    scriptContent.clear();
    scriptItems.clear();
    ambientAnimations.clear();
    screens.clear();
}

// The message is stored before the adventure is ended, so it can be read while that happens.
void AdvModel::FailParsing(const std::string& message) {
    loadError = message;
    Log::Error("{}", message);
    KillAdventureOnLoadingFailed();
}

void AdvModel::ParseSheet(const std::string& text) {
    TimingService& timing = TimingService::Instance();
    timing.Stop("Google Sheet Download");
    if (text.empty()) {
        timing.Stop("Google Sheet");
        return FailParsing("Couldn't load adventure spreadsheet JSON -- is internet available?");
    }

    Json pages;
    try {
        pages = Json::Parse(text);
        if (!pages.IsObject()) throw JsonError("the sheet is no JSON object");
        // Called only for its exception: a page that is no array is found here, before the first
        // record list is replaced.
        for (const auto& [name, message] : kPages) PageOf(pages, name);
    } catch (const JsonError&) {
        timing.Stop("Google Sheet");
        Log::Exception(std::current_exception(), sheet);
        return FailParsing("Error loading unit data.");
    }
    timing.Stop("Google Sheet");

    timing.Restart("Resolving Data");
    // Only pages with a message are required. A null "Goals" ends the load, a null "Quest"
    // doesn't, and an empty array counts as present.
    for (const auto& [name, message] : kPages)
        if (!message.empty() && PageOf(pages, name).IsNull()) return FailParsing(std::string(message));
    const auto read = [&]<class Record>(List<std::shared_ptr<Record>>& records, std::string_view name) {
        records = ReadPage<Record>(PageOf(pages, name), name);
    };
    read(configs, "Config");
    read(labels, "Labels");
    read(actors, "Actors");
    read(goals, "Goals");
    read(scriptElements, "ScriptElements");
    read(scriptItems, "ScriptItems");
    read(ambientAnimations, "AmbientAnimations");
    read(screens, "Screens");
    scriptContent = ById(ReadPage<ScriptContentVO>(PageOf(pages, "ScriptContent"), "ScriptContent"));
    // This has to be read before the pages are moved into the globals below.
    QuestModel::Instance().QuestList = ReadQuests(PageOf(pages, "Quest"));
    // Those of an adventure before would hide its own.
    labelValues.clear();
    // The sheet's expressions read its cells there.
    GlobalsJSONX::LoadJSONDataWithIDs(std::move(pages), engine::Format("sheet.adventure_activities.{}.data", id),
                                      engine::Bind<&LogParseError>());

    // On failure FinishSetup has already ended the adventure, so there is nothing left to do but
    // stop.
    if (!FinishSetup(false)) return;
    Log::Info("Finished parsing Google spreadsheet into ADVModel");
    timing.Stop("Resolving Data");
    ChooseLoadingPath();
}

bool AdvModel::FinishSetup(bool isTest) {
    // The configs are resolved ahead of the other records because LoadConfigs reads their values
    // next.
    for (const auto& config : configs) config->ResolveData();
    if (!LoadConfigs(isTest) || !ValidConfigs()) {
        KillAdventureOnLoadingFailed();
        return false;
    }
    ResolveAllData();
    for (const auto& quest : QuestModel::Instance().QuestList) quest->ResolveData();
    AdvFiniteController::main().state().SpreadSheetLoaded();
    return true;
}

bool AdvModel::LoadConfigs(bool isTest) {
    // Bound apart from configValues, which therefore keeps its old content when the load is
    // refused.
    Configs bound;
    List<ArgManager::Arg> args;
    // An empty cell is passed as an argument without a value, not as an empty text.
    for (const auto& config : configs)
        args.emplace_back(config->id(), config->value.empty() ? std::nullopt : std::optional(config->value));
    const auto errors = ArgManager::Instance().ParseArgs(bound, args);
    // A test start takes whatever could be bound, in spite of errors.
    if (!errors.empty() && !isTest) {
        std::string names = "Available configs:";
        for (const std::string& name : ArgManager::GetArgNames<Configs>()) names += "\n" + name;
        Log::Warning("{}", names);
        for (const std::string& error : errors) Log::Error("{}", error);
        Log::Error("Configs failed to load");
        return false;
    }
    configValues = std::move(bound);
    configValues.face_anim_url_prefix_native = NativeAnimPath(configValues.audio_url_prefix_native);
    TimingService::Instance().Stop("Adventure Configs");
    Log::Info("Completed Loading Configs");
    return true;
}

bool AdvModel::ValidConfigs() const {
    // Needs the actors to be read, though not yet resolved: FinishSetup asks this before
    // ResolveAllData.
    if (getActorByID(configValues.companion_actor)) return true;
    Log::Error("Config Error: Could not find Companion Actor: {}\nPlease specify a valid Actor id.",
               configValues.companion_actor);
    return false;
}

// Each kind looks up those before it.
void AdvModel::ResolveAllData() {
    const auto resolve = [](const auto& records) {
        for (const auto& record : records) record->ResolveData();
    };
    resolve(labels);
    resolve(actors);
    resolve(screens);
    resolve(goals);
    resolve(scriptElements);
    // A dictionary yields pairs of id and line, which the helper for plain lists can't take.
    for (const auto& [contentId, line] : scriptContent) line->ResolveData();
    resolve(scriptItems);
    resolve(ambientAnimations);
}

void AdvModel::ChooseLoadingPath() {
    Globals::Instance().Set("runtime.qa.debug_controls_enabled", true);
    QuestModel::Instance().StartUI();
    QueueLoadItems();
}

}  // namespace game
