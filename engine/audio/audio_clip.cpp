/*
 * Holds sounds either as the bytes of their file or as samples. `ClipReader` reads pieces for
 * playing: from the samples when they are there, else through a `Decoder` of its own that runs
 * libsndfile over the shared bytes. `Samples` decodes the whole clip and from then on readers use
 * that copy, until `Release` drops it and they go back to the file. The version rises when what is
 * heard may have changed.
 */
#include "engine/audio/audio_clip.h"

#include <sndfile.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <stdexcept>

#include "engine/assets/resources.h"

namespace engine {

/// A sound file in memory and the place up to which it was read.
class ClipReader::Decoder {
public:
    // The library keeps `this` for its callbacks, so a decoder must stay where it was made. The
    // table itself is the same for all and can be static.
    explicit Decoder(std::shared_ptr<const std::string> bytes) : bytes_(std::move(bytes)) {
        static SF_VIRTUAL_IO access{
            [](void* self) { return sf_count_t(static_cast<Decoder*>(self)->bytes_->size()); },
            [](sf_count_t offset, int whence, void* self) { return static_cast<Decoder*>(self)->Seek(offset, whence); },
            [](void* to, sf_count_t count, void* self) { return static_cast<Decoder*>(self)->Copy(to, count); },
            [](const void*, sf_count_t, void*) { return sf_count_t(0); },
            [](void* self) { return static_cast<Decoder*>(self)->place_; }};
        file_.reset(sf_open_virtual(&access, SFM_READ, &info_, this));
    }

    bool IsOpen() const { return file_ != nullptr; }
    const SF_INFO& Info() const { return info_; }

    size_t Read(int64_t from, std::span<float> samples) {
        // The library's seeks into a compressed file can be some samples off; only the start is sure.
        if (from < at_) at_ = std::max<int64_t>(sf_seek(file_.get(), 0, SEEK_SET), 0);
        // Decodes up to the wanted place and throws that away. From 10000 back to 5000 it starts
        // at 0 and skips 4096 and then 904.
        std::vector<float> skipped;
        while (at_ < from) {
            skipped.resize(size_t(std::min<int64_t>(from - at_, 4096) * info_.channels));
            // The file ended early or is damaged; without this the loop would never end.
            if (ReadOn(skipped) == 0) return 0;
        }
        return ReadOn(samples);
    }

private:
    size_t ReadOn(std::span<float> samples) {
        const auto count = sf_count_t(samples.size()) / info_.channels;
        // An error counts as nothing read, so `at_` never goes backwards here.
        const sf_count_t read = std::max<sf_count_t>(sf_readf_float(file_.get(), samples.data(), count), 0);
        at_ += read;
        return size_t(read);
    }
    sf_count_t Seek(sf_count_t offset, int whence) {
        const auto size = sf_count_t(bytes_->size());
        const sf_count_t base = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? place_ : size;
        // Kept within the bytes, which `Copy` relies on.
        return place_ = std::clamp<sf_count_t>(base + offset, 0, size);
    }
    sf_count_t Copy(void* to, sf_count_t count) {
        count = std::min<sf_count_t>(count, sf_count_t(bytes_->size()) - place_);
        if (count <= 0) return 0;
        std::memcpy(to, bytes_->data() + place_, size_t(count));
        place_ += count;
        return count;
    }

