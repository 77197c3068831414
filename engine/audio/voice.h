#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <span>
#include <vector>

#include "engine/core/math.h"

namespace engine {

/// What a voice plays, asked piece by piece on the main thread.
class Sound {
public:
    virtual ~Sound() = default;
    virtual int Channels() const = 0;
    virtual int Rate() const = 0;
    /// Copies what there is from a sample on, channel beside channel, and gives how many samples of one channel it was.
    virtual size_t Read(int64_t from, std::span<float> samples) = 0;
    /// Nothing comes from there on any more.
    virtual bool IsOver(int64_t from) const = 0;
    /// Another number when what was read before no longer holds.
    virtual uint32_t Version() const { return 0; }
};

/// One of the sounds in the mix. Made by whoever plays something, and silent once it is gone; see `AudioSource`.
class Voice {
public:
    /// In the 3D scene its channels become one, which comes from `place`.
    explicit Voice(std::shared_ptr<Sound> sound, bool in3D = false);
    ~Voice();
    Voice(const Voice&) = delete;

    // Heard from the next frame on.
    float volume = 1;
    float pitch = 1;
    Vec3 place;
    /// It is at its loudest up to there, and silent from there on.
    float nearDistance = 1, farDistance = 25;
    /// The others are silent while it plays.
    bool isAlone = false;
    /// Somebody speaks: whatever gives way is much quieter while it plays.
    bool isSpeech = false;
    bool givesWay = false;

    void Play(double from = 0);
    /// False once the sound has ended.
    bool IsPlaying() const { return isPlaying_; }
    /// Seconds of the sound up to what is heard now. A sound that loops counts on.
    double Time() const;

private:
    friend class Audio;
    struct Piece {
        uint32_t buffer;
        int64_t from;
        int64_t count;
    };

    // For the mix. Between the two it has no device.
    void Connect();
    void Disconnect();
    void Apply();
    /// Has enough samples wait on the device.
    void Feed();

    int64_t Place() const;
    void PlayFrom(int64_t place);
    bool QueuePiece();
    void DropPieces();

    std::shared_ptr<Sound> sound_;
    bool in3D_;
    bool isPlaying_ = false;
    uint32_t source_ = 0;
    std::deque<Piece> pieces_;
    std::vector<uint32_t> freeBuffers_;
    /// The first sample that wasn't read yet.
    int64_t next_ = 0;
    /// What was heard in the last frame: a device that is gone can't tell.
    int64_t heard_ = 0;
    uint32_t version_ = 0;
    std::vector<float> samples_, mixed_;
};

}  // namespace engine
