#pragma once

#include "engine/scene/object.h"

namespace game {

/// Calls the player to a place while it is on: shows what belongs to the next place, such as a ring that grows, instead
/// of what others have.
class MapCallView : public engine::Component {
public:
    std::vector<engine::Ref<engine::Object>> next, others;

    static constexpr auto Fields() {
        return ListFields(engine::Field("next", &MapCallView::next), engine::Field("others", &MapCallView::others));
    }

protected:
    void Enabled() override { Show(true); }
    void Disabled() override { Show(false); }

private:
    void Show(bool calls) {
        for (const auto& object : next)
            if (object) object->SetActive(calls);
        for (const auto& object : others)
            if (object) object->SetActive(!calls);
    }
};

}  // namespace game
