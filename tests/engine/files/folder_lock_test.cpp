#include "engine/files/folder_lock.h"

#include <filesystem>
#include <optional>

#include "tests/support/engine_test.h"

using engine::FolderLock;

TEST(FolderLockTest, AFolderIsForOneAtATime) {
    const TemporaryFolder folder, other;
    for (const auto* each : {&folder, &other}) std::filesystem::create_directories(each->Path());
    std::optional<FolderLock> first(folder.Path());
    EXPECT_TRUE(first->IsOurs());
    EXPECT_FALSE(first->WasKnocked());
    {
        const FolderLock second(folder.Path());
        EXPECT_FALSE(second.IsOurs());
        second.Knock();
    }
    EXPECT_TRUE(first->WasKnocked());
    EXPECT_FALSE(first->WasKnocked());
    EXPECT_TRUE(FolderLock(other.Path()).IsOurs());
    first.reset();
    EXPECT_TRUE(FolderLock(folder.Path()).IsOurs());
    EXPECT_TRUE(FolderLock("/nowhere").IsOurs()) << "there is nothing to write over";
}
