/*
 * Keeps the save as texts in memory and carries them to and from one file. The setters end in
 * `save`, which only notes that a write is due; `update` later turns the texts into bytes, lets a
 * worker write them and picks up the outcome on a later tick. Loading fills both the texts and the
 * store, and keeps a copy of a file that it can't take whole. `Begin` has to name the file before
 * `kickOff` can load it, and `allowIO_` guards an existing file until a load was tried.
 */
#include "game/core/persistence/persistence_model.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <filesystem>
#include <mutex>
#include <system_error>

#include "engine/core/fields.h"
#include "engine/core/frame.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/core/main_queue.h"
#include "engine/files/files.h"
#include "engine/text/number.h"
#include "engine/text/text.h"
#include "game/core/events/dispatcher.h"
#include "game/core/persistence/mock_persistence_strategy.h"
#include "game/core/persistence/persist.h"
#include "game/core/store/globals.h"
#include "game/core/store/text_records.h"

namespace game {

using engine::Files;
using engine::Guarded;
using engine::Json;
using engine::Log;
using engine::Value;
namespace text = engine::text;

namespace {

constexpr double kQuiesceLength = 1;
constexpr double kMaxWaitToSave = 30;

using WordCounts = Dictionary<std::string, int>;
using Texts = Set<std::string>;

Json ToJson(const WordCounts& counts) {
    Json json{engine::JsonObject()};
    for (const auto& [word, count] : counts) json.At(word) = count;
    return json;
}
Json ToJson(const Texts& texts) { return Json::Array(texts.begin(), texts.end()); }

void ReadJson(const Json& json, WordCounts& counts) { engine::ReadField(json, counts); }
void ReadJson(const Json& json, Texts& texts) {
    for (std::string& text : engine::FromJson<List<std::string>>(json)) texts.Add(std::move(text));
}

// Makes the two conversions for one kind of object. The lambdas capture nothing, so they fit the
// plain function pointers of `JSONVariable`. A null value is saved like an empty object; a value
// of another kind gives none, so the caller can leave the saved text alone.
template <class Object>
PersistenceModel::JSONVariable SavedAs() {
    return {[](const Json& json) {
                Object object;
                ReadJson(json, object);
                return Value(Share(std::move(object)));
            },
            [](const Value& value) -> std::optional<Json> {
                if (value.IsNull()) return ToJson(Object());
                const auto object = value.Object<Object>();
                return object ? std::optional(ToJson(*object)) : std::nullopt;
            }};
}

// Keys outside `JSONVariables` go into the store as the text itself. An empty text isn't parsed
// but stands for a null `Json`.
Value ValueFor(std::string_view key, std::string_view saved) {
    const auto variable = PersistenceModel::JSONVariables.find(key);
    if (variable == PersistenceModel::JSONVariables.end()) return saved;
    return variable->second.FromJson(saved.empty() ? Json() : Json::Parse(saved));
}

// Without slashes and dots a key can't lead out of the save's directory. An empty key passes,
// which is how `switchToSave()` gets back to "save.dat".
bool IsFileKey(std::string_view key) {
    return std::ranges::all_of(key, [](char c) {
        return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_' || c == '-';
    });
}

std::string PathOf(std::string_view key) {
    return engine::Format("{}/save{}.dat", Files::Instance().Persistent(), key);
}

}  // namespace

const std::map<std::string_view, PersistenceModel::JSONVariable> PersistenceModel::JSONVariables = {
    {"progress.words.dict", SavedAs<WordCounts>()},
    {"progress.pronunciation.all_learned_phonemes", SavedAs<Texts>()},
    {"env.messaging.subscribed_topics", SavedAs<Texts>()},
};

/// The save's bytes on their way into its file. Whoever comes first writes them; the others wait until it is done.
class PersistenceModel::FileWrite {
public:
    // Path and bytes are fixed here, so a worker never touches the save's own texts, and a later
    // switch to another file doesn't redirect a write under way.
    FileWrite(std::string path, std::string bytes) : path_(std::move(path)), bytes_(std::move(bytes)) {}

