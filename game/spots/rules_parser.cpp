/*
 * Reads rules of the form label and amount, one a line, and compares them with the registered
 * spots. Parse cuts the text into lines and strips comments, ParseLine turns each into a
 * Constraint under its lower-cased label, and Check holds the counts against them. Parse doesn't
 * clear what was read before, so Clear must come first where a parser is to start afresh.
 */
#include "game/spots/rules_parser.h"

#include <charconv>

#include "engine/text/text.h"

namespace game {

namespace {

constexpr std::string_view kFormat = "Correct Format:\n<label> <amount>";
constexpr std::string_view kExamples = "Examples:\nPlayerStart 1\nViewBoard 0+\nConversable 1-9";
constexpr std::string_view kSpace = " \t\r\n\v\f";

std::string_view Trim(std::string_view text) {
    const size_t first = text.find_first_not_of(kSpace);
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(kSpace) - first + 1);
}

bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsLetterOrDigit(char c) { return IsDigit(c) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

std::string_view WithoutComment(std::string_view line) {
    // A mark that isn't there gives npos, the largest value, so the smaller one is the first
    // comment or else the whole line.
    return Trim(line.substr(0, std::min(line.find("//"), line.find('#'))));
}

/// The pieces of an amount between its indicators, without empty ones.
List<std::string> Pieces(std::string_view amount) {
    List<std::string> pieces(1);
    for (const char c : amount)
        if (c == '-' || c == '+')
            pieces.emplace_back();
        else
            pieces.back() += c;
    // "0+" leaves an empty piece behind the sign. Without it "0+" has one piece and "1-9" two,
    // which ParseLine counts on.
    std::erase(pieces, "");
    return pieces;
}

/// None when it is more than a spot's count can be.
std::optional<int> Number(const std::string& digits) {
    int number = 0;
    // Digits beyond the range of int, such as 2147483648, give an error code here instead of a
    // wrapped number.
    const auto read = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    return read.ec == std::errc() ? std::optional(number) : std::nullopt;
}

}  // namespace

void RulesParser::Parse(std::string_view text) {
    int lineNum = 0;
    for (size_t begin = 0; begin < text.size();) {
        // The last line may lack its line break; then begin passes the end of the text and the
        // loop stops.
        const size_t end = std::min(text.find('\n', begin), text.size());
        std::string_view line = text.substr(begin, end - begin);
        if (line.ends_with('\r')) line.remove_suffix(1);
        begin = end + 1;
        ++lineNum;
        const std::string_view rule = WithoutComment(line);
        if (rule.empty()) continue;
        const auto error = ParseLine(std::string(rule), lineNum);
        if (!error) continue;
        if (log)
            engine::Log::Error("Rules Parsing Error on line {}: {}\n{}\n{}\n{}", lineNum, line, *error, kFormat,
                               kExamples);
        // The first bad line ends the reading, but the rules before it stay in force.
        return;
    }
}

std::optional<std::string> RulesParser::ParseLine(const std::string& line, int lineNum) {
    // The line comes trimmed, so neither the label before the delimiter nor the amount behind it
    // can be empty.
    const size_t delimiter = line.find_first_of(" \t");
    if (delimiter == line.npos) return "You must have both a label and an amount indicator.";
    const std::string label = line.substr(0, delimiter);
    if (!std::ranges::all_of(label, IsLetterOrDigit))
        return "Label can only contain alphanumeric characters. This didn't work: " + label;

    const std::string amount(Trim(std::string_view(line).substr(delimiter)));
    for (const char indicator : {'-', '+'}) {
        // Different first and last places mean that the sign occurs twice.
        if (amount.find(indicator) != amount.rfind(indicator))
            return std::string("Incorrectly formatted amount. Too many '") + indicator + "' characters: " + amount;
        if (amount.starts_with(indicator))
            return "Incorrectly formatted amount. Must start with a number. This didn't work: " + amount;
    }
    const bool isRange = amount.contains('-'), isOpen = amount.contains('+');
    if (isRange && isOpen) return "Incorrectly formatted amount. Cannot contain '-' and '+': " + amount;
    const auto pieces = Pieces(amount);
    // Catches "3-", which has one piece where a range needs two, and "1+2", which has two where
    // one is due.
    if (pieces.size() != (isRange ? 2 : 1)) return "Incorectly formatted amount. This didn't work: " + amount;
    if (!std::ranges::all_of(pieces.front(), IsDigit))
        return "The amount must be a positive integer. This didn't work: " + pieces.front();
    if (!std::ranges::all_of(pieces.back(), IsDigit))
        return "The max value must be a positive integer. This didn't work: " + pieces.back();

    // A plain "5" has a single piece that is both front and back, so min and max are both 5.
    const auto min = Number(pieces.front()), max = Number(pieces.back());
    if (!min || !max) return "The amount is too large: " + amount;
    Constraint rule{engine::text::Lower(label), *min, isOpen ? std::numeric_limits<int>::max() : *max, line, lineNum};
    // Equal bounds pass: "4-4" is the same as "4".
    if (rule.max < rule.min) return "Max must be greater than min: " + amount;
    if (constraints.Has(rule.label)) return "Multiple definitions of: " + label + " (It is NOT case sensitive)";
    constraints[rule.label] = rule;
    // Keeps the spelling of the rules for those who choose a label, while the key above is
    // lower-cased.
    labelOptions.push_back(label);
    return std::nullopt;
}

bool RulesParser::Check(const Constraint& rule, size_t count) {
    // The bounds were read from digits alone and can't be negative, so the casts keep their
    // values. For "1-9", 9 passes and 10 fails.
    return count >= size_t(rule.min) && count <= size_t(rule.max);
}

bool RulesParser::Check(const SpotsByLabel& spots) const {
    bool isFine = true;
    // Notes the failure and goes on, so one check reports all violations. Without a log the
    // verdict is the same.
    const auto fail = [&](const std::string& message) {
        isFine = false;
        if (log) engine::Log::Write(engine::LogLevel::Error, message);
    };
    for (const auto& [label, rule] : constraints) {
        const auto* found = spots.Find(label);
        // A label without spots counts as 0, which breaks "1" but satisfies "0+".
        const size_t count = found ? found->size() : 0;
        if (!Check(rule, count))
            fail(fmt::format("Violated rule \"{}\" on line {}. Found {} of {}", rule.line, rule.lineNum, count, label));
    }
    // The other way round: spots that no rule names fail too. Lists that UnRegister has emptied
    // are passed over.
    for (const auto& [label, found] : spots)
        if (!constraints.Has(label) && !found.empty())
            fail(fmt::format("Unknown TARNObject \"{}\" Found {}", label, found.size()));
    return isFine;
}

void RulesParser::Clear() {
    constraints.clear();
    labelOptions.clear();
}

}  // namespace game
