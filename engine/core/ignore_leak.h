#pragma once

namespace engine {

/// A field that `HeldSize` leaves out: `IgnoreLeak<std::vector<int>> known_;` is used like the vector that it is.
template <class T>
struct IgnoreLeak : T {
    using T::T;
    using T::operator=;
};

}  // namespace engine
