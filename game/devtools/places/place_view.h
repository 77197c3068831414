#pragma once

#include "engine/scene/object.h"

namespace game {

/// Shows the place that its scene holds to those who build it: each spot with its mark, label and id. What the place
/// lacks stands in the log. The space bar flies on to the next camera of the place and looks as that one does.
class PlaceView : public engine::Component {
public:
    /// Replaces what is loaded: "park" opens what `assets/levels/parts/park.json` and `assets/course/rules/park.txt`
    /// say, with a camera that flies, without people or pages.
    static void Open(const std::string& place);

protected:
    void Start() override;
    void Frame() override;
    void LateFrame() override;

private:
    std::vector<engine::Ref<engine::Object>> names_, cameras_;
    size_t next_ = 0;
};

}  // namespace game
