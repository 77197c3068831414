#pragma once

#include "engine/widgets/layout/layout.h"
#include "game/core/store/collections.h"

namespace game {

/// All things of the place that the player can find, with those found marked. Views on an item see the word's entry in
/// the lexicon below "this.sheet." and "this.progress.found", which is saved. What was just found comes into sight.
class TouchTagListView : public engine::Component {
public:
    engine::Ref<engine::Object> itemTemplate;
    engine::Ref<engine::Layout> ListGrid;
    /// The way to it; off in a place where there is nothing to find.
    engine::Ref<engine::Object> button;

    static constexpr auto Fields() {
        return ListFields(engine::Field("itemTemplate", &TouchTagListView::itemTemplate),
                          engine::Field("ListGrid", &TouchTagListView::ListGrid),
                          engine::Field("button", &TouchTagListView::button));
    }

protected:
    void Start() override;

private:
    void OnTags(const std::shared_ptr<Set<std::string>>& ids);
    void OnFound(const std::string& id);
};

}  // namespace game
