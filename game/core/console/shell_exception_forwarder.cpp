/*
 * Queues exceptions and rethrows the oldest of them in a frame, from a component on an object that
 * Enqueue makes when there is none. The queue lives outside the component, in the shared
 * Forwarding record.
 */
#include "game/core/console/shell_exception_forwarder.h"

#include <deque>

#include "engine/core/instances.h"
#include "engine/scene/object.h"

namespace game {

namespace {
struct Forwarding {
    engine::Ref<engine::Object> shellExceptionForwarder;
    std::deque<std::exception_ptr> exceptions;
};
}  // namespace

void ShellExceptionForwarder::Enqueue(std::exception_ptr exception) {
    auto& forwarding = engine::Single<Forwarding>();
    if (!forwarding.shellExceptionForwarder) {
        engine::Object& object = engine::Object::New("ShellExceptionForwarder");
        object.Add<ShellExceptionForwarder>();
        forwarding.shellExceptionForwarder = object;
    }
    forwarding.exceptions.push_back(std::move(exception));
}

void ShellExceptionForwarder::Created() { object().KeepAcrossScenes(); }

void ShellExceptionForwarder::Frame() {
    auto& exceptions = engine::Single<Forwarding>().exceptions;
    if (exceptions.empty()) return;
    const std::exception_ptr oldest = std::move(exceptions.front());
    // Removed before the throw leaves this method, or the next frame would throw the same one
    // again.
    exceptions.pop_front();
    std::rethrow_exception(oldest);
}

}  // namespace game
