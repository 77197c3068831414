/*
 * Runs the file functions against a real temporary folder, including the cases where the disk says
 * no. Reading what isn't there gives an empty answer, while writing what can't be written throws.
 * Other tests cover replacing a file while it is being read, names that would leave their folder,
 * digests, and the persistent and built-in folders.
 */
#include "engine/files/files.h"

#include <sys/stat.h>

#include <system_error>
#include <thread>

#include "tests/support/engine_test.h"

using engine::Files;
using testing::ElementsAre;
using testing::IsEmpty;

class FilesTest : public EngineTest {
public:
    std::string In(const std::string& name) { return folder / name; }
};

TEST_F(FilesTest, WritesReadsAndLists) {
    // The length is given because the text has a zero byte inside, at which it would otherwise
    // end. These 4 bytes and "more" make the size of 8 below.
    const std::string bytes("a\0\xFF\n", 4);
    // Write makes the missing folders on the way.
    Files::Write(In("new/folder/b"), bytes);
    Files::Append(In("new/folder/b"), "more");
    Files::Write(In("new/folder/a"), "");
    EXPECT_EQ(Files::Read(In("new/folder/b")), bytes + "more");
    EXPECT_EQ(Files::Size(In("new/folder/b")), 8);
    // Sorted by name: "b" was written first.
    EXPECT_THAT(Files::List(In("new/folder")), ElementsAre("a", "b"));

    // A folder can't be read as a file and gives the same answer as a missing one.
    EXPECT_EQ(Files::Read(In("new")), std::nullopt);
    EXPECT_EQ(Files::Read(In("none")), std::nullopt);
    EXPECT_EQ(Files::Size(In("none")), -1);
    EXPECT_THAT(Files::List(In("none")), IsEmpty());
    // Removes the folder with all it holds, and tells by its result whether there was anything to
    // remove.
    EXPECT_TRUE(Files::Remove(In("new")));
    EXPECT_FALSE(Files::Exists(In("new")));
    EXPECT_FALSE(Files::Remove(In("new")));
}

TEST_F(FilesTest, WhatCannotBeWrittenThrows) {
    Files::Write(In("file"), "old");
    // A plain file can't have anything below it, so the folder for "x" can't be made.
    EXPECT_THROW(Files::Write(In("file/below"), "x"), std::system_error);
    EXPECT_THROW(Files::Append(folder.Path(), "x"), std::system_error);
    // This device opens like a file but refuses the bytes as if the disk were full, so an error at
    // the write itself has to be reported too.
    EXPECT_THROW(Files::Write("/dev/full", "x"), std::system_error);
    // A folder with something in it can't be replaced by a file. The listing afterwards shows that
    // the failed attempt left no file of its own behind.
    std::filesystem::create_directories(In("taken/x"));
    EXPECT_THROW(Files::Replace(In("taken"), "x"), std::system_error);
    EXPECT_THAT(Files::List(folder.Path()), ElementsAre("file", "taken"));
}

TEST_F(FilesTest, AReplacedFileIsWholeAtAnyMoment) {
    // The two differ in length and letter, so a cut or mixed file equals neither.
    const std::string a(200'000, 'a'), b(100'000, 'b');
    Files::Replace(In("save"), a);
    std::jthread writer([&](std::stop_token stop) {
        while (!stop.stop_requested()) {
            Files::Replace(In("save"), b);
            Files::Replace(In("save"), a);
        }
    });
    for (int i = 0; i < 200; ++i) {
        const auto read = Files::Read(In("save"));
        ASSERT_TRUE(read == a || read == b);
    }
    writer.request_stop();
    // Once the writer is done, no replacement is under way that could show up in the listing.
    writer.join();
    EXPECT_THAT(Files::List(folder.Path()), ElementsAre("save"));
}

TEST_F(FilesTest, MovingNeverOverwrites) {
    Files::Write(In("a"), "a");
    Files::Write(In("b"), "b");
    EXPECT_FALSE(Files::Move(In("a"), In("b")));
    EXPECT_EQ(Files::Read(In("b")), "b");
    // Works because the refused move above left "a" where it was.
    EXPECT_TRUE(Files::Move(In("a"), In("c")));
    EXPECT_EQ(Files::Read(In("c")), "a");
    EXPECT_FALSE(Files::Move(In("a"), In("d")));
}

TEST_F(FilesTest, NamesStayBelowTheirFolder) {
    EXPECT_EQ(Files::Below("/data", "sheets/a.json"), "/data/sheets/a.json");
    // A slash at the end of the folder isn't doubled, and dots inside a name don't count as a way
    // up.
    EXPECT_EQ(Files::Below("/data/", "wait...mp3"), "/data/wait...mp3");
    // Refused are empty and absolute names, ways up, drive letters and zero bytes. Backslashes
    // count as separators, whatever the system. The last one needs its length, or it would end at
    // the zero.
    for (const std::string_view name :
         {std::string_view(""), std::string_view("/etc/passwd"), std::string_view(".."), std::string_view("a/../../b"),
          std::string_view("a\\..\\b"), std::string_view("\\a"), std::string_view("C:a"), std::string_view("a\0b", 3)})
        EXPECT_EQ(Files::Below("/data", name), std::nullopt) << name;
}

TEST_F(FilesTest, DigestsOfTextsAndFilesAgree) {
    EXPECT_EQ(Files::Md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
    const std::string large(300'000, 'x');
    Files::Write(In("large"), large);
    EXPECT_EQ(Files::Md5OfFile(In("large")), Files::Md5(large));
    // A missing file gives an empty digest and doesn't throw.
    EXPECT_EQ(Files::Md5OfFile(In("none")), "");
}

TEST_F(FilesTest, AFolderThatCannotBeWrittenIsLoggedOnce) {
    Files::Write(In("file"), "");
    auto& files = Files::Instance();
    // "file" is a plain file, so the folder can't be made. The path is still returned, and asking
    // again adds no second error.
    files.SetPersistent(In("file/below"));
    EXPECT_EQ(files.Persistent(), In("file/below"));
    files.Persistent();
    EXPECT_EQ(TakeLog(engine::LogLevel::Error).size(), 1u);
}

TEST_F(FilesTest, TheAssetsAreFoundFromTheProgram) {
    EXPECT_TRUE(std::filesystem::is_directory(Files::Instance().BuiltIn()));
    // Compares the folders themselves, so differently spelled paths to the same one are equal.
    EXPECT_TRUE(std::filesystem::equivalent(Files::Instance().BuiltIn(), SOURCE_DIR "/assets"));
}
