/*
 * Checks the rules that mod packages are held to: version ranges, manifest fields, refusal
 * sentences, enabled mods, option values and icons. The version, manifest and refusal tests run
 * tables of inputs against functions that need no object, with the failing input added to the
 * message where the row alone would be hard to find. The state and options tests work in temporary
 * folders and open a second object over the same folder, so that a value counts as kept only when
 * it can be read back. Within those tests the order of steps matters, since later expectations
 * build on what earlier calls stored.
 */
#include <gtest/gtest.h>

#include "game/core/files/files.h"
#include "game/mods/packages/mod_art.h"
#include "game/mods/packages/mod_manifest.h"
#include "game/mods/packages/mod_options.h"
#include "game/mods/packages/mod_refusal.h"
#include "game/mods/packages/mod_state.h"
#include "game/mods/packages/mod_version.h"
#include "game/save/save_data.h"
#include "tests/mods/mod_folder.h"

namespace tavrel {
namespace {

TEST(ModVersion, MatchesRanges) {
    struct Case {
        const char *range, *taken, *refused;
    };
    // The loop keeps the temporary list alive until it ends, so the references to its rows stay
    // valid.
    for (const Case& c : std::initializer_list<Case>{
             {">=1.0.0 <2.0.0", "1.5.0", "2.0.0"},
             {">=1.0.0,<2.0.0", "1.0.0", "0.9.9"},
             {">1.0.0 <=1.2.0", "1.2.0", "1.0.0"},
             {"^1.2.3", "1.9.9", "2.0.0"},
             {"^1.2.3", "1.2.3", "1.2.2"},
             {"^0.2.3", "0.2.9", "0.3.0"},
             {"^0.0.3", "0.0.3", "0.0.4"},
             {"~1.2.3", "1.2.9", "1.3.0"},
             {"1.x", "1.99.0", "2.0.0"},
             {"1.2.*", "1.2.7", "1.3.0"},
             {"1.2.3", "1..2.3", "1.2.4"},
             {">=1.0.0 *", " 7.0.0 ", "0.1.0"},
             {"^9223372036854775807.0.0", "9223372036854775807.5.0", "1.0.0"},
             {"", "0.0.0", "1.2"},
             {"*", "3.2.1", "01.2.3"},
         }) {
        EXPECT_TRUE(VellModVersion::matches(c.taken, c.range)) << c.taken << " in " << c.range;
        // A refusal can also come from the version itself. The empty range and * take 0.0.0 and
        // 3.2.1, yet 1.2 fails for having two parts and 01.2.3 for its leading zero.
        EXPECT_FALSE(VellModVersion::matches(c.refused, c.range)) << c.refused << " in " << c.range;
    }
    // Operators want three full numbers, a wildcard can't be followed by a number, and a bare
    // version can't be cut short to 1.2.
    for (const char* const range : {">=1.x", "^1.2", "1.x.3", "1.2", "1.2.3-beta", "x.x.x.x"}) {
        EXPECT_FALSE(VellModVersion::valid_range(range)) << range;
    }
    // The last entry is above 9223372036854775807, the largest signed 64-bit value, which the
    // table above still accepts as a major number.
    for (const char* const version : {"v1.2.3", "1.2.3.4", "-1.2.3", "9999999999999999999.0.0"}) {
        EXPECT_FALSE(VellModVersion::valid_version(version)) << version;
    }
}

TEST(ModManifest, RefusesWhatBreaksARule) {
    // The fraction in 60.9 must not count as a newer version: this manifest passes, while 61 is
    // refused below.
    const char* const sound = R"({"id": "lamp", "version": "1.0.0", "api_version": 60.9,
        "entry": "code/main.lua", "games": ["belvan", "belvan"], "menu_path": [" Tools "]})";
    const Record file = parse_json(sound)->get_object();
    const auto plain = VellModManifest::from_dictionary(file, "mods/lamp");
    ASSERT_TRUE(plain) << plain.reason;
    // Without a name field the id stands in. Repeated games collapse into one, and menu entries
    // lose their outer spaces.
    EXPECT_EQ(plain.manifest->name, "lamp");
    EXPECT_EQ(plain.manifest->games, std::vector<std::string>{"belvan"});
    EXPECT_EQ(plain.manifest->menu_path, std::vector<std::string>{"Tools"});
    EXPECT_FALSE(plain.manifest->supports_game("quenloe"));

    Record shouting = file;
    shouting["name"] = "Lamp\n" + std::string(1000, 'p');
    const std::string name = VellModManifest::name_in(shouting);
    // The line break turns into a space and the long tail is cut. size() counts bytes, and the
    // closing ellipsis takes three of them in UTF-8.
    EXPECT_TRUE(name.starts_with("Lamp ppp") && name.ends_with("p…") && name.size() < 70) << name;

