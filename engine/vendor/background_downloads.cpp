#include "engine/vendor/background_downloads.h"

#include <algorithm>

#include "engine/files/files.h"

namespace engine {

BackgroundDownloads::Download BackgroundDownloadsStandIn::Start(const std::string& address,
                                                                const std::string& destination) {
    const Download download = std::make_shared<BackgroundDownload>();
    download->address = address;
    download->destination = destination;
    downloads.push_back(download);
    const WebRequest request = Web::Instance().Download(address, Files::Instance().Persistent() + "/" + destination);
    requests_.emplace_back(download, request);
    Carry(download, request).Drop();
    return download;
}

Task<> BackgroundDownloadsStandIn::Carry(Download download, WebRequest request) {
    constexpr double kMillisecondsBetweenLooks = 100;
    while (!request.IsDone()) {
        const auto total = request.BytesTotal();
        if (total && *total > 0) download->progress = float(double(request.BytesSoFar()) / double(*total));
        co_await Delay(kMillisecondsBetweenLooks);
    }
    const WebResponse response = request.Get();
    if (response.IsGood()) {
        download->progress = 1;
        download->status = BackgroundDownload::Status::Done;
    } else {
        download->error = response.error.empty() ? Format("HTTP status {}", response.status) : response.error;
        download->status = BackgroundDownload::Status::Failed;
    }
}

void BackgroundDownloadsStandIn::Dispose(const Download& download) {
    const auto isIt = [&](const auto& running) { return running.first == download; };
    if (const auto running = std::ranges::find_if(requests_, isIt); running != requests_.end()) {
        running->second.Abort();
        requests_.erase(running);
    }
    std::erase(downloads, download);
}

}  // namespace engine
