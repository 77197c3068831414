#include "engine/core/value.h"

namespace engine {

uint64_t Value::Plain::NextId() {
    static std::atomic<uint64_t> last{0};
    return ++last;
}

}  // namespace engine
