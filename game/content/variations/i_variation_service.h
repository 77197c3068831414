#pragma once

#include "game/content/variations/variation_json.h"

namespace game {

/// Which patches apply to a sheet, and in which languages there is content.
class IVariationService {
public:
    virtual ~IVariationService() = default;

    /// The main sheet and its patches; empty until they are published.
    virtual const List<std::string>& patches() const = 0;
    /// The sheet itself, then its patches.
    virtual List<std::string> getPatches(const std::string& sheet) const = 0;
    /// None until it is loaded.
    virtual const VariationJSON* variationDefinition() const = 0;
    /// Adds a language's patches, once more with each call, and publishes the main sheet's list again.
    virtual void SetNativePatches(const std::string& language) = 0;
    /// Those of the main sheet.
    virtual List<std::string> GetNativePatches(const std::string& language) const = 0;
    /// Letter case counts.
    virtual bool NativeLanguageSupport(const std::string& language) const = 0;
    virtual List<std::string> GetNativeLanguages() const = 0;
};

}  // namespace game
