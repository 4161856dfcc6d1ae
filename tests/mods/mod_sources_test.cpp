/*
 * Checks how mods get onto the disk and off it, and how feeds of mods are read and listed. The
 * installer cases write a zip with pack(), hand it to the installer and read the mods folder back,
 * so that a refusal is judged by its reason and by what still lies there. The source cases give
 * feed text straight to the index, whose clock moves only when a test advances it, and the last
 * one merges feeds with installed mods into one list. Within a case the steps build on each other,
 * since folders and switches carry over.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <random>

#include "game/core/files/archive.h"
#include "game/mods/packages/mod_catalogue.h"
#include "game/mods/packages/mod_folders.h"
#include "game/mods/packages/mod_installer.h"
#include "game/mods/packages/mod_options.h"
#include "mod_folder.h"

namespace tavrel {
namespace {

// The id has to stay "lamp", the folder that installed() reads, and the text "1.0.0" has to stay
// in it, as pack_version() looks for it to put another version there.
constexpr const char* MANIFEST =
    R"({"id": "lamp", "version": "1.0.0", "api_version": 60, "entry": "main.lua"})";

struct ModInstaller : testing::Test {
    ModFolder folder;
    const Folders folders = folder.home.folders();
    Gen2ModState state{folders};
    VellModOptions options{folders};
    Gen2ModInstaller installer{folders, state, options};
    const std::filesystem::path zip = folder.home.path() / "a.zip";

    // Writes over the same zip each time. A failed ASSERT leaves only this helper, so the case
    // runs on with whatever zip there is, though it is marked as failed.
    void pack(std::initializer_list<std::pair<std::string, std::string>> files) const {
        ArchiveWriter writer(zip);
        for (const auto& [name, text] : files) {
            ASSERT_TRUE(writer.add(name, Bytes(text.begin(), text.end())));
        }
        ASSERT_TRUE(writer.finish());
    }
    // Empty when the file is missing, which the cases use to show that something is gone.
    std::optional<std::string> installed(const std::string& file) const {
        return read_text_file(folder.mods / "lamp" / file);
    }
};

TEST_F(ModInstaller, PutsAModInItsPlace) {
    pack({{"any-name/mod.json", MANIFEST},
          {"any-name/main.lua", "1"},
          {"any-name/parts/oil.lua", "2"},
          {"__MACOSX/any-name/main.lua", "x"},
          {"readme.txt", "x"}});
    const auto first = installer.install_zip(zip);
    ASSERT_TRUE(first) << first.reason;
    EXPECT_EQ(first.files, 3);
    EXPECT_EQ(installed("parts/oil.lua"), "2");
    EXPECT_EQ(installer.install_zip(zip).reason, "already_installed");

    // Here the manifest lies at the top of the zip, without a folder around it. Replacing does not
    // merge: oil.lua of the first zip has to be gone afterwards.
    pack({{"mod.json", MANIFEST}, {"main.lua", "3"}});
    EXPECT_TRUE(installer.install_zip(zip, true).replaced);
    EXPECT_EQ(installed("main.lua"), "3");
    EXPECT_FALSE(installed("parts/oil.lua"));
    EXPECT_EQ(entries_of(folder.mods).size(), 1u);
}

TEST_F(ModInstaller, RefusesAndLeavesWhatWasThere) {
    pack({{"mod.json", MANIFEST}, {"main.lua", "old"}});
    ASSERT_TRUE(installer.install_zip(zip));
    struct Case {
        std::initializer_list<std::pair<std::string, std::string>> files;
        const char *reason, *detail;
    };
    // In the second case the manifest lies two folders deep, where it is not found, and detail
    // names the readme.json instead. The last two are refused for a path: one climbs out with
    // "..", the other holds a backslash, which Windows reads as a separator.
    for (const Case& c : std::initializer_list<Case>{
             {{{"a/mod.json", MANIFEST}, {"b/mod.json", MANIFEST}},
              "archive_holds_more_than_one_folder",
              "a, b"},
             {{{"a/b/mod.json", MANIFEST}, {"readme.json", "{}"}},
              "archive_has_no_manifest",
              "readme.json"},
             {{{"mod.json", "[]"}}, "invalid_manifest", "mod.json"},
             {{{"mod.json", MANIFEST}, {"../evil.lua", "x"}},
              "unsafe_archive_entry",
              "../evil.lua"},
             {{{"a/mod.json", MANIFEST}, {"a/x\\y", "x"}}, "unsafe_archive_entry", "a/x\\y"},
         }) {
        pack(c.files);
        // Replacing is allowed here, so the refusal has to come from the archive and not from the
        // copy that is already there.
        const auto refused = installer.install_zip(zip, true);
        EXPECT_EQ(refused.reason, c.reason);
        EXPECT_EQ(refused.detail, c.detail);
        EXPECT_EQ(installed("main.lua"), "old");
    }
    pack({{"mod.json", MANIFEST}});
    EXPECT_EQ(installer.install_zip(zip, true, "oil").detail, "lamp, expected oil");
    folder.write("../b.zip", "PNG");
    EXPECT_EQ(installer.install_zip(folder.home.path() / "b.zip").reason, "not_a_zip");
    EXPECT_EQ(entries_of(folder.mods).size(), 1u);
}

TEST_F(ModInstaller, TakesOutNothingButTheMod) {
    folder.write("broken folder/x.txt", "");
    folder.write("../saves/save.json", "{}");
    // Uninstalling has to remove the link itself and not follow it, or the save behind it would be
    // lost.
    std::filesystem::create_directory_symlink(folder.home.path() / "saves", folder.mods / "link");
    for (const char* const id : {"", ".", "..", "../saves", "a/b"}) {
        EXPECT_EQ(installer.uninstall(id).reason, "invalid_id") << id;
    }
    // Switched off first, so that the later check can show that removal forgets the switch; a mod
    // without one counts as enabled.
    state.set_enabled("link", false);
    EXPECT_TRUE(installer.uninstall("link").removed);
    EXPECT_TRUE(state.is_enabled("link"));
    EXPECT_TRUE(installer.uninstall("broken folder").removed);
    EXPECT_FALSE(installer.uninstall("broken folder").removed);
    EXPECT_TRUE(read_text_file(folder.home.path() / "saves/save.json"));
}

TEST_F(ModInstaller, LeavesAnotherModInAFolderOfItsName) {
    folder.add("oil", "");
    std::filesystem::rename(folder.mods / "oil", folder.mods / "lamp");
    // The folder is called lamp but its manifest says oil, so no mod lamp is found to remove.
    EXPECT_FALSE(installer.uninstall("lamp").removed);
    pack({{"mod.json", MANIFEST}, {"main.lua", "1"}});
    EXPECT_FALSE(installer.install_zip(zip).replaced);
    EXPECT_TRUE(installer.install_zip(zip, true).replaced);
    // The new lamp went into another folder, and oil kept the one with lamp's name.
    EXPECT_EQ(VellModManifest::read(folder.mods / "lamp").manifest->id, "oil");
    EXPECT_TRUE(installer.uninstall("lamp").removed);
    EXPECT_EQ(entries_of(folder.mods).size(), 1u);
}

TEST_F(ModInstaller, TakesOneOfTwoCopies) {
    for (const char* const copy : {"Copy of lamp", "lamp-main"}) {
        folder.add("lamp", "");
        std::filesystem::rename(folder.mods / "lamp", folder.mods / copy);
    }
    folder.add("lamp", "");
    state.set_enabled("lamp", false);
    pack({{"mod.json", MANIFEST}, {"main.lua", "new"}});
    EXPECT_TRUE(installer.install_zip(zip, true).replaced);
    EXPECT_EQ(installed("main.lua"), "new");
    // "Copy of lamp" sorts before "lamp" and now has a name that sorts behind it; "lamp-main"
    // already did and kept its own. The second argument picks one copy by its folder.
    EXPECT_TRUE(installer.uninstall("lamp", "lamp (Copy of lamp)").removed) << "it lies behind now";
    EXPECT_TRUE(installer.uninstall("lamp", "lamp-main").removed) << "it was left alone";
    EXPECT_TRUE(VellModManifest::read(folder.mods / "lamp"));
    // The switch belongs to the id and not to a folder, so it goes only with the last copy.
    EXPECT_FALSE(state.is_enabled("lamp")) << "or it would run now";
    EXPECT_TRUE(installer.uninstall("lamp", "lamp").removed);
    EXPECT_TRUE(state.is_enabled("lamp"));
}

TEST_F(ModInstaller, KeepsTheCopyOfAModThatWasUnpackedByHand) {
    for (const char* const name : {"backup lamp", "lamp-main"}) {
        folder.add("lamp", name);
        std::filesystem::rename(folder.mods / "lamp", folder.mods / name);
    }
    pack({{"mod.json", MANIFEST}, {"main.lua", "new"}});
    EXPECT_TRUE(installer.install_zip(zip, true).replaced);
    EXPECT_EQ(entries_of(folder.mods),
              (std::vector{folder.mods / "lamp", folder.mods / "lamp (backup lamp)",
                           folder.mods / "lamp-main"}));
}

/// A process replaces a mod without a pause until it is killed.
TEST_F(ModInstaller, AKillLeavesAWholeMod) {
    // The version stands in the manifest and in both scripts, so a folder mixed from two versions
    // shows as a difference between them.
    const auto pack_version = [&](const std::string& version) {
        std::string manifest = MANIFEST;
        manifest.replace(manifest.find("1.0.0"), 5, version);
        pack({{"mod.json", manifest}, {"a.lua", version}, {"b.lua", version}});
    };
    pack_version("1.0.0");
    ASSERT_TRUE(installer.install_zip(zip));
    // The seed gives the same pauses on each run, from 500 to 40499 microseconds, though where a
    // kill hits still depends on the machine.
    std::mt19937 moments(7);
    for (int kill = 0; kill < 12; ++kill) {
        const pid_t child = ::fork();
        ASSERT_GE(child, 0);
        if (child == 0) {
            // The child has to stay in this loop until it is killed, or it would return into the
            // test runner and go on as a second one.
            for (int version = 1;; ++version) {
                pack_version(std::to_string(version % 10) + ".0.0");
                installer.install_zip(zip, true);
            }
        }
        ::usleep(500 + moments() % 40000);
        ::kill(child, SIGKILL);
        ::waitpid(child, nullptr, 0);
        // The child has ended and been waited for, so it no longer writes here. A zip it left half
        // written does not matter, as the next child packs a new one first.
        ModFolders::put_right(folder.mods);
        ASSERT_EQ(entries_of(folder.mods).size(), 1u);
        const auto mod = VellModManifest::read(folder.mods / "lamp");
        ASSERT_TRUE(mod);
        EXPECT_EQ(installed("a.lua"), mod.manifest->version);
        EXPECT_EQ(installed("b.lua"), mod.manifest->version);
    }

    // Between the two moves, which no kill may have hit.
    make_folder(folder.mods / ".on-the-way" / "old");
    // The state in between: the old lamp is moved out and the new one not yet in. put_right() has
    // to bring the old one back and take the working folder away.
    std::filesystem::rename(folder.mods / "lamp", folder.mods / ".on-the-way" / "old" / "lamp");
    ModFolders::put_right(folder.mods);
    EXPECT_TRUE(installed("a.lua"));
    EXPECT_EQ(entries_of(folder.mods).size(), 1u);
}

TEST_F(ModInstaller, AModThatStaysKeepsItsSwitchAndOptions) {
    folder.add("lamp", "");
    state.set_enabled("lamp", false);
    options.store("lamp", "light", 3);
    {
        // Holds the lock for this block alone; after it the installer can work again.
        const FolderLock other_window(folder.mods);
        EXPECT_FALSE(installer.uninstall("lamp"));
    }
    EXPECT_FALSE(state.is_enabled("lamp"));
    EXPECT_EQ(options.value("lamp", "light"), 3);

    std::filesystem::rename(folder.mods / "lamp", folder.mods / "Lamp-main"); // unpacked by hand
    pack({{"mod.json", MANIFEST}, {"main.lua", "3"}});
    EXPECT_EQ(installer.install_zip(zip).reason, "already_installed");
    EXPECT_TRUE(installer.install_zip(zip, true).replaced);
    EXPECT_EQ(entries_of(folder.mods).size(), 1u);
    EXPECT_TRUE(installer.uninstall("lamp").removed);
    EXPECT_TRUE(state.is_enabled("lamp"));
}

struct ModSources : testing::Test {
    ModFolder folder;
    FixedClock clock{1000};
    VellModIndex index{folder.home.folders(), clock, {"https://own.example/index.json", "Own"}};
};

TEST_F(ModSources, AreFoundByWhatTheUserTypes) {
    struct Case {
        const char *typed, *feed, *label;
    };
    for (const Case& c : std::initializer_list<Case>{
             {" ada/lamps ", "https://ada.github.io/lamps/index.json", "ada/lamps"},
             {"https://github.com/ada/lamps.git/", "https://ada.github.io/lamps/index.json",
              "ada/lamps"},
             {"https://x.example/mods", "https://x.example/mods/index.json", "x.example/mods"},
             {"https://x.example/all.json", "https://x.example/all.json", "x.example/all.json"},
         }) {
        // Blanks around, ".git" and a closing slash are taken off, owner/name becomes a GitHub
        // Pages address, and an address without .json gets /index.json.
        const auto resolved = VellModIndex::resolve_source(c.typed);
        EXPECT_EQ(resolved.source, (VellModIndex::Source{c.feed, c.label})) << resolved.reason;
    }
    EXPECT_EQ(VellModIndex::resolve_source("  ").reason, "empty_index_url");
    EXPECT_EQ(VellModIndex::resolve_source("http://x.example/").reason, "index_url_not_https");

    EXPECT_TRUE(index.follow("ada/lamps").added);
    EXPECT_FALSE(index.follow("ada/lamps").added);
    EXPECT_FALSE(index.follow("https://own.example/").added);
    EXPECT_EQ(index.followed().size(), 2u);
    index.unfollow("https://own.example/index.json");
    index.unfollow("https://ada.github.io/lamps/index.json");
    EXPECT_EQ(index.followed().size(), 1u);
}

TEST_F(ModSources, KeepTheLastGoodCopy) {
    const std::string feed = "https://own.example/index.json";
    // Only the first row is kept, without its plain http icon. The others repeat its id, offer a
    // plain http download, have a capital in the id, or are no record at all.
    const auto good = index.receive_feed(feed, R"({"schema_version": "1", "name": "Own", "mods": [
        {"id": "lamp", "version": "1.10.0", "download": "https://x/a.zip", "icon": "http://x/i.png"},
        {"id": "lamp", "download": "https://x/b.zip"}, {"id": "oil", "download": "http://x/c.zip"},
        {"id": "Oil", "download": "https://x/c.zip"}, 5]})");
    ASSERT_EQ(good.entries.size(), 1u);
    EXPECT_EQ(good.entries[0].icon, "");
    // Versions compare number by number: 10 is above 2, though as text "1.10.0" would sort before
    // "1.2.0".
    EXPECT_EQ(VellModIndex::update_count(good.entries, {{"lamp", "1.2.0"}}), 1);

    // 7200 seconds are the 2 hours in age_text(). A feed that cannot be used leaves the last good
    // entries standing, marked as stale.
    clock.advance(7200);
    const auto stale = index.receive_feed(feed, R"({"schema_version": 2})");
    EXPECT_TRUE(stale.stale);
    EXPECT_EQ(stale.problem, "That index uses format 2; this build reads 1.");
    EXPECT_EQ(VellModIndex::age_text(stale.age), "2 hours");
    EXPECT_EQ(stale.entries.size(), 1u);
    const auto none = index.receive_feed("https://y/index.json", "", "No answer.");
    EXPECT_EQ(none.reason, "index_request_failed");
    EXPECT_EQ(none.detail, "No answer.");
}

TEST_F(ModSources, StandInOneListWithWhatIsInstalled) {
    const auto mod = [](const char* id, const char* version) {
        return std::make_shared<const VellModManifest>(
            VellModManifest{.id = id, .name = id, .version = version});
    };
    const auto offer = [](const char* id, const char* version) {
        return ModListing{.id = id, .name = id, .version = version};
    };
    // Manifests are given for lamp and own only, while the list of ids also names bad and broken;
    // these two get replace. Lamp is offered by both sources and listed under the first, although
    // the second has 3.0.0.
    const auto groups = Gen2ModCatalogue::groups(
        {mod("lamp", "1.0.0"), mod("own", "1.0.0")}, {{"a", "A"}, {"b", "B"}},
        {{"a",
          {offer("Öl", "1.0.0"), offer("ähre", "1.0.0"), offer("lamp 10", "1.0.0"),
           offer("lamp 9", "1.0.0"), offer("lamp", "2.0.0")}},
         {"b", {offer("lamp", "3.0.0"), offer("bad", "1.0.0")}}},
        {"lamp", "own", "bad", "broken"}, Gen2ModState(folder.home.folders()));
    std::string lines;
    for (const auto& group : groups) {
        lines += group.source.label + ":";
        for (const auto& row : group.rows) {
            // Indexed by the number of the action, so the order has to be that of its enumeration.
            constexpr const char* ACTIONS[] = {"download", "replace", "update", "remove"};
            lines +=
                " " + row.id + "=" + ACTIONS[static_cast<int>(Gen2ModCatalogue::action_for(row))];
        }
        lines += "\n";
    }
    // lamp 9 stands before lamp 10, so digits compare as numbers. Ö (U+00D6) would stand before ä
    // (U+00E4) by its code, but stands behind it as small ö (U+00F6).
    EXPECT_EQ(lines,
              "A: lamp=update lamp 9=download lamp 10=download ähre=download Öl=download\n"
              "B: bad=replace\n"
              "Installed from a file: broken=replace own=remove\n");
}

} // namespace
} // namespace tavrel
