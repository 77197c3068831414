#pragma once

namespace engine {
class Script;
}

namespace game {

/// Teaches a play script what only the game knows:
///
///     run choose_native_language spanish     a command line, as from the developer's console
///     await runtime.loading False            waits until a key reads so, half a minute at most
///     reads Plate/Goal hello                 the same for a label: an object's name, and what lies below it
///     push link {"url": "https://a.b"}       a push message with a command and its data
///     say sound.ogg                          into the microphone, while the next steps go on
///     microphones Desk, Headset              those that are there from now on; none are pulled out
///     speak sound.ogg                        holds the microphone's button while it is spoken
///     speak 1.5                              holds it so many seconds and says nothing
///     speak sound.ogg picture.png            takes a picture in the middle
///     answer right                           talks with the adventure's people, see `answer_step.h`
///     place park                             shows a place's spots to who builds it, see `place_view.h`
///     launch adv_pond                        from the map, and writes how long it took until it could be played
///     restless 600 7                         seconds and a seed: plays at random, see `restless_player.h`
///     stray adv_pond 60 7                    launches it, plays at random, and must still find to its end and home
///     stray adv_pond 60 7 keys               the same, at random by keys alone; `restless` knows the word, too
///
/// The film of the first start is left out; `run set_var env.playIntro True` has it back.
///
/// The command lines also have those of `learner_commands.h`, `find_leaks`, which logs where memory stays, and
/// `flood_log`, which writes a hundred lines a frame from then on.
void AddGameSteps(engine::Script& script);

}  // namespace game
