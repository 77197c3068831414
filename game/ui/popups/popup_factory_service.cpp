/*
 * Keeps popup templates by name and makes popups from them below the UI root. createAndAddPopup is
 * the common path: it copies the template, switches the copy off, gives its view the parameters
 * and hands it to the popup manager, which decides when it is shown. The Show methods add a
 * callback for the closing, and run it at once if there is no view that could close. A template
 * has to be registered before a popup is made from it; ShowPopup and Tell see to that themselves.
 */
#include "game/ui/popups/popup_factory_service.h"

#include "engine/assets/resources.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/widgets/touch/activation.h"
#include "engine/widgets/ui_root.h"
#include "game/core/i_analytics_service.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/globals.h"
#include "game/core/store/provided.h"
#include "game/core/store/string_table.h"
#include "game/core/store/text_ids.h"
#include "game/ui/popups/confirm_view.h"
#include "game/ui/popups/popup_manager_service.h"
#include "game/ui/util.h"

namespace game {

using engine::Log;
using engine::Object;

PopupFactoryService& PopupFactoryService::Instance() { return engine::Single<PopupFactoryService>(); }

void PopupFactoryService::Begin() { Anchor(); }

Object* PopupFactoryService::Anchor() {
    // The root is looked up again once the one held is gone or about to be destroyed, because a
    // popup made below it would go with it.
    if (anchor_ && !anchor_->IsDoomed()) return anchor_.Get();
    const engine::World& world = engine::World::Instance();
    const engine::UiRoot* root = world.FindFirst<engine::UiRoot>();
    if (!root) {
        Log::Warning("Could not find UI root within module, defaulting to the default.");
        for (const Object* object : world.AllRoots())
            if (!root) root = object->GetBelow<engine::UiRoot>(true);
    }
    if (!root) Log::Error("No UIRoots exits for the popup factory");
    // If no root was found the reference is emptied, so the next call searches afresh.
    anchor_ = root ? &root->object() : nullptr;
    return anchor_.Get();
}

void PopupFactoryService::RegisterResource(const std::string& popupName) {
    if (popupName.empty()) return Log::Error("Can't load null/empty named popup resource");
    // A name is loaded once. A failed load leaves no entry, so a later call tries again.
    if (popups_.Has(popupName)) return;
    if (auto resource = engine::Resources::Instance().LoadTemplate("Popups/" + popupName))
        popups_.insert_or_assign(popupName, std::move(resource));
    else
        Log::Error("Popup: {} NOT FOUND in Resources", popupName);
}

void PopupFactoryService::RegisterPrefab(const std::string& name, std::shared_ptr<engine::Template> prefab) {
    if (name.empty())
        Log::Error("Name cannot be null");
    else if (!prefab)
        Log::Error("trying to add null popup prefab");
    else if (popups_.Has(name))
        Log::Error("Popups already contain key for: {}", name);
    else
        popups_.insert_or_assign(name, std::move(prefab));
}

Object* PopupFactoryService::createAndAddPopup(const std::string& popupName, const engine::Value& parameters,
                                               bool reportScreen) {
    const auto* resource = popups_.Find(popupName);
    if (!resource) {
        Log::Error("Popup: {} NOT REGISTERED", popupName);
        return nullptr;
    }
    Object* anchor = Anchor();
    if (!anchor) return nullptr;
    Object& popup = engine::widgets::AddChild(*anchor, (*resource)->Original());
    // It stays off until the manager's queue reaches it.
    popup.SetActive(false);
    BaseMenuView* view = popup.Get<BaseMenuView>();
    if (!view) {
        Log::Error("Popup {} does not have BaseMenuView.", popup.Name());
        // This popup never enters the queue. CallWhenClosed finds no view on it either and runs
        // the callback at once.
        return &popup;
    }
    view->SetParams(parameters);
    view->ShowOnInit = true;
    view->CloseOnExit = true;
    if (reportScreen) Provided<IAnalyticsService>::Instance().LogScreen("popup_" + popupName);
    // This comes last: with nothing ahead in the queue the popup is switched on within this call,
    // so its parameters and flags have to be in place.
    PopupManagerService::Instance().addPopup(*view);
    return &popup;
}

Object* PopupFactoryService::Tell(const std::string& popupName, const std::string& textId, bool reportScreen) {
    const auto parameters = std::make_shared<ConfirmParameters>();
    // Both texts are looked up now, in the language of the moment; the listener below passes later
    // changes of the message to the view.
    parameters->message = StringTable::TextOf(textId);
    parameters->buttonLabel = StringTable::TextOf(TextIds::okButton);
    RegisterResource(popupName);
    Object* popup = createAndAddPopup(popupName, parameters, reportScreen);
    // While it waits for its turn the player may choose their language.
    if (auto* view = popup ? popup->Get<ConfirmView>() : nullptr)
        Globals::Instance().AddListener(StringTable::KeyOf(textId),
                                        engine::Bind<&ConfirmView::SetMessage>(view), false);
    return popup;
}

void PopupFactoryService::ShowPopup(const std::string& popupName, Callback callback) {
    RegisterResource(popupName);
    CallWhenClosed(createAndAddPopup(popupName, nullptr, true), std::move(callback));
}

void PopupFactoryService::ShowPopupWithDataProvider(const std::string& popupName, const std::string& dataPath,
                                                    Callback callback) {
    Object* popup = createAndAddPopup(popupName, nullptr, true);
    if (popup) Util::SetDataProviderParent(*popup, dataPath);
    CallWhenClosed(popup, std::move(callback));
}

void PopupFactoryService::CallWhenClosed(Object* popup, Callback callback) {
    if (BaseMenuView* view = popup ? popup->Get<BaseMenuView>() : nullptr) {
        // The manager added its own callback in addPopup, ahead of this one.
        view->AddCloseCallback(std::move(callback));
    } else {
        Log::Error("Error in popup bmv stuff");
        callback();
    }
}

void PopupFactoryService::ShowPopupOnce(const std::string& popupName, Callback callback) {
    const std::string key = "progress.popups." + popupName;
    PersistenceShim::Instance().Persist(key);
    if (Globals::Instance().Get<bool>(key)) return callback();
    // Set before the popup is made, so a second call while the first popup still waits runs its
    // callback instead of queueing another. For "ComingSoon" the key is
    // "progress.popups.ComingSoon".
    Globals::Instance().Set(key, true);
    ShowPopup(popupName, std::move(callback));
}

}  // namespace game
