/*
 * The player moves between Idle, Preparing, Paused and Playing, and Frame does the work of each
 * state. A web source is first downloaded to a file, any other goes straight to a VideoDecoder,
 * and once that has a picture the player is Paused or, if Play was asked for, Playing. While it
 * plays, time_ advances with the clock, is corrected by the Voice, and picks the picture to take
 * from the decoder. The notices are sent from within Frame, after the state has been brought up to
 * date, so handlers may call the player again.
 */
#include "engine/video/video_player.h"

#include <cmath>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/device/device.h"
#include "engine/files/files.h"
#include "engine/net/web.h"
#include "engine/text/query.h"
#include "engine/video/video_decoder.h"

namespace engine {

namespace {

constexpr int64_t kLongestFilm = 1 << 30;

/// The path behind a "file:" address, or the path that was given.
std::string PathOf(std::string_view source) {
    constexpr std::string_view kFile = "file:", kHost = "//";
    if (!source.starts_with(kFile)) return std::string(source);
    source.remove_prefix(kFile.size());
    if (source.starts_with(kHost)) source.remove_prefix(std::min(source.find('/', kHost.size()), source.size()));
    return text::PercentDecode(source);
}

}  // namespace

/// A video from the net, kept in a file for as long as it is played.
class VideoPlayer::Download {
public:
    explicit Download(const std::string& address)
        : path_(NewPath()), request_(Web::Instance().Download(address, path_, 0, {}, 0, kLongestFilm)) {}
    ~Download() {
        // The request writes the file, so it is given up before the file is removed.
        request_.Abort();
        if (Files::Exists(path_)) Files::Remove(path_);
    }

