/*
 * Starts the local server whenever its address is asked for, and watches it each frame after
 * Begin.
 */
#include "game/speech/own_recognizer.h"

#include "game/core/events/engine_callbacks.h"

namespace game {

void OwnRecognizer::Begin() { EngineCallbacks::Instance().FrameUpdate.Add(engine::Bind<&OwnRecognizer::OnFrame>(this)); }

const std::string& OwnRecognizer::Address() {
    server_.Start();
    return server_.Address();
}

}  // namespace game
