#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/core/json.h"

namespace engine {

/// A sound. Its samples go from -1 to 1 and stand channel beside channel; times and counts are those of one channel.
///
/// A clip of a file is decoded while it plays. All of its samples are in memory only after somebody asked for them,
/// until they are released.
class AudioClip {
public:
    /// An Ogg Vorbis or WAV file; none when the bytes hold no sound.
    static std::shared_ptr<AudioClip> FromFile(std::string bytes, std::string name = {});
    /// Throws `std::invalid_argument` for a clip without channels or rate.
    static std::shared_ptr<AudioClip> FromSamples(std::vector<float> samples, int channels, int rate,
                                                  std::string name = {});

    int Channels() const { return channels_; }
    /// Samples a second.
    int Rate() const { return rate_; }
    int64_t Count() const { return count_; }
    double Seconds() const { return double(count_) / rate_; }

    const std::vector<float>& Samples();
    /// Overwrites them from a sample on, which is heard at once where the clip plays. What would lie outside is
    /// dropped.
    void SetSamples(int64_t from, std::span<const float> samples);
    /// Frees the memory. The next use reads the file again, without what was overwritten. Samples that came from no
    /// file stay.
    void Release();
    bool HasSamples() const { return !samples_.empty(); }

    /// Another number after each change.
    uint32_t Version() const { return version_; }

    std::string name;

private:
    friend class ClipReader;
    AudioClip() = default;

    /// Of its file; none for a clip made of samples.
    std::shared_ptr<const std::string> file_;
    std::vector<float> samples_;
    int channels_ = 1;
    int rate_ = 1;
    int64_t count_ = 0;
    uint32_t version_ = 1;
};

/// Reads a clip piece by piece without keeping it in memory.
class ClipReader {
public:
    explicit ClipReader(std::shared_ptr<AudioClip> clip);
    ~ClipReader();

    /// Copies from a sample on and gives how many there were. Quick where the last piece ended and at the start.
    size_t Read(int64_t from, std::span<float> samples);

private:
    friend class AudioClip;
    class Decoder;
    std::shared_ptr<AudioClip> clip_;
    std::unique_ptr<Decoder> decoder_;
};

/// A field of scene data: see `Resources::FindFor`.
void ReadJson(const Json& json, std::shared_ptr<AudioClip>& clip);

}  // namespace engine
