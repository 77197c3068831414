/*
 * Evaluates text templates by repeated replacement in one string. Evaluate finds the innermost
 * marked part, EvaluatePart tells by its characters whether it is a comparison, an escape, a
 * choice or a key, and the result goes back into the string before the next search. Keys are noted
 * in currentKeys_ as they are read, and each evaluation clears that list first.
 */
#include "game/core/store/expressions.h"

#include "engine/core/format.h"
#include "engine/core/instances.h"
#include "engine/text/text.h"

namespace game {

namespace text = engine::text;

namespace {

constexpr std::string_view kStart = "#[";
constexpr std::string_view kEnd = "]#";
constexpr int kMaximumReplacements = 1000;

// Compares each piece with the first one as plain text, so "a==a==b" gives "False".
std::string Equal(const std::string& part) {
    const std::vector<std::string> pieces = text::Split(part, "==");
    return std::ranges::all_of(pieces, [&](const std::string& piece) { return piece == pieces[0]; }) ? "True" : "False";
}

std::string Unescaped(const std::string& part) { return text::Replace(text::Replace(part, "\\n", "\n"), "\\t", "\t"); }

std::string Chosen(const std::string& part) {
    const size_t then = part.find("$?$");
    const size_t otherwise = part.find("$:$");
    // A sentence may well hold a question mark and a colon.
    if (then == part.npos || otherwise == part.npos || otherwise < then + 3) return part;
    const std::string condition = part.substr(0, then);
    const std::optional<bool> isTrue = ParseBool(condition);
    if (!isTrue) throw std::invalid_argument(engine::Format("\"{}\" is neither True nor False", condition));
    // Both marks are 3 characters long. In "True$?$Go!$:$Wait" they stand at 4 and 10, so the
    // first text is the 3 characters from 7 and the second begins at 13.
    return *isTrue ? part.substr(then + 3, otherwise - then - 3) : part.substr(otherwise + 3);
}

}  // namespace

Expressions& Expressions::Instance() { return engine::Single<Expressions>(); }

std::string Expressions::Evaluate(std::string_view expression, const IGlobalStringDataProvider* provider) {
    currentKeys_.clear();
    std::string filled(expression);
    const auto mismatched = [&] {
        return std::invalid_argument(
            engine::Format("Missmatched indicatores {} {} in expression: {}", kStart, kEnd, expression));
    };
    for (int i = 0; i < kMaximumReplacements; ++i) {
        const size_t end = filled.find(kEnd);
        if (end == filled.npos) {
            if (filled.contains(kStart)) throw mismatched();
            return filled;
        }
        // The last start before the first end encloses no other marker. The search begins 2
        // characters before the end, so that the start lies wholly in front of it; the test keeps
        // that unsigned subtraction from wrapping.
        const size_t start = end < kStart.size() ? filled.npos : filled.rfind(kStart, end - kStart.size());
        if (start == filled.npos) throw mismatched();
        const size_t part = start + kStart.size();
        filled.replace(start, end + kEnd.size() - start, EvaluatePart(filled.substr(part, end - part), provider));
    }
    return filled;
}

List<std::string> Expressions::Keys(std::string_view expression, const IGlobalStringDataProvider* provider) {
    Evaluate(expression, provider);
    return currentKeys_;
}

std::string Expressions::EvaluatePart(const std::string& part, const IGlobalStringDataProvider* provider) {
    if (part.contains("==")) return Equal(part);
    if (part.contains('\\')) return Unescaped(part);
    // Without a question mark the second find gives npos, which is never below the colon, so a
    // part with a colon alone is read as a key.
    if (const size_t colon = part.find(':'); colon != part.npos && part.find('?') < colon) return Chosen(part);
    currentKeys_.push_back(part);
    return provider ? provider->Get<std::string>(part) : Globals::Instance().Get<std::string>(part);
}

}  // namespace game
