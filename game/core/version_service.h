#pragma once

#include <string>

namespace game {

/// What build this is, from texts that the build leaves among the resources; "missing" for one that isn't there.
class VersionService {
public:
    static VersionService& Instance();
    void Begin();

    std::string Version, Date, Commit;

    const std::string& ColoredVersion() const { return Version; }
    static std::string GetFileContents(const std::string& resource);
};

}  // namespace game
