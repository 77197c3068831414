/*
 * Builds the list anew when the set of available tags changes, with one item for each id, and
 * scrolls to an item when the id of the tapped thing changes. Items are named by their id. Both
 * the sorting in OnTags and the search in OnFound rely on that name.
 */
#include "game/presentation/displays/words/touch_tag_list_view.h"

#include "engine/widgets/layout/grid.h"
#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/touch/activation.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/globals.h"
#include "game/learning/activities/progress.h"
#include "game/ui/util.h"

namespace game {

void TouchTagListView::Start() {
    if (!itemTemplate || !ListGrid) return engine::Log::Error("{} has no template or no grid for its items", Name());
    Globals::Instance().AddListener("runtime.adv.available_tags", engine::Bind<&TouchTagListView::OnTags>(this));
    Globals::Instance().AddListener("runtime.touchtag.id", engine::Bind<&TouchTagListView::OnFound>(this), false);
}

// Without a set the button goes off, but the old items stay.
void TouchTagListView::OnTags(const std::shared_ptr<Set<std::string>>& ids) {
    if (button) button->SetActive(ids && !ids->empty());
    if (!ids || !ListGrid || !itemTemplate) return;
    // The loop ends only because DestroyNow takes a child off at once.
    engine::Object& grid = ListGrid->object();
    while (grid.ChildCount() > 0) engine::DestroyNow(grid.Children().front());
    // In the level "kitchen" the thing "apple" gets a path that ends in ".kitchen.apple", and its
    // saved mark has ".found" behind that.
    const std::string found = engine::Format("{}.{}", Progress::ExploreIt::tag,
                                             Globals::Instance().Get<std::string>("runtime.adv.level_name"));
    for (const std::string& id : *ids) {
        const std::string progress = found + "." + id;
        PersistenceShim::Instance().Persist(progress + ".found");
        engine::Object& item = engine::widgets::AddChild(grid, *itemTemplate);
        item.SetName(id);
        // Before its views start.
        Util::SetDataProviderParent(item, Dictionary<std::string, std::string>{{"sheet", "sheet.lexicon." + id},
                                                                               {"progress", progress}});
        item.SetActive(true);
    }
    ListGrid->sorting = engine::Sorting::Name;
    ListGrid->Reposition();
}

// An id that isn't in the list moves nothing.
void TouchTagListView::OnFound(const std::string& id) {
    constexpr int kAbove = 3;
    auto* list = ListGrid ? ListGrid->object().GetAbove<engine::ScrollView>() : nullptr;
    const engine::Object* item = list ? ListGrid->object().Child(id) : nullptr;
    if (!item) return;
    const auto& grid = *ListGrid->Get<engine::Grid>();
    // Leaves three rows in sight above the item: at y = -500 with rows of 80, the list moves to
    // 500 - 240 = 260.
    list->MoveTo({0, -item->LocalPosition().y - grid.cellHeight * kAbove});
}

}  // namespace game
