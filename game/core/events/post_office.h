#pragma once

#include <map>

#include "game/core/console/shell.h"
#include "game/core/events/listeners.h"

namespace game {

/// Command lines for a part of the game that can't run them yet. A shell posts the line "map:map_focus adv3" to the
/// mailbox "map"; the map processes its mailbox when it gets the focus.
class PostOffice {
public:
    static PostOffice& Instance();

    void Post(std::string_view address, std::string line);
    /// Takes the lines out of the mailbox, oldest first.
    std::shared_ptr<List<std::string>> Get(std::string_view address);
    /// Runs the lines, then calls the handler: at once when there are none, and none of the address still run. The
    /// handlers that wait are called together, by the first address that finishes.
    void Process(std::string_view address, engine::Callback<void()> handler = {});

private:
    void ShellFinished(const std::shared_ptr<Shell>& shell);

    Listeners<> shellFinishedCallback_;
    /// Of the addresses whose lines run.
    std::map<std::string, std::shared_ptr<Shell>, std::less<>> shells_;
};

}  // namespace game
