#pragma once

#include <map>

#include "engine/scene/object.h"

namespace game {

/// Gives each drawn part of a place its shape, see `Sight`, with the words that it has by the place's spots. It stands
/// behind the components that show the place and mark its spots.
///
/// Parts are named without the number behind them, as in "tree_2".
class PlaceParts : public engine::Component {
public:
    /// Cameras keep out of them, also where nobody bumps into anything; see `CameraWay`.
    std::vector<std::string> cameraStops;
    /// The same for those that vanish while they would hide much of the picture, see `SeeThrough`: on a walk the camera
    /// passes them.
    std::vector<std::string> seeThrough;
    /// And for what is missed when it is gone.
    std::vector<std::string> houses;
    /// What is a part of something else: a kiosk's awning is "kiosk" too, and doesn't hang in the air without it. Also
    /// far things that have the word of the near ones.
    std::map<std::string, std::string> belongsTo;
    /// Of those that have a word: what they go round has it too, and the place's spot with their word is its shape.
    std::vector<std::string> frames;

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("cameraStops", &PlaceParts::cameraStops), Field("seeThrough", &PlaceParts::seeThrough),
                          Field("houses", &PlaceParts::houses), Field("belongsTo", &PlaceParts::belongsTo),
                          Field("frames", &PlaceParts::frames));
    }

protected:
    void Created() override;
};

}  // namespace game
