#pragma once

#include "game/ui/menus/base_menu_view.h"

namespace engine {
class Template;
}

namespace game {

/// Makes popups from templates and puts them into the queue of `PopupManagerService`:
///
///     PopupFactoryService::Instance().ShowPopup("ComingSoon", engine::Bind<&MapModel::OnPopupClosed>(this));
///
/// A template's root carries a `BaseMenuView` that initialises itself when it starts. Those that ship with the game are
/// in `assets/Popups/`. What can't be shown is logged, and the callback runs at once, so that whoever waits for it goes
/// on.
class PopupFactoryService {
public:
    using Callback = engine::Callback<void()>;

    static PopupFactoryService& Instance();
    void Begin();

    /// A name that is registered keeps its first template.
    void RegisterResource(const std::string& popupName);
    void RegisterPrefab(const std::string& name, std::shared_ptr<engine::Template> prefab);

    /// The new popup, which waits for its turn; none when it can't be made. Its view gets the parameters before it
    /// starts.
    engine::Object* createAndAddPopup(const std::string& popupName, const engine::Value& parameters, bool reportScreen);
    /// A dialog that says a text of the table, with an "OK" that closes it.
    engine::Object* Tell(const std::string& popupName, const std::string& textId, bool reportScreen = true);

    /// The callback runs once the popup has gone and the next one is shown.
    void ShowPopup(const std::string& popupName, Callback callback = {});
    /// The popup's views find their "this." keys below the path. The template must be registered already.
    void ShowPopupWithDataProvider(const std::string& popupName, const std::string& dataPath, Callback callback = {});
    /// Only the first time for this player, which the save remembers.
    void ShowPopupOnce(const std::string& popupName, Callback callback = {});

private:
    /// Looks again when the root that was found has gone with its scene. None when there is no root at all.
    engine::Object* Anchor();
    void CallWhenClosed(engine::Object* popup, Callback callback);

    Dictionary<std::string, std::shared_ptr<engine::Template>> popups_;
    /// The screen below which every popup is made.
    engine::Ref<engine::Object> anchor_;
};

}  // namespace game
