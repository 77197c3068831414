/*
 * Streams a Sound through one OpenAL source in short pieces. Play turns seconds into a sample
 * number, and PlayFrom drops what is queued and begins again there; Feed then takes back played
 * buffers and has QueuePiece read, mix and queue more. pieces_ mirrors the queue of the source, so
 * both have to change together, and freeBuffers_ keeps the buffers in between. Connect and
 * Disconnect give and take the source, with heard_ as the place to go on from.
 */
#include "engine/audio/voice.h"

#include <AL/al.h>
#include <AL/alext.h>

#include <algorithm>
#include <cmath>

#include "engine/audio/audio.h"
#include "engine/core/instances.h"

namespace engine {

namespace {

constexpr double kPieceSeconds = 0.05;
/// How long the main thread may be busy with something else before the sound breaks off.
constexpr double kSecondsAhead = 0.5;

/// Left and right for what is heard as it is, one channel for what comes from a place.
void Mix(std::span<const float> samples, int channels, int wanted, std::vector<float>& mixed) {
    const size_t count = samples.size() / size_t(channels);
    mixed.resize(count * size_t(wanted));
    if (channels == wanted) {
        std::ranges::copy(samples, mixed.begin());
        return;
    }
    // Each output channel gets the mean of the inputs: 0.5 and 0.1 become 0.3 in mono, and mono is
    // copied to both sides.
    for (size_t i = 0; i < count; ++i) {
        float sum = 0;
        for (int channel = 0; channel < channels; ++channel) sum += samples[i * size_t(channels) + size_t(channel)];
        std::fill_n(mixed.begin() + ptrdiff_t(i) * wanted, wanted, sum / float(channels));
    }
}

}  // namespace

Voice::Voice(std::shared_ptr<Sound> sound, bool in3D) : sound_(std::move(sound)), in3D_(in3D) {
    Audio::Instance().Add(*this);
}
Voice::~Voice() {
    if (Instances::Exists<Audio>()) Audio::Instance().Remove(*this);
}

void Voice::Connect() {
    alGenSources(1, &source_);
    if (!source_) return;
    alSourcei(source_, AL_SOURCE_RELATIVE, !in3D_);
    alSourcei(source_, AL_DIRECT_CHANNELS_SOFT, !in3D_);
    if (isPlaying_) PlayFrom(heard_);
}

void Voice::Disconnect() {
    // The pieces go first: OpenAL won't delete a buffer that is still queued on a source.
    DropPieces();
    alDeleteSources(1, &source_);
    alDeleteBuffers(ALsizei(freeBuffers_.size()), freeBuffers_.data());
    freeBuffers_.clear();
    source_ = 0;
}

void Voice::DropPieces() {
    alSourceStop(source_);
    alSourcei(source_, AL_BUFFER, 0);
    for (const Piece& piece : pieces_) freeBuffers_.push_back(piece.buffer);
    pieces_.clear();
}

void Voice::Apply() {
    const Audio& audio = Audio::Instance();
    const float share = audio.isOneAlone_ && !isAlone ? 0 : givesWay ? audio.besideSpeech_ : 1;
    alSourcef(source_, AL_GAIN, std::max(volume, 0.0f) * share);
    alSourcef(source_, AL_PITCH, std::max(pitch, 0.0f));
    if (!in3D_) return;
    alSource3f(source_, AL_POSITION, place.x, place.y, -place.z);
    alSourcef(source_, AL_REFERENCE_DISTANCE, nearDistance);
    alSourcef(source_, AL_MAX_DISTANCE, std::max(farDistance, nearDistance + 0.01f));
}

void Voice::Play(double from) {
    PlayFrom(std::isfinite(from) ? std::llround(std::max(from, 0.0) * sound_->Rate()) : 0);
}

void Voice::PlayFrom(int64_t place) {
    DropPieces();
    next_ = heard_ = place;
    // Has to be set before Feed, which would otherwise see a change and call back here without
    // end.
    version_ = sound_->Version();
    // More voices than the device has: this one is over at once.
    isPlaying_ = source_ != 0;
    Apply();
    Feed();
}

int64_t Voice::Place() const {
    if (pieces_.empty()) return next_;
    ALint state = 0, offset = 0;
    alGetSourcei(source_, AL_SOURCE_STATE, &state);
    // A stopped source reports offset 0, though it has played everything queued.
    if (state == AL_STOPPED) return next_;
    alGetSourcei(source_, AL_SAMPLE_OFFSET, &offset);
    // The offset counts from the first queued buffer, played ones included: a front piece from
    // 4800 and an offset of 1200 give 6000.
    return pieces_.front().from + offset;
}

double Voice::Time() const { return double(Place()) / sound_->Rate(); }

void Voice::Feed() {
    if (!isPlaying_) return;
    heard_ = Place();
    if (sound_->Version() != version_) return PlayFrom(heard_);
    // Asked first: a source that has stopped has played all of its pieces.
    ALint state = 0, played = 0;
    alGetSourcei(source_, AL_SOURCE_STATE, &state);
    alGetSourcei(source_, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; --played) {
        ALuint buffer = 0;
        alSourceUnqueueBuffers(source_, 1, &buffer);
        freeBuffers_.push_back(buffer);
        pieces_.pop_front();
    }
    // A higher pitch uses samples up faster: at rate 48000 and pitch 2 this is 48000 samples,
    // counted from the start of the front piece.
    const auto ahead = int64_t(kSecondsAhead * std::max(pitch, 1.0f) * float(sound_->Rate()));
    while (pieces_.empty() || next_ - pieces_.front().from < ahead)
        if (!QueuePiece()) break;
    if (state == AL_PLAYING) return;
    // Reached when the source hasn't started or ran dry. With nothing queued and a sound that
    // isn't over, the voice stays playing and waits for more samples.
    if (!pieces_.empty())
        alSourcePlay(source_);
    else if (sound_->IsOver(next_))
        isPlaying_ = false;
}

bool Voice::QueuePiece() {
    if (sound_->IsOver(next_)) return false;
    const int channels = sound_->Channels(), wanted = in3D_ ? 1 : 2;
    // One more than the piece's length, so that a very low rate still asks for something.
    samples_.resize(size_t(kPieceSeconds * sound_->Rate() + 1) * size_t(channels));
    const size_t count = sound_->Read(next_, samples_);
    if (count == 0) return false;
    Mix(std::span(samples_).first(count * size_t(channels)), channels, wanted, mixed_);
    if (freeBuffers_.empty()) alGenBuffers(1, &freeBuffers_.emplace_back(0));
    const ALuint buffer = freeBuffers_.back();
    freeBuffers_.pop_back();
    alBufferData(buffer, in3D_ ? AL_FORMAT_MONO_FLOAT32 : AL_FORMAT_STEREO_FLOAT32, mixed_.data(),
                 ALsizei(mixed_.size() * sizeof(float)), sound_->Rate());
    alSourceQueueBuffers(source_, 1, &buffer);
    pieces_.push_back({buffer, next_, int64_t(count)});
    next_ += int64_t(count);
    return true;
}

}  // namespace engine
