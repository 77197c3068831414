#include <gmock/gmock.h>

#include "engine/core/log.h"

/// The graphics driver keeps memory to the end, when most of it is unloaded already and has no name. The sound library
/// forgets some when it refuses a damaged file.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libglapi\nleak:libEGL_mesa\nleak:<unknown module>\nleak:vorbis_info_init\n";
}

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    // Many tests cause errors on purpose; the hooks still get every line.
    engine::Log::SetOutputLevel(engine::LogLevel::Assert);
    return RUN_ALL_TESTS();
}
