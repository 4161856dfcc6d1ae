/*
 * Puts RomCache through its life in temporary folders, and partly in memory: the manifest alone
 * decides the state, byte runs move out of a section's JSON into a blob, and clearing or removing
 * takes only what belongs to the cache. prepare() makes the folders and leaves the cache
 * INCOMPLETE; a manifest with a true "complete" makes it USABLE. The later tests break that course
 * on purpose, with links, a held lock, damaged files and a read-only folder, and look at what is
 * left.
 */
#include "game/import/cache/rom_cache.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "game/core/files/files.h"
#include "game/core/files/folder_lock.h"
#include "game/import/cache/imported_dumps.h"

namespace tavrel {
namespace {

namespace fs = std::filesystem;

// Manifest of a finished import. The current FORMAT_VERSION keeps it from counting as STALE, and
// "complete" from counting as INCOMPLETE. A test that needs a digest copies it and adds "sha1".
const Record USABLE{
    {"format_version", RomCache::FORMAT_VERSION}, {"game_id", "belvan"}, {"complete", true}};

TEST(RomCache, KnowsItsStateByTheManifestAlone) {
    const TemporaryFolder folder;
    const RomCache cache(folder.path());
    struct Case {
        const char* what;
        std::optional<std::string> manifest; // none: no file
        CacheState state;
    };
    // Left without its closing brace so that a case can finish it. ".0" after the number makes the
    // version a floating-point one, which still has to count as the same version.
    const std::string ours = R"({"format_version": )" + std::to_string(RomCache::FORMAT_VERSION);
    // The case without a file has to come first: nothing deletes the manifest between cases, each
    // one only writes over the one before.
    const Case cases[] = {
        {"nothing there", {}, CacheState::MISSING},
        {"an empty file", "", CacheState::MISSING},
        {"a list", "[1]", CacheState::MISSING},
        {"cut off", "{\"format_version\": 202,", CacheState::MISSING},
        {"an older program's", R"({"format_version": 201, "complete": true})", CacheState::STALE},
        {"no version", R"({"complete": true})", CacheState::STALE},
        {"not finished", ours + "}", CacheState::INCOMPLETE},
        {"whole", ours + R"(.0, "complete": true})", CacheState::USABLE},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        if (c.manifest) {
            ASSERT_TRUE(write_file(folder.path() / "manifest.json", *c.manifest));
        }
        // The same object is asked after every change, so state() has to follow the file and not
        // an earlier answer.
        EXPECT_EQ(cache.state(), c.state);
    }
}

TEST(RomCache, MovesByteRunsIntoTheSideFile) {
    const TemporaryFolder folder;
    RomCache on_disk(folder.path());
    RomCache in_memory = RomCache::in_memory();
    for (RomCache* cache : {&on_disk, &in_memory}) {
        SectionBytes bytes;
        Record row{{"name", "first"}};
        // The row gets its "payload" of offset 0 and length 3 here, before the section is built
        // from it.
        bytes.put(row, Bytes{7, 8, 9});
        // A list under "bytes" is moved at any depth shown here: its five numbers go behind the
        // three bytes already put, hence payload {3, 5}. Numbers keep their low eight bits, so 256
        // becomes 0, -1 becomes 255 and 3.0 becomes 3. A "bytes" that is a plain number, like 96,
        // stays where it is.
        const Value section =
            List{row, Record{{"deep", Record{{"bytes", List{256, -1, 3.0, 4, 5}}, {"n", 2}}}},
                 Record{{"bytes", 96}}};
        ASSERT_TRUE(cache->write_section(RomCache::WORLD_AUDIO, section, bytes));

        const Value expected = List{Record{{"name", "first"}, {"payload", List{0, 3}}},
                                    Record{{"deep", Record{{"payload", List{3, 5}}, {"n", 2}}}},
                                    Record{{"bytes", 96}}};
        EXPECT_EQ(cache->read_json(RomCache::WORLD_AUDIO), expected);
        EXPECT_EQ(cache->read_blob(RomCache::WORLD_AUDIO), (Bytes{7, 8, 9, 0, 255, 3, 4, 5}));
    }
    EXPECT_TRUE(fs::exists(folder.path() / "world_audio.bin"));
}

TEST(RomCache, KeepsThePlaceOfAKeyThatIsWrittenAgain) {
    RomCache cache = RomCache::in_memory();
    PayloadMap scripts;
    scripts.set("3:4000", {1, 2});
    scripts.set("3:5000", {3});
    // The second value replaces the first but keeps its place ahead of 3:5000. The blob holds 4,
    // 5, 6 and then 3, so the offsets are 0 and 3, and the replaced bytes 1, 2 take up no room.
    scripts.set("3:4000", {4, 5, 6});
    ASSERT_TRUE(cache.write_payload_map(RomCache::WORLD_SCRIPTS, scripts));
    EXPECT_EQ(cache.read_json(RomCache::WORLD_SCRIPTS),
              (Value(Record{{"3:4000", Record{{"payload", List{0, 3}}}},
                            {"3:5000", Record{{"payload", List{3, 1}}}}})));
    EXPECT_EQ(cache.read_blob(RomCache::WORLD_SCRIPTS), (Bytes{4, 5, 6, 3}));
}

TEST(RomCache, ReportsWhatItCannotWrite) {
    const TemporaryFolder folder;
    // The folder does not exist until prepare(). A write before that has to return false instead
    // of making the folder itself.
    RomCache cache(folder.path() / "not made");
    EXPECT_FALSE(cache.write_json(RomCache::SPECIES, List{}));
    EXPECT_FALSE(cache.write_indices(RomCache::tile("font"), Bytes{1}));
    ASSERT_TRUE(cache.prepare());
    EXPECT_TRUE(cache.write_indices(RomCache::tile("font"), Bytes{1, 2}));
    EXPECT_EQ(cache.read_indices("tiles/font.idx"), (Bytes{1, 2}));
    // This file lies in the cache's own folder, which is where "../outside" leads from "tiles/".
    // Since it does exist, the empty answer below shows that the name was refused and not that the
    // file was missing.
    ASSERT_TRUE(cache.write_indices("outside.idx", Bytes{1}));
    EXPECT_TRUE(cache.read_indices(RomCache::tile("../outside")).empty());
}

TEST(RomCache, ClearsItselfAndNothingElse) {
    const TemporaryFolder folder;
    const fs::path kept = folder.path() / "kept";
    ASSERT_TRUE(make_folder(kept));
    ASSERT_TRUE(write_file(kept / "file", std::string_view("mine")));

    RomCache cache(folder.path() / "cache");
    EXPECT_TRUE(cache.clear()) << "nothing to clear";
    ASSERT_TRUE(cache.prepare());
    ASSERT_TRUE(cache.write_json(RomCache::MANIFEST, USABLE));
    // A link inside the cache to a folder outside it. If remove() followed links, kept/file would
    // be lost. The folder "pics" has to exist by now, which prepare() sees to.
    fs::create_directory_symlink(kept, cache.directory() / "pics" / "link");
    // The manifest becomes a link too, with the real file in "kept". Only the link may go, so
    // "kept" still reads as a usable cache afterwards.
    fs::rename(cache.directory() / RomCache::MANIFEST, kept / RomCache::MANIFEST);
    fs::create_symlink(kept / RomCache::MANIFEST, cache.directory() / RomCache::MANIFEST);
    EXPECT_TRUE(cache.remove());
    EXPECT_FALSE(fs::exists(cache.directory()));
    EXPECT_TRUE(fs::exists(kept / "file"));
    EXPECT_TRUE(RomCache(kept).is_usable());

    // Here the cache's folder itself is a link. clear() takes away the link and leaves the folder
    // behind it alone.
    const fs::path link = folder.path() / "link";
    fs::create_directory_symlink(kept, link);
    EXPECT_TRUE(RomCache(link).clear());
    // symlink_status looks at the link itself; plain exists() would follow it and say nothing of a
    // link whose target is gone.
    EXPECT_FALSE(fs::exists(fs::symlink_status(link)));
    EXPECT_TRUE(fs::exists(kept / "file"));

    // An empty path has to be refused, unlike the missing folder above, for which there is simply
    // nothing to clear.
    EXPECT_FALSE(RomCache(fs::path()).clear());
}

TEST(RomCache, StaysWhileAnyProgramImports) {
    const TemporaryFolder folder;
    RomCache cache(folder.path() / "cache");
    ASSERT_TRUE(cache.prepare());
    EXPECT_EQ(cache.state(), CacheState::INCOMPLETE) << "should the import never end";
    {
        // The lock is taken on the folder around the cache, not on the cache. It holds until the
        // end of this block, and remove() has to respect it even though the same process owns it;
        // once it is released the same call succeeds.
        const FolderLock importing(folder.path());
        EXPECT_EQ(cache.remove().reason, "import_running");
        EXPECT_TRUE(fs::exists(cache.directory()));
    }
    EXPECT_TRUE(cache.remove());
    EXPECT_FALSE(fs::exists(cache.directory()));
}

TEST(RomCache, KnowsTheFilesThatItsManifestPromises) {
    const TemporaryFolder folder;
    RomCache cache(folder.path() / "cache");
    // Starts from an empty cache each time, so the damage done by one check does not reach the
    // next. The manifest goes last, after the files that check() is to look for; USABLE itself
    // lists none of them.
    const auto write = [&] {
        cache.clear();
        EXPECT_TRUE(cache.prepare());
        EXPECT_TRUE(cache.write_json(RomCache::SPECIES, List{1, 2}));
        EXPECT_TRUE(cache.write_indices(RomCache::tile("font"), Bytes{1, 2}));
        EXPECT_TRUE(cache.write_json(RomCache::MANIFEST, USABLE));
    };
    write();
    EXPECT_TRUE(cache.check(cache.read_manifest()));
    fs::remove(cache.directory() / "tiles/font.idx");
    EXPECT_THAT(cache.check(cache.read_manifest()).detail, testing::HasSubstr("font.idx"));
    write();
    // The file is still there, only cut to one byte, so finding it by name is not enough for
    // check().
    fs::resize_file(cache.directory() / RomCache::SPECIES, 1);
    EXPECT_FALSE(cache.check(cache.read_manifest()));
}

TEST(RomCache, AnImportThatDoesNotEndChangesNothingOfWhatIsPlayed) {
    const TemporaryFolder home;
    const Folders folders = home.folders();
    const std::string former(40, 'a'), next(40, 'b');
    EditionFacts facts;
    // The edition's own digest is "next", yet the former import has to be played until the next
    // one has been finished once.
    facts.add("belvan", {{"sha1", next}});
    // Renews the facts from the folders at every call, so each answer reflects what lies on disk
    // at that moment.
    const auto played = [&] {
        renew_facts(facts, folders);
        return facts.played_sha1("belvan");
    };
    // The digests differ in their first eight digits, which name the folder, so the two imports
    // never share one.
    const auto cache_of = [&](const std::string& sha1) {
        return RomCache(RomCache::directory_for(folders, "belvan", sha1));
    };
    // Ends an import: the manifest with its own digest is what makes that folder count as
    // finished.
    const auto finish = [&](const std::string& sha1) {
        Record manifest = USABLE;
        manifest["sha1"] = sha1;
        EXPECT_TRUE(cache_of(sha1).write_json(RomCache::MANIFEST, manifest));
    };
    ASSERT_TRUE(cache_of(former).prepare());
    finish(former);
    RomCache cache = cache_of(next);
    ASSERT_TRUE(cache.prepare());
    EXPECT_EQ(played(), former);

    finish(next);
    ASSERT_TRUE(cache.write_json(RomCache::SPECIES, List{1}));
    EXPECT_EQ(played(), next);
    // clear_one() takes the cache apart step by step and turns false when there is nothing more to
    // do. An import may be broken off after any step, so the answer is checked after each.
    while (cache.clear_one()) { // it is imported again
        EXPECT_EQ(played(), next);
    }
    EXPECT_FALSE(cache.read_json(RomCache::SPECIES));
    ASSERT_TRUE(cache.clear() && cache.prepare());
    EXPECT_EQ(cache.state(), CacheState::INCOMPLETE);
    // With the facts empty, the answer has to come from the folders. "next" is INCOMPLETE again,
    // as it was when "former" was still played, but this time it had been whole before, and so it
    // stays the one played until it is removed.
    facts = EditionFacts(); // whose file is gone since
    EXPECT_EQ(played(), next);
    EXPECT_TRUE(cache.remove());
    EXPECT_EQ(played(), former);
}

TEST(RomCache, StaysWholeWhenItsManifestCannotGo) {
    const TemporaryFolder folder;
    RomCache cache(folder.path());
    ASSERT_TRUE(cache.prepare());
    ASSERT_TRUE(cache.write_json(RomCache::MANIFEST, USABLE));
    ASSERT_TRUE(cache.write_json(RomCache::SPECIES, List{1}));
    // Nothing is closed to the administrator, so somebody else has to try.
    constexpr uid_t NOBODY = 65534;
    const uid_t user = ::geteuid();
    // Runs the work while nothing can be added to or deleted from the folder. Root ignores such
    // permissions, so it steps down to NOBODY first; it has to be itself again before the
    // permissions are restored, as NOBODY may not change them.
    const auto try_read_only = [&](const std::function<Result()>& work) {
        fs::permissions(folder.path(), fs::perms{0555});
        EXPECT_TRUE(user != 0 || ::seteuid(NOBODY) == 0);
        const Result done = work();
        EXPECT_EQ(::seteuid(user), 0);
        fs::permissions(folder.path(), fs::perms::owner_all);
        return done;
    };
    // If the manifest cannot go, clear() has to fail and leave the cache usable. Sections deleted
    // under a manifest that stays would leave it promising files that are gone.
    EXPECT_FALSE(try_read_only([&] { return cache.clear(); }));
    EXPECT_TRUE(cache.is_usable());
    EXPECT_TRUE(cache.read_json(RomCache::SPECIES));
    ASSERT_TRUE(cache.clear()) << "and the next import never ends";
    // No manifest is left to fail on now, but remove() still has to report that it could not
    // finish.
    EXPECT_FALSE(try_read_only([&] { return cache.remove(); }));
}

TEST(RomCache, NamesAFolderByEditionAndDigest) {
    const Folders folders("/user");
    // Eight digits of the digest go into the name; a shorter digest is used as it is, without
    // padding.
    EXPECT_EQ(RomCache::directory_for(folders, "belvan", "0123456789abcdef"),
              fs::path("/user/rom_cache/belvan_01234567"));
    EXPECT_EQ(RomCache::directory_for(folders, "belvan", "0123"),
              fs::path("/user/rom_cache/belvan_0123"));
}

} // namespace
} // namespace tavrel
