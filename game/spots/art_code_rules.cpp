/*
 * Leads from the path of the rules to the shared ArtCodeEnforcer, with the engine's log for
 * messages. Each call reads the text anew, and without one it stops before the enforcer, whose
 * last rules then stay as they are.
 */
#include "game/spots/art_code_rules.h"

#include "engine/assets/resources.h"
#include "engine/scene/world.h"

namespace game {

std::optional<std::string> ArtCodeRules::Text() const {
    return rules.empty() ? std::nullopt : engine::Resources::Instance().LoadText(rules);
}

void ArtCodeRules::LoadRules() {
    if (const auto text = Text()) ArtCodeEnforcer::Instance().LoadRules(text, &EngineDebugLog::Instance());
}

void ArtCodeRules::CheckRules() {
    if (const auto text = Text()) ArtCodeEnforcer::Instance().CheckRules(text, &EngineDebugLog::Instance());
}

List<std::string> ArtCodeRules::LabelChoices() {
    const auto text = Text();
    return text ? ArtCodeEnforcer::Instance().LabelChoices(text, &EngineDebugLog::Instance()) : List<std::string>();
}

ArtCodeRules* ArtCodeRules::GetInstance() {
    const auto all = engine::World::Instance().FindAll<ArtCodeRules>();
    if (all.empty())
        engine::Log::Error("Could not find rules. Add an ArtInterface to an obejct and specify a rules file");
    else if (all.size() > 1)
        engine::Log::Error("Found multiple ArtInterface objects. You can only have 1.");
    // With several, the error is logged and the first one found is still given. Callers must
    // expect null.
    return all.empty() ? nullptr : all.front();
}

}  // namespace game
