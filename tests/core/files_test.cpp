/*
 * Checks how files are written, read, packed and digested, above all what is left on the disk when
 * something goes wrong. Tests that touch the disk work in a TemporaryFolder of their own, so they
 * can count its entries.
 */
#include "game/core/files/files.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <filesystem>
#include <fstream>

#include "game/core/files/archive.h"
#include "game/core/files/compression.h"
#include "game/core/files/digest.h"
#include "game/core/files/folders.h"
#include "tests/full_disk.h"

namespace tavrel {
namespace {

namespace fs = std::filesystem;

TEST(Files, AWriteThatFailsAtAnySizeLeavesTheOldFile) {
    const TemporaryFolder folder;
    const fs::path path = folder.path() / "a.txt";
    const std::string text(40, 'x');
    ASSERT_TRUE(write_file(path, "old"));
    // Lets the disk fill up after each number of bytes from 0 to 39, so that no point of failure
    // within the text is left out.
    for (std::size_t size = 0; size < text.size(); ++size) {
        const auto fail = [&] {
            // Lives only inside the lambda, so the disk is whole again when the results are
            // checked.
            const FullDisk disk(size);
            return write_file(path, text);
        };
        const Result result = fail();
        ASSERT_EQ(result.reason, "write_failed") << size;
        ASSERT_EQ(read_text_file(path), "old");
        // One entry means that the half-written file is gone too.
        ASSERT_EQ(entries_of(folder.path()).size(), 1U);
    }
    EXPECT_FALSE(write_file(folder.path() / "missing" / "b.txt", "x"));
}

TEST(Files, WhatAKilledProgramLeftIsClearedAndWhatALivingOneWritesIsNot) {
    const TemporaryFolder folder;
    const fs::path left = folder.path() / ".tavrel-1-0.part";
    const fs::path written = folder.path() / ".tavrel-1-1.part";
    for (const fs::path& path : {left, written}) {
        std::ofstream(path) << "half";
    }
    const int living = ::open(written.c_str(), O_RDONLY);
    // The lock tells the living from the dead: the next write to the folder removes part files
    // that nobody has locked. flock() belongs to the opened file, so it also holds against this
    // same process.
    ASSERT_EQ(::flock(living, LOCK_EX), 0);
    ASSERT_TRUE(write_file(folder.path() / "a.txt", "new"));
    EXPECT_FALSE(fs::exists(left));
    EXPECT_TRUE(fs::exists(written));
    ::close(living);
}

/// As /dev/null, which root could replace.
TEST(Files, APipeIsWrittenToAndStays) {
    const TemporaryFolder folder;
    const fs::path pipe = folder.path() / "pipe", link = folder.path() / "link";
    ASSERT_EQ(::mkfifo(pipe.c_str(), 0600), 0);
    fs::create_symlink(pipe, link);
    // The reader has to be there first, as opening a pipe for writing waits for one. O_NONBLOCK
    // keeps this open() from waiting in turn for a writer.
    const int reader = ::open(pipe.c_str(), O_RDONLY | O_NONBLOCK);
    EXPECT_TRUE(write_file(pipe, "a") && write_file(link, "b"));
    std::array<char, 4> heard{};
    // One byte came directly and one through the link.
    EXPECT_EQ(::read(reader, heard.data(), heard.size()), 2);
    EXPECT_TRUE(fs::is_fifo(pipe) && fs::is_symlink(link));
    ::close(reader);
}

TEST(Files, ReadsNothingFromFoldersAndLargeFiles) {
    const TemporaryFolder folder;
    ASSERT_TRUE(write_file(folder.path() / "a", "12345"));
    EXPECT_FALSE(read_file(folder.path()));
    // The limit itself is still allowed: five bytes are refused at 4 and read at 5.
    EXPECT_FALSE(read_file(folder.path() / "a", 4));
    EXPECT_TRUE(read_file(folder.path() / "a", 5));
}

TEST(Compression, GivesBackTheBytesAndRefusesBrokenFrames) {
    Bytes bytes(3'000'000);
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        // Runs of a thousand equal bytes; the value wraps around after 255.
        bytes[i] = static_cast<std::uint8_t>(i / 1000);
    }
    Bytes frame = compress(bytes);
    EXPECT_EQ(decompress(frame), bytes);
    EXPECT_EQ(decompress(compress({})), Bytes{});
    // One byte less than the content needs is refused, and so is half a frame below.
    EXPECT_FALSE(decompress(frame, bytes.size() - 1));
    frame.resize(frame.size() / 2);
    EXPECT_FALSE(decompress(frame));
    EXPECT_FALSE(decompress(bytes_of("no frame")));
}

TEST(Archive, KeepsFilesAndLeavesNothingBehindWhenGivenUp) {
    const TemporaryFolder folder;
    const fs::path path = folder.path() / "a.zip";
    {
        // Destroyed without finish(), which must remove whatever it has written.
        ArchiveWriter given_up(path);
        given_up.add("a", Bytes{1});
    }
    EXPECT_TRUE(entries_of(folder.path()).empty());
    ArchiveWriter writer(path);
    ASSERT_TRUE(writer.add("folder/one.txt", Bytes{1, 2, 3}));
    ASSERT_TRUE(writer.finish());
    const auto reader = ArchiveReader::open(path);
    ASSERT_TRUE(reader);
    ASSERT_EQ(reader->entries().size(), 1U);
    EXPECT_EQ(reader->read("folder/one.txt"), (Bytes{1, 2, 3}));
    EXPECT_FALSE(reader->read("folder/one.txt", 2));
    EXPECT_FALSE(reader->read("two.txt"));
    // A folder that does not exist shows at the latest in finish().
    EXPECT_FALSE(ArchiveWriter(folder.path() / "missing" / "b.zip").finish());
}

TEST(Archive, TellsNamesThatLeaveTheirFolder) {
    // An empty name, an absolute one, two that climb out, a backslash and a drive. The fourth
    // enters a folder first and then climbs two.
    for (const char* name : {"", "/a", "../a", "a/../../b", "a\\b", "C:a"}) {
        EXPECT_FALSE(is_inner_path(name)) << name;
    }
    // Two dots within a name are no step upwards.
    EXPECT_TRUE(is_inner_path("a/b..c/d.txt"));
}

TEST(Digest, MatchesPublishedValues) {
    EXPECT_EQ(sha1_of(bytes_of("abc")), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(sha256_of({}), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
    // How the bytes are divided among the calls must not change the digest.
    Sha1 pieces;
    pieces.add(bytes_of("a"));
    pieces.add(bytes_of("bc"));
    EXPECT_EQ(pieces.finish(), sha1_of(bytes_of("abc")));
}

} // namespace
} // namespace tavrel
