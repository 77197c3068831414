#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "game/ui/menus/base_menu_view.h"
#include "game/ui/texts/label_text.h"

namespace game {

/// Shows the line that is said, with a button that says it again, in the box that leaves the speaker's face free. While
/// the conversation's page or a prompt is there the line stands on that.
class SubtitleView : public BaseMenuView {
public:
    struct Subtitle {
        /// The box is for the face's places between these, without the borders.
        engine::Vec2 lower{-1, -1}, upper{1, 1};
        engine::Ref<engine::Object> go;
        engine::Ref<engine::Button> replayAudioButton;
        /// What comes and goes with the button.
        engine::Ref<engine::Object> replayAudioObj;

        static constexpr auto Fields() {
            using engine::Field;
            return ListFields(Field("lower", &Subtitle::lower), Field("upper", &Subtitle::upper),
                              Field("go", &Subtitle::go), Field("replayAudioButton", &Subtitle::replayAudioButton),
                              Field("replayAudioObj", &Subtitle::replayAudioObj));
        }
    };
    std::vector<Subtitle> subtitles;

    /// Takes the labels that are on now.
    void init() override;
    void SetText(const std::string& text);
    void SetFaceCameraPosition(engine::Vec2 center);
    void SetReplayVisible(bool show);
    void OnSubtitleChanged(const std::string& subtitle) { SetText(subtitle); }
    void OnShowReplayChanged(bool) { OnSoundSettingsChanged(); }
    void OnSoundSettingsChanged();
    void onAudioButtonClicked();

    static constexpr auto Fields() {
        return CombinedFields(BaseMenuView::Fields(),
                              ListFields(engine::Field("subtitles", &SubtitleView::subtitles)));
    }

protected:
    void Start() override;
    void LateFrame() override;

private:
    void OnPageShown() { ShowPage(true); }
    void OnPageHidden() { ShowPage(false); }
    void ShowPage(bool shown);
    void OnPromptsChanged(int prompts);
    void Update();

    struct Line {
        engine::Ref<engine::Label> label;
        LabelText text;
    };
    std::vector<Line> labels_;
    std::string text_;
    engine::Vec2 facePlace_;
    bool showReplay_ = false;
    bool isPageShown_ = false, isPrompted_ = false;
};

}  // namespace game
