#pragma once

#include "engine/widgets/texture_view.h"

namespace engine {

struct VideoPicture;
class VideoDecoder;
class Voice;

/// Plays videos (MP4, WebM and the like) into a texture, with their sound. Everything may be called at any time;
/// notices come in a later frame, never inside a call.
///
///     player->SetSource("/home/ana/intro.mp4");
///     player->onEnded.Add(Bind<&Intro::OnEnded>(this));
///     player->Play();
class VideoPlayer : public Component {
public:
    VideoPlayer();
    ~VideoPlayer() override;

    float volume = 1;
    /// Its sound silences all others. Counts from the next `Play`.
    bool isAlone = false;
    /// Begins when the component starts.
    bool playOnLoad = false;
    /// Where the pictures show; none takes the one on the player's object.
    Ref<TextureView> view;

    /// The path of a file, or a "file:", "http:" or "https:" address.
    const std::string& Source() const { return source_; }
    /// Ends what plays, also when it is the same one.
    void SetSource(std::string source);

    /// Opens the source and has the first picture ready. `onPrepared` or `onError` follows.
    void Prepare();
    bool IsPrepared() const { return state_ == State::Paused || state_ == State::Playing; }
    /// Goes on where it was, from the start after the end. Prepares first when need be.
    void Play();
    void Pause();
    /// Back to the start, without a picture. What is being prepared is given up.
    void Stop();
    bool IsPlaying() const { return state_ == State::Playing; }

    /// Seconds. A time that is set before the video is prepared is where it begins.
    double Time() const { return time_; }
    void SetTime(double seconds);
    /// 0 until it is prepared.
    double Length() const;

    /// None until there is something to show.
    const std::shared_ptr<Texture>& Picture() const { return picture_; }

    CallbackList<void(VideoPlayer&)> onPrepared;
    CallbackList<void(VideoPlayer&)> onEnded;
    /// With why it can't be played, or not to its end. The source must then be prepared again.
    CallbackList<void(VideoPlayer&, const std::string&)> onError;

    static constexpr auto Fields() {
        using P = VideoPlayer;
        return ListFields(Field("source", &P::source_), Field("volume", &P::volume),
                          Field("playOnLoad", &P::playOnLoad), Field("view", &P::view));
    }

protected:
    void Enabled() override;
    void Start() override;
    void Frame() override;
    void Disabled() override;
    void Destroyed() override;

private:
    enum class State { Idle, Preparing, Paused, Playing };
    class Download;

    void Close();
    void Fail(const std::string& why);
    void LookWhetherReady();
    void GoOn(double seconds);
    void ShowPicture();
    void SetPicture(std::shared_ptr<Texture> picture);
    void StartSound();

    std::string source_;
    State state_ = State::Idle;
    bool playsWhenReady_ = false;
    std::unique_ptr<Download> download_;
    std::shared_ptr<VideoDecoder> decoder_;
    std::unique_ptr<Voice> voice_;
    std::shared_ptr<Texture> picture_;
    double time_ = 0;
    /// The picture of this time is still to come.
    bool isSeeking_ = false;
    /// The application's time that was last seen.
    double seen_ = 0;
};

}  // namespace engine
