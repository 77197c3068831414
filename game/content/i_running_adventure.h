#pragma once

#include <string>

namespace game {

/// The adventure that is played.
class IRunningAdventure {
public:
    virtual ~IRunningAdventure() = default;
    /// Empty while none runs.
    virtual const std::string& Activity() const = 0;
};

}  // namespace game
