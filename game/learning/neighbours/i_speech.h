#pragma once

namespace game {

/// Spoken answers. Both are asked for early, so that the first answer is heard from its first word on.
class ISpeech {
public:
    virtual ~ISpeech() = default;
    /// Finds the server that recognizes them.
    virtual void Pick() = 0;
    virtual void OpenMicrophone() = 0;
};

}  // namespace game
