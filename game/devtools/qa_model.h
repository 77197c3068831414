#pragma once

#include <string_view>

namespace game {

/// Events of the shared dispatcher, without payload.
struct QAModelEvents {
    static constexpr std::string_view QA_UI_VISIBLE_CHANGED = "QAMODEL.QA_UI_VISIBLE_CHANGED";
};

/// What testers may do on this device.
class QAModel {
public:
    static QAModel& Instance();
    void Begin();

    /// The developer's tools may be used; at first as the environment says.
    bool allowQATools = false;

    /// What the adventure tells testers about itself lies over the game.
    bool qaUIVisible() const { return qaUIVisible_; }
    void SetQaUIVisible(bool visible);

private:
    bool qaUIVisible_ = false;
};

}  // namespace game
