/*
 * Reports the state of the remote save to the save model and, on iOS, moves the save through the
 * cloud store. There the order is start, connection result, read request and received data, and
 * only then are pushes let through. Failures go through one shared helper, which keeps the message
 * for the status text. A failed start or read still reports the remote as ready.
 */
#include "engine/core/log.h"
#include "game/core/persistence/android_persistence_strategy.h"
#include "game/core/persistence/ios_persistence_strategy.h"
#include "game/core/persistence/persistence_model.h"

namespace game {

using engine::CloudStore;
using engine::Guarded;

void PlatformPersistenceStrategy::SetFailureMessageAndLogError(std::string message) {
    failureMessage = std::move(message);
    engine::Log::Error("{}", failureMessage);
    PersistenceModel::main().setRemoteFailure();
}

std::string PlatformPersistenceStrategy::StatusOf(std::string_view store, bool isConnected) const {
    if (!failureMessage.empty()) return failureMessage;
    return engine::Format("{} {}", store, isConnected ? "Connected" : "not connected");
}

void AndroidPersistenceStrategy::OnAuth(bool success) {
    authPending = false;
    connected = success;
    if (success) return Pull();
    PersistenceModel::main().SetRemoteReady(true);
    SetFailureMessageAndLogError("GPGS did not authenticate");
}

void IosPersistenceStrategy::Start() {
    // The flag is set before the attempt, so a second call does nothing, even after a failed
    // start.
    if (std::exchange(started_, true)) return;
    const bool begun = Guarded("starting the cloud store", [this] {
        CloudStore& store = CloudStore::Instance();
        store.onReceived.Add(engine::Bind<&IosPersistenceStrategy::OnCloudDataReceivedAction>(shared_from_this()));
        store.onInitialized.Add(engine::Bind<&IosPersistenceStrategy::OnCloudInitAction>(shared_from_this()));
        store.Initialize();
    });
    if (begun) return;
    SetFailureMessageAndLogError("There was an error initializing iCloud support.");
    PersistenceModel::main().SetRemoteReady(true);
}

// True once the model holds another strategy; late answers of the cloud store are then dropped, so
// they can't disturb its successor.
bool IosPersistenceStrategy::IsReplaced() const { return PersistenceModel::main().remote.get() != this; }

void IosPersistenceStrategy::OnCloudInitAction(bool success) {
    if (IsReplaced()) return;
    isConnected = success;
    if (success)
        Pull();
    else
        SetFailureMessageAndLogError(
            "Please log into iCloud, and enable Drive in order to all Orvalis to sync Data between devices.");
    PersistenceModel::main().SetRemoteReady(true);
}

void IosPersistenceStrategy::Pull() {
    if (!isConnected) return;
    if (Guarded("reading from the cloud store", [] { CloudStore::Instance().Request(SAVE_KEY); })) return;
    SetFailureMessageAndLogError("iCloud failed to load.");
    PersistenceModel::main().SetRemoteReady(true);
}

void IosPersistenceStrategy::OnCloudDataReceivedAction(const CloudStore::Entry& entry) {
    if (entry.key != SAVE_KEY || IsReplaced()) return;
    // An empty entry completes the read too: the model gets a state without pairs, and pushes may
    // begin.
    isReadComplete = true;
    SaveStateObject state;
    if (!entry.isEmpty) state.ReadBigString(entry.text);
    PersistenceModel::main().SetRemoteReady(true);
    PersistenceModel::main().SetRemoteData(state);
}

void IosPersistenceStrategy::Push(SaveStateObject state) {
    // Before a read is answered, a push could overwrite a cloud save that the model hasn't seen,
    // so it is dropped without a failure message.
    if (!isConnected || !isReadComplete) return;
    const bool sent = Guarded("writing to the cloud store", [&] {
        // The stamp goes in first so that the joined text carries it.
        state.AddTimeStamp();
        CloudStore::Instance().Store(SAVE_KEY, state.GetBigString());
    });
    if (sent)
        PersistenceModel::main().setSaveComplete();
    else
        SetFailureMessageAndLogError("iCloud failed to save.");
}

}  // namespace game
