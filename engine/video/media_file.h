#pragma once

#include <atomic>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {

struct VideoPicture {
    /// When it shows, in seconds from the start.
    double time = 0;
    int width = 0, height = 0;
    /// RGBA, top row first.
    std::vector<uint8_t> pixels;
};

struct SoundPiece {
    double time = 0;
    /// Left and right by turns.
    std::vector<float> samples;
};

/// A video file that is being read, for one thread. What can't be read throws a `std::runtime_error` that says why in
/// words for the log.
class MediaFile {
public:
    /// Reading breaks off once `isEnding` is set.
    static std::unique_ptr<MediaFile> Open(const std::string& path, const std::atomic<bool>& isEnding);
    virtual ~MediaFile() = default;

    /// 0 for as long as it isn't known.
    virtual double Seconds() const = 0;
    virtual bool HasSound() const = 0;
    /// Samples a second.
    virtual int Rate() const = 0;

    virtual void Seek(double seconds) = 0;
    /// None at the end. Leaves out most of those that are over by the time `due`.
    virtual std::optional<VideoPicture> NextPicture(double due) = 0;
    virtual std::optional<SoundPiece> NextSound() = 0;
};

}  // namespace engine
