/*
 * Connects a video player with the keys and events under `baseVariable`. `Start` adds the
 * listeners; a new source then goes through `ChangeSource`, which resolves the address, starts
 * loading the subtitles and has the player prepare, and `Prepared` publishes the length and may
 * begin to play. The end of a video, an error and a skip each report themselves and then go
 * through `Stop`. While there is a player, `Frame` and `LateFrame` keep the subtitle line, the
 * time and the progress up to date.
 */
#include "game/ui/video/video_view.h"

#include "engine/device/input.h"
#include "engine/files/files.h"
#include "engine/text/query.h"
#include "engine/text/text.h"
#include "game/core/events/dispatcher.h"
#include "game/core/i_analytics_service.h"
#include "game/core/i_language_service.h"
#include "game/core/store/provided.h"
#include "game/ui/texts/string_view.h"
#include "game/ui/util.h"
#include "game/ui/video/srt_parser.h"
#include "game/ui/video/video_analytics.h"

namespace game {

namespace {

using engine::Files;
namespace text = engine::text;

constexpr std::string_view kLanguage = "#lang#";

/// The source with its folder in place of the marker; none when it would lead out of that folder. The language must be
/// in it already: an empty one makes ".." of ".#lang#.".
std::optional<std::string> WithFolder(const std::string& source) {
    if (source.contains("http")) return source;
    const std::vector<std::string> all = text::Split(source, "/");
    std::vector<std::string> elements = text::Split(source, "/", text::Empty::Drop);
    // The marker counts only as the very first element. Since `all` keeps empty ones,
    // "/#streaming#/a.mp4" begins with an empty element and has no marker.
    const bool isBuiltIn = all[0] == "#streaming#";
    if (!isBuiltIn && all[0] != "#persistent#") return text::Join(elements, "/");
    // The marker isn't empty, so it is the first element here as well. "#streaming#/videos/a.mp4"
    // leaves "videos/a.mp4" to be put below the folder.
    elements.erase(elements.begin());
    return Files::Below(isBuiltIn ? Files::Instance().BuiltIn() : Files::Instance().Persistent(),
                        text::Join(elements, "/"));
}

std::string SubtitlesOf(std::string video, bool isOfLanguage, const std::string& language) {
    const bool isWebAddress = text::IsWebAddress(video);
    // A query or fragment would otherwise end up in the name. Without one the search gives the
    // largest number, and the size is kept.
    if (isWebAddress) video.resize(std::min(video.find_first_of("?#"), video.size()));
    // Without a slash `rfind` gives `npos`, and adding 1 makes it 0: the whole string is the name.
    const size_t name = video.rfind('/') + 1;
    const std::string path =
        video.substr(0, name) + (isOfLanguage ? video.substr(name, video.rfind('.') - name) : language) + ".srt";
    // "videos/intro_es.mp4" has become "videos/intro_es.srt" if the source had the language in it,
    // else "videos/es.srt". Addresses are ready as they are; a plain path still has to be made
    // one.
    if (isWebAddress || path.starts_with("file:")) return path;
    const std::string whole = path.starts_with('/') ? path : Files::Working() + "/" + path;
    // Encoding also changes the slashes between folders, so these are put back.
    return "file://" + text::Replace(text::PercentEncode(whole), "%2F", "/");
}

}  // namespace

void VideoView::Publish(std::string_view key, engine::Value value) const {
    Globals::Instance().Set(baseVariable + std::string(key), std::move(value));
}

// Sends the source as it was written, so a video with "#lang#" in it counts as the same one in
// every language.
void VideoView::Report(const char* action) const {
    Provided<IAnalyticsService>::Instance().LogEvent(VideoAnalytics::CATEGORY, action, url);
}

void VideoView::Start() {
    if (!player) player = Get<engine::VideoPlayer>();
    if (!player) {
        engine::Log::Error("There is no video player for \"{}\"", Name());
        return;
    }
    // When to begin is decided in `Prepared`, by the view's own `playOnLoad` or the ".play" key.
    player->playOnLoad = false;
    player->onError.Add(engine::Bind<&VideoView::Error>(this));

    useSubtitles = object().GetBelow<StringView>() != nullptr;
    if (useSubtitles) Publish(".subtitles.current_line.text", "");
    Publish(".subtitles.current_line.visible", useSubtitles);

    // This has to come before the listeners, which are added to the provider that it sets.
    Util::InjectProvider(*this);
    dataProvider->AddListener(baseVariable + ".src", engine::Bind<&VideoView::ChangeSource>(this));
    dataProvider->AddListener(baseVariable + ".play", engine::Bind<&VideoView::Controller>(this));
    dataProvider->AddListener(baseVariable + ".stop", engine::Bind<&VideoView::Stop>(this));
    Dispatcher::Instance().AddListener(baseVariable + ".skipped", engine::Bind<&VideoView::Skip>(this));
}

void VideoView::ChangeSource(const std::string& source) {
    // The same source again changes nothing, so it doesn't start the video over.
    if (!player || source.empty() || source == url || source == player->Source()) return;
    // Set before anything is published, since `Finished` compares it to learn whether a listener
    // has chosen another video.
    url = source;
    // The old picture goes at once.
    player->SetSource({});
    // Who hears of an end may set the next source at once; `Finished` then takes the flag back.
    if (!Globals::Instance().IsNotifying(baseVariable + ".finished")) Publish(".finished", false);

    const std::string language = Provided<ILanguageService>::Instance().GetCurrentLanguageCode();
    const auto address = WithFolder(text::Replace(source, kLanguage, language));
    if (!address) return Error(*player, source + " can't be played: it lies outside of its folder");
    // Those of the last video may still be on their way.
    subtitles_.Stop();
    if (useSubtitles)
        subtitles_ = SRTParser::ParseFileToVariable(SubtitlesOf(*address, source.contains(kLanguage), language),
                                                    baseVariable + ".subtitles");

    const auto finished = engine::Bind<&VideoView::Finished>(this), prepared = engine::Bind<&VideoView::Prepared>(this);
    player->SetSource(*address);
    // Removed first, so that a second source doesn't leave the view listening twice and reporting
    // each end twice.
    player->onEnded.Remove(finished);
    player->onEnded.Add(finished);
    player->Prepare();
    player->onPrepared.Remove(prepared);
    player->onPrepared.Add(prepared);
    Report(VideoAnalytics::Actions::SETUP);
}

void VideoView::Prepared(engine::VideoPlayer& reporting) {
    if (player != &reporting) return;
    // Listens for one preparation only; `ChangeSource` adds it again for the next source.
    player->onPrepared.Remove(engine::Bind<&VideoView::Prepared>(this));
    Report(VideoAnalytics::Actions::SETUP);
    Publish(".length", player->Length());
    Publish(".time", player->Time());
    Publish(".progress", 0.0);
    if (!playOnLoad && !dataProvider->Get<bool>(baseVariable + ".play")) return;
    Publish(".stopped", false);
    Controller(true);
}

void VideoView::Controller(bool play) {
    if (!player) return;
    if (!play) return player->Pause();
    if (player->Time() > 0) Report(VideoAnalytics::Actions::SETUP);
    Publish(".stopped", false);
    player->Play();
}

void VideoView::Stop(bool stop) {
    // The ".stop" key going back to false is no command.
    if (!stop) return;
    Report(VideoAnalytics::Actions::STOPPED);
    if (player) player->Stop();
    // The event goes out before the key is set, so its listeners still find the earlier value of
    // ".stopped". Both go out even without a player.
    Dispatcher::Instance().Dispatch(baseVariable + ".stopped");
    Publish(".stopped", true);
}

void VideoView::Skip() {
    Report(VideoAnalytics::Actions::SKIPPED);
    Stop(true);
}

void VideoView::Finished(engine::VideoPlayer& reporting) {
    if (player != &reporting) return;
    Report(VideoAnalytics::Actions::FINISHED);
    // A copy, because publishing runs listeners that may change `url`. If one sets ".src" to
    // "b.mp4", `ChangeSource` runs inside of the next line; then the flag is taken back and `Stop`
    // is left out, as it would end the new video.
    const std::string ended = url;
    Publish(".finished", true);
    if (url != ended) return Publish(".finished", false);
    Stop(true);
}

void VideoView::Error(engine::VideoPlayer&, const std::string& message) {
    engine::Log::Error("Video error: {}", message);
    Report(VideoAnalytics::Actions::ERROR);
    Publish(".error", message);
    Stop(true);
}

void VideoView::OnClick() { Dispatcher::Instance().Dispatch(baseVariable + ".touched"); }

void VideoView::Frame() {
    if (!player) return;
    const std::string play = baseVariable + ".play";
    // Space changes the key and not the player, so `Controller` and whoever else listens to
    // ".play" hear of it.
    if (engine::Input::Instance().WentDown(engine::Key::Space)) dataProvider->Set(play, !dataProvider->Get<bool>(play));
    // Setting the key may have run listeners that took the player away, so it is checked again.
    if (player && player->IsPlaying() && useSubtitles) ShowSubtitle();
}

void VideoView::ShowSubtitle() {
    using Block = SRTParser::SubtitleBlock;
    const double time = player->Time();
    const std::string key = baseVariable + ".subtitles";
    const auto blocks = Globals::Instance().Get<List<Block>>(key);
    // The list is used up as the video plays. At 5 seconds a first block from 1 to 4 is erased,
    // and a next one from 4.5 to 7 is shown in the same frame. Going back in the video doesn't
    // bring erased blocks back.
    if (!blocks->empty() && time >= blocks->front().To) {
        blocks->erase(blocks->begin());
        Globals::Instance().Set(key, blocks);
    }
    // The next one may be over too, and goes in the next frame.
    const bool isDue = !blocks->empty() && blocks->front().From < time && time < blocks->front().To;
    const std::string line = (isDue ? blocks->front() : Block::Blank()).Text;
    Publish(".subtitles.current_line.text", line);
    Publish(".subtitles.current_line.visible", !line.empty());
}

void VideoView::LateFrame() {
    if (!player) return;
    const double time = player->Time();
    Publish(".time", time);
    // Not a number before there is a video.
    Publish(".progress", time / player->Length());
}

}  // namespace game
