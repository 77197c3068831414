/*
 * Enters the video player component in the type registry under its name.
 */
#include "engine/video/video_types.h"

#include "engine/video/video_player.h"

namespace engine {

void RegisterVideoTypes() { ComponentTypes::Register<VideoPlayer>("VideoPlayer"); }

}  // namespace engine
