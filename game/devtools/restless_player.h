#pragma once

#include <deque>
#include <random>
#include <string>

#include "engine/app/script.h"

namespace game {

/// Plays at random, fast, as nobody would: taps what can be tapped, twice at times, drags, types, presses keys, changes
/// the window's size and the network, looks away and comes back; or has nothing but a keyboard. The same seed plays the
/// same way as long as the game answers the same way.
///
/// It throws `Script::Error` when a loading screen stays, when a screen has nothing left that answers, or when memory
/// grows on after the tenth minute, and leaves a picture of it in stuck.png. What the log says is for whoever started the game.
class RestlessPlayer {
public:
    enum class Hands { All, Keys };

    RestlessPlayer(engine::Script& script, unsigned seed, Hands hands = Hands::All)
        : script_(script), random_(seed), hands_(hands) {}

    /// Seconds of the game's time.
    void Play(double seconds);
    /// The last things done, a line each.
    std::string Trail() const;

private:
    void Act();
    /// False when there is none.
    bool TapButton();
    void PressKey();
    void Watch();
    void Note(std::string what);
    [[noreturn]] void Fail(const std::string& what) const;
    /// From 0 to 1.
    double Chance() { return std::uniform_real_distribution<double>(0, 1)(random_); }
    engine::Vec2 AnyPoint();

    engine::Script& script_;
    std::mt19937 random_;
    Hands hands_;
    /// The last things done, oldest first.
    std::deque<std::string> done_;
    double loadingSince_ = -1;
    double answeredAt_ = 0;
    double nextWeighing_ = 600;
    /// Of the tenth minute, in megabytes.
    double weight_ = 0;
};

}  // namespace game
