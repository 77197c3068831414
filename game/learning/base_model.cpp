/*
 * Gives content models a lookup that ends in null for any ids, with an error in the log if either
 * is empty, and a loop that resolves records in list order.
 */
#include "game/learning/base_model.h"

#include "engine/core/log.h"

namespace game {

std::shared_ptr<IBaseVO> BaseModel::getVOByID(const std::string& tableID, const std::string& tableName) {
    if (tableID.empty() || tableName.empty())
        engine::Log::Error("getVOByID(): Table ID and Table Name must not be empty");
    return nullptr;
}

void BaseModel::ResolveOne(const std::vector<std::shared_ptr<Common::BaseVO>>& records) {
    for (const auto& record : records) record->ResolveData();
}

}  // namespace game
