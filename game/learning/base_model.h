#pragma once

#include <vector>

#include "game/learning/base_vo.h"
#include "game/learning/i_base_model.h"

namespace game {

/// The base of content models: it finds nothing and resolves nothing.
class BaseModel : public IBaseModel {
public:
    std::shared_ptr<IBaseVO> getVOByID(const std::string& tableID, const std::string& tableName) override;
    void ResolveAllData() override {}

    static void ResolveOne(const std::vector<std::shared_ptr<Common::BaseVO>>& records);
    static void ResolveSingle(Common::BaseVO& record) { record.ResolveData(); }
};

}  // namespace game
