#pragma once

#include <string>
#include <string_view>

namespace game {

/// What the developer's windows show of a log: whole lines from its end, of at most so many characters. A last line
/// that is longer than that is replaced by a message.
std::string LastLines(std::string_view text, int mostCharacters);

/// When such a window puts its text together: in the frame of a new record, but at most ten times a second, so that a
/// flood of them costs little.
class RebuildPace {
public:
    void Want() { isWanted_ = true; }
    /// True once for all that wanted it since the last time.
    bool IsDue();

private:
    bool isWanted_ = false;
    double next_ = 0;
};

}  // namespace game
