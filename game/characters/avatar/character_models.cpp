/*
 * Fills two lookups from the list of models in `Created`, one of bodies and one of texts, from
 * which the getters answer. Later changes to the list don't reach them.
 */
#include "game/characters/avatar/character_models.h"

namespace game {

void CharacterModels::Created() {
    for (const Model& model : models) {
        if (modelLookup_.Has(model.name))
            throw std::invalid_argument(engine::Format("Two models have the name {}", model.name));
        modelLookup_[model.name] = model.body;
    }
    // A model that names no text, or whose text isn't found, gets no entry, so `GetConfig` gives
    // none for it.
    for (const Model& model : models)
        if (const auto text = model.config.empty() ? std::nullopt : engine::Resources::Instance().LoadText(model.config))
            configLookup_[model.name] = *text;
}

std::shared_ptr<engine::Template> CharacterModels::GetTemplate(const std::string& name) const {
    const auto* found = modelLookup_.Find(name);
    return found ? *found : nullptr;
}

std::optional<std::string> CharacterModels::GetConfig(const std::string& name) const {
    const std::string* found = configLookup_.Find(name);
    return found ? std::optional(*found) : std::nullopt;
}

}  // namespace game
