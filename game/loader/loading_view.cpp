/*
 * Draws the loading screen from what LoadingService holds: listeners on the shared dispatcher make
 * the view read the service again, and each frame takes over its progress. Showing resets the fade
 * and holds it disabled, hiding plays it forward once a tip has had its reading time, and its end
 * switches the object off and dispatches FINISHED. The fields shownAt_ and tip_ tie these steps
 * together: PopIn sets both, OnHintChanged may lengthen the stay, and FadeOut turns them into a
 * delay. A separate timer reports loads that take too long.
 */
#include "game/loader/loading_view.h"

#include "engine/core/clock.h"
#include "engine/device/input.h"
#include "engine/text/text.h"
#include "engine/widgets/touch/activation.h"
#include "game/content/language_service.h"
#include "game/core/env_model.h"
#include "game/core/modules/load_monitor.h"
#include "game/core/modules/loading_service.h"
#include "game/learning/activities/activity_state.h"
#include "game/learning/activities/mini_game_data_model.h"
#include "game/learning/activities/objectives_model.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {
constexpr std::string_view kIsLong = "runtime.load.long";
/// The tweens of what arrives on the screen after its picture.
constexpr int kArrival = 1;
/// Seconds in which a tip can be read.
constexpr double kReading = 2.2;

/// The clock of such a round runs as soon as its place is there.
bool IsAgainstTheClock() {
    // With no activity found for the current mini game the answer is false, so a tip gets its
    // reading time.
    const auto* activity = ObjectivesModel::Instance().activities.Find(MiniGameDataModel::Instance().activity);
    return activity && ActivityState(*activity).IsSpeedActive();
}

}  // namespace

void LoadingView::Start() {
    // Taken before a background can replace it, because SetTexture falls back to this picture when
    // it is given none.
    if (texture16x9) initial_ = texture16x9->GetTexture();
    SetLoadingHint("");
    CheckReferences();
    if (fadeout) fadeout->onFinished.Add(Bind<&LoadingView::OnFinished>(this));
    Dispatcher& events = Dispatcher::Instance();
    events.AddListener(LoadingScreenEvents::VISIBILITY_CHANGED, Bind<&LoadingView::OnVisibilityChanged>(this));
    events.AddListener(LoadingScreenEvents::BACKGROUND_CHANGED, Bind<&LoadingView::OnBackgroundChanged>(this));
    events.AddListener(LoadingScreenEvents::HINT_CHANGED, Bind<&LoadingView::OnHintChanged>(this));
    events.AddListener(LoadingScreenEvents::LEARN_ENGLISH_CHANGED, Bind<&LoadingView::OnLearnEnglishChanged>(this));
    // The screen may have been shown before there was a view.
    OnVisibilityChanged();
}

void LoadingView::CheckReferences() const {
    if (!fadeout) Log::Error("Must specify a fadeout to: LoadingView");
    if (!progressBar) Log::Error("Must specify a progress bar to: LoadingView");
    if (!label) Log::Error("Must specify a label to: LoadingView");
    if (!learnEnglishLabel) Log::Error("Must specify a label \"learnEnglish\" to: LoadingView");
}

void LoadingView::OnVisibilityChanged() {
    if (LoadingService::Instance().visible()) {
        PopIn();
        LongLoadThreshold = LoadingService::Instance().LongLoadThreshold;
        StartLongLoadTimer();
    } else {
        FadeOut();
        StopLongLoadTimer();
    }
}

void LoadingView::PopIn() {
    if (fadeout) {
        // Has to be worked out before the object is activated below. The arrival tweens play if
        // the object was off or on the very first call; a show that interrupts a running fade
        // resets the fade without playing them again.
        const bool isNew = !fadeout->object().IsActive() || !wasShown_;
        wasShown_ = true;
        engine::widgets::SetActive(fadeout->object(), true);
        if (isNew) engine::Tween::PlayGroup(fadeout->object(), kArrival);
        shownAt_ = engine::Clock::Instance().SinceStart();
        // A tip of the previous load no longer counts; only a hint that comes after this can
        // prolong the new stay.
        tip_ = 0;
        fadeout->SetEnabled(false);
        fadeout->ResetToBeginning();
        SetProgress(0);
        const LanguageService& languages = LanguageService::Instance();
        const bool isRightToLeft =
            languages.GetAlignment(engine::text::Lower(languages.language())) == int(engine::TextAlignment::Right);
        if (progressBar)
            progressBar->SetDirection(isRightToLeft ? engine::BarDirection::RightToLeft
                                                    : engine::BarDirection::LeftToRight);
    }
    Globals::Instance().Set(kIsLong, false);
}

