#pragma once

#include <string>

namespace game {

/// The module "Tutorial": the scene that draws the highlights, and the commands that ask for them. It stays for the whole
/// run and never has the focus.
class TutorialModel {
public:
    static TutorialModel& Instance();

    void Start();
    void Quit();
    /// They go with the scene, however that goes.
    void RemoveCommands();

    std::string moduleName = "Tutorial";

private:
    bool hasCommands_ = false;
};

}  // namespace game
