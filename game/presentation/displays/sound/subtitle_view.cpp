/*
 * Shows the current subtitle in whichever boxes suit the place of the speaker's face. Globals and
 * dispatcher events each change one piece of state: the text, the face's place, the replay button,
 * the conversation page or the prompts. Each handler then calls Update, which works out afresh
 * from all of them what is on, so the events may come in any order. The text itself goes to each
 * label found by init, whether its box is on or not.
 */
#include "game/presentation/displays/sound/subtitle_view.h"

#include "game/adventure/adv_event.h"
#include "game/core/events/dispatcher.h"
#include "game/core/store/vars.h"
#include "game/learning/prefs.h"
#include "game/presentation/displays/exploring_view.h"

namespace game {

using engine::Bind;

void SubtitleView::Start() {
    // While all boxes are still on.
    init();
    Dispatcher& events = Dispatcher::Instance();
    events.AddListener(AdvEvent::SHOW_CONVERSATION_UI, Bind<&SubtitleView::OnPageShown>(this));
    events.AddListener(AdvEvent::HIDE_CONVERSATION_UI, Bind<&SubtitleView::OnPageHidden>(this));
    // Leaving a goal counts as closing the page too, for as long as isPageShown_ stays set no
    // subtitle appears.
    events.AddListener(AdvEvent::GOAL_DISENGAGED, Bind<&SubtitleView::OnPageHidden>(this));
    Globals& globals = Globals::Instance();
    globals.AddListener(Vars::Adventure::Current::SUBTITLE, Bind<&SubtitleView::OnSubtitleChanged>(this), false);
    globals.AddListener(Vars::Adventure::Current::FACE_CAM_POSITION, Bind<&SubtitleView::SetFaceCameraPosition>(this),
                        false);
    globals.AddListener(Vars::Adventure::UI::SHOW_REPLAY, Bind<&SubtitleView::OnShowReplayChanged>(this), false);
    globals.AddListener(Prefs::voiceEnabled, Bind<&SubtitleView::OnSoundSettingsChanged>(this));
    globals.AddListener(ExploringView::PROMPTS, Bind<&SubtitleView::OnPromptsChanged>(this));
}

void SubtitleView::init() {
    BaseMenuView::init();
    labels_.clear();
    // Has to run before Update switches boxes off, or their labels would be missing from the list
    // and get no text.
    for (engine::Label* label : object().GetAllBelow<engine::Label>()) labels_.push_back({label, {}});
    const auto onReplay = Bind<&SubtitleView::onAudioButtonClicked>(this);
    for (const Subtitle& box : subtitles)
        if (box.replayAudioButton) box.replayAudioButton->onClick.AddOnce(onReplay);
}

void SubtitleView::SetText(const std::string& text) {
    text_ = text;
    for (Line& line : labels_) line.text.Show(line.label.Get(), text);
    Update();
}

void SubtitleView::LateFrame() {
    for (Line& line : labels_) line.text.Update();
}

void SubtitleView::SetFaceCameraPosition(engine::Vec2 center) {
    facePlace_ = center;
    Update();
}

void SubtitleView::SetReplayVisible(bool show) {
    showReplay_ = show;
    Update();
}

void SubtitleView::OnSoundSettingsChanged() {
    Globals& globals = Globals::Instance();
    // The button needs both the voice setting and SHOW_REPLAY, so a change of either comes here
    // and reads the two again.
    SetReplayVisible(globals.Get<bool>(Prefs::voiceEnabled) && globals.Get<bool>(Vars::Adventure::UI::SHOW_REPLAY));
}

void SubtitleView::ShowPage(bool shown) {
    isPageShown_ = shown;
    Update();
}

void SubtitleView::OnPromptsChanged(int prompts) {
    isPrompted_ = prompts > 0;
    Update();
}

void SubtitleView::Update() {
    for (const Subtitle& box : subtitles) {
        // Borders are left out on both sides: if one box ends at x = 0 and the next begins there,
        // a face at exactly 0 gets neither.
        const auto isBetween = [](float value, float from, float to) { return from < value && value < to; };
        const bool isShown = !text_.empty() && !isPageShown_ && !isPrompted_ &&
                             isBetween(facePlace_.x, box.lower.x, box.upper.x) &&
                             isBetween(facePlace_.y, box.lower.y, box.upper.y);
        if (box.go) box.go->SetActive(isShown);
        // The button's object follows its box as well, as it may lie outside the box's own object.
        if (box.replayAudioObj) box.replayAudioObj->SetActive(isShown && showReplay_);
    }
}

void SubtitleView::onAudioButtonClicked() { Dispatcher::Instance().Dispatch(AdvEvent::PLAY_LAST_AUDIO); }

}  // namespace game
