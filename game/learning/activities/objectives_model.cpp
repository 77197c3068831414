/*
 * Carries the objectives sheet from its text into records and the store. A full load goes from the
 * variation service's patch list to an asynchronous merge; a patch or an override takes a shorter
 * way, and all of them end in SetNewJSON. The `loading` flag shuts out a second change meanwhile,
 * and both SetNewJSON and GiveUp lower it again. Each setter stores its value before it dispatches
 * its event, so listeners already see the new state.
 */
#include "game/learning/activities/objectives_model.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "game/content/data_loader.h"
#include "game/content/variations/patches_service.h"
#include "game/content/variations/variation_service.h"
#include "game/core/events/dispatcher.h"
#include "game/core/store/globals_jsonx.h"
#include "game/core/store/vars.h"
#include "game/learning/process_data_service.h"

namespace game {

using engine::Guarded;
using engine::Json;
using engine::Log;

namespace {
void LogParseError(const std::exception& error) { Log::Error("SPREADSHEET PARSE ERROR: {}", error.what()); }
}  // namespace

ObjectivesModel& ObjectivesModel::Instance() { return engine::Single<ObjectivesModel>(); }

// Only becoming ready is announced; the way back raises no event.
void ObjectivesModel::SetReady(bool ready) {
    ready_ = ready;
    if (ready) Dispatcher::Instance().Dispatch(ObjectivesModelEvents::READY);
}
void ObjectivesModel::SetJson(std::string json) {
    json_ = std::move(json);
    Dispatcher::Instance().Dispatch(ObjectivesModelEvents::JSON_CHANGED);
}
void ObjectivesModel::SetSpreadsheetData(std::shared_ptr<LaunchSpreadsheetJSON> data) {
    spreadsheetData_ = std::move(data);
    Dispatcher::Instance().Dispatch(ObjectivesModelEvents::SPREADSHEET_CHANGED);
}

void ObjectivesModel::LoadSheet() {
    if (loading) return Log::Error("Spreadsheet loading is already in-progress, bug.");
    BeginLoad();
    // Listening begins before the request, so that patches which arrive during the call aren't
    // missed.
    Globals::Instance().AddListener(Vars::Variations::PATCHES, engine::Bind<&ObjectivesModel::OnPatchListReady>(this),
                                    false);
    VariationService::Instance().LoadVariationFile();
}

void ObjectivesModel::OnPatchListReady() {
    const auto patches = VariationService::Instance().patches();
    if (patches.empty()) return Log::Error("No patches provided by the variation service!");
    // One list starts one load: a later change of the patches must not begin another by itself.
    Globals::Instance().RemoveListener(Vars::Variations::PATCHES,
                                       engine::Bind<&ObjectivesModel::OnPatchListReady>(this));
    // Nobody awaits this task, so LoadMerged itself has to catch what the merge throws.
    LoadMerged(patches).Drop();
}

// The list is taken by value because the coroutine can outlive the caller's local copy.
engine::Task<> ObjectivesModel::LoadMerged(List<std::string> patches) {
    std::optional<std::string> merged;
    try {
        merged = co_await PatchesService::Instance().GenerateSheetFromBlobsAsync(patches);
    } catch (...) {
        Log::Exception(std::current_exception(), "the objectives sheet");
    }
    merged ? SetNewJSON(*merged) : GiveUp();
}

void ObjectivesModel::OverrideJSON(const std::string& data) {
    if (loading) return Log::Error("Can't override json while otherwise loading. bug");
    // BeginLoad isn't used here: the model stays ready while the new text is read, and wasReady_
    // lets GiveUp put back the same value.
    loading = true;
    wasReady_ = ready_;
    SetNewJSON(data);
}

engine::Task<> ObjectivesModel::PatchAsync(std::string sheetID) {
    if (sheetID.empty()) {
        Log::Error("Must provide a sheet id.");
        co_return;
    }
    if (json_.empty()) {
        Log::Error("Must download the spreadsheet before patching on anything.");
        co_return;
    }
    if (loading) {
        Log::Error("Spreadsheet loading is already in-progress, cannot patch. bug.");
        co_return;
    }
    BeginLoad();
    std::optional<std::string> merged;
    try {
        const std::optional<std::string> patch = co_await DataLoader::Instance().GetRawFileAsync(sheetID);
        // The current text comes first and the fetched one second, so that the patch lies over it;
        // the names stand in the same order.
        merged = PatchesService::Instance().Patch({json_, patch}, {"", sheetID});
    } catch (...) {
        Log::Exception(std::current_exception(), sheetID);
    }
    merged ? SetNewJSON(*merged) : GiveUp();
}

void ObjectivesModel::Clear() {
    if (loading) return Log::Error("Can't clear the model while loading, there are many things in-flight. bug");
    ready_ = false;
}

// Lowers ready_ without an event and remembers it. Each call needs SetNewJSON or GiveUp after it,
// or `loading` blocks all later changes.
void ObjectivesModel::BeginLoad() {
    loading = true;
    wasReady_ = std::exchange(ready_, false);
}
void ObjectivesModel::GiveUp() {
    loading = false;
    ready_ = wasReady_;
}

void ObjectivesModel::SetNewJSON(const std::string& data) {
    Json sheet;
    try {
        // Parsing comes before any change, so a bad text leaves the records, the store and json_
        // untouched.
        sheet = Json::Parse(data);
        // Thrown so that valid JSON of another kind, such as an array, takes the same way out as a
        // broken text.
        if (!sheet.IsObject()) throw engine::JsonError("the objectives sheet is no JSON object");
    } catch (const engine::JsonError&) {
        Log::Exception(std::current_exception(), "the objectives sheet");
        Log::Error("Error de-serializing spreadsheet.");
        return GiveUp();
    }
    // What listeners throw on the way must not leave the model loading for good.
    Guarded("the records", [&] { SetSpreadsheetData(Share(LaunchSpreadsheetJSON::Read(sheet))); });
    // The sheet is moved away here, so the records have to be read from it before.
    GlobalsJSONX::LoadJSONDataWithIDs(std::move(sheet), "sheet", engine::Bind<&LogParseError>());
    // Runs after both the records and the store have been given the new sheet.
    Guarded("the processing", [] { ProcessDataService::Instance().ProcessData(); });
    Guarded("the sheet", [&] { SetJson(data); });
    // Lowered before READY goes out, so that a listener may start another load at once, and one
    // that throws can't leave the model loading.
    loading = false;
    SetReady(true);
}

}  // namespace game