    struct Closer {
        void operator()(SNDFILE* file) const { sf_close(file); }
    };
    std::shared_ptr<const std::string> bytes_;
    sf_count_t place_ = 0;
    SF_INFO info_{};
    // Declared after the bytes, the place and the info, so that it is closed while the callbacks
    // can still use them.
    std::unique_ptr<SNDFILE, Closer> file_;
    int64_t at_ = 0;
};

ClipReader::ClipReader(std::shared_ptr<AudioClip> clip) : clip_(std::move(clip)) {}
// Here because `Decoder` is incomplete in the header, and deleting one needs its definition.
ClipReader::~ClipReader() = default;

size_t ClipReader::Read(int64_t from, std::span<float> samples) {
    if (from < 0 || from >= clip_->count_) return 0;
    const auto channels = size_t(clip_->channels_);
    // Cut to whole samples that the clip still has: with 10 left in stereo, room for 40 floats
    // gives 10, which fill 20 floats.
    const size_t count = std::min(samples.size() / channels, size_t(clip_->count_ - from));
    // Asked on each call, so a clip that is overwritten or released while it plays switches over
    // at the next piece.
    if (clip_->HasSamples()) {
        std::copy_n(clip_->samples_.data() + size_t(from) * channels, count * channels, samples.data());
        return count;
    }
    // Made at first need. A clip without a file doesn't get here: if its count isn't 0, it has
    // samples.
    if (!decoder_) decoder_ = std::make_unique<Decoder>(clip_->file_);
    return decoder_->Read(from, samples.first(count * channels));
}

std::shared_ptr<AudioClip> AudioClip::FromFile(std::string bytes, std::string name) {
    // Only damaged files say that they are longer.
    constexpr int64_t kMostSeconds = 6 * 3600;
    const auto file = std::make_shared<const std::string>(std::move(bytes));
    // Opened just to check the file and read its header; each reader later makes its own.
    const ClipReader::Decoder decoder(file);
    const SF_INFO& info = decoder.Info();
    // The order matters: the rate is known to be at least 1 before the length is divided by it.
    if (!decoder.IsOpen() || info.frames <= 0 || info.channels < 1 || info.samplerate < 1 ||
        info.frames / info.samplerate > kMostSeconds)
        return nullptr;
    // The constructor is private, which `std::make_shared` couldn't reach.
    const std::shared_ptr<AudioClip> clip(new AudioClip);
    clip->name = std::move(name);
    clip->file_ = file;
    clip->channels_ = info.channels;
    clip->rate_ = info.samplerate;
    clip->count_ = info.frames;
    return clip;
}

std::shared_ptr<AudioClip> AudioClip::FromSamples(std::vector<float> samples, int channels, int rate,
                                                  std::string name) {
    if (channels < 1 || rate < 1) throw std::invalid_argument("a clip needs channels and a rate");
    const std::shared_ptr<AudioClip> clip(new AudioClip);
    clip->name = std::move(name);
    clip->samples_ = std::move(samples);
    clip->channels_ = channels;
    clip->rate_ = rate;
    // An incomplete last sample isn't counted: five floats in stereo make two.
    clip->count_ = int64_t(clip->samples_.size()) / channels;
    return clip;
}

const std::vector<float>& AudioClip::Samples() {
    if (samples_.empty() && file_) {
        // Filled with zeros first, so what a damaged file doesn't yield is silent.
        samples_.resize(size_t(count_ * channels_));
        ClipReader::Decoder(file_).Read(0, samples_);
    }
    return samples_;
}

void AudioClip::SetSamples(int64_t from, std::span<const float> samples) {
    // Decodes the clip if need be, so that the rest of it is there around what is overwritten.
    const auto size = int64_t(Samples().size());
    const int64_t to = from * channels_;
    // Positions in floats from here on. Six floats in stereo from sample -1 begin at -2: the first
    // two are dropped, the other four land at 0 to 3.
    const int64_t first = std::max<int64_t>(to, 0), last = std::min(to + int64_t(samples.size()), size);
    if (first >= last) return;
    std::copy_n(samples.data() + (first - to), last - first, samples_.data() + first);
    ++version_;
}

void AudioClip::Release() {
    if (!file_ || samples_.empty()) return;
    // `clear` would keep the memory; the swap hands it to a temporary that frees it.
    std::vector<float>().swap(samples_);
    // What was overwritten is lost, so the clip may sound different now.
    ++version_;
}

void ReadJson(const Json& json, std::shared_ptr<AudioClip>& clip) {
    clip = Resources::Instance().FindFor<AudioClip>(json, "clip");
}

}  // namespace engine
