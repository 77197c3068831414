#include <gmock/gmock.h>

#include <filesystem>

#include "engine/core/log.h"

// Libraries stay loaded, so that what they keep for themselves is not taken for lost when a process ends.
extern "C" int dlclose(void*) { return 0; }

int main(int argc, char** argv) {
    // Files of the build and of the sources are named from here.
    std::filesystem::current_path(std::filesystem::read_symlink("/proc/self/exe").parent_path());
    testing::InitGoogleMock(&argc, argv);
    // Many tests cause errors on purpose; the hooks still get every line.
    engine::Log::SetOutputLevel(engine::LogLevel::Assert);
    return RUN_ALL_TESTS();
}
