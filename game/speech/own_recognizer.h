#pragma once

#include "engine/core/instances.h"
#include "engine/net/local_server.h"

namespace game {

/// The recognizer that comes with the game. It is started when it is needed first, and ends with the game.
class OwnRecognizer {
public:
    static OwnRecognizer& Instance() { return engine::Single<OwnRecognizer>(); }
    void Begin();

    /// Empty when it can't be used.
    const std::string& Address();

private:
    void OnFrame() { server_.Watch(); }

    engine::LocalServer server_{"recognizer"};
};

}  // namespace game
