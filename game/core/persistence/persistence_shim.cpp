/*
 * Ties keys of the store to the place where they are kept. A `Saver` for each bound key listens to
 * the store and copies new values into the save, or into `Secrets` for a credential. The way back
 * is the save's own loading, while a credential is fetched by its `Saver`. `savers_` holds one
 * binding per key: a new beginning keeps the bindings and returns to the defaults, whereas
 * clearing ends them.
 */
#include "game/core/persistence/persistence_shim.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/files/preferences.h"
#include "engine/text/text.h"
#include "game/core/persistence/persist.h"
#include "game/core/persistence/persistence_model.h"
#include "game/core/store/globals.h"

namespace game {

using engine::Secrets;
using engine::Value;
namespace text = engine::text;

namespace {
/// By which a server reaches this device.
constexpr std::string_view kMessagingToken = "env.messaging.token";
}  // namespace

PersistenceShim& PersistenceShim::Instance() { return engine::Single<PersistenceShim>(); }

PersistenceShim::Saver::Saver(std::string_view key)
    : key_(key),
      useJSON_(PersistenceModel::JSONVariables.contains(key)),
      isCredential_(key == game::Persist::ACCOUNT_TOKEN || key == kMessagingToken) {}

// Can't be part of the constructor, since `shared_from_this` needs a `Saver` that a shared pointer
// already owns.
void PersistenceShim::Saver::Register(const Value& defaultValue, bool conflictProtection) {
    default_ = defaultValue;
    PersistenceModel& save = PersistenceModel::main();
    if (isCredential_) TakeCredential();
    const bool hasValue = isCredential_ ? !Secrets::Instance().Get(key_).empty() : save.hasValue(key_);
    // Comes before the listener is added, so this `Saver` doesn't save the default: the key stays
    // unsaved until its value is set later.
    if (!defaultValue.IsNull() && !hasValue) Globals::Instance().Set(key_, defaultValue);
    if (conflictProtection) save.SaveConflictProtection(key_);
    Globals::Instance().AddListener(key_, engine::Bind<&Saver::OnSave>(shared_from_this()), false);
}

void PersistenceShim::Saver::TakeCredential() {
    PersistenceModel& save = PersistenceModel::main();
    std::string secret = Secrets::Instance().Get(key_);
    // Earlier versions of the game kept it in the save.
    const std::string saved = save.getString(key_);
    // Stored in `Secrets` before it leaves the save. When both hold one, that of `Secrets` wins
    // and the save's copy is dropped.
    if (secret.empty() && !saved.empty()) Secrets::Instance().Set(key_, secret = saved);
    if (!saved.empty()) save.clearValue(key_);
    // Skipped when the store has it already, so its listeners aren't bothered for nothing.
    if (!secret.empty() && Globals::Instance().Get<std::string>(key_) != secret) Globals::Instance().Set(key_, secret);
    Secrets::Instance().onLate.Add(engine::Bind<&Saver::OnLateCredential>(shared_from_this()));
}

void PersistenceShim::Saver::OnLateCredential(const std::string& key) {
    if (key != key_) return;
    // One that came meanwhile is newer.
    const auto newer = Globals::Instance().Get<std::string>(key_);
    Globals::Instance().Set(key_, newer.empty() ? Secrets::Instance().Get(key_) : newer);
}

// A credential returns before it can reach the save. Other values become JSON or plain text, and
// `setString` ignores a text that is already saved.
void PersistenceShim::Saver::OnSave(const Value& value) {
    if (isCredential_) return Secrets::Instance().Set(key_, Convert<std::string>(value));
    std::string saved;
    if (useJSON_) {
        const auto json = PersistenceModel::JSONVariables.at(key_).ToJson(value);
        // The text saved before stays as it is.
        if (!json) return engine::Log::Error("{} got another kind of value, which isn't saved", key_);
        // A word that is no proper text must not keep the save from being loaded.
        saved = text::ToUtf8(text::ToUtf32(json->Dump()));
    } else {
        saved = Convert<std::string>(value);
    }
    PersistenceModel::main().setString(key_, saved);
}

// Removes what is saved and ends the listening; the store keeps its present value.
void PersistenceShim::Saver::Clear() {
    if (isCredential_) Secrets::Instance().Remove(key_);
    PersistenceModel::main().clearValue(key_);
    Unregister();
}

void PersistenceShim::Saver::Unregister() {
    if (isCredential_) Secrets::Instance().onLate.Remove(engine::Bind<&Saver::OnLateCredential>(shared_from_this()));
    Globals::Instance().RemoveListener(key_, engine::Bind<&Saver::OnSave>(shared_from_this()));
}

// The first binding of a key wins: a second call is ignored even with another default. The entry
// is made after `Register`, so a binding that throws there leaves none.
void PersistenceShim::Persist(std::string_view key, const Value& defaultValue, bool conflictProtection) {
    if (savers_.contains(key)) return;
    const auto saver = std::make_shared<Saver>(key);
    saver->Register(defaultValue, conflictProtection);
    savers_.emplace(key, saver);
}

void PersistenceShim::Saver::BeginAnew() {
    const auto onSave = engine::Bind<&Saver::OnSave>(shared_from_this());
    // Off while the default is set, or a null default would be handed to `OnSave` as well. A
    // default that isn't null is saved by the direct call below.
    Globals::Instance().RemoveListener(key_, onSave);
    if (isCredential_) Secrets::Instance().Remove(key_);
    PersistenceModel::main().clearValue(key_);
    // A listener that fails must not cost the binding.
    engine::Guarded("a saved key's new beginning", [&] { Globals::Instance().Set(key_, default_); });
    if (!default_.IsNull()) OnSave(default_);
    Globals::Instance().AddListener(key_, onSave, false);
}

// Takes the binding out of the map before the caller ends it, and hands over shared ownership so
// that it lives on until then.
std::shared_ptr<PersistenceShim::Saver> PersistenceShim::Take(std::string_view key) {
    const auto place = savers_.find(key);
    if (place == savers_.end()) return nullptr;
    const auto saver = place->second;
    savers_.erase(place);
    return saver;
}

void PersistenceShim::Clear(std::string_view key) {
    if (const auto saver = Take(key)) saver->Clear();
}

void PersistenceShim::StopListening(std::string_view key) {
    if (const auto saver = Take(key)) saver->Unregister();
}

void PersistenceShim::BeginAnew() {
    // Listeners may bind more.
    const auto savers = savers_;
    for (const auto& [key, saver] : savers) saver->BeginAnew();
}

void PersistenceShim::ClearAll() {
    // The map is emptied first, so a key can be bound again from here on. `reset` then drops the
    // texts of keys that were never bound.
    for (const auto& [key, saver] : std::exchange(savers_, {})) saver->Clear();
    PersistenceModel::main().reset();
}

}  // namespace game
