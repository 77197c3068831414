#pragma once

namespace engine {
class Script;
}

namespace game {

/// Teaches a play script to talk with the people of an adventure, by taps and drags on what the screen shows:
///
///     answer right        the question on the page, or the next one that comes
///     answer wrong
///     answer 4            so many stars; 0 skips the question
///     question            waits for one, which other steps answer
///
/// Lines that wait for the player are tapped away on the way there. A question that doesn't come within half a minute
/// fails the script.
void AddAnswerStep(engine::Script& script);

}  // namespace game
