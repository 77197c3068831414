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
    MediaFile(const std::string& path, const std::atomic<bool>& isEnding);
    ~MediaFile();

    /// 0 for as long as it isn't known.
    double Seconds() const;
    bool HasSound() const;
    /// Samples a second.
    int Rate() const;

    void Seek(double seconds);
    /// None at the end. Leaves out most of those that are over by the time `due`.
    std::optional<VideoPicture> NextPicture(double due = 0);
    std::optional<SoundPiece> NextSound();

private:
    class Reader;
    std::unique_ptr<Reader> reader_;
};

}  // namespace engine
