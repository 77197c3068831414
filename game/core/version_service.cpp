/*
 * Reads the version, date and commit of the build when Begin runs; until then the three fields are
 * empty.
 */
#include "game/core/version_service.h"

#include "engine/assets/resources.h"
#include "engine/core/instances.h"
#include "engine/text/text.h"

namespace game {

VersionService& VersionService::Instance() { return engine::Single<VersionService>(); }

void VersionService::Begin() {
    Version = GetFileContents("Version/g_version");
    Date = GetFileContents("Version/g_date");
    Commit = GetFileContents("Version/g_commit");
}

std::string VersionService::GetFileContents(const std::string& resource) {
    // Trimmed because text files tend to end in a line break, which would otherwise show up
    // wherever the version is joined to other text.
    if (const auto text = engine::Resources::Instance().LoadText(resource)) return engine::text::Trim(*text);
    engine::Log::Error("Could not find resource: {}", resource);
    return "missing";
}

}  // namespace game
