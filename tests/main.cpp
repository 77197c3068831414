#include <gmock/gmock.h>

#include "engine/core/log.h"

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    // Many tests cause errors on purpose; the hooks still get every line.
    engine::Log::SetOutputLevel(engine::LogLevel::Assert);
    return RUN_ALL_TESTS();
}
