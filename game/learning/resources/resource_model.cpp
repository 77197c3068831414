/*
 * Holds the records of the economy, finds them by id and changes the player's counts. A change
 * through modifyResource() ends in the record's SetCurrentCount(), which tells its listeners and
 * then calls CompleteProgressions() here. The actions of a milestone may change counts again, so
 * that method has to bear being entered while it is still running. Begin() adds a check for when
 * the objectives are ready, which covers counts that reached a threshold without a change being
 * told.
 */
#include "game/learning/resources/resource_model.h"

#include <algorithm>
#include <climits>

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "game/core/events/dispatcher.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/globals.h"
#include "game/core/store/vars.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/activities/progress.h"
#include "game/learning/resources/inventory_doober_data.h"

namespace game {

using engine::Log;

ResourceModel& ResourceModel::Instance() { return engine::Single<ResourceModel>(); }

void ResourceModel::Begin() {
    Dispatcher::Instance().AddListener(ObjectivesModelEvents::READY,
                                       engine::Bind<&ResourceModel::CompleteProgressions>(this));
}

std::shared_ptr<ResourceVO> ResourceModel::getResourceByID(std::string_view id) const {
    return resourcePlaces_.Find(resources, id);
}
std::shared_ptr<ProgressionVO> ResourceModel::getProgressionByID(std::string_view id) const {
    return progressionPlaces_.Find(progressions, id);
}

std::shared_ptr<IBaseVO> ResourceModel::getVOByID(const std::string& tableID, const std::string& tableName) {
    // Finds nothing, but logs an empty question.
    const auto nothing = BaseModel::getVOByID(tableID, tableName);
    if (tableName == "progression") return getProgressionByID(tableID);
    if (tableName == "resources" || tableName == "resource") return getResourceByID(tableID);
    return nothing;
}

void ResourceModel::ResolveAllData() {
    for (const auto& resource : resources) resource->ResolveData();
    for (const auto& progression : progressions) progression->ResolveData();
}

bool ResourceModel::createResource(const std::shared_ptr<ResourceVO>& vo) {
    // Compares the records themselves, not their ids. The new one is in the list before its data
    // is resolved, so it can already be found by id then.
    if (std::ranges::find(resources, vo) != resources.end()) return false;
    resources.push_back(vo);
    vo->ResolveData();
    return true;
}

bool ResourceModel::modifyResource(std::string_view resourceID, int delta, bool testOnly) {
    const auto resource = getResourceByID(resourceID);
    if (!resource) {
        Log::Error("Could not find resource: {}", resourceID);
        return false;
    }
    // In 64 bits, so that a large count plus a large delta can't overflow. With 3 in hand, a delta
    // of -5 gives -2, which is refused, and the count stays 3.
    const int64_t count = int64_t(resource->currentCount()) + delta;
    if (count < 0) return false;
    if (testOnly) return true;
    resource->SetCurrentCount(int(std::min<int64_t>(count, INT_MAX)));
    if (resource->isInventory)
        engine::Guarded("showing a change of the bag", [&] {
            // Comes after the count is set, so whoever hears of it reads the new count. It carries
            // the delta asked for, even where the count was capped at INT_MAX.
            Globals::Instance().Set(Vars::Inventory::DOOBER, Share(InventoryDooberData{resource, delta}));
        });
    return true;
}

int ResourceModel::getResourceValue(std::string_view resourceID) const {
    if (const auto resource = getResourceByID(resourceID)) return resource->currentCount();
    Log::Error("Could not find resource: {}", resourceID);
    return -1;
}

void ResourceModel::CompleteProgressions() {
    // Several may be reached at once, and the highest has the last word.
    auto steps = progressions;
    // Sorts a copy, since progressionPlaces_ holds positions in the original list. With 25 points,
    // a step at 10 runs before one at 20; equal thresholds keep the order of the sheet.
    std::ranges::stable_sort(steps, {}, &ProgressionVO::sourceThreshold);
    for (const auto& step : steps) {
        const auto source = step->sourceResource();
        const bool isReached = source && source->currentCount() >= step->sourceThreshold;
        // The exchange is reached only for a step that is due and not yet achieved, and marks it
        // as under way. If its actions change a count and so call this method again, the inner
        // call passes over the step.
        if (!isReached || step->isAchieved() || std::exchange(step->isUnderWay, true)) continue;
        engine::Guarded(step->id(), [&] {
            // Leaves only the lambda, so the mark is still cleared below and the step can be tried
            // again at a later change.
            if (!step->isValid()) return;
            // Set before the actions, so that actions which fail halfway aren't run a second time.
            step->SetIsAchieved(true);
            step->performOnCompleteActions();
        });
        step->isUnderWay = false;
    }
}

// Writes to the store directly, so neither COUNT_CHANGED nor the milestones are set off from here.
void ResourceModel::GrantResource(const std::string& resourceID, int count) {
    const std::string key = Progress::Resource(resourceID);
    PersistenceShim::Instance().Persist(key);
    Globals::Instance().Set(key, count);
}

void ResourceModel::ClearPurchasables() {
    // A resource and what it can be bought with may hold each other.
    for (const auto& [id, offer] : purchasables) offer->softResource = offer->hardResource = nullptr;
    purchasables.clear();
    resources.clear();
    progressions.clear();
    // The places must go with the lists. If "known" stayed at 12 after a reload, the first 12 new
    // records would never be indexed, and old ids would point at whatever now stands there.
    resourcePlaces_ = {};
    progressionPlaces_ = {};
    hard = nullptr;
}

}  // namespace game
