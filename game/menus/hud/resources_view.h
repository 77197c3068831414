#pragma once

#include "engine/widgets/layout/layout.h"
#include "game/learning/resources/resource_model.h"
#include "game/ui/menus/flag_menu_view.h"

namespace game {

/// Every resource that isn't hidden: a plain one with its count, one of the progressions with a bar to the next
/// milestone and the count of what it leads to.
class ResourcesView : public FlagMenuView {
public:
    using Resource = std::shared_ptr<ResourceVO>;
    using Progressions = List<std::shared_ptr<ProgressionVO>>;

    /// With a progress bar, a label and a texture.
    engine::Ref<engine::Object> hudResourceProgressionTemplate;
    /// With a label and a texture. One beside it that has a resource's id as its name is that resource's own.
    engine::Ref<engine::Object> hudResourceNormalTemplate;
    engine::Ref<engine::Layout> progressiveGrid, normalGrid;

    void init() override;
    void onDataLoaded();
    void SetResources(const List<Resource>& resources, const Progressions& progressions);
    void UpdateResources(const Resource& resource, const Progressions& progressions);
    void onResourceChanged(const Resource& resource);
    void Clear();

    static constexpr auto Fields() {
        using engine::Field;
        using V = ResourcesView;
        return CombinedFields(
            FlagMenuView::Fields(),
            ListFields(Field("hudResourceProgressionTemplate", &V::hudResourceProgressionTemplate),
                       Field("hudResourceNormalTemplate", &V::hudResourceNormalTemplate),
                       Field("progressiveGrid", &V::progressiveGrid), Field("normalGrid", &V::normalGrid)));
    }

protected:
    std::string_view Flag() const override { return Vars::UI::Menu::RESOURCES_VISIBLE; }
    void Start() override;
    void Frame() override;

private:
    engine::Object& AddEntry(engine::Layout& grid, const engine::Object& entryTemplate, const ResourceVO& resource);
    static void ShowCount(const ResourceVO& resource, const engine::Object& entry);
    static void ShowProgress(const ResourceVO& resource, const Progressions& progressions, const engine::Object& entry);
    void OnCountChanged(const std::string& id);

    /// The screen's size that the grids were laid out for.
    uint32_t screen_ = 0;
    /// The entries that show a resource.
    Dictionary<Resource, std::vector<engine::Ref<engine::Object>>> resourceUIInstanceMap;
};

/// The same on the map, where they are always seen.
class MapResourcesView : public ResourcesView {
protected:
    std::string_view Flag() const override { return Vars::App::READY; }
};

}  // namespace game
