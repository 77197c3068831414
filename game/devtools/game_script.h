#pragma once

namespace engine {
class Script;
}

namespace game {

/// Teaches a play script what only the game knows:
///
///     run choose_native_language spanish     a command line, as from the developer's console
///     await runtime.loading False            waits until a key reads so, half a minute at most
///     say sound.ogg                          into the microphone, while the next steps go on
///
/// The command lines also have those of `learner_commands.h`.
void AddGameSteps(engine::Script& script);

}  // namespace game