    void Finish() {
        // A second caller blocks here until the first is done. `Guarded` turns a failure into
        // false; an exception that left this function would make the next caller write again.
        std::call_once(once_, [this] {
            if (!Guarded("writing the save", [this] { Write(); }))
                Log::Error("PERSISTENCE: Could not save to file.");
            // Set last: whoever sees it true in the atomic can also read `problem_`, which is a
            // plain field.
            isDone_ = true;
        });
    }
    bool IsDone() const { return isDone_; }
    /// The event that tells why it failed, if it did; once it is done.
    std::string_view Problem() const { return problem_; }

private:
    void Write() {
        try {
            Files::Replace(path_, bytes_);
        } catch (const std::system_error& error) {
            problem_ = NOT_WRITTEN;
            // The disk's end, the player's share of it, or the longest file that it takes.
            for (const int noRoom : {ENOSPC, EDQUOT, EFBIG})
                if (error.code().value() == noRoom) problem_ = NO_ROOM;
            // Passed on so that `Guarded` reports the failure.
            throw;
        }
    }

    const std::string path_, bytes_;
    std::once_flag once_;
    std::string_view problem_;
    std::atomic<bool> isDone_ = false;
};

PersistenceModel& PersistenceModel::main() { return engine::Single<PersistenceModel>(); }

// The mock makes `remote` usable before a real strategy is set. `BeginNewSave` already marks a
// change as pending, but without a file name `BeginWrite` gives nothing to write.
PersistenceModel::PersistenceModel() : remote(std::make_shared<MockPersistenceStrategy>()) { BeginNewSave(); }

PersistenceModel::~PersistenceModel() { FinishWrite(); }

void PersistenceModel::Begin() {
    localPersistenceFileName_ = PathOf("");
    // Whoever is told of the end may have saved something since the last write.
    engine::FrameSteps::Add(engine::FramePhase::End, engine::Callback<void()>::Of([] {
        if (PersistenceModel& save = main(); save.pendingSave_) save.saveImmediate();
    }));
}

std::string PersistenceModel::getString(std::string_view key) const {
    const std::string* value = _scalars->Find(key);
    return value ? *value : "";
}

// An unchanged text returns early, so it causes neither a write nor a push. An empty text for an
// absent key is dropped, as both read the same; a key that exists keeps its entry with the empty
// text.
void PersistenceModel::setString(std::string_view key, std::string_view value) {
    if (key.empty()) return Log::Error("PersistenceModel key was set to null. value was:{}", value);
    if (std::string* saved = _scalars->Find(key)) {
        if (*saved == value) return;
        *saved = value;
    } else {
        if (value.empty()) return;
        (*_scalars)[key] = value;
    }
    save();
}

int PersistenceModel::ToInt(std::string_view text) { return text::ParseInt(text).value_or(0); }
int PersistenceModel::getInt(std::string_view key) const { return ToInt(getString(key)); }
void PersistenceModel::setInt(std::string_view key, int value) { setString(key, value ? text::FromNumber(value) : ""); }

void PersistenceModel::clearValue(std::string_view key) {
    _scalars->Remove(key);
    save();
}

void PersistenceModel::SaveConflictProtection(std::string_view key) {
    setString(engine::Format("{}{}", CONCLICT_PREFIX, key), "1");
}

// The marker is stored as "R_SAVE_TUTORIAL_FIN" with "1". It goes through `setString`, so the new
// save is pending from the start.
void PersistenceModel::BeginNewSave() {
    _scalars = std::make_shared<SavedTexts>();
    SaveConflictProtection("TUTORIAL_FIN");
}

void PersistenceModel::reset() { BeginNewSave(); }

// Leftovers are cleared before the load, which may set another copy aside. With `skipLocal`,
// `allowIO_` stays as it was, so a file that was never tried isn't replaced.
void PersistenceModel::kickOff(bool skipLocal) {
    if (!localPersistenceFileName_.empty()) ClearLeftovers();
    if (skipLocal)
        SetRemoteReady(true);
    else
        loadLocal();
}

void PersistenceModel::ClearLeftovers() const {
    namespace fs = std::filesystem;
    const fs::path save = localPersistenceFileName_;
    std::error_code error;
    std::optional<fs::path> newest;
    std::vector<fs::path> leftovers;
    for (const std::string& name : Files::List(save.parent_path())) {
        if (!name.starts_with(save.filename().string() + ".")) continue;
        fs::path path = save.parent_path() / name;
        // A write that was cut off has a random ending.
        const bool isCopy = path.extension().string().starts_with(".bad");
        // With "save.dat.bad" from Monday and "save.dat.bad2" from Tuesday, the second stays and
        // the first joins the leftovers, in whichever order they are listed. A time that can't be
        // read counts as the oldest.
        if (isCopy && (!newest || fs::last_write_time(*newest, error) < fs::last_write_time(path, error))) {
            if (newest) leftovers.push_back(*newest);
            newest = path;
        } else {
            leftovers.push_back(path);
        }
    }
    for (const fs::path& leftover : leftovers) Files::Remove(leftover);
}

bool PersistenceModel::hasDataToLoad() const {
    return !localPersistenceFileName_.empty() && Files::Exists(localPersistenceFileName_);
}

void PersistenceModel::loadLocal() {
    // A write under way may be for the very file that is read next.
    FinishWrite();
    // Set before the outcome is known: from here on, a missing file may be created and a broken
    // one replaced, after `SetAside` has dealt with it.
    allowIO_ = !localPersistenceFileName_.empty();
    if (!hasDataToLoad()) return;
    const std::optional<std::string> bytes = Files::Read(localPersistenceFileName_);
    std::optional<std::vector<TextRecords::Item>> items;
    if (!bytes || !Guarded("reading the save", [&] { items = TextRecords::Read(*bytes); })) {
        Log::Error("PERSISTENCE: Could not open save file.");
        return SetAside(bytes);
    }
    if (!items) return SetAside(bytes);
    if (Guarded("loading the save", [&] { Load(*items); })) return;
    Log::Error("Device had problem reading local data.");
    SetAside(bytes);
}

void PersistenceModel::Load(const std::vector<TextRecords::Item>& items) {
    _scalars = std::make_shared<SavedTexts>();
    bool isWhole = true;
    TextRecords::ForEachPair(items, [&](std::string_view key, std::string_view saved) {
        // A value that can't be read, or that a listener fails at, costs none of the others.
        isWhole &= Guarded(engine::Format("loading {}", key), [&] {
            // Converted first, so a text that can't be parsed gets no entry. The entry comes
            // before the store is told, so a listener that saves the same text again changes
            // nothing.
            Value value = ValueFor(key, saved);
            (*_scalars)[key] = saved;
            Globals::Instance().Set(key, std::move(value));
        });
    });
    // Thrown only after the last pair: what could be loaded stays in use, while `loadLocal` sets
    // the file aside.
    if (!isWhole) throw std::runtime_error("a part of the save can't be loaded");
}

// Tries ".bad", ".bad2", ".bad3" and so on until a name is free. A copy with the same bytes ends
// the search, so a file that fails at each start isn't copied each time.
void PersistenceModel::SetAside(const std::optional<std::string>& bytes) const {
    for (int copy = 1;; ++copy) {
        const std::string aside = localPersistenceFileName_ + ".bad" + (copy > 1 ? text::FromNumber(copy) : "");
        if (Files::Exists(aside)) {
            if (bytes && Files::Read(aside) == bytes) return;
            continue;
        }
        // What can't be copied can still be renamed.
        if (!bytes || !Guarded("keeping the old save", [&] { Files::Replace(aside, *bytes); }))
            Files::Move(localPersistenceFileName_, aside);
        return;
    }
}

void PersistenceModel::switchToSave(std::string_view key) {
    if (!IsFileKey(key)) return Log::Error("\"{}\" can't name a save", key);
    // Otherwise the former save's texts would stay in memory when the new file doesn't exist yet.
    BeginNewSave();
    if (!localPersistenceFileName_.empty()) localPersistenceFileName_ = PathOf(key);
    loadLocal();
}

void PersistenceModel::save() {
    remoteDirty_ = true;
    quiesceTime_ = engine::Clock::Instance().SinceStart();
    // The first change since the last write sets `saveInitTime_`; later ones move only
    // `quiesceTime_`. That bounds the wait when changes don't stop.
    if (!std::exchange(pendingSave_, true)) saveInitTime_ = quiesceTime_;
}

void PersistenceModel::update() {
    // Taken out before the check below, so a finished write doesn't hold up the next one.
    if (write_ && write_->IsDone()) OnWritten(*std::exchange(write_, nullptr));
    const double now = engine::Clock::Instance().SinceStart();
    // Changes at 10 and 10.5 seconds are written on the first tick after 11.5. If they keep coming
    // less than a second apart from 10 on, the write comes after 40.
    if (!pendingSave_ || (now <= quiesceTime_ + kQuiesceLength && now <= saveInitTime_ + kMaxWaitToSave)) return;
    // One at a time: the next tick is soon enough.
    if (write_) return;
    write_ = BeginWrite();
    // The worker shares ownership, so the write outlives its place in `write_`.
    if (write_) engine::Workers::Run([write = write_] { write->Finish(); });
}

void PersistenceModel::saveImmediate() {
    // First, or it would come over the newer one.
    FinishWrite();
    write_ = BeginWrite();
    // Done on this thread unless a worker came first. The finished write stays in `write_`, and
    // the next `update` reports its outcome.
    FinishWrite();
}

void PersistenceModel::OnWritten(const FileWrite& write) {
    const std::string_view before = std::exchange(problem_, write.Problem());
    if (problem_.empty()) return;
    // Somebody may mend it. The next change doesn't wait for that.
    if (!std::exchange(pendingSave_, true)) {
        saveInitTime_ = engine::Clock::Instance().SinceStart();
        // Set ahead so that the usual wait of a second doesn't end the pause. After a failure
        // noticed at 100 seconds the retry comes after 130; a change at 105 pulls `quiesceTime_`
        // back, and the write comes after 106.
        quiesceTime_ = saveInitTime_ + kMaxWaitToSave;
    }
    // The same problem twice in a row is told once. A write that worked empties `problem_`, so the
    // next failure is told again.
    if (before != problem_) Dispatcher::Instance().Dispatch(problem_);
}

// Turns the texts into bytes on the calling thread; changes made afterwards belong to the next
// write. The pending mark goes even when nothing may be written.
std::shared_ptr<PersistenceModel::FileWrite> PersistenceModel::BeginWrite() {
    pendingSave_ = false;
    if (!allowIO_) {
        // A start that failed before it read the file must not replace it by the little that there is.
        if (localPersistenceFileName_.empty() || Files::Exists(localPersistenceFileName_)) return nullptr;
        allowIO_ = true;
    }
    return std::make_shared<FileWrite>(localPersistenceFileName_, TextRecords::Write(GetModArray()));
}

void PersistenceModel::FinishWrite() const {
    if (write_) write_->Finish();
}

std::vector<std::string_view> PersistenceModel::GetModArray() const {
    std::vector<std::string_view> items;
    items.reserve(_scalars->size() * 2);
    for (const auto& [key, value] : *_scalars) {
        items.push_back(key);
        items.push_back(value);
    }
    return items;
}

// The token can be among the texts until `PersistenceShim` has moved it to `Secrets`, so it is
// left out here.
std::string PersistenceModel::getFullStateString() const {
    std::string state;
    for (const auto& [key, value] : *_scalars)
        if (key != Persist::ACCOUNT_TOKEN) state += engine::Format("{}:{}\r\n", key, value);
    return state;
}

// "a,1,b,2" stands for two pairs. `save` isn't called, so this alone makes no write due.
void PersistenceModel::setFullStateString(std::string_view text) {
    _scalars = SaveStateObject::PairsOf(text::Split(text, ","));
}

}  // namespace game
