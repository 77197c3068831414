#pragma once

#include <set>

#include "engine/device/input.h"

namespace game {

/// Which of the mouse's buttons are down. Read once a frame.
class HeldButtons {
public:
    static constexpr int kLeft = -1, kRight = -2;

    void Read() {
        for (const engine::Touch& touch : engine::Input::Instance().Touches()) {
            if (touch.phase == engine::Touch::Phase::Began)
                held_.insert(touch.id);
            else if (touch.phase != engine::Touch::Phase::Moved)
                held_.erase(touch.id);
        }
    }
    bool Has(int button) const { return held_.contains(button); }

private:
    std::set<int> held_;
};

}  // namespace game
