#pragma once

#include "engine/scene/object.h"

namespace game {

/// A strip of digits, one below the other, that slides to the one to show.
class TallyCounterPositions : public engine::Component {
public:
    /// The strip's local height for each digit. An eleventh one is for a second 0 below the 9, so that the strip rolls on.
    std::vector<int> positions;
    float speed = 1;

    /// On an inactive object the strip stays where it is.
    void SetToPosition(int index);
    engine::Routine LerpToPos(engine::Vec3 target);

    static constexpr auto Fields() {
        return ListFields(engine::Field("positions", &TallyCounterPositions::positions),
                          engine::Field("speed", &TallyCounterPositions::speed));
    }

private:
    int curIndex_ = 0;
    engine::RoutineHandle slide_;
};

}  // namespace game
