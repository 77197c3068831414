/*
 * Numbers plain objects from 1 with an atomic counter, so threads draw distinct ids, and defines
 * `Value`'s copying, moving and comparison.
 */
#include "engine/core/value.h"

namespace engine {

uint64_t Value::Plain::NextId() {
    static std::atomic<uint64_t> last{0};
    return ++last;
}

Value::Value(const Value& o) = default;
Value::Value(Value&& o) noexcept = default;
Value& Value::operator=(const Value& o) = default;
Value& Value::operator=(Value&& o) noexcept = default;
Value::~Value() = default;
bool Value::operator==(const Value& o) const = default;

}  // namespace engine
