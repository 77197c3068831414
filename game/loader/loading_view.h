#pragma once

#include "engine/widgets/label.h"
#include "engine/widgets/progress_bar.h"
#include "engine/widgets/texture_view.h"
#include "engine/widgets/tween.h"
#include "game/core/events/dispatcher.h"
#include "game/ui/texts/label_text.h"

namespace game {

/// Draws the loading screen as `LoadingService` says. Its widgets and the fade are the scene's.
class LoadingView : public engine::Component {
public:
    /// Raised on `dispatcher` when the screen has faded out.
    static constexpr std::string_view FINISHED = "FINISHED";

    /// Fades the screen out; its object is what is seen of the screen.
    engine::Ref<engine::TweenAlpha> fadeout;
    engine::Ref<engine::ProgressBar> progressBar;
    /// For developers.
    engine::Ref<engine::Label> label;
    /// One of the two shows the background: in its own shape, or filling the screen.
    engine::Ref<engine::TextureView> texture16x9, textureFit;
    engine::Ref<engine::Label> loadingHint;
    engine::Ref<engine::Label> learnEnglishLabel;

    Dispatcher dispatcher;
    /// Seconds after which a load is logged as long, again and again; 0 for never.
    float LongLoadThreshold = 0;

    void OnVisibilityChanged();
    void OnBackgroundChanged();
    void OnHintChanged();
    void OnLearnEnglishChanged();

    void PopIn();
    void FadeOut();
    void OnFinished();

    /// None shows the screen's own picture.
    void SetTexture(engine::TextureView* widget, std::shared_ptr<engine::Texture> texture) const;
    void SetAspect(bool fit);
    void SetBackground(const std::shared_ptr<engine::Texture>& texture);
    void SetProgress(float value);
    void SetLoadingHint(const std::string& text);
    void SetLearnLabel(const std::string& text);

    void StartLongLoadTimer() { useLongLoadTimer_ = true; }
    void StopLongLoadTimer() { useLongLoadTimer_ = false; }
    /// Moves the timer on; true each time the load has taken too long once more.
    bool CheckForLongLoad();

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("fadeout", &LoadingView::fadeout), Field("progressBar", &LoadingView::progressBar),
                          Field("label", &LoadingView::label), Field("texture16x9", &LoadingView::texture16x9),
                          Field("textureFit", &LoadingView::textureFit),
                          Field("loadingHint", &LoadingView::loadingHint),
                          Field("learnEnglishLabel", &LoadingView::learnEnglishLabel));
    }

protected:
    void Start() override;
    void Frame() override;

private:
    void CheckReferences() const;

    std::shared_ptr<engine::Texture> initial_;
    /// The scene may begin with the screen in sight, before anything loads.
    bool wasShown_ = false;
    LabelText hint_;
    double shownAt_ = -1;
    /// So many seconds the screen stays at least, for the tip that a load has brought along.
    double tip_ = 0;
    bool useLongLoadTimer_ = false;
    float longLoadTimer_ = 0;
};

}  // namespace game
