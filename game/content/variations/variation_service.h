#pragma once

#include "engine/core/callback.h"
#include "engine/core/task.h"
#include "game/content/variations/get_patches_helper.h"
#include "game/content/variations/i_variation_service.h"

namespace game {

/// Events of the shared dispatcher.
struct VariationServiceEvents {
    static constexpr std::string_view VARIATION_DEFINITION_CHANGED = "VARIATION_DEFINITION_CHANGED";
    /// Declared for listeners; the key "variations.patches" is what changes.
    static constexpr std::string_view PATCHES_CHANGED = "PATCHES_CHANGED";
};

/// Says which patches apply to a sheet, by the definition "variations", the A/B tests and the player's language. The
/// store has the main sheet's list as "variations.patches", the sheet itself first.
class VariationService : public IVariationService {
public:
    using PatchCallback = engine::Callback<void(const std::string&)>;

    static constexpr std::string_view variationFilename = "variations";

    static VariationService& Instance();

    /// What is missing or wrong is logged, and then nothing is published.
    void LoadVariationFile();
    const List<std::string>& patches() const override { return patches_; }
    List<std::string> getPatches(const std::string& sheet) const override;
    const VariationJSON* variationDefinition() const override {
        return variationDefinition_ ? &*variationDefinition_ : nullptr;
    }
    void SetNativePatches(const std::string& language) override;
    List<std::string> GetNativePatches(const std::string& language) const override;
    bool NativeLanguageSupport(const std::string& language) const override;
    List<std::string> GetNativeLanguages() const override;

    /// Loads them into the store. Whenever such a batch is done, every callback ever given here is called; a language
    /// without any has no batch.
    void ApplyNativePatches(const std::string& language, engine::Callback<void()> callback = {});
    /// Calls back when it has failed too, which is logged.
    engine::Task<> ApplyNativePatchAsync(std::string patch, PatchCallback callback);

    /// "A" to "Z", then "N26" and so on.
    static std::string GetColumnName(int index);
    void PrintPatchList() const;

    /// The same for the same device in every run.
    static int UserIdOf(const std::string& deviceId);

private:
    void SetPatches();
    /// A language that the player has in another letter case, as the definition has it.
    std::string AsWritten(const std::string& language) const;
    void NativePatchApplied(const std::string& patch);

    std::optional<VariationJSON> variationDefinition_;
    GetPatchesHelper::PatchMap patchInfo_;
    List<std::string> patches_;
    engine::CallbackList<void()> appliedNativePatchesCallback_;
    Set<std::string> sheetsBeingApplied_;
};

}  // namespace game
