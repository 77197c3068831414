#pragma once

#include "engine/widgets/label.h"

namespace game {

/// Tells which objective the map shows: its views find it below "this.". Also its number, and how many of its places
/// the player has visited.
class MapTitleView : public engine::Component {
public:
    engine::Ref<engine::Label> number, visited;

    void OnMapChanged();

    static constexpr auto Fields() {
        return ListFields(engine::Field("number", &MapTitleView::number),
                          engine::Field("visited", &MapTitleView::visited));
    }

protected:
    void Start() override;
};

}  // namespace game
