#pragma once

#include "engine/core/task.h"
#include "game/learning/activities/objective_vo.h"
#include "game/learning/activities/skill_level_vo.h"
#include "game/learning/activities/vocab_vo.h"
#include "game/learning/base_model.h"
#include "game/learning/language_vo.h"
#include "game/learning/launch_spreadsheet_json.h"

namespace game {

/// Events of the shared dispatcher.
struct ObjectivesModelEvents {
    static constexpr std::string_view READY = "Objectives.READY";
    static constexpr std::string_view JSON_CHANGED = "Objectives.JSON_CHANGED";
    static constexpr std::string_view SPREADSHEET_CHANGED = "Objectives.SPREADSHEET_CHANGED";
    static constexpr std::string_view WORDS_UPDATED = "Objectives.WORDS_UPDATED";
};
struct ObjectiveEvents {
    /// With the `ActivityVO` that is launched, or without any.
    static constexpr std::string_view MODEL_ACTIVITY_CHANGED = "OBJECTIVES.MODEL_ACTIVITY_CHANGED";
};

/// The objectives sheet: the catalogue of all that is learned. A sheet is read into records, which are shared and belong
/// to this model, and flattened into the store below "sheet". "Objectives.READY" tells that all of it is there.
///
/// The sheet is one JSON object. Each member is a table: an array of rows, keyed by their "id".
class ObjectivesModel : public BaseModel {
public:
    static ObjectivesModel& Instance();

    std::string provider;
    std::string sheet;

    /// By id.
    Dictionary<std::string, std::shared_ptr<ActivityVO>> activities;
    Dictionary<std::string, std::shared_ptr<ObjectiveVO>> objectives;
    Dictionary<std::string, std::shared_ptr<VocabVO>> vocab;
    /// From a word in lower case to its word family.
    Dictionary<std::string, std::string> wordMeterWords;
    Dictionary<std::string, std::shared_ptr<LanguageVO>> languageChoices;
    List<std::shared_ptr<SkillLevelVO>> skillLevels;

    /// Loads the sheet with the patches that the variation service gives for it. While anything is loading, this and the
    /// other ways to change the sheet log an error and do nothing. A load that fails leaves everything as it was.
    void LoadSheet();
    void OverrideJSON(const std::string& data);
    /// Merges one more sheet over the current one.
    engine::Task<> PatchAsync(std::string sheetID);
    /// No longer ready; the records stay.
    void Clear();

    /// The last steps of every load. A text that is no JSON object changes nothing.
    void SetNewJSON(const std::string& data);
    void OnPatchListReady();

    bool loading = false;
    bool ready() const { return ready_; }
    void SetReady(bool ready);
    /// The text of the current sheet.
    const std::string& json() const { return json_; }
    void SetJson(std::string json);
    /// None until a sheet was read.
    const std::shared_ptr<LaunchSpreadsheetJSON>& spreadsheetData() const { return spreadsheetData_; }
    void SetSpreadsheetData(std::shared_ptr<LaunchSpreadsheetJSON> data);

private:
    engine::Task<> LoadMerged(List<std::string> patches);
    void BeginLoad();
    void GiveUp();

    bool ready_ = false;
    bool wasReady_ = false;
    std::string json_;
    std::shared_ptr<LaunchSpreadsheetJSON> spreadsheetData_;
};

}  // namespace game
