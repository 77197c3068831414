#pragma once

#include "engine/scene/object.h"

namespace game {

/// Calls the player on to the next skill level once all places of this one are visited, and tells when no level has any
/// left. Its views find the next level below "this.".
class MapOnwardView : public engine::Component {
public:
    /// Shown while there is somewhere to go on to.
    engine::Ref<engine::Object> call;
    /// Shown once there is nowhere left. Either may be none.
    engine::Ref<engine::Object> told;

    void Refresh();

    static constexpr auto Fields() {
        return ListFields(engine::Field("call", &MapOnwardView::call), engine::Field("told", &MapOnwardView::told));
    }

protected:
    void Start() override;
    // The last place may have been visited while the map was away.
    void Enabled() override { Refresh(); }
};

}  // namespace game
