#pragma once

#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/audio/voice.h"
#include "engine/video/media_file.h"

namespace engine {

/// Reads a video on a thread of its own, a little ahead of what is shown and heard. It is also the video's sound.
class VideoDecoder : public Sound {
public:
    /// With `waits`, asking for a picture or for sound waits until it is there: for time that passes in steps, which
    /// must not run ahead.
    VideoDecoder(std::string path, bool waits);
    ~VideoDecoder() override;

    /// The first picture is there, or there is an error.
    bool IsReady();
    /// Why nothing more comes; empty while all is well. Pictures that came before can still be taken.
    std::string Error() const;
    double Seconds() const;
    bool HasSound() const;

    void Seek(double seconds);
    /// The latest picture that is due, without those before it; none when none has become due.
    std::optional<VideoPicture> Take(double time);
    bool HasTakenAll() const;

    int Channels() const override { return 2; }
    int Rate() const override;
    size_t Read(int64_t from, std::span<float> samples) override;
    bool IsOver(int64_t from) const override;

private:
    using Lock = std::unique_lock<std::mutex>;

    void Work(const std::string& path);
    void Decode(MediaFile& file, Lock& lock);
    template <class Condition>
    void WaitUntil(Lock& lock, Condition condition);

    bool WantsPicture() const;
    bool WantsSound() const;
    int64_t SoundEnd() const { return soundFrom_ + int64_t(sound_.size() / 2); }
    void AddSound(const SoundPiece& piece);

    const bool waits_;
    std::atomic<bool> isEnding_ = false;
    mutable std::mutex mutex_;
    /// For the thread, and for who waits for it.
    std::condition_variable asked_, answered_;

    // Guarded by the mutex.
    std::string error_;
    double seconds_ = 0;
    /// 0 without sound.
    int rate_ = 0;
    std::optional<double> seekTo_;
    std::deque<VideoPicture> pictures_;
    /// What is shown by now.
    double due_ = 0;
    bool hasAllPictures_ = false;
    /// Left and right by turns, from the sample `soundFrom_` on.
    std::vector<float> sound_;
    int64_t soundFrom_ = 0;
    /// How far it was asked for.
    int64_t soundRead_ = 0;
    bool hasAllSound_ = false;

    std::thread thread_;
};

}  // namespace engine
