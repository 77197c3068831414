#pragma once

#include "engine/core/math.h"
#include "game/learning/activities/objectives_model.h"

namespace game {

/// Makes the records of `ObjectivesModel`, `ResourceModel` and `ConfigDataService` from the rows of the sheet, and the
/// keys that tell how the player stands in each activity. The steps build on each other and run in their order here. The
/// first row with an id counts; a later one, or one without an id, is logged and skipped.
class ProcessDataService {
public:
    static ProcessDataService& Instance();

    void ProcessData();

    void ClearModel();
    /// Below "progress.activities." + id: the saved numbers of `Progress::Activities`, and the computed "available",
    /// "cost", "cancontinue" and "hasgoalprogress". "state.activities." + id + ".button" is the look on the map.
    void ResolveActivities();
    void ResolveObjectives();
    void ResolveVocabulary();
    void ResolveLearnedWords();
    void ResolveLanguages();
    void ResolveSkillLevels();
    void ResolvePurchasables();
    void ResolveResources();
    void ResolveConfigs();
    void ResolveProgressions();
    void ResolvePurchasableCosts();
    void ResolveLexicon();

    /// "FF8000" or "0xFF8000"; black for an empty cell, and for any other, which is logged.
    static engine::Color StringToColor(const std::string& background);
};

}  // namespace game
