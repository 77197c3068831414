#pragma once

#include "engine/scene/component.h"

namespace game {

/// Tells in "runtime.adv.ui.exploring" whether the player goes about freely: no cast gathers, nobody asks anything, and
/// no line waits to be confirmed. What is there for who explores shows by that key; the moment between a question and
/// the next line doesn't count.
class ExploringView : public engine::Component {
public:
    /// The conversation's page is there.
    static constexpr std::string_view CONVERSATION = "runtime.adv.ui.show_conversation";
    /// How many lines wait.
    static constexpr std::string_view PROMPTS = "runtime.adv.ui.prompts";
    /// Seconds that a talk may take from one page to the next.
    static constexpr double LONGEST_PAUSE = 0.2;
    /// One of both; a search has talks of its own while the player goes about.
    static bool IsTalkOn();

protected:
    void Start() override;
    void Frame() override;
    void Destroyed() override;

private:
    void Update();

    /// Seconds.
    double freeFor_ = 0;
};

}  // namespace game
