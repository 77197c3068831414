#pragma once

#include "engine/scene/component.h"
#include "game/core/store/collections.h"

namespace game {

/// Texts about the bones of models.
class BoneData : public engine::Component {
public:
    struct Bones {
        std::string name;
        std::string model;
        /// The path of a built-in text.
        std::string data;

        static constexpr auto Fields() {
            return ListFields(engine::Field("name", &Bones::name), engine::Field("model", &Bones::model),
                              engine::Field("data", &Bones::data));
        }
    };
    List<Bones> bones;

    /// Those of one model.
    List<Bones> GetBones(const std::string& model) const;

    static constexpr auto Fields() { return ListFields(engine::Field("bones", &BoneData::bones)); }
};

}  // namespace game