    struct Case {
        const char *change, *reason, *detail;
    };
    // Where a row breaks two rules, it pins which is reported: version 1.2 comes before the empty
    // entry, and leaving the mod's folder comes before the wrong file ending of ../main.txt.
    for (const Case& c : std::initializer_list<Case>{
             {R"({"api_version": "45"})", "missing_api_version", "mod.json"},
             {R"({"api_version": 61})", "unsupported_api_version",
              "mod declares 61, host provides 60"},
             {R"({"api_version": 29})", "mod_is_too_old",
              "mod declares 29, host answers 30 and above"},
             {R"({"id": "My-Mod"})", "invalid_id", "My-Mod"},
             {R"({"id": "lamp\n"})", "invalid_id", "lamp\n"},
             {R"({"version": "1.2", "entry": ""})", "invalid_mod_version", "1.2"},
             {R"({"dependencies": []})", "invalid_dependencies", "lamp"},
             {R"({"dependencies": {"lamp": "*"}})", "invalid_dependency", "lamp"},
             {R"({"dependencies": {"oil": "^1.2"}})", "invalid_dependency_range", "oil ^1.2"},
             {R"({"games": ["Belvan"]})", "invalid_game", "Belvan"},
             {R"({"menu_path": ["a", "b", "c", "d"]})", "invalid_menu_path", "lamp"},
             {R"({"menu_path": ["  "]})", "invalid_menu_path", "lamp"},
             {R"({"entry": "../main.txt"})", "entry_escapes_mod", "../main.txt"},
             {R"({"entry": "..\\main.lua"})", "entry_escapes_mod", "..\\main.lua"},
             {R"({"entry": "main.txt"})", "entry_not_mod_script", "main.txt"},
             {R"({"pack": "data/extra.zip"})", "pack_escapes_mod", "data/extra.zip"},
             {R"({"pack": "extra.rar"})", "pack_not_a_resource_pack", "extra.rar"},
             {R"({"thumbnail": "/etc/thumb.png"})", "art_escapes_mod", "/etc/thumb.png"},
         }) {
        Record changed = file;
        const Value change = parse_json(c.change).value();
        // Each key replaces the whole value in a fresh copy of the sound manifest, so no row
        // inherits the change of another.
        for (const auto& entry : change.get_object()) {
            changed[entry.key()] = entry.value();
        }
        const auto reading = VellModManifest::from_dictionary(changed, "mods/lamp");
        EXPECT_EQ(reading.reason, c.reason) << c.change;
        EXPECT_EQ(reading.detail, c.detail);
    }
}

TEST(ModRefusal, WordsWhatHappened) {
    struct Case {
        const char *reason, *detail, *text;
    };
    // A path is shortened to its file name, and an empty detail selects the shorter sentence. A
    // reason with no sentence of its own is printed as it is, followed by its detail.
    for (const Case& c : std::initializer_list<Case>{
             {"not_a_zip", "/home/user/pack.rar", "pack.rar is not a .zip archive."},
             {"invalid_manifest", "lamp/mod.json", "The mod's mod.json is not valid JSON."},
             {"archive_has_no_manifest", "", "The archive has no mod.json."},
             {"archive_has_no_manifest", "a.json, b.json",
              "The archive has no mod.json; it holds a.json, b.json."},
             {"already_installed", "lamp", "It is already installed."},
             {"unsupported_index_schema", "2", "That index uses format 2; this build reads 1."},
             {"unknown_effect_command", "200: foo, bar",
              "A move effect names steps that do not exist (200: foo, bar)."},
             {"beasts_not_released", "0",
              "Nobody roams before the game's own creatures do (slot 0)."},
             {"view_not_written", "gen2", "view_not_written gen2"},
             {"", "", "refused "},
         }) {
        EXPECT_EQ(VellModRefusal::text(Result::failure(c.reason, c.detail)), c.text);
    }
}

