#pragma once

#include <unordered_map>

#include "game/learning/activities/progression_vo.h"
#include "game/learning/base_model.h"
#include "game/learning/resources/purchasable_vo.h"
#include "game/learning/resources/rechargin_resource.h"

namespace game {

/// The economy: what there is to have, to buy and to reach. The records come from the objectives sheet, the player's
/// counts from the save.
class ResourceModel : public BaseModel {
public:
    static ResourceModel& Instance();
    void Begin();
    ~ResourceModel() override { ClearPurchasables(); }

    /// In the order of the sheet.
    List<std::shared_ptr<ResourceVO>> resources;
    List<std::shared_ptr<ProgressionVO>> progressions;
    Dictionary<std::string, std::shared_ptr<PurchasableVO>> purchasables;
    /// The one hard currency, or none.
    std::shared_ptr<ResourceVO> hard;
    std::shared_ptr<RecharginResource> Energy = RecharginResource::Create("game.energy");

    /// None when there is no such record.
    std::shared_ptr<ResourceVO> getResourceByID(std::string_view id) const;
    std::shared_ptr<ProgressionVO> getProgressionByID(std::string_view id) const;
    /// The tables are "resources", which is "resource" too, and "progression".
    std::shared_ptr<IBaseVO> getVOByID(const std::string& tableID, const std::string& tableName) override;
    void ResolveAllData() override;

    /// False when this very record is there already. Two records may have the same id: the first one counts.
    bool createResource(const std::shared_ptr<ResourceVO>& vo);
    /// False, and nothing changes, when there is no such resource or too little of it.
    bool modifyResource(std::string_view resourceID, int delta, bool testOnly);
    /// -1, and logged, when there is no such resource.
    int getResourceValue(std::string_view resourceID) const;
    /// Runs what the milestones lead to that the player's counts have reached, once each. It happens by itself when a
    /// count changes, and for all of them when the sheet has come.
    void CompleteProgressions();
    /// Sets a saved flag that opens activities: the key "progress.resources." + id, which is no count of a resource.
    static void GrantResource(const std::string& resourceID, int count);
    /// Takes all records away; what the player has stays. Offers that somebody still holds can't be bought any more.
    void ClearPurchasables();

    std::string ToString() const { return "[ResourceModel]"; }

private:
    /// The first record of each id. Records are added behind the others, and taken away only all together.
    template <class Record>
    struct Places {
        std::unordered_map<std::string, size_t> byId;
        size_t known = 0;

        std::shared_ptr<Record> Find(const List<std::shared_ptr<Record>>& records, std::string_view id) {
            for (; known < records.size(); ++known) byId.try_emplace(records[known]->id(), known);
            const auto place = byId.find(std::string(id));
            return place == byId.end() ? nullptr : records[place->second];
        }
    };
    mutable Places<ResourceVO> resourcePlaces_;
    mutable Places<ProgressionVO> progressionPlaces_;
};

}  // namespace game
