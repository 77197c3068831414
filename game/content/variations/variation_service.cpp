/*
 * Loads the definition of the variations and works out from it which patches go with which sheet.
 * LoadVariationFile must come first: it fills variationDefinition_, has GetPatchesHelper choose,
 * keeps a copy of the answer in patchInfo_, and publishes the main sheet's list through
 * SetPatches. A later change of language goes through SetNativePatches, which renews the copy and
 * the list. ApplyNativePatches is a separate path that loads patch sheets straight into the store
 * and tracks them in sheetsBeingApplied_ until the batch is done.
 */
#include "game/content/variations/variation_service.h"

#include "engine/assets/resources.h"
#include "engine/core/instances.h"
#include "engine/text/text.h"
#include "game/content/data_loader.h"
#include "game/content/language_service.h"
#include "game/core/env_model.h"
#include "game/core/events/dispatcher.h"
#include "game/core/i_analytics_service.h"
#include "game/core/store/globals_jsonx.h"
#include "game/core/store/provided.h"
#include "game/core/store/vars.h"

namespace game {

using engine::Log;

VariationService& VariationService::Instance() { return engine::Single<VariationService>(); }

void VariationService::LoadVariationFile() {
    const auto text = engine::Resources::Instance().LoadText(std::string(variationFilename));
    if (!text) return Log::Error("VARIATION: No variation file found.");
    if (text->empty()) return Log::Error("VARIATION: Invalid variation file.");
    engine::Guarded("reading the variations",
                    [&] { variationDefinition_ = engine::FromJson<VariationJSON>(engine::Json::Parse(*text)); });
    if (!variationDefinition_) return Log::Error("VARIATION: Variation file format incorrect.");
    // SetPatches takes front() of this list, so it can't be empty there. The definition stays set
    // all the same, which is why the methods for native patches test mainPatches again.
    if (variationDefinition_->mainPatches.empty())
        return Log::Error("VARIATION: No main patch to load. Cannot proceed.");

    const List<std::string> languages = GetNativeLanguages();
    if (!languages.empty()) Globals::Instance().Set("variations.options", Share(languages));
    // Goes out before the patches are chosen: a listener that runs now finds the definition and
    // the languages, but not yet the new patches().
    Dispatcher::Instance().Dispatch(VariationServiceEvents::VARIATION_DEFINITION_CHANGED);

    EnvModel& env = EnvModel::Instance();
    GetPatchesHelper& helper = GetPatchesHelper::Instance();
    patchInfo_ =
        helper.determineAndComitPatches(variationDefinition_->variations, UserIdOf(env.deviceID()), env.label());
    SetPatches();
    if (!helper.ActiveABTests.empty()) Provided<IAnalyticsService>::Instance().UpdateABTests(helper.ActiveABTests);
    LanguageService::Instance().SetSupportedLanguages(languages);
}

// Builds the list anew, so the fixed entries don't pile up over several calls. With mainPatches
// "main" and "a", "b" from the environment and "c" chosen for "main", it is main, a, b, c. Where
// PatchesService merges such a list, c has the last word.
void VariationService::SetPatches() {
    patches_ = variationDefinition_->mainPatches;
    const List<std::string>& more = EnvModel::Instance().mainPatches;
    patches_.insert(patches_.end(), more.begin(), more.end());
    if (const auto* chosen = patchInfo_.Find(variationDefinition_->mainPatches.front()))
        patches_.insert(patches_.end(), chosen->begin(), chosen->end());
    Globals::Instance().Set(Vars::Variations::PATCHES, Share(patches_));
}

// Only the chosen patches follow the sheet; the rest of mainPatches and those of the environment
// aren't added, even for the main sheet.
List<std::string> VariationService::getPatches(const std::string& sheet) const {
    if (patchInfo_.empty()) Log::Warning("VARIATION: Empty data set, did you call this before downloading ab test?");
    List<std::string> patches{sheet};
    if (const auto* chosen = patchInfo_.Find(sheet)) patches.insert(patches.end(), chosen->begin(), chosen->end());
    return patches;
}

void VariationService::SetNativePatches(const std::string& language) {
    if (!variationDefinition_ || variationDefinition_->mainPatches.empty()) return;
    patchInfo_ = GetPatchesHelper::Instance().setLocalizationVariationForLanguage(AsWritten(language),
                                                                                  variationDefinition_->variations);
    SetPatches();
}

List<std::string> VariationService::GetNativePatches(const std::string& language) const {
    if (!variationDefinition_ || variationDefinition_->mainPatches.empty()) return {};
    return GetPatchesHelper::getLocalPatchList(variationDefinition_->variations, AsWritten(language),
                                               variationDefinition_->mainPatches.front());
}

// An exact match wins; otherwise "english" finds "English". An unknown language comes back
// unchanged. The definition must be loaded, so callers check that first.
std::string VariationService::AsWritten(const std::string& language) const {
    const auto& languages = variationDefinition_->variations.Localization;
    if (!languages.Has(language))
        for (const auto& [written, patches] : languages)
            if (engine::text::EqualsIgnoringCase(written, language)) return written;
    return language;
}

void VariationService::ApplyNativePatches(const std::string& language, engine::Callback<void()> callback) {
    // Kept even when the language has no patches, and then first called at the end of a later
    // batch.
    if (callback) appliedNativePatchesCallback_.Add(std::move(callback));
    const List<std::string> patches = GetNativePatches(language);
    // One may be applied before its call returns, and that must not end the batch.
    for (const std::string& patch : patches) sheetsBeingApplied_.Add(patch);
    for (const std::string& patch : patches)
        ApplyNativePatchAsync(patch, engine::Bind<&VariationService::NativePatchApplied>(this)).Drop();
}

engine::Task<> VariationService::ApplyNativePatchAsync(std::string patch, PatchCallback callback) {
    try {
        const auto text = co_await DataLoader::Instance().GetRawFileAsync(patch);
        if (!text) throw std::runtime_error("there is no such sheet");
        GlobalsJSONX::LoadJSON("sheet", *text);
    } catch (const std::exception& error) {
        Log::Error("PATCH FAIL: {} {}", patch, error.what());
    }
    // Stands outside the try block, so a failed patch is reported as well; otherwise its name
    // would stay in sheetsBeingApplied_ and the batch would never end.
    callback(patch);
}

void VariationService::NativePatchApplied(const std::string& patch) {
    if (!sheetsBeingApplied_.Remove(patch)) return Log::Error("{} was not applied by the batch apply method", patch);
    if (sheetsBeingApplied_.empty()) appliedNativePatchesCallback_();
}

bool VariationService::NativeLanguageSupport(const std::string& language) const {
    return variationDefinition_ && variationDefinition_->variations.Localization.Has(language);
}

List<std::string> VariationService::GetNativeLanguages() const {
    List<std::string> languages;
    if (variationDefinition_)
        for (const auto& [language, patches] : variationDefinition_->variations.Localization)
            languages.push_back(language);
    return languages;
}

std::string VariationService::GetColumnName(int index) {
    return index >= 0 && index < 26 ? std::string(1, char('A' + index)) : "N" + std::to_string(index);
}

void VariationService::PrintPatchList() const {
    Log::Info("Patch list:\n{}", engine::text::Join(getPatches("p_test"), "\n"));
}

// Mixes the UTF-16 units in turn into two sums that wrap at 32 bits, then joins them. For "ab" the
// first becomes 177573 ^ 97 = 177604 and the second 177573 ^ 98 = 177607. The result may be
// negative, which hashIntToULong allows for. A change here gives devices other ids and so other
// segments in new draws.
int VariationService::UserIdOf(const std::string& deviceId) {
    uint32_t sums[2] = {5381, 5381};
    int next = 0;
    for (const char16_t unit : engine::text::ToUtf16(deviceId)) {
        sums[next] = (sums[next] * 33) ^ unit;
        next ^= 1;
    }
    return int(sums[0] + sums[1] * 1566083941u);
}

}  // namespace game
