#pragma once

#include "engine/widgets/label.h"
#include "engine/widgets/layout/layout.h"
#include "engine/widgets/texture_view.h"
#include "game/learning/activities/activity_state.h"
#include "game/map/places/map_confirm_params.h"
#include "game/ui/data/ui_data_provider.h"
#include "game/ui/menus/base_menu_view.h"
#include "game/ui/texts/label_text.h"

namespace engine {
class Button;
}

namespace game {

/// The page before an activity: what happens there, its words, what the player has reached in it, and the ways to start
/// it. Its views find the activity below "this.sheet.", "this.state.", "this.progress." and "this.runtime.", and the
/// progress in its lesson below "this.lesson.".
class MapConfirmView : public BaseMenuView, public IDataListener {
public:
    static constexpr std::string_view PLAY = "MapConfirm.PLAY";
    static constexpr std::string_view EXIT = "MapConfirm.EXIT";
    static constexpr std::string_view PLAY_SPEED_MOD = "MapConfirm.PLAY_SPEED_MOD";
    static constexpr std::string_view PLAY_ACCURACY_MOD = "MapConfirm.PLAY_ACCURACY_MOD";
    static constexpr std::string_view PLAY_DUAL_MOD = "MapConfirm.PLAY_DUAL_MOD";
    /// These two the page listens to: its own controls may raise them.
    static constexpr std::string_view CONTINUE_ADV = "continue_adv";
    static constexpr std::string_view RESTART_ADV = "restart_adv";

    void init() override;
    /// Takes `MapConfirmParams`; throws `std::invalid_argument` for anything else.
    void SetParams(const engine::Value& parameters) override;

    void OnExit();
    // Only the first choice counts.
    /// From the beginning.
    void OnPlay();
    void OnPlaySpeed() { PlayMod(std::string(ActivityState::SPEED)); }
    void OnPlayAccuracy() { PlayMod(std::string(ActivityState::ACCURACY)); }
    void OnPlayDual() { PlayMod(std::string(ActivityState::DUAL)); }
    /// From the beginning, in this mode.
    void PlayMod(const std::string& modType);
    /// Where the player left it, in the mode that it was played in.
    void OnContinue();
    void OnAdventure();

    void ShowTranslation(engine::Object& vocab, const WordsLearned& word);
    static void SwitchColors(engine::Button& button);
    /// 1 hides the loading image, 0 shows it.
    void SetBGFade(float fade);

    std::shared_ptr<ActivityVO> activity;
    std::shared_ptr<ActivityState> activityState;
    bool previous_played = false;
    /// Seconds in which the loading image appears, and frames that it waits for.
    float fadeTime = 0.3f;
    int fadeDelayFrames = 2;

    /// Narrower than in its template where the screen is.
    engine::Ref<engine::Widget> page;
    // All may be missing but the first.
    engine::Ref<engine::Button> exitButton, playButton, replayButton, SpeedMod, AccuracyMod, dualMod;
    engine::Ref<engine::Object> Mods, progressDisplay, vocabPanel, vocabBox, mainPanel, connectionWarning;
    engine::Ref<engine::Label> title, description, grammarConcept, accPercentage, speedResult;
    /// The objective and the place in it: "Arriving · 2".
    engine::Ref<engine::Label> chapter;
    engine::Ref<engine::TextureView> icon, backgroundImage;
    engine::Ref<engine::Sprite> background;
    /// One word: a label with a button on or above it.
    engine::Ref<engine::Object> vocabLabel;
    engine::Ref<engine::Layout> vocabGrid;
    /// Where the words must fit: many of them, or long ones, become smaller.
    engine::Ref<engine::Widget> vocabRoom;
    engine::Ref<engine::Sprite> accStar1, accStar2, accStar3, speedStar1, speedStar2, speedStar3;
    engine::Ref<engine::Sprite> dualTrophy1, dualTrophy2, dualTrophy3;

    static constexpr auto Fields() {
        using engine::Field;
        using View = MapConfirmView;
        return CombinedFields(
            BaseMenuView::Fields(),
            ListFields(Field("page", &View::page), Field("exitButton", &View::exitButton),
                       Field("playButton", &View::playButton),
                       Field("replayButton", &View::replayButton), Field("SpeedMod", &View::SpeedMod),
                       Field("AccuracyMod", &View::AccuracyMod), Field("dualMod", &View::dualMod),
                       Field("Mods", &View::Mods), Field("progressDisplay", &View::progressDisplay),
                       Field("vocabPanel", &View::vocabPanel), Field("vocabBox", &View::vocabBox),
                       Field("mainPanel", &View::mainPanel), Field("connectionWarning", &View::connectionWarning),
                       Field("title", &View::title), Field("chapter", &View::chapter),
                       Field("description", &View::description),
                       Field("grammarConcept", &View::grammarConcept), Field("accPercentage", &View::accPercentage),
                       Field("speedResult", &View::speedResult), Field("icon", &View::icon),
                       Field("backgroundImage", &View::backgroundImage), Field("background", &View::background),
                       Field("vocabLabel", &View::vocabLabel), Field("vocabGrid", &View::vocabGrid),
                       Field("vocabRoom", &View::vocabRoom),
                       Field("accStar1", &View::accStar1), Field("accStar2", &View::accStar2),
                       Field("accStar3", &View::accStar3), Field("speedStar1", &View::speedStar1),
                       Field("speedStar2", &View::speedStar2), Field("speedStar3", &View::speedStar3),
                       Field("dualTrophy1", &View::dualTrophy1), Field("dualTrophy2", &View::dualTrophy2),
                       Field("dualTrophy3", &View::dualTrophy3)));
    }

protected:
    void Start() override;
    void Frame() override;
    void LateFrame() override;

private:
    void FitPage();
    void WireButtons();
    void ShowTexts();
    void LoadPictures();
    void UpdateUI();
    void UpdateStars();
    void SetVocab(const Dictionary<std::string, WordsLearned>& words);
    void FitWords();
    void LogScreen();
    void startAdventure() { Launch(true); }
    void Launch(bool resetOnStart);

    int widthOfPage_ = 0;
    LabelText chapterText_, titleText_, descriptionText_, grammarText_;
    bool bgDownloadStarted_ = false;
    float fadeTimer_ = 0;
    bool isAnswered_ = false;
};

}  // namespace game
