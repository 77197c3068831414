#pragma once

#include <cfloat>
#include <climits>
#include <stdexcept>

#include "game/learning/i_base_vo.h"
#include "game/learning/resources/resource_requirement.h"

namespace game {

/// What becomes of the resources that an expression names.
enum class ExpressionOptions {
    /// Changed by the amounts as they are written, if they suffice.
    ANY,
    /// Given.
    GRANT_RESOURCES,
    /// Taken, if they suffice.
    REVOKE_RESOURCES,
    /// Tested as a price; nothing changes.
    TEST,
    /// Tested as written; nothing changes.
    GET_AS_REQUIREMENTS
};
constexpr auto EnumMembers(ExpressionOptions) {
    using engine::EnumMember;
    return std::array{EnumMember{"ANY", 0}, EnumMember{"GRANT_RESOURCES", 1}, EnumMember{"REVOKE_RESOURCES", 2},
                      EnumMember{"TEST", 3}, EnumMember{"GET_AS_REQUIREMENTS", 4}};
}

/// A text that is no expression, can't be read as one, or can't be evaluated as things are.
struct ExpressionError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// What an expression gives. Its kind decides which fields are filled.
struct ExpressionResult {
    /// What `intResult` and `floatResult` hold when a variable is of another type.
    static constexpr int kNoInt = INT_MIN;
    static constexpr float kNoFloat = -FLT_MAX;

    bool boolResult = false;
    std::optional<std::string> stringResult = {};
    int intResult = 0;
    float floatResult = 0;
    std::shared_ptr<IBaseVO> voResult = {};
    /// One for each resource that the expression names.
    std::optional<List<ResourceRequirement>> requirementsResult = {};

    /// For the log: the resources it names.
    std::string ToString() const;
};

/// A text that was read once and is evaluated as often as needed, each time with the values of that moment.
class BaseExpression {
public:
    virtual ~BaseExpression() = default;

    /// None when what it reads isn't there.
    virtual std::optional<ExpressionResult> execute(ExpressionOptions options) const = 0;
};

/// The expression of an empty text.
class NullExpression : public BaseExpression {
public:
    std::optional<ExpressionResult> execute(ExpressionOptions) const override { return ExpressionResult(); }
};

}  // namespace game
