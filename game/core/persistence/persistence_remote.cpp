/*
 * Exchanges the save with a remote copy through a strategy that can be replaced. Pulling and
 * pushing only call the strategy; it hands back data or an outcome through the methods meant for
 * it, which tell the rest of the game by events. A newly pulled copy is merged into the texts in
 * memory and written to the file at once. `remoteDirty_`, which `save` sets, decides whether a
 * push has anything to send.
 */
#include <fmt/chrono.h>

#include <algorithm>
#include <ctime>

#include "engine/core/log.h"
#include "engine/text/number.h"
#include "game/core/events/dispatcher.h"
#include "game/core/persistence/persistence_model.h"

namespace game {

using engine::Log;

namespace {

constexpr std::string_view kAdventureKey = "ADV_KEY";

/// In the device's time zone, and one form for every language.
std::string PrintDate(int64_t unixSeconds) {
    const std::time_t time = unixSeconds;
    std::tm local{};
    // 0 means that there is no time stamp, so it isn't shown as a date in 1970.
    if (time == 0 || !localtime_r(&time, &local)) return "...";
    return engine::Format("{:%m/%d/%Y %H:%M}", local);
}

}  // namespace

void PersistenceModel::setLoadComplete() { Dispatcher::Instance().Dispatch(REMOTE_LOAD_COMPLETE); }
void PersistenceModel::setSaveComplete() { Dispatcher::Instance().Dispatch(REMOTE_SAVE_COMPLETE); }

void PersistenceModel::setRemoteFailure() {
    remoteFailed_ = true;
    Dispatcher::Instance().Dispatch(REMOTE_FAIL);
}

void PersistenceModel::SetRemoteReady(bool ready) {
    // Only the step from not ready to ready is told; setting it again is silent.
    if (!std::exchange(remoteReady_, ready) && ready) Dispatcher::Instance().Dispatch(REMOTE_READY);
}

bool PersistenceModel::HasRemote() const {
    if (!remote) Log::Error("remote was null");
    return remote != nullptr;
}

// A strategy may be replaced by a listener of what it reports, so each call keeps it alive.

void PersistenceModel::startRemoteStrategy() {
    if (!HasRemote()) return;
    const auto strategy = remote;
    strategy->Start();
    RemotePull();
}

void PersistenceModel::RemotePull() {
    if (IsSaveCurrent()) return Log::Info("skipping remote load because local save is current");
    if (!HasRemote()) return;
    const auto strategy = remote;
    strategy->Pull();
}

void PersistenceModel::RemotePush() {
    if (!remoteDirty_) return setSaveComplete();
    if (!HasRemote()) return;
    const auto strategy = remote;
    // Cleared before the call, because `setRemoteFailure` may set it while `Push` runs. The save
    // then stays dirty and the next push sends it again.
    remoteFailed_ = false;
    strategy->Push(GetSaveStateObject());
    remoteDirty_ = remoteFailed_;
}

bool PersistenceModel::IsSaveCurrent() const {
    const int64_t pushed = LocalTimeStampFromLastPush();
    // A push at 1000 counts as current from 1006 on, not yet at 1005. Without a time stamp the
    // save is never current.
    return pushed != 0 && pushed < SaveStateObject::Now() - FRESH_DATA_TIME_SECONDS;
}

void PersistenceModel::SetRemoteData(const SaveStateObject& state) {
    remoteDataTimeStamp_ = state.Time();
    std::string_view outcome = "No Remote Data for this user";
    // Two absent time stamps are equal too, so they also end here without a merge.
    if (remoteDataTimeStamp_ == LocalTimeStampFromLastPush()) {
        outcome = "Remote data was the same as local data";
    } else if (remoteDataTimeStamp_ != 0) {
        _scalars = Merge(*state.scalars, _scalars);
        saveImmediate();
        outcome = "Merging remote into Local.";
    }
    setLoadComplete();
    Log::Info("Remote Fetch Complete. {}", outcome);
}

// Changes `newest` in place and returns it. With "R_SAVE_COINS" and "COINS" at 50 in `oldest`, a
// "COINS" of 30 in `newest` becomes 50; if it is missing, 50 is copied along with the marker.
std::shared_ptr<SavedTexts> PersistenceModel::Merge(const SavedTexts& oldest, std::shared_ptr<SavedTexts> newest) {
    const auto takeHighest = [&](std::string_view key, std::string_view remote) {
        std::string* local = newest->Find(key);
        if (local)
            *local = MergeHighest(remote, *local);
        else
            (*newest)[key] = remote;
        return local != nullptr;
    };
    for (const auto& [key, value] : oldest) {
        // Both prefixes have seven characters, so one cut serves for both: "ADV_KEY7" gives
        // "ADV_KEY" and "7". A bare prefix has no rest and is passed over.
        const std::string_view begin = std::string_view(key).substr(0, kAdventureKey.size());
        const std::string_view rest = std::string_view(key).substr(begin.size());
        if (rest.empty()) continue;
        if (begin == kAdventureKey) takeHighest(key, value);
        if (begin != CONCLICT_PREFIX) continue;
        const std::string* guarded = oldest.Find(rest);
        if (guarded && !takeHighest(rest, *guarded)) (*newest)[key] = "1";
    }
    return newest;
}

// Compares as numbers: of "7" and "12" it gives "12", where comparing texts would give "7". What
// is no whole number counts as 0.
std::string PersistenceModel::MergeHighest(std::string_view a, std::string_view b) {
    return engine::text::FromNumber(std::max(ToInt(a), ToInt(b)));
}
std::string PersistenceModel::MergeLowest(std::string_view a, std::string_view b) {
    return engine::text::FromNumber(std::min(ToInt(a), ToInt(b)));
}

std::string PersistenceModel::GetRemoteStatus() const {
    return engine::Format("{}\r\nSave :{}\r\nRead :{}", remote ? remote->GetStatus() : "",
                          PrintDate(LocalTimeStampFromLastPush()), PrintDate(remoteDataTimeStamp_));
}

}  // namespace game
