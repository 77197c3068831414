/*
 * Runs regular expressions with ICU on UTF-8 texts. The constructor compiles the pattern once;
 * each search converts its text to UTF-16 and goes through Pattern::ForEach, which makes a matcher
 * of its own and hands each match to a callback that decides whether to go on. Read copies a match
 * out of the matcher, so that results outlive it. ICU reports errors as status codes, which Check
 * and the constructor turn into RegexError.
 */
#include "engine/text/regex.h"

#include <unicode/regex.h>

#include "engine/core/format.h"
#include "engine/text/text.h"

namespace engine {

namespace {

/// About milliseconds.
constexpr int32_t kTimeLimit = 500;

icu::UnicodeString ToIcu(std::string_view text) {
    const std::u16string units = text::ToUtf16(text);
    return {units.data(), int32_t(units.size())};
}

std::string FromIcu(const icu::UnicodeString& text) {
    return text::ToUtf8(std::u16string_view(text.getBuffer(), size_t(text.length())));
}

// Warnings pass, since U_FAILURE is true for errors only.
void Check(UErrorCode status) {
    if (status == U_REGEX_TIME_OUT || status == U_REGEX_STACK_OVERFLOW)
        throw RegexError("the search of a regular expression takes too long");
    if (U_FAILURE(status)) throw RegexError(Format("a regular expression failed: {}", u_errorName(status)));
}

}  // namespace

// The compiled pattern is only read once it is made. What a search changes lies in its matcher, so
// copies of a Regex can share one Pattern.
struct Regex::Pattern {
    std::unique_ptr<icu::RegexPattern> compiled;

    /// Calls `visit(matcher)` for each match until it gives false. `text` must outlive the call.
    template <class Visit>
    void ForEach(const icu::UnicodeString& text, Visit visit) const {
        UErrorCode status = U_ZERO_ERROR;
        const std::unique_ptr<icu::RegexMatcher> matcher(compiled->matcher(text, status));
        Check(status);
        matcher->setTimeLimit(kTimeLimit, status);
        // `find` gives false at the end of the text and on an error such as the time limit, so the
        // status must be looked at after the loop.
        while (matcher->find(status) && visit(*matcher)) {
        }
        Check(status);
    }
};

namespace {
RegexMatch Read(const icu::RegexMatcher& matcher) {
    UErrorCode status = U_ZERO_ERROR;
    RegexMatch match;
    match.start = size_t(matcher.start(status));
    match.length = size_t(matcher.end(status)) - match.start;
    // groupCount leaves out group 0, the whole match, hence the <=: a pattern with two groups
    // gives three entries.
    for (int32_t group = 0; group <= matcher.groupCount(); ++group)
        match.groups.push_back(FromIcu(matcher.group(group, status)));
    Check(status);
    return match;
}
}  // namespace

Regex::Regex(std::string_view pattern, int options) {
    uint32_t flags = UREGEX_UNIX_LINES;
    if (options & IgnoreCase) flags |= UREGEX_CASE_INSENSITIVE;
    if (options & Multiline) flags |= UREGEX_MULTILINE;
    if (options & DotAll) flags |= UREGEX_DOTALL;

    UErrorCode status = U_ZERO_ERROR;
    UParseError where{};
    auto made = std::make_shared<Pattern>();
    made->compiled.reset(icu::RegexPattern::compile(ToIcu(pattern), flags, where, status));
    if (U_FAILURE(status))
        throw RegexError(Format("{} is no regular expression: {} at {}", pattern, u_errorName(status), where.offset));
    pattern_ = std::move(made);
}

bool Regex::Matches(std::string_view text) const {
    bool found = false;
    pattern_->ForEach(ToIcu(text), [&](const icu::RegexMatcher&) {
        // One match is enough, so the callback ends the search.
        found = true;
        return false;
    });
    return found;
}

std::optional<RegexMatch> Regex::Match(std::string_view text) const {
    std::optional<RegexMatch> match;
    pattern_->ForEach(ToIcu(text), [&](const icu::RegexMatcher& matcher) {
        match = Read(matcher);
        return false;
    });
    return match;
}

std::vector<RegexMatch> Regex::FindAll(std::string_view text) const {
    std::vector<RegexMatch> matches;
    pattern_->ForEach(ToIcu(text), [&](const icu::RegexMatcher& matcher) {
        matches.push_back(Read(matcher));
        return true;
    });
    return matches;
}

std::string Regex::Replace(std::string_view text, const std::function<std::string(const RegexMatch&)>& with) const {
    // Matches give their places in UTF-16 units, so the pieces between them are cut from the
    // converted text.
    const std::u16string units = text::ToUtf16(text);
    std::string replaced;
    // Where the match before ended. For "a1b2" with matches at 1 and 3 it goes 0, 2, 4, and the
    // pieces are "a", "b" and an empty rest.
    size_t from = 0;
    for (const RegexMatch& match : FindAll(text)) {
        replaced += text::ToUtf8(std::u16string_view(units).substr(from, match.start - from));
        replaced += with(match);
        from = match.start + match.length;
    }
    return replaced + text::ToUtf8(std::u16string_view(units).substr(from));
}

std::string Regex::Replace(std::string_view text, std::string_view with) const {
    return Replace(text, [with](const RegexMatch& match) {
        std::string expanded;
        for (size_t i = 0; i < with.size(); ++i) {
            // A $ at the very end has nothing after it and is copied by the last branch. One digit
            // counts: "$12" is group 1 followed by a 2. A group that the pattern doesn't have
            // stays as written.
            const char next = with[i] == '$' && i + 1 < with.size() ? with[i + 1] : '\0';
            if (next == '$') {
                expanded += '$';
                ++i;
            } else if (next >= '0' && next <= '9' && size_t(next - '0') < match.groups.size()) {
                expanded += match.groups[size_t(next - '0')];
                ++i;
            } else {
                expanded += with[i];
            }
        }
        return expanded;
    });
}

std::string Regex::Escape(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        // Bytes of characters beyond ASCII are none of these and pass unchanged.
        if (std::string_view("\\^$.|?*+()[]{}-#&~ \t\n\r").contains(c)) escaped += '\\';
        escaped += c;
    }
    return escaped;
}

}  // namespace engine
