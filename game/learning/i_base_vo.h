#pragma once

#include <optional>
#include <string>

#include "engine/core/value.h"

namespace game {

/// A record of the content: a resource, an activity, a goal of an adventure.
class IBaseVO : public engine::Polymorphic {
public:
    /// Looks up what its cells name, once all records are there.
    virtual void ResolveData() = 0;
    /// The text that an expression gives, such as a link into the table of strings; none for an empty one.
    virtual std::optional<std::string> getParsedLinkExprString(const std::string& text) const = 0;
};

}  // namespace game
