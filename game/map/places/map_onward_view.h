#pragma once

#include "engine/widgets/button.h"

namespace game {

/// Calls the player on once all places of the page are visited: to the next page, or to the next skill level when this
/// one is done. It leaves that to the next page's open place while that is on the screen. From a page that is still
/// locked it calls to the page or level with the first place that is open. Tells when no level has any left. Its views
/// find where it leads below "this.".
class MapOnwardView : public engine::Component {
public:
    /// Shown while there is somewhere to go on to.
    engine::Ref<engine::Object> call;
    /// Takes the player there.
    engine::Ref<engine::Button> go;
    /// Shown once there is nowhere left. Each may be none.
    engine::Ref<engine::Object> told;

    void Refresh();
    bool IsCalling() const { return call && call->IsActive(); }

    static constexpr auto Fields() {
        return ListFields(engine::Field("call", &MapOnwardView::call), engine::Field("go", &MapOnwardView::go),
                          engine::Field("told", &MapOnwardView::told));
    }

protected:
    void Start() override;
    // The last place may have been visited while the map was away.
    void Enabled() override { Refresh(); }
    // The paper moves, and so does the screen's edge.
    void LateFrame() override { ShowCall(); }

private:
    void OnPressed();
    void ShowCall();

    bool isCalling_ = false, isToNextPage_ = false;
    /// The next page's first place that is open; empty for none.
    std::string nextPlace_;
    /// On another page, from one that is still locked.
    std::string openPlace_;
};

}  // namespace game
