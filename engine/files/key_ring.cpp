/*
 * Keeps secrets in the desktop's secret service through libsecret, each found again by its name.
 * Calls block until the service answers, and `Check` turns its errors into exceptions.
 */
#include <libsecret/secret.h>

#include <stdexcept>

#include "engine/files/preferences.h"

namespace engine {

namespace {

const SecretSchema kSchema = [] {
    // The zeroed rest matters: libsecret reads the attributes up to the first one without a name.
    SecretSchema schema{};
    schema.name = "bramble.credential";
    schema.attributes[0] = {"name", SECRET_SCHEMA_ATTRIBUTE_STRING};
    return schema;
}();

void Check(GError* error) {
    if (!error) return;
    // The error is ours to free, and this does so even as the exception leaves, which has its own
    // copy of the message.
    const std::unique_ptr<GError, void (*)(GError*)> held(error, g_error_free);
    throw std::runtime_error(held->message);
}

class SecretService : public KeyRing {
public:
    std::string Find(const std::string& name) override {
        GError* error = nullptr;
        const std::unique_ptr<gchar, void (*)(gchar*)> secret(
            secret_password_lookup_sync(&kSchema, cancel_.get(), &error, "name", name.c_str(), nullptr),
            secret_password_free);
        Check(error);
        // Null without an error means that there is no such secret.
        return secret ? secret.get() : "";
    }
    void Store(const std::string& name, const std::string& secret) override {
        GError* error = nullptr;
        secret_password_store_sync(&kSchema, SECRET_COLLECTION_DEFAULT, "Bramble", secret.c_str(), cancel_.get(),
                                   &error, "name", name.c_str(), nullptr);
        Check(error);
    }
    void Erase(const std::string& name) override {
        GError* error = nullptr;
        secret_password_clear_sync(&kSchema, cancel_.get(), &error, "name", name.c_str(), nullptr);
        Check(error);
    }
    // Ends a call that waits in another thread. The object is never reset, so later calls fail as
    // cancelled too.
    void Cancel() override { g_cancellable_cancel(cancel_.get()); }

private:
    std::unique_ptr<GCancellable, void (*)(void*)> cancel_{g_cancellable_new(), g_object_unref};
};

}  // namespace

std::shared_ptr<KeyRing> SystemKeyRing() { return std::make_shared<SecretService>(); }

}  // namespace engine
