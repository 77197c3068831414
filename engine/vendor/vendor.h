#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/core/instances.h"

namespace engine {

/// Adds to what a stand-in was asked. It keeps the latest hundred only, for a game that is played for hours.
template <class Record>
void Note(std::vector<Record>& records, Record record) {
    if (records.size() >= 100) records.erase(records.begin());
    records.push_back(std::move(record));
}

/// Services of other makers behind narrow interfaces, all in one pattern. The game calls `CloudStore::Instance()`.
/// Until a platform's host sets the real service with `CloudStore::Use(…)`, a stand-in answers: it does what can be
/// done without the maker, and records what it was asked. Tests look there and play the maker's part:
/// `CloudStore::StandIn()`.
///
/// Notices come on the main thread, and never inside the call that leads to them.
template <class Interface, class Recorder>
class Vendor {
public:
    virtual ~Vendor() = default;

    static Interface& Instance() { return *Single<Slot>().service; }
    /// Before the game first asks for it: listeners stay with the service that they were given to.
    static void Use(std::unique_ptr<Interface> service) { Single<Slot>().service = std::move(service); }
    /// Throws `std::bad_cast` once another service is in use.
    static Recorder& StandIn() { return dynamic_cast<Recorder&>(Instance()); }

private:
    struct Slot {
        std::unique_ptr<Interface> service = std::make_unique<Recorder>();
    };
};

}  // namespace engine
