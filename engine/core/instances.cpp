/*
 * Takes each entry off the list before destroying it, newest first, until none remain.
 */
#include "engine/core/instances.h"

namespace engine {

void Instances::Clear() {
    while (!entries_.empty()) {
        const Entry entry = entries_.back();
        entries_.pop_back();
        entry.destroy(entry.instance);
    }
}

}  // namespace engine
