#pragma once

namespace engine {

/// Keeps a window at the rate that it shall have. Where handing over a picture waits for the screen, that keeps the
/// time, and a wait of our own would miss every second picture. Where it does not, whatever it promised, we wait.
class FramePace {
public:
    /// With what the driver says; also after the window has come to another screen.
    void Begin(bool pictureWaits);

    /// Seconds to wait before the next frame, which is `length` long. `now` only grows. `isTimed`: the frame handed
    /// over a picture, and wants the screen's own rate.
    double Wait(double now, double length, bool isTimed);

private:
    bool pictureWaits_ = false;
    /// When the next frame is due.
    double due_ = 0;
    /// Pictures that came without a wait of ours, and since when.
    int pictures_ = 0;
    double since_ = 0;
};

}  // namespace engine
