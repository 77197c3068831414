/*
 * Reads the JSON resource into a default record, which is returned whether or not that worked.
 */
#include "game/core/build_settings.h"

#include "engine/assets/resources.h"

namespace game {

BuildSettings BuildSettings::Load() {
    BuildSettings settings;
    const auto text = engine::Resources::Instance().LoadText("build_settings");
    // The text is optional, and is dereferenced only in the branch where it exists.
    if (!text)
        engine::Log::Error("Could not find resource: build_settings");
    else
        engine::Guarded("the build settings", [&] { engine::ReadRecord(engine::Json::Parse(*text), settings); });
    return settings;
}

}  // namespace game
