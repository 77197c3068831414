#pragma once

#include <optional>

#include "engine/core/math.h"

namespace engine {
class Object;
class Script;
}  // namespace engine

namespace game {

/// Teaches a play script to get about in an adventure, by taps and drags on what the screen shows:
///
///     walk hello          to a goal, by its mark or its line in the list behind the flag, until the talk begins
///     walk flower         to a thing that lies somewhere
///     answer right        the question on the page, or the next one that comes; also with a thing from the bag
///     answer wrong
///     answer 4            so many stars; 0 skips the question
///     question            waits for one, which other steps answer
///     listen              to what is said until the talk is over
///     finish              the adventure, doing all that it still wants
///
/// Lines that wait for the player are tapped away on the way there. A question that doesn't come within half a minute
/// fails the script.
void AddAnswerStep(engine::Script& script);

// The same for other players.
void FinishAdventure(engine::Script& script);
/// Confirms what somebody says to the player. False when nobody does.
bool TapPromptsAway(engine::Script& script);
/// Where a finger meets the object, if it does.
std::optional<engine::Vec2> Reach(const engine::Object& object);

}  // namespace game
