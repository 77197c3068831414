#pragma once

#include <gio/gio.h>

#include <memory>
#include <string>

namespace engine {

/// Somebody on the bus of the user's session.
struct BusObject {
    const char* name;
    const char* path;
    const char* interface;
    /// How long an answer may take.
    int patienceMilliseconds = 2000;
};
using BusReply = std::unique_ptr<GVariant, void (*)(GVariant*)>;

/// Asks and waits, so it is for workers. None when there is no answer, and why not. `arguments` are taken over. Nobody
/// is started for it unless `starts` says so.
BusReply CallSessionBus(const BusObject& object, const char* operation, GVariant* arguments, std::string& why,
                        bool starts = false);

}  // namespace engine
