#pragma once

#include "engine/core/frame.h"
#include "engine/core/instances.h"
#include "engine/files/files.h"

/// What a game finds that is started again with this persistent folder. Things of the scene don't survive it.
inline void Restart(const std::string& persistentFolder) {
    engine::Instances::Clear();
    engine::FrameSteps::Clear();
    engine::Files::Instance().SetPersistent(persistentFolder);
}
