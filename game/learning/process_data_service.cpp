/*
 * Turns the rows of the loaded sheet into the records that the game works with. `ProcessData`
 * empties the models and then runs the steps in turn; a step that reads a table walks its rows
 * through `ForEachRow` and stores what it makes in one of the shared models or in `Globals`.
 * `CheckId` turns down missing and repeated ids. The order matters: objectives look up activities,
 * resources look up purchasables, and the costs need both purchasables and resources. Activities
 * also listen to `Globals`, so a reload has to detach them before it drops them.
 */
#include "game/learning/process_data_service.h"

#include <algorithm>
#include <charconv>
#include <climits>
#include <cstdlib>

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/core/log_place.h"
#include "engine/text/text.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/composite_evaluator.h"
#include "game/learning/activities/activity_state.h"
#include "game/learning/activities/progress.h"
#include "game/learning/button_state_machine.h"
#include "game/learning/config_data_service.h"
#include "game/learning/expressions/expression_engine.h"
#include "game/learning/qrt_model.h"
#include "game/learning/resources/resource_model.h"

namespace game {

using engine::Bind;
using engine::Log;
using engine::text::Empty;

namespace {

/// How the log calls the rows of a table.
struct RowNames {
    // Ends the message about a missing id, so it is a plural in lower case.
    std::string_view all;
    // Begins the message about a duplicate, so it has a capital.
    std::string_view one;
};
constexpr RowNames kActivities{"activities", "Activity"};
constexpr RowNames kObjectives{"objectives", "Objective"};
constexpr RowNames kVocab{"vocab", "Vocab"};
constexpr RowNames kLanguages{"language choices", "Foreign Choice"};
constexpr RowNames kPurchasables{"purchasables", "Purchasable"};
constexpr RowNames kResources{"resources", "Resources"};
constexpr RowNames kProgressions{"progressions", "Progression"};
constexpr RowNames kSkillLevels{"skill levels", "Skill level"};

/// False, and logged, when there is no id or it is in `taken`.
bool CheckId(const std::string& id, const auto& taken, const RowNames& names) {
    if (id.empty()) {
        Log::Error("SPREADSHEET PARSE ERROR: Must provide id for all {}.", names.all);
        return false;
    }
    // `taken` may be a map or a set. It is only asked, so the caller has to add the id itself
    // after a true result, or the next duplicate would pass.
    if (taken.Has(id)) {
        Log::Error("SPREADSHEET PARSE ERROR: {} id must be unique. Detected duplicate id: {}", names.one, id);
        return false;
    }
    return true;
}

// The text is looked up at the moment of the call, so the strings have to be loaded before the
// sheet is processed.
std::string TextOf(const std::string& stringId) { return ExpressionEngine::Instance().getStringValue(stringId); }

/// A row that an error leaves is logged, and the next one follows.
template <class Row>
void ForEachRow(std::optional<std::vector<Row>> LaunchSpreadsheetJSON::* table, auto&& resolve) {
    const auto data = ObjectivesModel::Instance().spreadsheetData();
    // A sheet without this table is no error; the step then adds nothing.
    if (!data || !(*data.*table)) return;
    for (const Row& row : *(*data.*table)) {
        std::string id;
        // Rows of a type without an `id` member can be walked too; their id stays empty here.
        if constexpr (requires { row.id; }) id = row.id;
        const engine::LogPlace place(id.empty() ? id : "objectives, row " + id);
        // The try block sits inside the loop, so that an exception ends one row and not the whole
        // table. What that row had stored before it threw stays stored.
        try {
            resolve(row);
        } catch (const std::exception& error) {
            Log::Error("SPREADSHEET PARSE ERROR: {}", error.what());
        }
    }
}

// Fills the keys below the activity's progress path. The evaluators are bound to the record
// itself, and `unlock` must be set by now, because it decides how "available" is made.
void SetUpProgress(const std::shared_ptr<ActivityVO>& activity) {
    const std::string& id = activity->id();
    const std::string progress = Progress::Activities::Of(id);
    // This goes before the count is read below, which works on the value from the save.
    PersistenceShim::Instance().PersistAll(Progress::Activities(), progress);
    // The save gives it as a text, and no text is true to who asks whether it was ever completed.
    const std::string completions = progress + std::string(Progress::Activities::complete_count);
    // A saved "3" becomes the number 3. A count of 0 skips the write and leaves the key as it was.
    if (const int count = Globals::Instance().Get<int>(completions)) Globals::Instance().Set(completions, count);
    // Without a requirement there is nothing to compute, so a plain true is enough. Otherwise
    // `Available` gives the value, with the unlock's resource and the key that unlocks everything
    // as its inputs.
    if (activity->unlock.empty())
        Globals::Instance().Set(progress + "available", true);
    else
        CompositeEvaluator::Create(progress + "available", Bind<&ActivityVO::Available>(activity),
                                   {Progress::Resource(activity->unlock), std::string(Progress::QA::unlock_all)});

    // One state object serves the three computed keys below. Each names the key it depends on,
    // "completegoals" or "attempts"; a method that starts to read another key needs that key in
    // its list too.
    const auto state = std::make_shared<ActivityState>(activity);
    CompositeEvaluator::Create(progress + "cost", Bind<&ActivityState::Cost>(state), {progress + "completegoals"});
    CompositeEvaluator::Create(progress + "cancontinue", Bind<&ActivityState::CanContinue>(state),
                               {progress + "completegoals"});
    CompositeEvaluator::Create(progress + "hasgoalprogress", Bind<&ActivityState::HasGoalProgress>(state),
                               {progress + "attempts"});
    ButtonStateMachine::Create("state.activities." + id + ".button", "progress.effects.highlighted",
                               "sheet.activities." + id + ".id", progress + "available");
}

}  // namespace

ProcessDataService& ProcessDataService::Instance() { return engine::Single<ProcessDataService>(); }

void ProcessDataService::ProcessData() {
    // This returns before `ClearModel`, so a blank sheet leaves the records of the previous one in
    // place.
    if (!ObjectivesModel::Instance().spreadsheetData()) return Log::Error("Blank spreadsheet loaded.");
    Log::Info("Check data integrity, build hierarchy, gather resources.");
    // This has to come first: ids left over from an earlier run would make the same ids in the new
    // sheet look like duplicates.
    ClearModel();
    ResolveActivities();
    ResolveObjectives();
    ResolveVocabulary();
    ResolveLearnedWords();
    ResolveLanguages();
    ResolveSkillLevels();
    // Purchasables go before resources, because the tags of a resource name its offers by id and
    // are resolved at once.
    ResolvePurchasables();
    ResolveResources();
    ResolveConfigs();
    ResolveProgressions();
    // This needs the finished purchasables and the hard currency, which is known only after the
    // tags of the resources were read.
    ResolvePurchasableCosts();
    ResolveLexicon();
}

void ProcessDataService::ClearModel() {
    ObjectivesModel& model = ObjectivesModel::Instance();
    // A listener is found again by its key and its bound activity, so this loop needs the map
    // while it is still filled. Without it the old activities would go on hearing about learned
    // words after a reload. The key must be spelled as in `ResolveActivities`.
    for (const auto& [id, activity] : model.activities)
        Globals::Instance().RemoveListener("sheet.activities." + id + ".words_learned",
                                           Bind<&ActivityVO::OnWordsLearnedChanged>(activity));
    model.activities.clear();
    model.objectives.clear();
    model.vocab.clear();
    model.wordMeterWords.clear();
    model.languageChoices.clear();
    model.skillLevels.clear();
    ConfigDataService::Instance().Clear();
    ResourceModel::Instance().ClearPurchasables();
}

void ProcessDataService::ResolveActivities() {
    auto& activities = ObjectivesModel::Instance().activities;
    ForEachRow(&LaunchSpreadsheetJSON::activities, [&](const ActivitiesJSON& row) {
        // The check comes before anything is created, so that a duplicate adds no second listener
        // and no second set of progress keys.
        if (!CheckId(row.id, activities, kActivities)) return;
        const auto activity = std::make_shared<ActivityVO>(row.id);
        // The cell is copied as it stands, while `ResolveObjectives` passes its own name through
        // `TextOf`.
        activity->name = row.name_at_strings;
        activity->iconURL = row.icon;
        activity->bwIconURL = row.bw_icon;
        activity->loadingImage = row.loading_image;
        activity->loadingHint = row.loading_hint;
        activity->backgroundColor = StringToColor(row.background_color);
        activity->unlock = row.unlock_requirements;
        activity->description = row.string_at_description;
        activity->module = row.module;
        activity->showCompletionPopup = row.show_completion_popup;
        activity->first_time_reward = row.first_time_reward;
        activity->accuracy_mod = row.accuracy_mod;
        activity->speed_mod = row.speed_mod;
        activity->speed_mod_gate = row.speed_mod_gate;
        activity->accuracy_mod_gate = row.accuracy_mod_gate;
        activity->dual_mod_gate = row.dual_mod_gate;
        activity->is_assesment = row.is_assesment;
        activity->subsequent_reward = row.subsequent_reward;
        activity->grammarConcept = row.grammar_concept;
        activity->unique_word_count = row.unique_word_count;
        Globals::Instance().AddListener("sheet.activities." + row.id + ".words_learned",
                                        Bind<&ActivityVO::OnWordsLearnedChanged>(activity));
        activities.insert_or_assign(row.id, activity);
        // This comes last because it reads `unlock` from the finished record.
        SetUpProgress(activity);
    });
}

void ProcessDataService::ResolveObjectives() {
    ObjectivesModel& model = ObjectivesModel::Instance();
    ForEachRow(&LaunchSpreadsheetJSON::objectives, [&](const ObjectiveJSON& row) {
        const auto objective = std::make_shared<ObjectiveVO>(row.id);
        objective->name = TextOf(row.name_at_strings);
        objective->map = row.map;
        objective->iconURL = row.icon;
        objective->unlockReward = row.unlock_reward;
        objective->statsReward = row.stats_reward;
        objective->otherReward = row.other_reward;
        objective->unlock = row.unlock_requirements;
        objective->description = TextOf(row.description_at_strings);
        // The cell "a1, a2,,a3" gives the pieces "a1", " a2" and "a3": the empty one is dropped,
        // and trimming removes the blank that would spoil the lookup.
        for (const std::string& piece : engine::text::Split(row.activities, ",", Empty::Drop)) {
            const std::string id = engine::text::Trim(piece);
            // An id without an activity is logged and left out, and the objective keeps the others
            // in the order of the cell.
            if (const auto* activity = model.activities.Find(id))
                objective->activities.push_back(*activity);
            else
                Log::Error("Could not find activity: {} for objective: {}", id, row.id);
        }
        // The id is checked last, so the unknown activities of a row are logged even when the row
        // itself is turned down.
        if (CheckId(row.id, model.objectives, kObjectives)) model.objectives.insert_or_assign(row.id, objective);
    });
}

void ProcessDataService::ResolveVocabulary() {
    auto& vocab = ObjectivesModel::Instance().vocab;
    ForEachRow(&LaunchSpreadsheetJSON::vocab, [&](const VocabJSON& row) {
        if (!CheckId(row.id, vocab, kVocab)) return;
        const auto word = std::make_shared<VocabVO>();
        word->id = row.id;
        word->imageURL = row.image;
        word->packURL = row.pack;
        word->audioURL = row.audio;
        vocab.insert_or_assign(row.id, word);
    });
}

void ProcessDataService::ResolveLearnedWords() {
    auto& words = ObjectivesModel::Instance().wordMeterWords;
    ForEachRow(&LaunchSpreadsheetJSON::word_meter_data, [&](const WordMeterJSON& row) {
        // The key is in lower case, so that words are matched whatever their case; a lookup has to
        // lower its word too.
        const std::string word = engine::text::Lower(row.word);
        // "Running" with the family "run" is stored as "running" to "run"; "Cat" without a family
        // becomes "cat" to "Cat". The first row of a word wins, and a repeated word is passed over
        // without a log entry.
        if (!words.Has(word)) words.insert_or_assign(word, row.family.empty() ? row.word : row.family);
    });
}

void ProcessDataService::ResolveLanguages() {
    auto& choices = ObjectivesModel::Instance().languageChoices;
    ForEachRow(&LaunchSpreadsheetJSON::languages, [&](const LanguagesJSON& row) {
        // A language that isn't enabled is stored as well and carries its flag along, so whoever
        // shows the choices has to look at it.
        if (CheckId(row.id, choices, kLanguages))
            choices.insert_or_assign(row.id, Share(LanguageVO{row.id, row.name, row.foreign_name, row.spreadsheet,
                                                              row.enabled, row.flag_url}));
    });
}

void ProcessDataService::ResolveSkillLevels() {
    // The skill levels are a list in the order of the rows, which can't be asked for an id, so the
    // ids seen so far are kept here.
    Set<std::string> ids;
    ForEachRow(&LaunchSpreadsheetJSON::skill_level, [&](const SkillLevelJSON& row) {
        if (!CheckId(row.id, ids, kSkillLevels)) return;
        ids.Add(row.id);
        // The objectives stay ids and aren't looked up in the model, unlike the activities of an
        // objective.
        ObjectivesModel::Instance().skillLevels.push_back(
            Share(SkillLevelVO{.id = row.id,
                               .name = TextOf(row.name_at_strings),
                               .iconURL = row.icon,
                               .backgroundColor = StringToColor(row.background_color),
                               .objectives = engine::text::Split(row.objectives, ",", Empty::Drop),
                               .enabled = row.enabled,
                               .rootAdventure = row.root_adventure}));
    });
}

void ProcessDataService::ResolvePurchasables() {
    auto& purchasables = ResourceModel::Instance().purchasables;
    ForEachRow(&LaunchSpreadsheetJSON::purchasable, [&](const PurchasableJSON& row) {
        if (!CheckId(row.id, purchasables, kPurchasables)) return;
        const auto purchasable = std::make_shared<PurchasableVO>(row.id);
        purchasable->description = TextOf(row.description_at_strings);
        // This is still an expression. `ResolvePurchasableCosts` makes a count and a resource of
        // it once the resources exist.
        purchasable->softCost = row.cost_soft;
        purchasable->hardCost = row.cost_hard;
        purchasable->best_value = row.best_value;
        purchasable->requirements = row.requirements;
        purchasable->rewards = row.rewards;
        purchasable->iconURL = row.icon;
        purchasables.insert_or_assign(row.id, purchasable);
    });
}

void ProcessDataService::ResolveResources() {
    Set<std::string> ids;
    ForEachRow(&LaunchSpreadsheetJSON::resources, [&](const ResourcesJSON& row) {
        const auto resource = std::make_shared<ResourceVO>(row.id);
        resource->nameStr = row.name_at_string;
        resource->descriptionStr = row.description_at_strings;
        resource->iconURL = row.icon;
        resource->disabledIconURL = row.disabled_icon;
        resource->displayType = row.display_type;
        QRTModel::Instance().SetupResourceTags(ResourceTagSet{row.tags, resource});
        if (!CheckId(row.id, ids, kResources)) return;
        ids.Add(row.id);
        ResourceModel::Instance().resources.push_back(resource);
    });
}

void ProcessDataService::ResolveConfigs() {
    ForEachRow(&LaunchSpreadsheetJSON::config, [&](const ConfigJSON& row) {
        ConfigDataService::Instance().Add(row.id, row.value);
    });
}

void ProcessDataService::ResolveProgressions() {
    Set<std::string> ids;
    ForEachRow(&LaunchSpreadsheetJSON::progression, [&](const ProgressionJSON& row) {
        if (!CheckId(row.id, ids, kProgressions)) return;
        ids.Add(row.id);
        const auto progression = std::make_shared<ProgressionVO>(row.id);
        progression->onCompleteActions = row.on_completion_action;
        // Source and target are taken over from their cells without a lookup among the resources.
        progression->sourceResourceValue = row.source_resource_at_resources;
        progression->sourceThreshold = row.source_threshold;
        progression->targetResourceValue = row.target_resource_at_resources;
        progression->targetThreshold = row.target_threshold;
        progression->validCriteria = row.valid_criteria;
        ResourceModel::Instance().progressions.push_back(progression);
    });
}

void ProcessDataService::ResolvePurchasableCosts() {
    ResourceModel& model = ResourceModel::Instance();
    for (const auto& [id, purchasable] : model.purchasables) {
        // This is set even for an offer without a hard price; a `hardCost` of 0 is enough to keep
        // `hardAvailable` false.
        purchasable->hardResource = model.hard;
        // An offer without a soft price is normal, so it is skipped without a log entry and its
        // soft count and resource stay untouched.
        if (purchasable->softCost.empty()) continue;
        const auto price = ExpressionEngine::Instance().tryEvaluate(purchasable->softCost, ExpressionOptions::TEST);
        // An expression that gives no result, or a result without requirements, ends as an empty
        // list. It then takes the same path as one with several terms: it is logged, and the offer
        // gets no soft price.
        const auto terms = price.value_or(ExpressionResult()).requirementsResult.value_or(List<ResourceRequirement>());
        if (terms.size() != 1) {
            Log::Error("Couldn't process soft cost for purchasable: {} We support exactly 1 soft resource cost.", id);
            continue;
        }
        // The amount may be negative, and -50 gives a price of 50. It is widened first because the
        // absolute value of -2147483648 doesn't fit an int; as 2147483648 it is then capped at
        // 2147483647.
        purchasable->softCount = int(std::min<int64_t>(std::abs(int64_t(terms.front().amount)), INT_MAX));
        purchasable->softResource = terms.front().vo;
    }
}

void ProcessDataService::ResolveLexicon() {
    Set<std::string> keys;
    // Only the ids are needed, and a set merges repeated ones silently.
    ForEachRow(&LaunchSpreadsheetJSON::lexicon, [&](const LexiconJSON& row) { keys.Add(row.id); });
    // The set is stored even when the sheet has no lexicon, so that an empty one replaces the keys
    // of an earlier sheet.
    Globals::Instance().Set("lexicon.keys", Share(std::move(keys)));
}

engine::Color ProcessDataService::StringToColor(const std::string& background) {
    std::string_view digits = background;
    // `std::from_chars` doesn't accept a "0x" prefix in base 16; it would stop at the "x".
    if (digits.starts_with("0x") || digits.starts_with("0X")) digits.remove_prefix(2);
    uint64_t number = 0;
    const auto [end, error] = std::from_chars(digits.begin(), digits.end(), number, 16);
    // Reading must succeed and reach the end of the text, so "FF80G0" is refused although it
    // begins with valid digits. An empty cell also fails to parse, but it is excluded here and
    // stays black without a log entry.
    if (!background.empty() && (error != std::errc() || end != digits.end())) {
        Log::Error("SPREADSHEET PARSE ERROR: {} is no colour", background);
        number = 0;
    }
    // Each part is one byte, scaled to the range from 0 to 1. "FF8000" gives 255, 128 and 0, and
    // so 1, about 0.502 and 0. Bits above the lowest 24 are ignored, and the colour is always
    // opaque.
    const auto part = [&](int shift) { return float(number >> shift & 0xFF) / 255; };
    return {part(16), part(8), part(0), 1};
}

}  // namespace game
