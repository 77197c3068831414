/*
 * Checks that a folder has one owner at a time and that a second comer can knock. A knock ends
 * either with the owner's answer, and the folder stays taken, or with the owner's end, and the
 * folder changes hands.
 */
#include "engine/files/folder_lock.h"

#include <filesystem>
#include <future>
#include <optional>
#include <thread>

#include "tests/support/engine_test.h"

using engine::FolderLock;

TEST(FolderLockTest, AFolderIsForOneAtATime) {
    const TemporaryFolder folder, other;
    // The folders have to exist: a lock on a missing one counts as ours, as the last check shows.
    for (const auto* each : {&folder, &other}) std::filesystem::create_directories(each->Path());
    std::optional<FolderLock> first(folder.Path());
    EXPECT_TRUE(first->IsOurs());
    EXPECT_FALSE(first->WasKnocked());
    {
        FolderLock second(folder.Path());
        EXPECT_FALSE(second.IsOurs());
        // Knock waits for the owner, so it runs on another thread while this one looks for it.
        auto knock = std::async(std::launch::async, [&] { return second.Knock(); });
        while (!first->WasKnocked()) std::this_thread::yield();
        EXPECT_FALSE(knock.get());
    }
    EXPECT_FALSE(first->WasKnocked());
    EXPECT_TRUE(FolderLock(other.Path()).IsOurs());
    first.reset();
    EXPECT_TRUE(FolderLock(folder.Path()).IsOurs());
    EXPECT_TRUE(FolderLock("/nowhere").IsOurs()) << "there is nothing to write over";
}

TEST(FolderLockTest, WhoIsBeingEndedIsWaitedFor) {
    const TemporaryFolder folder;
    std::filesystem::create_directories(folder.Path());
    std::optional<FolderLock> first(folder.Path());
    FolderLock second(folder.Path());
    auto knock = std::async(std::launch::async, [&] { return second.Knock(); });
    // Gives Knock time to be waiting when the owner goes. The owner never looks for the knock
    // here, so only its end can bring the true result.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    first.reset();
    EXPECT_TRUE(knock.get());
    EXPECT_TRUE(second.IsOurs());
    EXPECT_FALSE(second.WasKnocked());
}
