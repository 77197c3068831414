/*
 * Holds the scope for the views below and hands it out again whenever it changes. A setter stores
 * the new path or map first, because UpdateChildren makes the views fetch their provider anew.
 */
#include "game/ui/data/ui_data_provider_parent.h"

#include "game/ui/util.h"

namespace game {

void UIDataProviderParent::SetPath(const std::string& path) {
    if (path == path_) return;
    path_ = path;
    map_.reset();
    UpdateChildren();
}

void UIDataProviderParent::SetKeys(Dictionary<std::string, std::string> map) {
    map_ = std::move(map);
    UpdateChildren();
}

void UIDataProviderParent::UpdateChildren() {
    // A listener that is called anew may destroy views further down.
    std::vector<engine::Ref<IDataListener>> views;
    for (IDataListener* view : object().GetAllBelow<IDataListener>(true)) views.emplace_back(view);
    // An earlier view's listeners may have destroyed this one, which leaves its reference empty.
    for (const engine::Ref<IDataListener>& view : views)
        if (view) Util::InjectProvider(*view);
}

std::shared_ptr<UIDataProvider> UIDataProviderParent::Provider() const {
    if (map_) return std::make_shared<UICompositeDataProvider>(*map_);
    return std::make_shared<UIDataProvider>(path_);
}

}  // namespace game
