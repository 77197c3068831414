#pragma once

#include <map>
#include <memory>
#include <string>
#include <variant>
#include <vector>

namespace game {

/// A log of what is loaded from outside, for loads that take too long.
class LoadMonitor {
public:
    struct ExternalAssetMetaData {
        std::string URI;
        bool complete = false;
        /// Seconds since the application started.
        float startTime = 0;
        float timeTaken = 0;
        /// In bytes; 0 when nobody told.
        int fileSize = 0;
        int attempts = 1;

        std::string ToString() const;
    };

    static LoadMonitor& main();

    /// Starting the same one again counts an attempt.
    void StartLoad(const std::string& uri);
    void EndLoad(const std::string& uri, int sizeBytes);
    void EndLoadFail(const std::string& uri, const std::string& reason);
    void LogMilestone(const std::string& text);
    /// A line for each asset, as it stands now, and each milestone.
    std::string getLog() const;

private:
    std::map<std::string, std::shared_ptr<ExternalAssetMetaData>> items_;
    std::vector<std::variant<std::shared_ptr<ExternalAssetMetaData>, std::string>> log_;
};

}  // namespace game
