#pragma once

#include "engine/core/routine.h"
#include "engine/video/video_player.h"
#include "engine/widgets/touch/touch_target.h"
#include "game/ui/data/ui_data_provider.h"

namespace game {

/// Plays a video as keys of the store say, and tells there how it goes. All of them begin with `baseVariable`:
///
/// - ".src", the video: a path or web address. A first element "#streaming#" is the folder of what ships with the game,
///   "#persistent#" that of what it keeps, and "#lang#" the code of the player's language.
/// - ".play" plays and pauses, as does the space key; ".stop" stops; the event ".skipped" too.
/// - ".time", ".progress" and ".length", ".stopped" and ".finished", ".error"; the events ".stopped" and ".touched".
/// - ".subtitles.current_line.text" and ".visible", when there is a `StringView` on the object or below it.
///
/// "intro_#lang#.mp4" has its subtitles beside it in "intro_es.srt", "intro.mp4" in "es.srt".
class VideoView : public engine::Component, public IDataListener, public engine::TouchTarget {
public:
    std::string baseVariable;
    /// Begins as soon as a source is prepared.
    bool playOnLoad = false;
    /// None takes the one on the view's object.
    engine::Ref<engine::VideoPlayer> player;
    /// The source as it was written.
    std::string url;
    bool useSubtitles = false;

    void ChangeSource(const std::string& source);
    void Controller(bool play);
    void Stop(bool stop);
    void Skip();
    void Prepared(engine::VideoPlayer& reporting);
    void Finished(engine::VideoPlayer& reporting);
    void Error(engine::VideoPlayer& reporting, const std::string& message);

    static constexpr auto Fields() {
        return ListFields(engine::Field("baseVariable", &VideoView::baseVariable),
                          engine::Field("playOnLoad", &VideoView::playOnLoad),
                          engine::Field("player", &VideoView::player));
    }

protected:
    void Start() override;
    void Frame() override;
    void LateFrame() override;
    void OnClick() override;

private:
    void Publish(std::string_view key, engine::Value value) const;
    void Report(const char* action) const;
    void ShowSubtitle();

    /// Reads the subtitles of the current source.
    engine::RoutineHandle subtitles_;
};

}  // namespace game
