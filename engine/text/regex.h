#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct RegexError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct RegexMatch {
    /// The whole match, then each group; a group that took no part is empty.
    std::vector<std::string> groups;
    /// In UTF-16 units of the text.
    size_t start = 0;
    size_t length = 0;

    const std::string& operator[](size_t group) const { return groups.at(group); }
};

/// A regular expression. A search that runs away throws `RegexError` after about half a second, as does a pattern that
/// can't be read. Making one costs more than a search: keep it where it is used often. Usable from several threads.
class Regex {
public:
    enum Options { None = 0, IgnoreCase = 1, Multiline = 2, DotAll = 4 };

    /// Only a line feed ends a line.
    explicit Regex(std::string_view pattern, int options = None);

    /// Anywhere in the text.
    bool Matches(std::string_view text) const;
    /// The leftmost match; none when there is none.
    std::optional<RegexMatch> Match(std::string_view text) const;
    std::vector<RegexMatch> FindAll(std::string_view text) const;
    /// Every match. "$1" stands for a group, "$0" for the match, "$$" for a dollar sign.
    std::string Replace(std::string_view text, std::string_view with) const;
    std::string Replace(std::string_view text, const std::function<std::string(const RegexMatch&)>& with) const;

    /// The pattern that matches exactly this text.
    static std::string Escape(std::string_view text);

private:
    struct Pattern;
    std::shared_ptr<const Pattern> pattern_;
};

}  // namespace engine
