/*
 * Turns the text of an SRT file into a list of timed subtitles. `ParseFileToVariable` starts the
 * routine `LoadFile`, which fetches the file, drops a byte order mark and stores what
 * `ParseString` returns under the given key. `ParseString` cuts the text at blank lines, and
 * `ParseBlock` reads each piece by itself, so a bad one doesn't cost the others.
 */
#include "game/ui/video/srt_parser.h"

#include "engine/core/log.h"
#include "engine/net/web.h"
#include "engine/text/number.h"
#include "engine/text/regex.h"
#include "engine/text/text.h"
#include "game/core/events/engine_callbacks.h"
#include "game/core/store/globals.h"

namespace game {

namespace {

/// Cuts at the separators, of which the first one that fits counts. Empty pieces are kept.
std::vector<std::string> Cut(std::string_view text, std::initializer_list<std::string_view> separators) {
    // There is always a last piece to append to, so an empty text gives one empty piece.
    std::vector<std::string> pieces(1);
    while (!text.empty()) {
        const auto separator =
            std::ranges::find_if(separators, [&](std::string_view s) { return text.starts_with(s); });
        if (separator == separators.end()) {
            pieces.back() += text.front();
            text.remove_prefix(1);
        } else {
            pieces.emplace_back();
            text.remove_prefix(separator->size());
        }
    }
    return pieces;
}

/// Subtitles may count in the digits of Arabic or Persian.
std::string WithPlainDigits(std::string text) {
    // Within each script the digits differ only in their last byte, which is that of the zero plus
    // the digit.
    for (int digit = 0; digit < 10; ++digit)
        for (const char* zero : {"\xD9\xA0", "\xDB\xB0"})
            text = engine::text::Replace(text, std::string{zero[0], char(zero[1] + digit)}, std::to_string(digit));
    return text;
}

/// Seconds of "[-][days.]hours:minutes[:seconds[.fraction]]", or of a number of days.
std::optional<double> ParseTime(std::string_view text) {
    static const engine::Regex pattern(
        R"(^\s*(-?)(?:([0-9]{1,8})|(?:([0-9]{1,8})\.)?([0-9]{1,2}):([0-9]{1,2})(?::([0-9]{1,2})(\.[0-9]{1,7})?)?)\s*$)");
    const auto match = pattern.Match(text);
    if (!match) return std::nullopt;
    const auto number = [&](size_t group) {
        return (*match)[group].empty() ? 0 : *engine::text::ParseDouble((*match)[group]);
    };
    const double days = number(2) + number(3), hours = number(4), minutes = number(5), seconds = number(6);
    // The pattern bounds only how many digits there are, so "25:00" gets this far and is refused
    // here.
    if (hours > 23 || minutes > 59 || seconds > 59) return std::nullopt;
    // "1:02:03.5" gives (1 * 60 + 2) * 60 + 3 + 0.5 = 3723.5, as group 7 holds the fraction with
    // its point. A lone "2" is two days, 172800.
    const double time = ((days * 24 + hours) * 60 + minutes) * 60 + seconds + number(7);
    return (*match)[1].empty() ? time : -time;
}

std::optional<SRTParser::SubtitleBlock> ParseBlock(const std::string& block) {
    using engine::Log;
    // "\r\n" has to come before "\r", or each such line end would be cut twice and leave an empty
    // line between.
    const std::vector<std::string> lines = Cut(block, {"\r\n", "\r", "\n"});
    // The least is a number, the times and one line of text.
    if (lines.size() < 3) {
        Log::Error("Invalid block: {}", block);
        return std::nullopt;
    }
    const std::optional<int> index = engine::text::ParseInt(WithPlainDigits(lines[0]));
    if (!index) {
        Log::Error("Could not parse int from {}", lines[0]);
        return std::nullopt;
    }
    // SRT writes "00:00:01,500" with a comma, which `ParseTime` doesn't take. The text of the
    // subtitle keeps its commas and digits.
    const std::vector<std::string> times = Cut(engine::text::Replace(WithPlainDigits(lines[1]), ",", "."), {" --> "});
    if (times.size() != 2) {
        Log::Error("Invalid time stamps: {}", lines[1]);
        return std::nullopt;
    }
    const auto from = ParseTime(times[0]), to = ParseTime(times[1]);
    if (!from || !to) {
        Log::Error("Could not parse time from {} or {}", times[0], times[1]);
        return std::nullopt;
    }
    return SRTParser::SubtitleBlock(*index, *from, *to, engine::text::Join({lines.begin() + 2, lines.end()}, "\r\n"));
}

}  // namespace

const SRTParser::SubtitleBlock& SRTParser::SubtitleBlock::Blank() {
    static const SubtitleBlock blank;
    return blank;
}

engine::RoutineHandle SRTParser::ParseFileToVariable(const std::string& address, const std::string& key) {
    return EngineCallbacks::Instance().StartRoutine(LoadFile(address, key));
}

// Both strings are taken by value, because the routine goes on after the caller's own may be gone.
engine::Routine SRTParser::LoadFile(std::string address, std::string key) {
    const engine::WebResponse response = co_await engine::Web::Instance().Get(address);
    if (!response.error.empty() || response.status >= 400) {
        engine::Log::Warning("Could not get file at {}", address);
        co_return;
    }
    constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
    std::string_view text = response.body;
    // Left in, the mark would stand before the first block's number and that block would be lost.
    if (text.starts_with(kByteOrderMark)) text.remove_prefix(kByteOrderMark.size());
    Globals::Instance().Set(key, Share(ParseString(text)));
}

List<SRTParser::SubtitleBlock> SRTParser::ParseString(std::string_view text) {
    List<SubtitleBlock> blocks;
    for (const std::string& piece : Cut(text, {"\r\n\r\n", "\r\r", "\n\n"}))
        if (auto block = ParseBlock(piece)) blocks.push_back(std::move(*block));
    return blocks;
}

}  // namespace game
