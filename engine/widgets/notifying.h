#pragma once

#include "engine/core/thing.h"

namespace engine {

/// Says whose notices run, for as long as it lives. One for each kind of widget.
template <class T>
class Notifying {
public:
    explicit Notifying(T& who) : before_(std::exchange(now_, Ref<T>(who))) {}
    ~Notifying() { now_ = before_; }
    Notifying(const Notifying&) = delete;

    static T* Now() { return now_.Get(); }

private:
    static inline Ref<T> now_;
    Ref<T> before_;
};

}  // namespace engine
