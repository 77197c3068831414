#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/net/web.h"
#include "engine/vendor/vendor.h"

namespace engine {

/// A file that the system fetches, also while the application doesn't run.
class BackgroundDownload {
public:
    enum class Status { Downloading, Done, Failed };

    std::string address;
    /// Below the persistent folder.
    std::string destination;
    Status status = Status::Downloading;
    /// 0 to 1.
    float progress = 0;
    std::string error;
};

class BackgroundDownloads : public Vendor<BackgroundDownloads, class BackgroundDownloadsStandIn> {
public:
    using Download = std::shared_ptr<BackgroundDownload>;

    virtual Download Start(const std::string& address, const std::string& destination) = 0;
    /// Those of earlier runs too, until they are disposed of.
    virtual std::vector<Download> List() const = 0;
    /// Stops it if it runs, and forgets it.
    virtual void Dispose(const Download& download) = 0;
};

/// Downloads for as long as the application runs.
class BackgroundDownloadsStandIn : public BackgroundDownloads {
public:
    std::vector<Download> downloads;

    Download Start(const std::string& address, const std::string& destination) override;
    std::vector<Download> List() const override { return downloads; }
    void Dispose(const Download& download) override;

private:
    static Task<> Carry(Download download, WebRequest request);

    std::vector<std::pair<Download, WebRequest>> requests_;
};

}  // namespace engine
