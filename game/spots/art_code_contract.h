#pragma once

#include "engine/scene/object.h"

namespace game {

/// Marks a place in a scene that code looks for: what kind of spot it is, and which one.
class ArtCodeContract : public engine::Component {
public:
    std::string label;
    std::string id;

    void Register();
    /// The marks that show it to whoever builds the scene.
    void HideGizmos();
    void ShowGizmos();

    static constexpr auto Fields() {
        return ListFields(engine::Field("label", &ArtCodeContract::label), engine::Field("id", &ArtCodeContract::id));
    }
};

}  // namespace game
