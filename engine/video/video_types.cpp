#include "engine/video/video_types.h"

#include "engine/scene/measured_types.h"
#include "engine/video/video_player.h"

namespace engine {

void RegisterVideoTypes() { MeasuredTypes::Register<VideoPlayer>("VideoPlayer"); }

}  // namespace engine
