#pragma once

#include <string>
#include <string_view>

#include "engine/core/routine.h"
#include "game/core/store/collections.h"

namespace game {

/// Reads subtitles in the SRT format. A block that is malformed is logged and left out.
class SRTParser {
public:
    struct SubtitleBlock {
        SubtitleBlock() = default;
        SubtitleBlock(int index, double from, double to, std::string text)
            : Index(index), Length(to - from), From(from), To(to), Text(std::move(text)) {}

        /// Shows nothing.
        static const SubtitleBlock& Blank();

        int Index = 0;
        /// In seconds, as are the next.
        double Length = 0;
        double From = 0;
        double To = 0;
        /// Lines are joined by "\r\n".
        std::string Text;
    };

    /// Sets the key to the file's `List<SubtitleBlock>` once that has been read. A file that can't be had leaves the
    /// key as it is.
    static engine::RoutineHandle ParseFileToVariable(const std::string& address, const std::string& key);
    static engine::Routine LoadFile(std::string address, std::string key);
    /// In file order, whatever their times.
    static List<SubtitleBlock> ParseString(std::string_view text);
};

}  // namespace game
