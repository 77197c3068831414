#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/texture_view.h"
#include "engine/widgets/touch/touch_target.h"
#include "game/core/store/collections.h"
#include "game/ui/data/i_local_model.h"
#include "game/ui/menus/tween_container.h"

namespace game {

/// The base of every menu, window and popup, on the root object of its screen. `init`, which a subclass calls in its
/// `Start`, wires what lies below by the object names:
///
///     Score?var=this.score          a label: a value of `GetValue`, or of the configuration ("config.")
///     Title?text=menu_title         a label: a text of the string table, by a `StringView`
///     Row?visible=this.has_rows     a widget: shown when the value is "1"
///     Card?tool=first_card          a widget: a target of the tutorial
///     Play?event=PLAY               a button: raises the event; this must be the first parameter
///     Terms?exec=terms_of_use       a button: runs commands, by a `CommandView`; exech and execf close the menu too
///     Settings?menu=settings        the view itself: found by this id in `MenuService`
///
/// `Show` activates every direct child, whatever hid it: put what shows only at times one level deeper.
///
/// What lies on it can be touched once its in-tweens are over, and until it begins to go.
class BaseMenuView : public engine::Component, public ILocalModel, public engine::TouchGate {
public:
    using Callback = engine::Callback<void()>;

    ~BaseMenuView() override;

    /// May run again. It replaces the click list of a button that has an event; add your own handlers after it.
    virtual void init();
    /// A record that the subclass knows; others are ignored. Comes before the view starts.
    virtual void SetParams(const engine::Value& parameters) { (void)parameters; }
    std::string GetValue(const std::string& valueId) override;

    void Show();
    void SetVisible(bool visible);
    /// After the out-tweens. One that isn't shown stays as it is, and the callback runs at once. A popup doesn't come back:
    /// it closes.
    virtual void Hide() { Hide(Callback()); }
    void Hide(Callback callback);
    /// For the `MenuService`. A menu that goes by what something else says tells that instead.
    virtual void ShowById(bool isShown) { isShown ? Show() : Hide(); }
    /// After the out-tweens it calls the close callbacks, once, and destroys its object. One that isn't shown doesn't
    /// wait.
    void Close();
    /// For who takes the view away without its out-tweens: calls the close callbacks now, unless that has happened. Those
    /// of a view that is destroyed are called soon after.
    void RunCloseCallbacks();
    void AddCloseCallback(Callback callback) { onFinalClose.push_back(std::move(callback)); }
    bool Showing() const { return inFocus; }

    /// For the scenes' buttons: `Close`, `Hide` and `Show`, or what stands in for them.
    void CloseMe();
    void HideMe();
    void ShowMe();
    Callback closeMeCallback, hideMeCallback, showMeCallback;
    /// The buttons that call them, wherever they stand.
    std::vector<engine::Ref<engine::Button>> closeButtons, hideButtons, showButtons;

    /// Puts a texture of the pool on a widget, now or once it is loaded, and keeps it until the view goes. Of several for
    /// one widget the one asked for last stays.
    void DownloadImage(const std::string& url, engine::TextureView* texture);
    /// Set by who waits for pictures; each one that comes, or fails to, clears it.
    bool downloadingIcons = false;
    void AllDownloadsComplete() { downloadingIcons = false; }

    bool LetsTouchesIn() const override;

    /// `init` ends by showing the view.
    bool ShowOnInit = false;
    /// Buttons with exech or execf close the view instead of hiding it.
    bool CloseOnExit = false;

    std::vector<engine::Ref<TweenContainer>> tweens;

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("tweens", &BaseMenuView::tweens), Field("closeButtons", &BaseMenuView::closeButtons),
                          Field("hideButtons", &BaseMenuView::hideButtons),
                          Field("showButtons", &BaseMenuView::showButtons));
    }

protected:
    // Whoever overrides it calls it too.
    void Destroyed() override;

    /// Of what lies below, also when it was added after `init`.
    void RegisterWidgets();

    /// By which the `MenuService` knows it, once it is initialised.
    std::string myId;

private:
    void AddTweenContainer(const TweenContainer& container);
    void RegisterSelf();
    void RegisterButtons();
    void RegisterButton(engine::Button& button);
    void LoadLabelText();

    void StartTweensIn();
    void StopTweensOut();
    void TweenOut(Callback callback);
    void CheckTweenOutComplete();
    void OnTweenOutComplete();
    void AfterClose();

    engine::Task<void> Download(std::string url, engine::Ref<engine::TextureView> texture, int request);

    void Release();
    void ReleaseWidgets();

    std::vector<engine::Ref<engine::Tween>> tweensIn, tweensOut;
    Set<engine::Ref<engine::Tween>> remainingTweens;
    Callback onTweenOutFinished;
    List<Callback> onFinalClose;
    bool inFocus = true;
    /// The frame in which it came.
    uint64_t shownSince = 0;
    std::vector<std::shared_ptr<engine::Texture>> downloadedIcons;
    /// The number of the last request for each widget.
    Dictionary<engine::Ref<engine::TextureView>, int> requests;
    int lastRequest = 0;
    Set<std::string> myWidgets;
};

}  // namespace game
