/*
 * Keeps a log of loads and milestones and writes it out as text on request. A load's record is
 * shared by the map, which finds it by URI, and by the log, which keeps the order of first starts,
 * so an EndLoad changes a line that already has its place.
 */
#include "game/core/modules/load_monitor.h"

#include "engine/core/clock.h"
#include "engine/core/format.h"
#include "engine/core/instances.h"
#include "engine/text/number.h"

namespace game {

using engine::Format;
using engine::text::FromNumber;

namespace {
float Now() { return float(engine::Clock::Instance().SinceStart()); }
}  // namespace

LoadMonitor& LoadMonitor::main() { return engine::Single<LoadMonitor>(); }

void LoadMonitor::StartLoad(const std::string& uri) {
    // A new URI gets an empty pointer here, which tells a first start from a repeated one.
    auto& item = items_[uri];
    if (item) {
        // The first start time stays, so the time taken covers the attempts before as well.
        ++item->attempts;
        return;
    }
    item = std::make_shared<ExternalAssetMetaData>(ExternalAssetMetaData{.URI = uri, .startTime = Now()});
    log_.emplace_back(item);
}

void LoadMonitor::EndLoad(const std::string& uri, int sizeBytes) {
    const auto item = items_.find(uri);
    if (item == items_.end()) return LogMilestone("file Logged as complete, " + uri + " but not started");
    item->second->complete = true;
    item->second->timeTaken = Now() - item->second->startTime;
    item->second->fileSize = sizeBytes;
}

// The asset's own line stays as it was; the failure becomes a separate, later line.
void LoadMonitor::EndLoadFail(const std::string& uri, const std::string& reason) { LogMilestone(uri + " : " + reason); }

void LoadMonitor::LogMilestone(const std::string& text) {
    log_.emplace_back(Format("[{}] {}", FromNumber(Now()), text));
}

std::string LoadMonitor::getLog() const {
    std::string text;
    for (const auto& line : log_) {
        const auto* item = std::get_if<std::shared_ptr<ExternalAssetMetaData>>(&line);
        text += (item ? (*item)->ToString() : std::get<std::string>(line)) + "\r\n";
    }
    return text;
}

std::string LoadMonitor::ExternalAssetMetaData::ToString() const {
    std::string state = "incomplete";
    if (complete) state = FromNumber(timeTaken) + "s | " + (fileSize == 0 ? "?" : FromNumber(fileSize) + "b");
    return Format("[{}] {} | {} | {}", FromNumber(startTime), URI, attempts, state);
}

}  // namespace game
