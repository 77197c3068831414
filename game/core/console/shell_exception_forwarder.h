#pragma once

#include <exception>

#include "engine/scene/component.h"

namespace game {

/// Throws what commands threw once more, one in each frame, so that it reaches the log with its own type and message.
class ShellExceptionForwarder : public engine::Component {
public:
    static void Enqueue(std::exception_ptr exception);

protected:
    void Created() override;
    void Frame() override;
};

}  // namespace game
