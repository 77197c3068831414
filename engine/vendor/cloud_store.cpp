#include "engine/vendor/cloud_store.h"

#include <stdexcept>

#include "engine/core/main_queue.h"

namespace engine {

void CloudStoreStandIn::Check() const {
    if (isBroken) throw std::runtime_error("the cloud store can't be reached");
}

void CloudStoreStandIn::Initialize() {
    Check();
    MainQueue::Post([usable = isUsable] { Instance().onInitialized(usable); });
}

void CloudStoreStandIn::Request(const std::string& key) {
    Check();
    Entry entry;
    entry.key = key;
    if (const auto found = texts.find(key); found != texts.end()) {
        entry.isEmpty = found->second.empty();
        entry.text = found->second;
    }
    MainQueue::Post([entry] { Instance().onReceived(entry); });
}

void CloudStoreStandIn::Store(const std::string& key, const std::string& text) {
    Check();
    texts[key] = text;
}

}  // namespace engine
