#pragma once

#include "game/core/store/collections.h"
#include "game/ui/menus/base_menu_view.h"

namespace game {

/// Shows the page that the map's model names: a copy of the template of that name, with the views that its marked
/// objects need.
class MapDexView : public engine::Component {
public:
    /// The pages' templates, by their objects' names. The first one stands in for a name that there isn't.
    std::vector<engine::Ref<engine::Object>> maps;

    /// An empty name takes the page away.
    void SetMap(const std::string& name);
    void OnMapChanged();

    /// The page that is shown; may be none.
    engine::Ref<BaseMenuView> currentMap;

    static constexpr auto Fields() { return ListFields(engine::Field("maps", &MapDexView::maps)); }

protected:
    void Start() override;

private:
    void CreatMap(const engine::Object& page);
    void DestroyMap();

    Dictionary<std::string, engine::Ref<engine::Object>> mapMap_;
};

}  // namespace game
