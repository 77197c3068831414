#pragma once

#include <memory>

#include "game/learning/i_base_vo.h"

namespace game {

/// Content in which links are looked up.
class IBaseModel {
public:
    virtual ~IBaseModel() = default;

    /// The record with this id in the named table, or none.
    virtual std::shared_ptr<IBaseVO> getVOByID(const std::string& tableID, const std::string& tableName) = 0;
    virtual void ResolveAllData() = 0;
};

}  // namespace game