    const std::string& Path() const { return path_; }
    bool IsDone() const { return request_.IsDone(); }
    /// Empty when it has come.
    std::string Error() const {
        const WebResponse response = request_.Get();
        return response.IsGood()        ? ""
               : response.error.empty() ? Format("the server answers {}", response.status)
                                        : response.error;
    }

private:
    static std::string NewPath() {
        // Numbers the files of this run, and at 0 marks the first download, the only one that may
        // clear the folder.
        static int count = 0;
        // In a folder that is the player's alone: in a common one others could guess the name, and lay a link there.
        const std::string folder = Files::Instance().Persistent() + "/videos";
        // What a run that was killed has left.
        if (count == 0 && Files::Exists(folder)) Files::Remove(folder);
        return Format("{}/{}", folder, ++count);
    }
    // Must stay before request_, whose initialiser uses it.
    std::string path_;
    WebRequest request_;
};

// Defined here, where Download, VideoDecoder and Voice are complete types, as their unique
// pointers need.
VideoPlayer::VideoPlayer() = default;
VideoPlayer::~VideoPlayer() = default;

void VideoPlayer::SetSource(std::string source) {
    Close();
    source_ = std::move(source);
}

// Each part goes before the one it draws on: the voice plays from the decoder, and the decoder
// reads the downloaded file. The source is kept, so Prepare can open it again.
void VideoPlayer::Close() {
    state_ = State::Idle;
    playsWhenReady_ = isSeeking_ = false;
    voice_.reset();
    decoder_.reset();
    download_.reset();
    time_ = 0;
    SetPicture(nullptr);
}

void VideoPlayer::Prepare() {
    if (state_ != State::Idle || source_.empty()) return;
    state_ = State::Preparing;
    if (text::IsWebAddress(source_))
        download_ = std::make_unique<Download>(source_);
    else
        decoder_ = std::make_shared<VideoDecoder>(PathOf(source_), !Device::Instance().IsSystemConnected());
}

void VideoPlayer::LookWhetherReady() {
    if (!decoder_) {
        if (!download_->IsDone()) return;
        if (const std::string why = download_->Error(); !why.empty()) return Fail(why);
        decoder_ = std::make_shared<VideoDecoder>(download_->Path(), !Device::Instance().IsSystemConnected());
    }
    if (!decoder_->IsReady()) return;
    // All taken before the first Take means that no picture ever came.
    if (decoder_->HasTakenAll()) return Fail(decoder_->Error().empty() ? "it has no pictures" : decoder_->Error());
    // SetTime reaches the decoder only in a prepared state, so this comes before it. A time set
    // earlier can now be limited to the length, too.
    state_ = State::Paused;
    isSeeking_ = true;
    if (time_ > 0) SetTime(time_);
    ShowPicture();
    if (std::exchange(playsWhenReady_, false)) Play();
    onPrepared(*this);
}

void VideoPlayer::Fail(const std::string& why) {
    // Put together before Close, and reported after it, so a handler finds the player Idle and can
    // prepare it again.
    const std::string message = Format("{} can't be played: {}", source_, why);
    Close();
    if (onError.IsEmpty()) Log::Error("The video {}", message);
    onError(*this, message);
}

void VideoPlayer::Play() {
    if (state_ == State::Idle) Prepare();
    // False as well when there is no source, as Prepare then leaves the state at Idle.
    playsWhenReady_ = state_ == State::Preparing;
    if (state_ != State::Paused) return;
    if (Length() > 0 && time_ >= Length()) SetTime(0);
    state_ = State::Playing;
    StartSound();
}

void VideoPlayer::Pause() {
    playsWhenReady_ = false;
    if (state_ != State::Playing) return;
    state_ = State::Paused;
    voice_.reset();
}

void VideoPlayer::Stop() {
    if (!IsPrepared()) return Close();
    Pause();
    SetTime(0);
    // SetTime has asked for the first picture; without this, Frame would show it and undo the
    // empty view.
    isSeeking_ = false;
    SetPicture(nullptr);
}

void VideoPlayer::SetTime(double seconds) {
    // NaN and infinity become 0, and so does -3. In a prepared video of 60 seconds, 90 becomes 60.
    time_ = std::isfinite(seconds) ? std::max(seconds, 0.0) : 0;
    if (!IsPrepared()) return;
    if (Length() > 0) time_ = std::min(time_, Length());
    decoder_->Seek(time_);
    isSeeking_ = true;
    if (state_ == State::Playing) StartSound();
}

double VideoPlayer::Length() const { return IsPrepared() ? decoder_->Seconds() : 0; }

// A voice is made anew for each start or jump. While the component is off there is none, and
// Enabled calls this again.
void VideoPlayer::StartSound() {
    voice_.reset();
    if (!IsOn() || !decoder_->HasSound()) return;
    voice_ = std::make_unique<Voice>(decoder_);
    voice_->volume = volume;
    voice_->isAlone = isAlone;
    voice_->Play(time_);
}

void VideoPlayer::Frame() {
    const Clock& clock = Clock::Instance();
    // seen_ moves on in every state, so time spent paused isn't added when playing resumes.
    const double seconds = clock.SinceStart() - std::exchange(seen_, clock.SinceStart());
    if (state_ == State::Preparing)
        LookWhetherReady();
    else if (state_ == State::Playing && !clock.IsPaused())
        GoOn(seconds);
    else if (state_ == State::Paused && isSeeking_)
        ShowPicture();
}

void VideoPlayer::GoOn(double seconds) {
    time_ += seconds;
    if (voice_ && voice_->IsPlaying()) {
        voice_->volume = volume;
        // Pictures follow what is heard, but not its small steps.
        constexpr double kMostApart = 0.1;
        // With 5.00 heard, a time_ of 5.06 stays, while 5.20 is set back to 5.00.
        if (const double heard = voice_->Time(); std::abs(heard - time_) > kMostApart) time_ = heard;
    }
    ShowPicture();
    // Pictures decoded before an error are still shown; only then does it count as a failure.
    // Without one, the last picture stays until the full length is reached.
    if (!decoder_->HasTakenAll()) return;
    if (const std::string why = decoder_->Error(); !why.empty()) return Fail(why);
    if (time_ < Length()) return;
    Pause();
    // Exactly the length, by which Play knows to begin again from 0.
    time_ = Length();
    onEnded(*this);
}

void VideoPlayer::ShowPicture() {
    const auto due = decoder_->Take(time_);
    // Nothing new is due: the old picture stays, and a seek stays open for the next frame.
    if (!due) return;
    isSeeking_ = false;
    if (picture_ && picture_->Width() == due->width && picture_->Height() == due->height)
        picture_->Update(0, 0, due->width, due->height, due->pixels.data());
    else
        SetPicture(Texture::FromPixels(due->width, due->height, due->pixels));
}

void VideoPlayer::SetPicture(std::shared_ptr<Texture> picture) {
    if (picture == picture_) return;
    picture_ = std::move(picture);
    if (TextureView* target = view ? view.Get() : Get<TextureView>()) target->SetTexture(picture_);
}

void VideoPlayer::Enabled() {
    // Otherwise the time spent switched off would count as played.
    seen_ = Clock::Instance().SinceStart();
    if (state_ == State::Playing) StartSound();
}

void VideoPlayer::Start() {
    if (playOnLoad) Play();
}

// Only the sound goes; the state stays, so a video that was playing goes on once enabled.
void VideoPlayer::Disabled() { voice_.reset(); }

void VideoPlayer::Destroyed() { Close(); }

}  // namespace engine