TEST(ModState, RemembersWhatTheUserDecided) {
    const TemporaryFolder folder;
    Gen2ModState state(folder.folders());
    EXPECT_TRUE(state.is_enabled("lamp"));
    EXPECT_TRUE(state.set_enabled("lamp", false));
    EXPECT_TRUE(state.set_selected_view("night"));
    EXPECT_FALSE(state.set_enabled("", false));

    const Gen2ModState next(folder.folders());
    EXPECT_FALSE(next.is_enabled("lamp"));
    EXPECT_EQ(next.selected_view(), "night");

    // An explicit list overrides the folder: lamp is on although it was stored as disabled, wick
    // is off for not being listed, and the stored view night gives way to gen2.
    Gen2ModState scripted(folder.folders(), std::vector<std::string>{"lamp", "oil"});
    EXPECT_TRUE(scripted.is_enabled("lamp"));
    EXPECT_FALSE(scripted.is_enabled("wick"));
    EXPECT_EQ(scripted.selected_view(), "gen2");
    EXPECT_TRUE(scripted.set_enabled("oil", false));
    EXPECT_FALSE(scripted.is_enabled("oil"));
    // Changes to a state with an explicit list stay in that object, so a fresh one still finds oil
    // enabled.
    EXPECT_TRUE(Gen2ModState(folder.folders()).is_enabled("oil"));

    next.note_hanging("lamp", true);
    next.note_hanging("oil", true);
    next.note_hanging("oil", false);
    // This must be built after the notes, as it reports what was left behind: oil was noted and
    // cleared again, so lamp alone remains.
    Gen2ModState after(folder.folders());
    EXPECT_TRUE(next.is_enabled("wick") && after.is_enabled("oil"));
    EXPECT_EQ(after.found_hanging(), std::vector<std::string>{"lamp"});
    EXPECT_TRUE(after.set_enabled("lamp", true));
    EXPECT_TRUE(Gen2ModState(folder.folders()).is_enabled("lamp"));

    // Where the file's place is taken, nothing changes.
    const TemporaryFolder taken;
    // A folder under the file's name makes writing fail, and the child keeps it from being empty.
    make_folder(taken.path() / "mods_disabled.json" / "x");
    Gen2ModState stuck(taken.folders());
    EXPECT_FALSE(stuck.set_enabled("lamp", false));
    // A failed write must leave the value in memory as it was, or the object and the folder would
    // disagree.
    EXPECT_TRUE(stuck.is_enabled("lamp"));
}

TEST(ModOptions, ASaveKeepsItsOwnValues) {
    const TemporaryFolder folder;
    VellModOptions options(folder.folders());
    EXPECT_TRUE(options.store("lamp", "light", 3) && options.store("lamp", "wick", 4));
    EXPECT_FALSE(options.store("lamp", "", 3));

    const auto save = std::make_shared<Gen2SaveData>();
    options.bind_run(save);
    // The save holds no values yet, so the 3 from the folder shows through until the save has its
    // own.
    EXPECT_EQ(options.value("lamp", "light"), 3);
    save->run_options = {{"lamp", {{"light", 5}}}};
    EXPECT_EQ(options.value("lamp", "light"), 5);
    // A later step of the game may replace the whole record.
    save->run_options = Record();
    EXPECT_TRUE(options.store("lamp", "light", 7));
    EXPECT_EQ(int_of(record_of(save->run_options, "lamp"), "light"), 7);
    EXPECT_EQ(options.value("lamp", "wick"), 4) << "comes along with the first change";

    options.bind_run(nullptr);
    // The 7 went into the save alone. With no run bound, the folder's 3 counts again, also for a
    // fresh object.
    EXPECT_EQ(options.value("lamp", "light"), 3);
    EXPECT_EQ(VellModOptions(folder.folders()).value("lamp", "light"), 3);
    // A mod without stored values, here oil, gets no entry.
    EXPECT_EQ(options.snapshot({"lamp", "oil"}).size(), 1u);
    EXPECT_TRUE(options.forget("lamp"));
    EXPECT_TRUE(VellModOptions(folder.folders()).value("lamp", "light").is_null());
}

/// Takes whatever is allowed to be as wide as the file is long.
struct WideImages : Images {
    std::optional<Picture> decode(ByteView file, int max_side) const override {
        // The size is capped before the cast, so a huge file can't overflow int. A file of 512
        // bytes becomes a picture 512 wide and 1 high.
        const int side = static_cast<int>(std::min<std::size_t>(file.size(), 10000));
        return side <= max_side ? std::optional(Picture(side, 1)) : std::nullopt;
    }
    Bytes encode_png(const Picture&) const override { return {}; }
};

TEST(ModArt, TakesTheRightIconIfItIsSmallEnough) {
    const ModFolder folder;
    VellModManifest mod;
    mod.directory = folder.mods / "lamp";
    // The path is looked up anew at each call, and mod is captured by reference, so files and
    // fields changed later are seen.
    const auto name = [&] { return text_of_path(VellModArt::icon_path(mod).filename()); };
    EXPECT_EQ(name(), "");
    // Written from the least to the most preferred: each new file must win over those already
    // there, ending with icon.png.
    for (const char* const file : {"icon.jpeg", "icon.jpg", "icon.webp", "icon.png"}) {
        folder.write("lamp/" + std::string(file), "xx");
        EXPECT_EQ(name(), file) << "goes before the former ones";
    }
    mod.icon = "own.png";
    EXPECT_EQ(name(), "") << "no other takes its place";
    folder.write("lamp/own.png", "xx");
    EXPECT_EQ(name(), "own.png");

    const WideImages images;
    const VellModArt art(folder.home.folders(), images);
    EXPECT_TRUE(art.icon_texture_from_bytes(Bytes(512)));
    // One byte more means one pixel more, which places the limit for an icon's side at exactly
    // 512.
    EXPECT_FALSE(art.icon_texture_from_bytes(Bytes(513)));
}

} // namespace
} // namespace tavrel
