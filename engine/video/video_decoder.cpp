/*
 * A worker thread opens the file and fills two stores, a queue of pictures and a buffer of stereo
 * samples, which Take and Read empty from other threads. One mutex guards both; the callers wake
 * the worker through asked_, and it reports back through answered_. Decode lets go of the mutex
 * while it reads the file, so a Seek can come in between, and what was read before it is then
 * dropped. An error ends the worker and marks both stores as complete, so nobody waits for more.
 */
#include "engine/video/video_decoder.h"

#include <chrono>
#include <cmath>
#include <stdexcept>
#include <utility>

namespace engine {

namespace {
constexpr size_t kPicturesAhead = 4;
constexpr int kSecondsOfSoundAhead = 1;
}  // namespace

// The thread starts in the initialiser list and uses the other members at once, which is why
// thread_ is declared last.
VideoDecoder::VideoDecoder(std::string path, bool waits)
    : waits_(waits), thread_([this, path = std::move(path)] { Work(path); }) {}

VideoDecoder::~VideoDecoder() {
    {
        // Set under the mutex, or the worker could check isEnding_, miss the notice and then sleep
        // for good, with join waiting for it.
        const Lock lock(mutex_);
        isEnding_ = true;
    }
    asked_.notify_all();
    thread_.join();
}

// Returns at once without waits_. It doesn't tell whether the time ran out, so callers check their
// condition again.
template <class Condition>
void VideoDecoder::WaitUntil(Lock& lock, Condition condition) {
    // Longer than any piece of any video takes.
    constexpr std::chrono::seconds kMost(20);
    if (waits_) answered_.wait_for(lock, kMost, condition);
}

bool VideoDecoder::IsReady() {
    Lock lock(mutex_);
    const auto isReady = [&] { return !pictures_.empty() || hasAllPictures_; };
    WaitUntil(lock, isReady);
    return isReady();
}

std::string VideoDecoder::Error() const {
    const Lock lock(mutex_);
    return error_;
}
double VideoDecoder::Seconds() const {
    const Lock lock(mutex_);
    return seconds_;
}
bool VideoDecoder::HasSound() const {
    const Lock lock(mutex_);
    return rate_ > 0;
}
int VideoDecoder::Rate() const {
    const Lock lock(mutex_);
    return rate_;
}

void VideoDecoder::Seek(double seconds) {
    {
        const Lock lock(mutex_);
        seekTo_ = seconds;
        pictures_.clear();
        due_ = seconds;
        sound_.clear();
        // Sound is counted in samples per channel: 2.5 seconds at a rate of 48000 is place 120000.
        soundFrom_ = soundRead_ = std::llround(seconds * rate_);
        // After an error the worker is gone, so the stores must stay marked as complete.
        hasAllPictures_ = !error_.empty();
        hasAllSound_ = rate_ == 0 || !error_.empty();
    }
    asked_.notify_all();
}

std::optional<VideoPicture> VideoDecoder::Take(double time) {
    std::optional<VideoPicture> due;
    Lock lock(mutex_);
    due_ = time;
    for (;;) {
        // With pictures at 0.00, 0.04 and 0.08, a time of 0.05 returns the second and leaves the
        // third.
        for (; !pictures_.empty() && pictures_.front().time <= time + 0.001; pictures_.pop_front())
            due = std::move(pictures_.front());
        asked_.notify_all();
        // When waiting, only a later picture in the queue, or the end, proves that the one in hand
        // is the latest due.
        if (!waits_ || !pictures_.empty() || hasAllPictures_) return due;
        WaitUntil(lock, [&] { return !pictures_.empty() || hasAllPictures_; });
        if (pictures_.empty() && !hasAllPictures_) return due;
    }
}

bool VideoDecoder::HasTakenAll() const {
    const Lock lock(mutex_);
    return hasAllPictures_ && pictures_.empty();
}

size_t VideoDecoder::Read(int64_t from, std::span<float> samples) {
    Lock lock(mutex_);
    soundRead_ = from;
    asked_.notify_all();
    WaitUntil(lock, [&] { return SoundEnd() > from || hasAllSound_; });
    // A voice may go back by as much as it had read ahead.
    if (const int64_t old = from - rate_ - soundFrom_; old > rate_) {
        sound_.erase(sound_.begin(), sound_.begin() + std::min<ptrdiff_t>(old * 2, ptrdiff_t(sound_.size())));
        soundFrom_ += old;
    }
    // Nothing decoded yet also gives 0; IsOver tells that from the end.
    if (from >= SoundEnd()) return 0;
    const size_t count = std::min(samples.size() / 2, size_t(SoundEnd() - from));
    for (size_t i = 0; i < count * 2; ++i) {
        const int64_t place = (from - soundFrom_) * 2 + int64_t(i);
        samples[i] = place < 0 ? 0 : sound_[size_t(place)];
    }
    soundRead_ = from + int64_t(count);
    return count;
}

bool VideoDecoder::IsOver(int64_t from) const {
    const Lock lock(mutex_);
    return hasAllSound_ && from >= SoundEnd();
}

bool VideoDecoder::WantsPicture() const { return !hasAllPictures_ && pictures_.size() < kPicturesAhead; }
bool VideoDecoder::WantsSound() const {
    return !hasAllSound_ && SoundEnd() - soundRead_ < int64_t(rate_) * kSecondsOfSoundAhead;
}

void VideoDecoder::Work(const std::string& path) {
    try {
        const std::unique_ptr<MediaFile> opened = MediaFile::Open(path, isEnding_);
        MediaFile& file = *opened;
        // Held except while Decode reads. It belongs to the try block, so it is released before
        // the handler locks again.
        Lock lock(mutex_);
        seconds_ = file.Seconds();
        rate_ = file.Rate();
        hasAllSound_ = !file.HasSound();
        while (!isEnding_) {
            if (seekTo_ || WantsPicture() || WantsSound())
                Decode(file, lock);
            else
                asked_.wait(lock);
        }
    } catch (const std::exception& error) {
        const Lock lock(mutex_);
        error_ = error.what();
        hasAllPictures_ = hasAllSound_ = true;
    }
    answered_.notify_all();
}

void VideoDecoder::Decode(MediaFile& file, Lock& lock) {
    // Emptied here, so that a value found in it after the reading can only be a newer seek.
    const std::optional<double> seekTo = std::exchange(seekTo_, std::nullopt);
    // A first picture comes before sound; once one is queued, sound that runs short goes first.
    const bool picturesFirst = pictures_.empty() || !WantsSound();
    const bool isPicture = WantsPicture() && picturesFirst;
    const double due = due_;
    lock.unlock();
    if (seekTo) file.Seek(*seekTo);
    std::optional<VideoPicture> picture;
    std::optional<SoundPiece> sound;
    if (isPicture)
        picture = file.NextPicture(due);
    else if (file.HasSound())
        sound = file.NextSound();
    lock.lock();
    // What comes from before a seek is out of date.
    if (seekTo_) return;
    if (picture)
        pictures_.push_back(std::move(*picture));
    else if (isPicture)
        hasAllPictures_ = true;
    else if (sound)
        AddSound(*sound);
    else
        hasAllSound_ = true;
    if (seconds_ <= 0) seconds_ = file.Seconds();
    answered_.notify_all();
}

// After a seek to 2 seconds at 48000 the buffer begins at 96000. A piece from 1.99 seconds has
// place 95520, so gap is -480 and its first 960 floats are skipped. A gap forward is filled with
// zeros, ten seconds at most.
void VideoDecoder::AddSound(const SoundPiece& piece) {
    const int64_t place = std::llround(piece.time * rate_), end = SoundEnd();
    // Times are rounded, so a piece that nearly fits follows the last one. A larger gap is silent.
    const int64_t tolerance = sound_.empty() ? 0 : rate_ / 20;
    const int64_t gap = std::abs(place - end) <= tolerance ? 0 : std::min<int64_t>(place - end, int64_t(rate_) * 10);
    if (gap > 0) sound_.resize(sound_.size() + size_t(gap) * 2);
    const size_t skipped = std::min(size_t(std::max<int64_t>(-gap, 0)) * 2, piece.samples.size());
    sound_.insert(sound_.end(), piece.samples.begin() + ptrdiff_t(skipped), piece.samples.end());
}

}  // namespace engine
