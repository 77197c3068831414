/*
 * Makes one blocking call on the session bus and returns the reply, or null with the reason in
 * `why`.
 */
#include "engine/vendor/session_bus.h"

namespace engine {

BusReply CallSessionBus(const BusObject& object, const char* operation, GVariant* arguments, std::string& why,
                        bool starts) {
    // Sinking the floating reference here frees the arguments on every path, also when no bus is
    // reached.
    const BusReply held(g_variant_ref_sink(arguments), g_variant_unref);
    GError* error = nullptr;
    GVariant* reply = nullptr;
    if (GDBusConnection* bus = g_bus_get_sync(G_BUS_TYPE_SESSION, nullptr, &error)) {
        // Else the game would end with the bus.
        g_dbus_connection_set_exit_on_close(bus, FALSE);
        reply = g_dbus_connection_call_sync(bus, object.name, object.path, object.interface, operation, arguments, nullptr,
                                            starts ? G_DBUS_CALL_FLAGS_NONE : G_DBUS_CALL_FLAGS_NO_AUTO_START,
                                            object.patienceMilliseconds, nullptr, &error);
        // Gives back this call's reference only; the connection is shared within the process.
        g_object_unref(bus);
    }
    if (error) {
        why = error->message;
        g_error_free(error);
    }
    return {reply, g_variant_unref};
}

}  // namespace engine
