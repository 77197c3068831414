/*
 * Turns names and values into query strings and back, and tests whether a string is an http or
 * https address. ToQuery and ParseQuery are built on the two percent functions, which work byte by
 * byte, so each byte of a character beyond ASCII becomes an escape of its own. The functions share
 * no state.
 */
#include "engine/text/query.h"

#include <algorithm>

#include "engine/text/text.h"

namespace engine::text {

namespace {

int HexValue(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    return -1;
}

bool IsPlain(char c) {
    return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
           std::string_view("-._~").contains(c);
}

}  // namespace

std::string PercentEncode(std::string_view text) {
    std::string encoded;
    for (const char c : text) {
        if (IsPlain(c)) {
            encoded += c;
        } else {
            static constexpr char kDigits[] = "0123456789ABCDEF";
            // The casts keep a byte above 0x7F from being shifted as a negative number: é is the
            // bytes C3 A9 and becomes %C3%A9.
            encoded.append({'%', kDigits[uint8_t(c) >> 4], kDigits[uint8_t(c) & 15]});
        }
    }
    return encoded;
}

std::string PercentDecode(std::string_view text) {
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        // An escape needs both digits within the text. Otherwise high or low is -1 and the % is
        // copied alone, so "%4" and "%zz" come out unchanged.
        const int high = text[i] == '%' && i + 2 < text.size() ? HexValue(text[i + 1]) : -1;
        const int low = high >= 0 ? HexValue(text[i + 2]) : -1;
        if (low < 0) {
            decoded += text[i];
        } else {
            decoded += char(high * 16 + low);
            i += 2;
        }
    }
    return decoded;
}

std::string ToQuery(const QueryPairs& pairs) {
    std::string query;
    for (const auto& [name, value] : pairs) {
        if (!query.empty()) query += '&';
        query += PercentEncode(name) + '=' + PercentEncode(value);
    }
    return query;
}

QueryPairs ParseQuery(std::string_view query) {
    if (query.starts_with('?')) query.remove_prefix(1);
    QueryPairs pairs;
    for (std::string& piece : Split(query, "&", Empty::Drop)) {
        // Before decoding, so that a plus sign written as %2B isn't taken for a blank.
        std::replace(piece.begin(), piece.end(), '+', ' ');
        const size_t mark = piece.find('=');
        pairs.emplace_back(
            PercentDecode(std::string_view(piece).substr(0, mark)),
            mark == std::string::npos ? std::string() : PercentDecode(std::string_view(piece).substr(mark + 1)));
    }
    return pairs;
}

bool IsWebAddress(std::string_view address) {
    const size_t mark = address.find("://");
    if (mark == std::string_view::npos) return false;
    const std::string scheme = Lower(address.substr(0, mark));
    if (scheme != "http" && scheme != "https") return false;
    if (std::any_of(address.begin(), address.end(), [](char c) { return uint8_t(c) <= ' ' || c == 0x7F; }))
        return false;
    const std::string_view rest = address.substr(mark + 3);
    const std::string_view host = rest.substr(0, rest.find_first_of("/?#\\"));
    // What stands before an @ is no host. Without one, npos + 1 is 0 and the whole of `host` is
    // tested.
    return !host.substr(host.find('@') + 1).empty();
}

}  // namespace engine::text
