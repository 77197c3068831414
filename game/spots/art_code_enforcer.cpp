/*
 * Reads rules text into one shared parser and holds the library's spots against it. The text's
 * hash tells whether the parser can be used again.
 */
#include "game/spots/art_code_enforcer.h"

#include "game/spots/text_hash.h"

namespace game {

void ArtCodeEnforcer::LoadRules(const std::optional<std::string>& text, ILog* log) {
    const uint32_t hash = text ? TextHash(*text) : 0;
    // For the same text the parser stays as it is, and with it the log it was built with.
    if (text && hash != rulesHash) rulesParser.emplace(log).Parse(*text);
    rulesHash = hash;
}

bool ArtCodeEnforcer::CheckRules(const std::optional<std::string>& text, ILog* log) {
    LoadRules(text, log);
    auto& library = ArtCodeContractLibrary::Instance();
    library.RegisterAll();
    if (rulesParser) return library.CheckRules(*rulesParser);
    engine::Log::Error("Could not check rules file.");
    return false;
}

List<std::string> ArtCodeEnforcer::LabelChoices(const std::optional<std::string>& text, ILog* log) {
    LoadRules(text, log);
    return rulesParser ? rulesParser->Labels() : List<std::string>();
}

}  // namespace game
