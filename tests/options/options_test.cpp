/*
 * Checks how the options are turned into a record and back, and how their store reads and writes
 * options.json. The first tests need no file: they parse JSON text, compare records and exchange
 * the cartridge's option bytes. The store tests work in a temporary folder and open several stores
 * on it, as several windows would. A store reads the file when it is opened, changes are made
 * through current(), and they reach the disk with save(), which has to join them with what others
 * have written since.
 */
#include "game/options/options.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/files/files.h"
#include "game/options/options_store.h"

namespace tavrel {
namespace {

namespace fs = std::filesystem;

// The text must be valid JSON, as the result of parse_json is dereferenced unchecked.
Gen2Options parsed(const char* text) {
    return Gen2Options::parse(*parse_json(text));
}

// Gives each stored field a value other than its default, so that a field lost on the way to text
// and back would show.
TEST(Options, StoreEveryFieldAndReadItBack) {
    const Gen2Options fresh;
    Gen2Options changed;
    changed.text_speed = 2;
    changed.battle_scene = changed.menu_account = changed.fast_text_delay = false;
    changed.battle_style_set = changed.stereo = true;
    changed.earphone = 3;
    changed.printer_brightness = 4;
    changed.textbox_frame = 7;
    changed.music_volume = 0;
    changed.sfx_volume = 10;
    changed.video_mode = "borderless";
    changed.screen_fill = changed.smooth_scroll = false;
    changed.zoom_step = -5;
    changed.max_fps = 60;
    changed.second_screen = "off";
    changed.game_speed = "half";
    changed.ui_theme = "dark";
    changed.dev_cartridges = true;
    changed.rules->set_mode("vanilla");
    changed.controls[Button::A] = {{BindingKind::PAD_AXIS, 4, 1}};
    changed.mod_controls["mod_a_b"] = {};
    changed.pad_layout = "dromally";
    changed.touch_mode = "never";
    changed.touch_layout.scale = 1.5;
    changed.soft_reset_acknowledged = true;
    changed.last_played = "quenloe";
    const Record stored = changed.to_dict();
    // Goes through the keys of a fresh record, so a field that is newly stored fails here until
    // this test changes it too. The version is the one key that no setting alters.
    for (const auto& [key, value] : fresh.to_dict()) {
        if (key != "format_version") {
            EXPECT_NE(stored.at(key), value) << key << " was not changed by this test";
        }
    }
    EXPECT_EQ(Gen2Options::parse(*parse_json(write_json(Value(stored)))).to_dict(), stored);
}

// Bad values never make parsing fail. Numbers are brought into range or cut to whole ones (7
// becomes 2, -1 becomes 0, 3.9 becomes 3), while unknown words and values of a wrong type give way
// to the default.
TEST(Options, HoldOnlyAllowedValues) {
    EXPECT_EQ(Gen2Options::parse(Value("no record")).to_dict(), Gen2Options().to_dict());
    const Gen2Options o = parsed(R"({"text_speed": 7, "earphone": -1, "zoom_step": 1e300,
        "music_volume": 3.9, "video_mode": "Fullscreen", "touch_mode": 5, "stereo": "yes",
        "textbox_frame": null, "touch_layout": [], "controls": {"gen2_a": []}})");
    EXPECT_EQ(o.text_speed, 2);
    EXPECT_EQ(o.earphone, 0);
    EXPECT_EQ(o.zoom_step, 32);
    EXPECT_EQ(o.music_volume, 3);
    EXPECT_EQ(o.video_mode, "windowed");
    EXPECT_EQ(o.touch_mode, "auto");
    // An empty list here yields the three usual bindings, so the button stays usable.
    EXPECT_EQ(o.controls.at(Button::A).size(), 3U);

