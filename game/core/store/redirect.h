#pragma once

#include "game/core/store/globals.h"

namespace game {

/// Makes one key mirror another: reading the target reads the source, and the target's listeners hear every change of
/// the source. A secret source reads as no value. It belongs to the store and ends by itself when the target is set to
/// anything else.
class Redirect : public std::enable_shared_from_this<Redirect> {
public:
    /// The target's listeners get the source's value at once. Throws `StackOverflowError` when they read in a circle.
    static std::shared_ptr<Redirect> Create(std::string from, std::string to);
    /// Mirrors another key from here on, as a new redirect would, but faster. False when this one has ended.
    bool Follow(std::string_view from);

private:
    Redirect(std::string from, std::string to) : keyFrom_(std::move(from)), keyTo_(std::move(to)) {}

    engine::Value Provider();
    void Listener();
    void SelfChangeListener();

    std::string keyFrom_;
    std::string keyTo_;
    /// While the source is read: a second read on the way is a circle.
    bool inListener_ = false;
    bool hasEnded_ = false;
};

}  // namespace game
