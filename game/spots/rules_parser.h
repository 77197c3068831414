#pragma once

#include <limits>
#include <optional>

#include "game/core/console/qrt_log.h"
#include "game/core/store/collections.h"
#include "game/spots/art_code_contract.h"

namespace game {

using SpotsByLabel = Dictionary<std::string, List<engine::Ref<ArtCodeContract>>>;

/// Rules that say how many spots of each kind a scene must hold, one a line:
///
///     PlayerStart 1       // exactly one
///     Conversable 1-9     # from one to nine
///     ViewBoard 0+        // any number
///
/// Labels are compared without regard to case.
class RulesParser {
public:
    struct Constraint {
        /// In lower case.
        std::string label;
        int min = 0;
        int max = std::numeric_limits<int>::max();
        std::string line;
        int lineNum = 0;
    };

    /// Without a log, nothing of what is wrong is reported.
    explicit RulesParser(ILog* reports = nullptr) : log(reports) {}

    Dictionary<std::string, Constraint> constraints;
    /// The labels as they were written.
    List<std::string> labelOptions;
    ILog* log;

    /// Stops at the first line that can't be read; the rules before it hold.
    void Parse(std::string_view text);
    /// Takes a line without comment. Gives what is wrong with it, or none.
    std::optional<std::string> ParseLine(const std::string& line, int lineNum);
    /// Are the spots as many as each rule says, and none of a kind that no rule knows?
    bool Check(const SpotsByLabel& spots) const;
    static bool Check(const Constraint& rule, size_t count);
    List<std::string> Labels() const { return labelOptions; }
    void Clear();
};

}  // namespace game
