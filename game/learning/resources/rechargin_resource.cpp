/*
 * Works out the number of charges from one stored moment, the time of being full, so nothing has
 * to be counted down. Create() ties an instance to the store, which reads the computed values and
 * passes on the configured maximum and charge time. The readers all go through SecondsUntilFull(),
 * while award() and Fill() change the count by rewriting the moment.
 */
#include "game/learning/resources/rechargin_resource.h"

#include <algorithm>
#include <climits>

#include "engine/core/clock.h"
#include "engine/core/format.h"
#include "engine/text/number.h"
#include "game/core/events/dispatcher.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/string_table.h"
#include "game/core/store/text_ids.h"

namespace game {

using engine::Bind;

// The id has to be set before anything is bound, as the getters look up the moment under it. The
// two config keys are the same whatever resourceID is.
std::shared_ptr<RecharginResource> RecharginResource::Create(const std::string& resourceID) {
    const auto resource = std::make_shared<RecharginResource>();
    resource->id = resourceID + "_recharge_time";
    PersistenceShim::Instance().Persist(resource->id);
    Globals& globals = Globals::Instance();
    globals.Set(resourceID + ".isNotFull", Bind<&RecharginResource::isNotFull>(resource));
    globals.Set(resourceID + ".value", Bind<&RecharginResource::GetValue>(resource));
    globals.Set(resourceID + ".seconds", Bind<&RecharginResource::GetTimeToNextChargeStr>(resource));
    globals.AddListener("sheet.config.adv_energy_max.value", Bind<&RecharginResource::SetMax>(resource));
    globals.AddListener("sheet.config.adv_energy_seconds.value", Bind<&RecharginResource::SetTime>(resource));
    return resource;
}

int RecharginResource::timeWhenFullEpochSeconds() const { return Globals::Instance().Get<int>(id); }

int64_t RecharginResource::SecondsUntilFull() const {
    const int64_t seconds = timeWhenFullEpochSeconds() - int64_t(engine::Clock::Instance().UtcNow().UnixSeconds());
    // Without a charge time the answer is at most -1, not 0: GetTimeToNextCharge() lets 0 through
    // to its division, which would then be by zero.
    return perChargeTimeSeconds > 0 ? seconds : std::min<int64_t>(seconds, -1);
}

bool RecharginResource::IsFull() const { return SecondsUntilFull() <= 0; }

int RecharginResource::value() const {
    const int64_t missing = SecondsUntilFull();
    if (missing <= 0) return maxValue;
    // Rounds up, so a charge still under way counts as missing. With 5 charges of 1800 seconds and
    // 2000 seconds to go, 3799 / 1800 gives 2 missing and 3 left. A moment further off than all
    // charges together gives a number below 0.
    return int(std::max<int64_t>(maxValue - (missing + perChargeTimeSeconds - 1) / perChargeTimeSeconds, INT_MIN));
}

engine::Value RecharginResource::GetValue() {
    const int now = value();
    // The store asks each frame, so the text is made anew only when the number differs.
    if (now != prevValue_) prevValueString_ = engine::text::FromNumber(now);
    prevValue_ = now;
    return prevValueString_;
}

int RecharginResource::GetTimeToNextCharge() const {
    const int64_t missing = SecondsUntilFull();
    // With 2000 seconds to go and 1800 a charge this is 200, shown as "3 : 20". An exact multiple
    // gives 0, the second in which a charge arrives.
    return missing < 0 ? 0 : int(missing % perChargeTimeSeconds);
}

engine::Value RecharginResource::GetTimeToNextChargeStr() const {
    if (IsFull()) return StringTable::TextOf(TextIds::energyFull);
    const int seconds = GetTimeToNextCharge();
    return engine::Format("{} : {:02}", seconds / 60, seconds % 60);
}

void RecharginResource::Fill() {
    // 0 is a moment in 1970, long past, so the resource counts as full. Unlike award(), this also
    // dispatches CHANGE.
    Globals::Instance().Set(id, 0);
    Dispatcher::Instance().Dispatch(CHANGE);
}

void RecharginResource::award(int amount) {
    if (IsFull()) return;
    // One charge of 1800 seconds turns 3600 seconds to go into 1800. The sum is done in 64 bits
    // and clamped, because the store keeps the moment as an int.
    const int64_t full = timeWhenFullEpochSeconds() - int64_t(amount) * perChargeTimeSeconds;
    Globals::Instance().Set(id, int(std::clamp<int64_t>(full, INT_MIN, INT_MAX)));
}

void RecharginResource::setParams(int max, int time) {
    maxValue = max;
    perChargeTimeSeconds = time;
}
void RecharginResource::SetMax(int max) {
    if (max != 0) maxValue = max;
}
void RecharginResource::SetTime(int seconds) {
    if (seconds != 0) perChargeTimeSeconds = seconds;
}

bool RecharginResource::use(int) { return true; }

}  // namespace game