void LoadingView::FadeOut() {
    // Stands before the return, so the service is cleared even when there is no fade to play.
    LoadingService::Instance().Clear();
    if (!fadeout || !fadeout->object().IsActive()) return;
    // Shown at 10.0 with a tip of 2.2 and hidden at 11.5, the screen waits another 0.7 seconds;
    // hidden at 13.0 the difference is negative and the fade starts at once.
    fadeout->delay = float(std::max(shownAt_ + tip_ - engine::Clock::Instance().SinceStart(), 0.0));
    fadeout->PlayForward();
}

// Start registers this on the fade's own event, which is why fadeout is used without a check. The
// object goes off before the service cleans up its textures.
void LoadingView::OnFinished() {
    engine::widgets::SetActive(fadeout->object(), false);
    dispatcher.Dispatch(FINISHED);
    LoadingService::Instance().CleanupTextures();
}

void LoadingView::Frame() {
    const LoadingService& service = LoadingService::Instance();
    if (label) {
        const bool isShown = EnvModel::Instance().showLoadingItems;
        if (isShown) label->SetText("LoadingService");
        label->SetEnabled(isShown);
    }
    SetProgress(service.Progress());
    hint_.Update();
    // Whoever has read the tip, or knows it, needn't wait.
    if (fadeout && !engine::Input::Instance().Events().empty()) fadeout->delay = 0;
    // Beyond this point a frame has just passed the threshold. The global stays true until the
    // next PopIn, while the log is written again for each further threshold.
    if (!CheckForLongLoad()) return;
    Log::Warning("LONG LOAD\r\n{}", LoadMonitor::main().getLog());
    Globals::Instance().Set(kIsLong, true);
}

bool LoadingView::CheckForLongLoad() {
    // Stopping the timer only clears the flag; the count goes back to zero here, in the first
    // frame that finds it off.
    if (!useLongLoadTimer_) {
        longLoadTimer_ = 0;
        return false;
    }
    longLoadTimer_ += engine::Clock::Instance().Frame();
    // With a threshold of 10 this reports once the count exceeds 10, then counts from zero towards
    // the next report.
    if (LongLoadThreshold == 0 || longLoadTimer_ <= LongLoadThreshold) return false;
    longLoadTimer_ = 0;
    return true;
}

void LoadingView::OnBackgroundChanged() {
    const LoadingService& service = LoadingService::Instance();
    SetBackground(service.background());
    SetAspect(service.fitScreen);
}

void LoadingView::SetTexture(engine::TextureView* widget, std::shared_ptr<engine::Texture> texture) const {
    if (widget) widget->SetTexture(texture ? std::move(texture) : initial_);
}

// Both widgets get the picture, so SetAspect can switch between them at any time by enabling one
// and disabling the other.
void LoadingView::SetBackground(const std::shared_ptr<engine::Texture>& texture) {
    SetTexture(texture16x9.Get(), texture);
    SetTexture(textureFit.Get(), texture);
}

void LoadingView::SetAspect(bool fit) {
    if (texture16x9) texture16x9->SetEnabled(!fit);
    if (textureFit) textureFit->SetEnabled(fit);
}

void LoadingView::OnHintChanged() {
    const std::string& hint = LoadingService::Instance().hint();
    SetLoadingHint(hint);
    // Equal only while the clock still reads what PopIn stored. A later hint changes the text but
    // earns no reading time.
    const bool isNew = shownAt_ == engine::Clock::Instance().SinceStart();
    if (!hint.empty() && isNew && !IsAgainstTheClock()) tip_ = kReading;
}
void LoadingView::OnLearnEnglishChanged() { SetLearnLabel(LoadingService::Instance().learnEnglish()); }
void LoadingView::SetProgress(float value) {
    if (progressBar) progressBar->SetValue(value);
}
void LoadingView::SetLoadingHint(const std::string& text) { hint_.Show(loadingHint.Get(), text); }
void LoadingView::SetLearnLabel(const std::string& text) {
    if (learnEnglishLabel) learnEnglishLabel->SetText(text);
}

}  // namespace game
