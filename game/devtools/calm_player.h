#pragma once

#include <string>

namespace engine {
class Script;
}

namespace game {

/// Chooses a place on the map by its command, since it may lie on another page, and starts or continues its activity from
/// the page that opens. Returns when it can be played.
void StartFromMap(engine::Script& script, const std::string& activity);

/// From wherever a player has strayed, by taps on what the screen shows: closes what is open, plays the activity to its
/// end as `finish` does, and goes back to the map. Where nothing leads on, or only leaving a talk or the adventure would,
/// it throws `Script::Error` and leaves a picture of it in stuck.png.
///
/// An adventure that was left is taken up from the map, and those before it are played first when somebody has begun anew.
void PlayHome(engine::Script& script, const std::string& activity);

}  // namespace game
