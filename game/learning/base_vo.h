#pragma once

#include "game/core/store/scalar.h"
#include "game/learning/i_base_vo.h"

namespace game::Common {

/// The base of the learning content's records. What a record saves is kept under its id.
class BaseVO : public IBaseVO {
public:
    explicit BaseVO(std::string id = {}) { scalar.id = std::move(id); }

    const std::string& id() const { return scalar.id; }
    void SetId(std::string id) { scalar.id = std::move(id); }

    void ResolveData() override {}
    std::optional<std::string> getParsedLinkExprString(const std::string& text) const override;

protected:
    Scalar scalar;
};

}  // namespace game::Common
