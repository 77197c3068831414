#pragma once

#include "game/content/variations/variation_json.h"

namespace game {

/// Decides once a run which segment of each A/B test this device is in, and which patches each sheet has for it.
///
/// A segment is forced by a developer, kept from an earlier run, given by the build's labels, or else drawn by weight
/// from the user id. What is forced or reset takes effect in the next run.
class GetPatchesHelper {
public:
    /// By sheet, the names of its patches in order.
    using PatchMap = Dictionary<std::string, List<std::string>>;
    /// By test, the id of its segment.
    using Segments = Dictionary<std::string, std::string>;

    static constexpr std::string_view ABTEST_KEY = "abtests";
    /// The entry "Languages" there names the language whose patches are always added, in place of "English".
    static constexpr std::string_view FORCED_ABTEST_KEY = "forced_abtests";

    static GetPatchesHelper& Instance();

    /// Those of the chosen segments and, behind them, of a language. A second call gives the first one's result, unless
    /// in test mode.
    const PatchMap& determineAndComitPatches(const VariationVO& variations, int userId, const std::string& systemLabels,
                                             const std::string& language = {}, bool testMode = false);
    PatchMap getUsingABTests(const List<ABTestVO>& tests, int userId, const std::string& systemLabels);
    /// None for a test that has none to choose from, which is logged.
    static const TestSegmentVO* getABTestSegment(const ABTestVO& test, int userId, const std::string& systemLabels);
    static bool LabelMatches(const std::string& testLabel, const std::string& systemLabels);
    static uint64_t hashIntToULong(int number);

    // Without a language, the active one's.
    static List<PatchSetVO> getLocalization(const VariationVO& variations, const std::string& language);
    static List<std::string> getLocalPatchList(const VariationVO& variations, const std::string& language,
                                               const std::string& sheet);
    /// Adds a language's patches to what was decided. Before that it adds nothing.
    const PatchMap& setLocalizationVariationForLanguage(const std::string& language, const VariationVO& variations);
    static void addToDict(PatchMap& patches, const List<PatchSetVO>& sets);
    static std::string getActiveLanguage();

    static void forceABTestSegment(const std::string& test, const std::string& segment);
    static void dontForceABTestSegment(const std::string& test);
    static void resetABTests();
    /// As saved; empty when there is none.
    static std::string GetActiveSegmentIDForTestID(const std::string& test);

    /// As in "&test=segment&test2=segment2".
    static std::string dictToQueryString(const Segments& segments);
    static Segments queryStringToDict(const std::string& text);
    static Segments getDictFromPrefKey(std::string_view key);

    /// Those decided last.
    Segments ActiveABTests;

private:
    PatchMap returnPatches_;
    bool isCommitted_ = false;
};

}  // namespace game
