#pragma once

namespace game {

/// What testers may do on this device.
class QAModel {
public:
    static QAModel& Instance();
    void Begin();

    /// The developer's tools may be used; at first as the environment says.
    bool allowQATools = false;
};

}  // namespace game
