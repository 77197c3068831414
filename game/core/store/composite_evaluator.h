#pragma once

#include "game/core/store/globals.h"

namespace game {

/// A computed key that is announced whenever one of the keys it depends on changes. It belongs to the store and ends by
/// itself when the key is set to anything else.
class CompositeEvaluator : public std::enable_shared_from_this<CompositeEvaluator> {
public:
    /// The list must not name the key itself.
    static void Create(std::string key, Globals::CompositeVariable composite, List<std::string> sensitivityList);

private:
    CompositeEvaluator(std::string key, Globals::CompositeVariable composite, List<std::string> sensitivityList)
        : key_(std::move(key)), composite_(std::move(composite)), keysWeAreListeningTo_(std::move(sensitivityList)) {}

    void Listener();
    void SelfChangeListener();

    std::string key_;
    Globals::CompositeVariable composite_;
    List<std::string> keysWeAreListeningTo_;
};

}  // namespace game
