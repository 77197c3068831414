#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// Web addresses and their query strings.
namespace engine::text {

using QueryPairs = std::vector<std::pair<std::string, std::string>>;

/// Everything but letters and digits of ASCII and "-._~" as "%XX".
std::string PercentEncode(std::string_view text);
/// What is no "%XX" stays as it is.
std::string PercentDecode(std::string_view text);

/// "a=1&b=x%20y", in the order given.
std::string ToQuery(const QueryPairs& pairs);
/// Reads what `ToQuery` writes and what forms send ("+" for a blank). A leading "?" and empty pieces are skipped; a
/// piece without "=" is a name without value.
QueryPairs ParseQuery(std::string_view query);

/// An absolute http or https address with a host and without blanks or control characters.
bool IsWebAddress(std::string_view address);

}  // namespace engine::text
