/*
 * Sets up a menu from parameters in the names of its objects, and takes it through showing, hiding
 * and closing. init gathers the tweens, registers widgets, menu and buttons, and fills the labels.
 * Show switches the children on and starts the tweens in; Hide and Close start the tweens out and
 * pass on what is to happen after the last one. remainingTweens holds those still awaited, and
 * inFocus tells whether the menu is shown and not on its way out. Release gives back textures and
 * registrations.
 */
#include "game/ui/menus/base_menu_view.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/main_queue.h"
#include "engine/widgets/button.h"
#include "engine/widgets/touch/touch_area.h"
#include "game/core/events/dispatcher.h"
#include "game/core/i_texture_pool.h"
#include "game/core/store/provided.h"
#include "game/ui/data/binding.h"
#include "game/ui/data/temp_global_model.h"
#include "game/ui/effect_sounds.h"
#include "game/ui/i_config_data_service.h"
#include "game/ui/input/command_view.h"
#include "game/ui/menus/menu_service.h"
#include "game/ui/texts/label_text.h"
#include "game/ui/texts/string_view.h"
#include "game/ui/widget_service.h"

namespace game {

using engine::Bind;
using engine::Log;
using engine::Ref;

namespace {

/// What stands behind a parameter that comes anywhere after the "?": it is also found at the end of a longer one.
std::optional<std::string> ParameterIn(std::string_view name, std::string_view parameter) {
    const size_t query = name.find('?');
    const size_t found = query == name.npos ? query : name.find(parameter, query + 1);
    if (found == name.npos) return std::nullopt;
    // For "tool=", the name "Bag?tool=bag&visible=x" leaves "bag&visible=x" here, which is cut to
    // "bag" below.
    const std::string_view value = name.substr(found + parameter.size());
    return std::string(value.substr(0, value.find('&')));
}

/// Only the first parameter can be an event.
std::optional<std::string> EventIn(std::string_view name) {
    constexpr std::string_view kEvent = "?event=";
    const size_t found = name.find(kEvent);
    // The name is cut to begin at "?event=", so the search behind the question mark finds the
    // event first. The question mark itself isn't part of the parameter that is passed on.
    return found == name.npos ? std::nullopt : ParameterIn(name.substr(found), kEvent.substr(1));
}

void RunAll(const List<BaseMenuView::Callback>& callbacks) {
    for (const BaseMenuView::Callback& callback : callbacks) engine::Guarded("a close callback", callback);
}

template <class T>
void AddOnce(engine::Object& object) {
    // Menus fill their labels at each Show, so the object may have its component already.
    if (!object.Get<T>()) object.Add<T>();
}

}  // namespace

BaseMenuView::~BaseMenuView() {
    // One that was never active isn't told that it is destroyed.
    engine::Guarded("a menu's release", [this] { Release(); });
}

void BaseMenuView::Destroyed() {
    if (const auto id = ParameterIn(Name(), "menu=")) MenuService::Instance().Remove(*id);
    Release();
}

void BaseMenuView::init() {
    shownSince = engine::Clock::Instance().FrameNumber();
    // The lists are filled from the containers again, so a second init would double them if they
    // weren't emptied.
    remainingTweens.clear();
    tweensIn.clear();
    tweensOut.clear();
    for (const Ref<TweenContainer>& container : tweens)
        if (container) AddTweenContainer(*container);
    RegisterWidgets();
    RegisterSelf();
    RegisterButtons();
    LoadLabelText();
    // Comes last, since Show needs the tweens gathered above.
    if (ShowOnInit) Show();
}

void BaseMenuView::AddTweenContainer(const TweenContainer& container) {
    for (const Ref<engine::Tween>& tween : container.tweensIn) {
        if (tween)
            tweensIn.push_back(tween);
        else
            Log::Error("You have an empty row in tweensIn on: {}", container.Name());
    }
    for (const Ref<engine::Tween>& tween : container.tweensOut) {
        if (!tween) {
            Log::Error("You have an empty row in tweensOut on: {}", container.Name());
            continue;
        }
        const auto finished = Bind<&BaseMenuView::OnTweenOutComplete>(this);
        // Connected a second time, a tween would report its end twice, and the second report would
        // find it no longer awaited.
        if (!tween->onFinished.Has(finished)) tween->onFinished.Add(finished);
        tweensOut.push_back(tween);
    }
}

void BaseMenuView::RegisterWidgets() {
    // Ids from an earlier init go first, as their widgets may have other names by now.
    ReleaseWidgets();
    for (engine::Widget* widget : object().GetAllBelow<engine::Widget>(true)) {
        if (const auto id = ParameterIn(widget->Name(), "tool=")) {
            WidgetService::Instance().Add(*id, *widget);
            myWidgets.Add(*id);
        }
        if (const auto id = ParameterIn(widget->Name(), "visible="))
            if (const Binding binding(*widget, *id, *this, true); binding.isValid()) binding.update();
    }
}

void BaseMenuView::RegisterSelf() {
    if (const auto id = ParameterIn(Name(), "menu=")) {
        // Kept so that Release can take the menu out under the id it was registered with.
        myId = *id;
        MenuService::Instance().Add(myId, *this);
    }
}

void BaseMenuView::RegisterButtons() {
    for (engine::Button* button : object().GetAllBelow<engine::Button>(true)) RegisterButton(*button);
    const auto connect = [](const std::vector<Ref<engine::Button>>& buttons, const Callback& operation) {
        for (const Ref<engine::Button>& button : buttons)
            if (button) button->onClick.AddOnce(operation);
    };
    connect(closeButtons, Bind<&BaseMenuView::CloseMe>(this));
    connect(hideButtons, Bind<&BaseMenuView::HideMe>(this));
    connect(showButtons, Bind<&BaseMenuView::ShowMe>(this));
}

void BaseMenuView::RegisterButton(engine::Button& button) {
    const std::string& name = button.Name();
    // The three are looked for separately, because "exec=" isn't found in "execf=" or "exech=".
    if (ParameterIn(name, "exec=") || ParameterIn(name, "execf=") || ParameterIn(name, "exech="))
        AddOnce<CommandView>(button.object());
    // Sets the callback instead of adding it, so that a repeated init leaves one dispatch per
    // click. The callback holds its own copy of the event's name.
    if (const auto event = EventIn(name))
        button.onClick.Set(Callback::Of([event = *event] { Dispatcher::Instance().Dispatch(event); }));
}

void BaseMenuView::LoadLabelText() {
    for (engine::Label* label : object().GetAllBelow<engine::Label>(true)) {
        if (ParameterIn(label->Name(), "text=")) AddOnce<StringView>(label->object());
        const auto id = ParameterIn(label->Name(), "var=");
        if (!id) continue;
        constexpr std::string_view kConfiguration = "config.";
        // "var=config.title" shows the setting "title", or nothing when there is none. The
        // LabelText lives just for this call, so the text isn't prepared again when the label
        // changes its size. Other ids are bound to their value.
        if (id->starts_with(kConfiguration))
            LabelText().Show(
                label, Provided<IConfigDataService>::Instance().Get(id->substr(kConfiguration.size())).value_or(""));
        else if (const Binding binding(*label, *id, *this); binding.isValid())
            binding.update();
    }
}

// The base menu has no values of its own, whatever the key.
std::string BaseMenuView::GetValue(const std::string&) { return std::string(TempGlobalModel::NO_VALUE); }

void BaseMenuView::Show() {
    SetVisible(true);
    // Filled again at each Show, as the values may have changed since init.
    LoadLabelText();
    StartTweensIn();
}

void BaseMenuView::SetVisible(bool visible) {
    // A menu that is shown already keeps its frame, so showing it again doesn't make it count as
    // new in TweenOut.
    if (visible && !inFocus) shownSince = engine::Clock::Instance().FrameNumber();
    inFocus = visible;
    // Switching a child on or off can run code that changes the list of children or destroys one
    // of them, so the loop goes over a copy and checks each.
    const std::vector<Ref<engine::Object>> children(object().Children().begin(), object().Children().end());
    for (const Ref<engine::Object>& child : children)
        if (child) child->SetActive(visible);
    if (engine::TouchArea* area = Get<engine::TouchArea>()) area->SetEnabled(visible);
}

void BaseMenuView::Hide(Callback callback) {
    if (CloseOnExit) {
        // Such a menu is closed instead of hidden, and the callback waits with the others for
        // AfterClose.
        AddCloseCallback(std::move(callback));
        return Close();
    }
    // The first call plays the tweens and switches the children off after them. A further one,
    // while the menu goes or is hidden, calls its callback at once.
    if (std::exchange(inFocus, false))
        TweenOut(Callback::Of([this, callback] {
            SetVisible(false);
            callback();
        }));
    else
        callback();
}

void BaseMenuView::Close() {
    // A menu that is hidden, or on its way out already, doesn't play its tweens again but is
    // closed at once.
    if (std::exchange(inFocus, false))
        TweenOut(Bind<&BaseMenuView::AfterClose>(this));
    else
        AfterClose();
}

void BaseMenuView::AfterClose() {
    // The callbacks run before the object is destroyed, so they still find the menu there.
    RunCloseCallbacks();
    engine::Destroy(&object());
}

void BaseMenuView::RunCloseCallbacks() {
    // One of them may close the view again.
    RunAll(std::exchange(onFinalClose, {}));
}

void BaseMenuView::CloseMe() { closeMeCallback ? closeMeCallback() : Close(); }
void BaseMenuView::HideMe() { hideMeCallback ? hideMeCallback() : Hide(); }
void BaseMenuView::ShowMe() { showMeCallback ? showMeCallback() : Show(); }

bool BaseMenuView::LetsTouchesIn() const {
    const auto plays = [](const Ref<engine::Tween>& tween) {
        // Only tweens that run once hold touches back; a looping one would do so for as long as it
        // is on.
        return tween && tween->IsOn() && tween->style == engine::TweenStyle::Once;
    };
    return remainingTweens.empty() && std::ranges::none_of(tweensIn, plays);
}

void BaseMenuView::StartTweensIn() {
    // The menu may be shown again while it goes. Its tweens out are stopped and forgotten, so that
    // their end doesn't hide or close what has just come back.
    StopTweensOut();
    if (!tweensIn.empty()) EffectSounds::Instance().PlayAlone("page comes");
    for (const Ref<engine::Tween>& tween : tweensIn) {
        if (!tween) continue;
        tween->ResetToBeginning();
        tween->SetEnabled(true);
    }
}

void BaseMenuView::StopTweensOut() {
    for (const Ref<engine::Tween>& tween : tweensOut)
        if (tween) tween->SetEnabled(false);
    remainingTweens.clear();
}

void BaseMenuView::TweenOut(Callback callback) {
    // Stored before any tween starts, because with nothing to wait for the check at the end calls
    // it right away.
    onTweenOutFinished = std::move(callback);
    // Many hide as soon as they are there.
    const bool wasSeen = engine::Clock::Instance().FrameNumber() != shownSince;
    if (wasSeen && !tweensOut.empty()) EffectSounds::Instance().PlayAlone("page goes");
    for (const Ref<engine::Tween>& tween : tweensOut) {
        // A tween on an inactive object is left out, so that the menu doesn't wait for it.
        if (!tween || !tween->object().IsActive()) continue;
        tween->ResetToBeginning();
        tween->SetEnabled(true);
        if (!remainingTweens.Add(tween)) Log::Error("The same tween is reported twice in tweensOut");
    }
    // Calls back at once when no tween was started.
    CheckTweenOutComplete();
}

void BaseMenuView::OnTweenOutComplete() {
    // The tween that has just ended is taken off the list; one that isn't on it was started by
    // something else.
    if (!remainingTweens.Remove(engine::Tween::Current()))
        Log::Error(
            "Tweens are incorrectly configured. Most likely, there are multiple BaseMenuViews pointing to the same "
            "TweenContainer. TweenContainers should only be referenced by one BaseMenuView. To fix, remove the "
            "reference to the TweenContainer, or remove the other BaseMenuView. This Menu is: {}",
            Name());
    CheckTweenOutComplete();
}

void BaseMenuView::CheckTweenOutComplete() {
    if (!remainingTweens.empty()) return;
    // What it calls may start the next one.
    const Callback finished = onTweenOutFinished;
    finished();
}

// Each call gets a new number, stored for its texture view, by which Download knows whether it is
// still the latest.
void BaseMenuView::DownloadImage(const std::string& url, engine::TextureView* texture) {
    if (url.empty())
        Log::Error("No url provided");
    else if (!texture)
        Log::Error("No texture provided");
    else
        Download(url, texture, requests[texture] = ++lastRequest).Drop();
}

// The url and the reference to the widget come by value: the coroutine goes on after the caller
// has returned, when references to its variables would no longer hold.
engine::Task<void> BaseMenuView::Download(std::string url, Ref<engine::TextureView> widget, int request) {
    ITexturePool& pool = Provided<ITexturePool>::Instance();
    const std::shared_ptr<engine::Texture> texture = co_await pool.GetTexture(url);
    // The menu may have gone during the download. Its Release is over then, so the texture goes
    // back to the pool here.
    if (!IsAlive()) {
        if (texture) pool.Release(texture);
        co_return;
    }
    if (texture) {
        downloadedIcons.push_back(texture);
        // If requests 4 and 5 are for the same view and 4 arrives last, the number stored is 5 and
        // the newer picture stays. The older texture is still kept in downloadedIcons, for Release
        // to give back.
        if (widget && requests[widget] == request) widget->SetTexture(texture);
    } else {
        Log::Error("Could not load image: {}", url);
    }
    // Reached after a failed download too.
    AllDownloadsComplete();
}

// Both Destroyed and the destructor come here. What is given back is emptied in the same step, so
// a second run finds nothing left to do.
void BaseMenuView::Release() {
    downloadingIcons = false;
    for (const auto& texture : std::exchange(downloadedIcons, {})) Provided<ITexturePool>::Instance().Release(texture);
    ReleaseWidgets();
    // Whoever waits for it goes on, but not in the middle of a scene that goes.
    if (!onFinalClose.empty())
        engine::MainQueue::Post([callbacks = std::exchange(onFinalClose, {})] { RunAll(callbacks); });
    // The id is emptied as it is handed over, so the menu is removed under it once.
    if (!myId.empty()) MenuService::Instance().Remove(std::exchange(myId, {}));
}

void BaseMenuView::ReleaseWidgets() {
    // It tells of the widget's highlights, which a listener of just that can't hear.
    for (const std::string& id : std::exchange(myWidgets, {}))
        engine::Guarded("releasing a widget", [&] { WidgetService::Instance().Remove(id); });
}

}  // namespace game
