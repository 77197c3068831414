#pragma once

#include <optional>

#include "engine/assets/resources.h"
#include "game/core/store/collections.h"

namespace game {

/// Bodies by name, each with a text that says more of it.
class CharacterModels : public engine::Component {
public:
    struct Model {
        std::string name;
        std::string gender;
        std::shared_ptr<engine::Template> body;
        /// A built-in text; empty for none.
        std::string config;

        static constexpr auto Fields() {
            return ListFields(engine::Field("name", &Model::name), engine::Field("gender", &Model::gender),
                              engine::Field("template", &Model::body), engine::Field("config", &Model::config));
        }
    };
    List<Model> models;

    /// None for a name that isn't there.
    std::shared_ptr<engine::Template> GetTemplate(const std::string& name) const;
    std::optional<std::string> GetConfig(const std::string& name) const;

    static constexpr auto Fields() { return ListFields(engine::Field("models", &CharacterModels::models)); }

protected:
    /// Throws `std::invalid_argument` for a name that stands there twice.
    void Created() override;

private:
    Dictionary<std::string, std::shared_ptr<engine::Template>> modelLookup_;
    Dictionary<std::string, std::string> configLookup_;
};

}  // namespace game
