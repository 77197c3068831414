#pragma once

#include <string>

namespace game {

/// Answers the "this." ids of the bindings below it.
class ILocalModel {
public:
    virtual ~ILocalModel() = default;

    /// The id comes in lower case, without its "this.". `TempGlobalModel::NO_VALUE` when there is none.
    virtual std::string GetValue(const std::string& valueId) = 0;
};

}  // namespace game