    // A cap of 60 counts as chosen only from format 2 on; a record without a version reads it as
    // 0. A cap of 30 is kept even without a version, and 75 is not an allowed cap in either case.
    const struct {
        const char* stored;
        int cap;
    } caps[] = {
        {R"({"max_fps": 60})", 0},
        {R"({"max_fps": 30})", 30},
        {R"({"max_fps": 60, "format_version": 2})", 60},
        {R"({"max_fps": 75, "format_version": 2})", 0},
    };
    for (const auto& c : caps) {
        EXPECT_EQ(parsed(c.stored).max_fps, c.cap) << c.stored;
    }
}

TEST(Options, SpeakTheCartridgesOptionBlock) {
    Gen2Options o;
    EXPECT_EQ(o.to_source_bytes(), (Bytes{0x03, 0, 0, 0x01, 0x40, 0x01, 0, 0}));
    // A block that is one byte short is refused.
    EXPECT_FALSE(o.apply_source_bytes(Bytes(7)));
    ASSERT_TRUE(o.apply_source_bytes(Bytes{0xE5, 0, 0x0B, 0, 0xFF, 0, 0, 0}));
    EXPECT_EQ(o.text_speed, 2);
    EXPECT_FALSE(o.battle_scene);
    EXPECT_TRUE(o.battle_style_set);
    EXPECT_TRUE(o.stereo);
    EXPECT_EQ(o.textbox_frame, 3);
    EXPECT_EQ(o.printer_brightness, 4);
    EXPECT_FALSE(o.menu_account);
    EXPECT_EQ(o.text_delay_frames(), 1) << "without the flag every letter takes one frame";
    // Writing gives a tidied block rather than a copy of what was read: 0x0B was taken as frame 3
    // and comes back as 0x03, and 0xFF was taken as brightness 4 and comes back as 0x7F.
    EXPECT_EQ(o.to_source_bytes(), (Bytes{0xE5, 0, 0x03, 0, 0x7F, 0, 0, 0}));
    ASSERT_TRUE(o.apply_source_bytes(Bytes{0x82, 0, 0, 1, 0x10, 0, 0, 0}));
    EXPECT_EQ(o.text_speed, 1);
    EXPECT_EQ(o.printer_brightness, 2);
    // The Game Boy shows about 59.73 pictures a second, and at three of them for a letter that
    // makes 19.909 letters a second.
    EXPECT_NEAR(o.text_reveal_speed(), 19.909, 0.001);
}

TEST(OptionsStore, WritesOnlyWhenAskedAndIsReadBack) {
    const TemporaryFolder folder;
    const fs::path path = folder.path() / "options.json";
    {
        Gen2OptionsStore store(folder.folders());
        // Opening a store must not create the file; it appears with the first save.
        EXPECT_FALSE(fs::exists(path));
        store.current().last_played = "belvan";
        EXPECT_TRUE(store.save());
        // The scripted store uses a file of its own. It does not see the "belvan" just saved, and
        // its save must leave the player's file alone, which is checked below.
        Gen2OptionsStore scripted(folder.folders(), Gen2OptionsStore::File::TEST);
        EXPECT_EQ(scripted.current().last_played, "");
        EXPECT_TRUE(scripted.save());
    }
    EXPECT_EQ(Gen2OptionsStore(folder.folders()).current().last_played, "belvan");
    const std::string text = *read_text_file(path);
    // The top-level key battle_scene comes first and is indented by a tab; the second check looks
    // at keys inside the bindings.
    EXPECT_TRUE(text.starts_with("{\n\t\"battle_scene\": true"));
    EXPECT_LT(text.find("\"code\""), text.find("\"kind\"")) << "keys are sorted at every level";
}

// A file that cannot be parsed is set aside under another name before the first save replaces it,
// so the player can still rescue it.
TEST(OptionsStore, KeepsAFileThatItCannotRead) {
    const TemporaryFolder folder;
    const fs::path path = folder.path() / "options.json";
    ASSERT_TRUE(write_file(path, "{\"music_volume\": 2,"));
    Gen2OptionsStore store(folder.folders());
    // The text breaks off in the middle, so its 2 is not used and the default of 7 stands.
    EXPECT_EQ(store.current().music_volume, 7);
    ASSERT_TRUE(store.save());
    // The second save finds a readable file and must not set that one aside over the first copy.
    ASSERT_TRUE(store.save());
    EXPECT_EQ(read_text_file(folder.path() / "options.json.unreadable"), "{\"music_volume\": 2,");
    EXPECT_TRUE(read_json_file(path));

    // A further broken file gets the next free name, so the copy kept earlier survives.
    ASSERT_TRUE(write_file(path, "another"));
    ASSERT_TRUE(Gen2OptionsStore(folder.folders()).save());
    EXPECT_EQ(read_text_file(folder.path() / "options.json.unreadable"), "{\"music_volume\": 2,");
    EXPECT_EQ(read_text_file(folder.path() / "options.json.unreadable2"), "another");
}

TEST(OptionsStore, TwoWindowsKeepEachOthersChanges) {
    const TemporaryFolder folder;
    // Both are opened before either saves, so each starts without the other's changes.
    Gen2OptionsStore first(folder.folders()), second(folder.folders());
    first.current().ui_theme = "dark";
    first.current().controls[Button::A].clear();
    ASSERT_TRUE(first.save());
    second.current().music_volume = 1;
    second.current().controls[Button::B].clear();
    ASSERT_TRUE(second.save());
    // The last time first met the file, music_volume was not yet 1. Its save must write what it
    // changed itself and not put the older volume back.
    first.current().sfx_volume = 2;
    ASSERT_TRUE(first.save());
    Gen2OptionsStore later(folder.folders());
    const Gen2Options& stored = later.current();
    EXPECT_EQ(stored.ui_theme, "dark");
    EXPECT_EQ(stored.music_volume, 1);
    EXPECT_EQ(stored.sfx_volume, 2);
    // Looks into the file instead of the parsed options, because parsing can put the usual
    // bindings in place of an empty list.
    const Record file = as_record(*read_json_file(first.path()));
    EXPECT_TRUE(list_of(record_of(file, "controls"), "gen2_a").empty());
    EXPECT_TRUE(list_of(record_of(file, "controls"), "gen2_b").empty());
}

// Two changes that are each sensible can contradict or repeat each other once they are joined.
// This checks two such pairs: a single quirk against a whole mode, and one moved button against an
// older record that places "face" as one.
TEST(OptionsStore, WhatTwoWindowsWroteMeansOneThing) {
    constexpr Quirk QUIRK = Quirk::METAL_POWDER_OVERFLOW;
    const TemporaryFolder folder;
    const std::string old =
        R"({"format_version": 2, "touch_layout": {"portrait": {"face": [0.5, 0.5]}}})";
    ASSERT_TRUE(write_file(folder.path() / "options.json", old));
    Gen2OptionsStore first(folder.folders()), second(folder.folders());
    const bool usual = first.current().rules->reproduces(QUIRK);
    first.current().rules->set_flag(QUIRK, !usual);
    ASSERT_TRUE(first.save());
    // Picks the mode that has the quirk as first has just set it. If it is usually on, first
    // stores it as off and second chooses qol, where it is off anyway, so the joined file needs no
    // exception for it.
    second.current().rules->set_mode(usual ? Gen2Rules::MODE_QOL : Gen2Rules::MODE_VANILLA);
    const auto b = [](Gen2OptionsStore& store) {
        return store.current().touch_layout.anchor(Orientation::PORTRAIT, VellTouchLayout::GROUP_B);
    };
    second.current().touch_layout.set_anchor(Orientation::PORTRAIT, VellTouchLayout::GROUP_A,
                                             {0.3, 0.8}, {390, 844});
    ASSERT_TRUE(second.save());
    Gen2OptionsStore later(folder.folders());
    EXPECT_EQ(b(later), b(first)) << "only A was moved";
    // Going back to the current mode shows whether the exception was really dropped. If it had
    // stayed in the file, the quirk would still be switched against its usual value.
    later.current().rules->set_mode(Gen2Rules::MODE_CURRENT);
    ASSERT_TRUE(later.save());
    EXPECT_EQ(Gen2OptionsStore(folder.folders()).current().rules->reproduces(QUIRK), usual);
}

// Both stores read the same file of format 1, in which a cap of 60 does not count as chosen.
TEST(OptionsStore, RenewsAFileOfTheFirstFormatAndKeepsWhatOthersWrote) {
    const TemporaryFolder folder;
    ASSERT_TRUE(write_file(folder.path() / "options.json",
                           R"({"format_version": 1, "max_fps": 60, "music_volume": 3})"));
    Gen2OptionsStore first(folder.folders()), second(folder.folders());
    first.current().sfx_volume = 2;
    ASSERT_TRUE(first.save());
    EXPECT_EQ(Gen2OptionsStore(folder.folders()).current().max_fps, 0) << "nobody has chosen it";
    // Here 60 is a real choice, though it equals the number in the old file. The store has to
    // measure the change against the 0 it made of that number, or it would see nothing to save.
    second.current().max_fps = 60;
    ASSERT_TRUE(second.save());
    Gen2OptionsStore later(folder.folders());
    EXPECT_EQ(later.current().max_fps, 60);
    EXPECT_EQ(later.current().sfx_volume, 2);
    EXPECT_EQ(later.current().music_volume, 3);
}

TEST(OptionsStore, WritesThroughALink) {
    const TemporaryFolder folder;
    const fs::path real = folder.path() / "settings of mine.json";
    ASSERT_TRUE(write_file(real, "{}"));
    // The link is relative, so it is resolved from the folder that it lies in.
    fs::create_symlink(real.filename(), folder.path() / "options.json");
    Gen2OptionsStore store(folder.folders());
    store.current().last_played = "belvan";
    ASSERT_TRUE(store.save());
    // Replacing options.json by a renamed new file would turn the link into a plain file and leave
    // the real one untouched.
    EXPECT_TRUE(fs::is_symlink(store.path()));
    EXPECT_THAT(*read_text_file(real), testing::HasSubstr("belvan"));
}

TEST(OptionsStore, SaysWhenItCannotWrite) {
    const TemporaryFolder folder;
    ASSERT_TRUE(write_file(folder.path() / "file", ""));
    // The home is a plain file here, so nothing can be created beneath it.
    Gen2OptionsStore store(Folders(folder.path() / "file"));
    store.current().music_volume = 1;
    EXPECT_FALSE(store.save());
    // A failed save must not take back the change; it still holds for the running program.
    EXPECT_EQ(store.current().music_volume, 1);
}

} // namespace
} // namespace tavrel
