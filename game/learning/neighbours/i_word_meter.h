#pragma once

#include "game/core/store/collections.h"

namespace game {

/// Counts the words that the player has learned.
class IWordMeter {
public:
    virtual ~IWordMeter() = default;
    virtual void AddWords(const List<std::string>& words) = 0;
    /// Shows the new ones.
    virtual void PlayWordList() = 0;
};

}  // namespace game
