#include "engine/core/thing.h"

#include <vector>

namespace engine {

namespace {
std::vector<Thing*>& Retired() {
    static std::vector<Thing*> retired;
    return retired;
}
}  // namespace

Thing::~Thing() {
    identity_->alive_.store(false, std::memory_order_relaxed);
    identity_->Drop();
}

void Thing::Retire() {
    if (!IsAlive()) return;
    identity_->alive_.store(false, std::memory_order_relaxed);
    Retired().push_back(this);
}

void FreeRetired() {
    // Freeing one may let go of another, or retire more: go on until a pass frees nothing.
    auto& retired = Retired();
    for (bool freed = true; freed && !retired.empty();) {
        freed = false;
        std::vector<Thing*> waiting = std::exchange(retired, {});
        for (Thing* thing : waiting) {
            if (thing->holds_.load(std::memory_order_acquire) == 0) {
                delete thing;
                freed = true;
            } else {
                retired.push_back(thing);
            }
        }
    }
}

}  // namespace engine
