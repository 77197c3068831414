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
///     microphones Desk, Headset              those that are there from now on; none are pulled out
///     speak sound.ogg                        holds the microphone's button while it is spoken
///     speak 1.5                              holds it so many seconds and says nothing
///     answer right                           talks with the adventure's people, see `answer_step.h`
///     restless 600 7                         seconds and a seed: plays at random, see `restless_player.h`
///
/// The command lines also have those of `learner_commands.h`, `find_leaks`, which logs where memory stays, and
/// `flood_log`, which writes a hundred lines a frame from then on.
void AddGameSteps(engine::Script& script);

}  // namespace game
