#pragma once

#include <map>

#include "engine/core/json.h"
#include "engine/core/value.h"
#include "game/core/persistence/i_persistence_strategy.h"

namespace game {

/// The player's save: texts by key, in memory and in one file. Loading it puts every pair into the store. A change is
/// written a second after the last one, and after half a minute when changes keep coming.
///
/// Most of it is filled by store keys that are bound with `PersistenceShim`, and by `Scalar`. A copy is kept remotely
/// by a strategy; events of the shared dispatcher tell how that goes.
///
/// Two ways of saving a truth value don't mix: `setBool` saves "1", which the store reads as false; a bound key saves
/// "True", which `getBool` reads as false.
class PersistenceModel {
public:
    /// The save's flag that asks for a pull at the start.
    static constexpr std::string_view REMOTE_SYNC_ON_LOGIN = "REMOTE_SYNC_ON_LOGIN";
    static constexpr std::string_view REMOTE_LOAD_COMPLETE = "Persistence.REMOTE_LOAD_COMPLETE";
    static constexpr std::string_view REMOTE_READY = "Persistence.REMOTE_READY";
    static constexpr std::string_view REMOTE_SAVE_COMPLETE = "Persistence.REMOTE_SAVE_COMPLETE";
    static constexpr std::string_view REMOTE_FAIL = "Persistence.REMOTE_FAIL";
    /// The disk was too full for the save. It is tried again by itself, and told again only after a write that worked.
    static constexpr std::string_view NO_ROOM = "Persistence.NO_ROOM";
    /// The same where the save can't be written for another reason.
    static constexpr std::string_view NOT_WRITTEN = "Persistence.NOT_WRITTEN";
    /// Begins the key of a marker, which protects the key named behind it when two saves are merged.
    static constexpr std::string_view CONCLICT_PREFIX = "R_SAVE_";
    static constexpr int FRESH_DATA_TIME_SECONDS = 5;

    struct JSONVariable {
        engine::Value (*FromJson)(const engine::Json& json);
        /// None for a value of another kind.
        std::optional<engine::Json> (*ToJson)(const engine::Value& value);
    };
    /// Keys that hold an object in the store, saved as JSON: "progress.words.dict" a `Dictionary<std::string, int>`,
    /// "progress.pronunciation.all_learned_phonemes" a `Set<std::string>`. They must be of that very kind everywhere.
    static const std::map<std::string_view, JSONVariable> JSONVariables;

    /// The application's save. One of your own is never written to a file.
    static PersistenceModel& main();
    PersistenceModel();
    ~PersistenceModel();
    void Begin();

    /// Never null. It is replaced, not emptied, when a save takes the place of another.
    std::shared_ptr<SavedTexts> _scalars;

    /// Empty when the key is absent.
    std::string getString(std::string_view key) const;
    void setString(std::string_view key, std::string_view value);
    /// 0 for what is no whole number.
    int getInt(std::string_view key) const;
    /// 0 is saved as an empty text.
    void setInt(std::string_view key, int value);
    bool getBool(std::string_view key) const { return getInt(key) == 1; }
    void setBool(std::string_view key, bool value) { setInt(key, value); }
    /// False for an empty text as well.
    bool hasValue(std::string_view key) const { return !getString(key).empty(); }
    void clearValue(std::string_view key);
    void SaveConflictProtection(std::string_view key);
    static int ToInt(std::string_view text);

    bool no_locks() const { return getBool("no_locks"); }
    void SetNoLocks(bool value) { setBool("no_locks", value); }

    /// For the application's start: loads the file, or leaves it out. Of the files beside it that didn't load only the
    /// latest stays.
    void kickOff(bool skipLocal);
    /// A file that can't be loaded whole is kept beside the save as "save.dat.bad", for the next write replaces it.
    void loadLocal();
    bool hasDataToLoad() const;
    /// Takes up another file: "save2.dat" for the key "2". A key may hold letters, digits, "_" and "-"; any other is
    /// refused.
    void switchToSave(std::string_view key = {});
    /// The write will come without any change.
    void save();
    /// Once a frame: has a worker write what has waited long enough, for a disk may take longer than a frame.
    void update();
    /// Returns when it is written. The file is replaced as a whole or not at all.
    void saveImmediate();
    /// Begins a new save; the store keeps its values.
    void reset();

    /// Key, value, key, value …: views, for as long as the save doesn't change.
    std::vector<std::string_view> GetModArray() const;
    /// For developers: "key:value" lines, without the account's token.
    std::string getFullStateString() const;
    /// "key,value,key,value"; changes neither file nor store.
    void setFullStateString(std::string_view text);

    /// Replacing it starts nothing.
    std::shared_ptr<IPersistenceStrategy> remote;
    void setRemoteStrategy(std::shared_ptr<IPersistenceStrategy> strategy) { remote = std::move(strategy); }
    /// Is there a store that takes a copy?
    bool KeepsCopies() const { return remote && remote->KeepsCopies(); }
    void startRemoteStrategy();
    bool remoteReady() const { return remoteReady_; }
    void SetRemoteReady(bool ready);
    /// Pulls the remote copy unless the save is current.
    void RemotePull();
    /// Was it pushed, and that more than a few seconds ago?
    bool IsSaveCurrent() const;
    int64_t LocalTimeStampFromLastPush() const { return SaveStateObject::TimeOf(*_scalars); }
    /// Sends the save if it changed since the last push. What a strategy doesn't take, without calling it a failure,
    /// waits for the next change.
    void RemotePush();
    SaveStateObject GetSaveStateObject() const { return {_scalars}; }
    std::string GetRemoteStatus() const;

    /// For strategies: merges a pulled copy into the save. The store gets the merged values at the next start.
    void SetRemoteData(const SaveStateObject& state);
    void setLoadComplete();
    void setSaveComplete();
    void setRemoteFailure();

    /// Changes `newest`, in which most values win. The larger number wins for keys that begin with "ADV_KEY" and those
    /// that a marker in `oldest` protects; these alone are copied when they are missing.
    static std::shared_ptr<SavedTexts> Merge(const SavedTexts& oldest, std::shared_ptr<SavedTexts> newest);
    static std::string MergeHighest(std::string_view a, std::string_view b);
    static std::string MergeLowest(std::string_view a, std::string_view b);

private:
    class FileWrite;

    void BeginNewSave();
    void Load(const std::vector<std::optional<std::string_view>>& items);
    void SetAside(const std::optional<std::string>& bytes) const;
    void ClearLeftovers() const;
    bool HasRemote() const;
    /// Of the save as it is now; none when nothing may be written.
    std::shared_ptr<FileWrite> BeginWrite();
    /// What `update` has handed over is in the file afterwards.
    void FinishWrite() const;
    void OnWritten(const FileWrite& write);

    std::string localPersistenceFileName_;
    std::shared_ptr<FileWrite> write_;
    /// Not over a file that nobody has tried to load.
    bool allowIO_ = false;
    bool pendingSave_ = false;
    /// When the last change came, and the first one since the last write, in seconds since the start.
    double quiesceTime_ = 0;
    double saveInitTime_ = 0;
    /// The event that tells why the last write failed, if it did.
    std::string_view problem_;

    bool remoteReady_ = false;
    bool remoteDirty_ = true;
    bool remoteFailed_ = false;
    int64_t remoteDataTimeStamp_ = 0;
};

}  // namespace game
