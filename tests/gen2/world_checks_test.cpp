/*
 * Checks that the world verifier names each kind of damage with its own message, and that the
 * world import reports its progress. LandDump composes a full kit into bytes and layout, and its
 * small helpers follow the pointers in them to the place a case wants to break. Each case works on
 * a fresh copy of one sound dump, so no damage carries over to the next. A second test moves the
 * home town's events or scripts to the very end of the dump, where they break off. The last runs
 * the import step on an undamaged dump and counts the callbacks.
 */
#include <gtest/gtest.h>

#include <functional>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/layout/world/world_offsets.h"

namespace tavrel::Gen2Import {
namespace {

/// The kit's maps in a dump, with the places that the cases below break.
struct LandDump {
    Gen2Layout::LayoutProfile layout;
    Bytes bytes;

    // All topics have to write into the kit before compose() turns it into a dump. The layout
    // belongs to exactly these bytes, so both are kept and copied together.
    static LandDump compose(const char* id) {
        Gen2Kit kit(id);
        for (const Gen2Topic& topic : gen2_topics()) {
            topic.write(kit);
        }
        ComposedCartridge cartridge = kit.compose();
        EXPECT_TRUE(cartridge.ok) << cartridge.message;
        return {kit.layout, std::move(cartridge.dump)};
    }

    RomFile rom() const { return RomFile::from_bytes(bytes, layout.id); }
    // Empty when the verifier finds nothing wrong.
    std::string message() const { return verify_world(rom(), layout).message; }

    void put(int at, std::initializer_list<int> values) {
        std::ranges::copy(values, bytes.begin() + at);
    }
    // The count is of repetitions, not bytes: 64 times four values writes 256 bytes.
    void fill(int at, int count, std::initializer_list<int> values) {
        for (int i = 0; i < count; ++i) {
            put(at + i * static_cast<int>(values.size()), values);
        }
    }

    // Both helpers return offsets into the dump, ready for put(). A far pointer brings its own
    // bank, while for a near one the bank is read from the byte at bank_at.
    int far(int at) const { return rom().target(rom().far_pointer(at)); }
    int near(int at, int bank_at) const { return rom().near_pointer(at, rom().u8(bank_at)); }

    // Sprites count from 1 and take 6 bytes each, so sprite 3 begins 12 bytes into the table.
    // Tilesets count from 0.
    int sprite(int number) const { return layout.overworld_sprites + (number - 1) * 6; }
    int tileset(int number) const { return layout.tilesets + number * 15; }
    // The record holds just an address at byte 9, since the animation programs are in bank 63.
    int motion(int number) const { return RomFile::linear(63, rom().u16le(tileset(number) + 9)); }
    int map(int group, int number) const {
        // Groups and maps both count from 1. Map 24/4 is found through the pointer 46 bytes into
        // the table, 27 bytes behind the start of its group. The group's records lie in the same
        // bank as the pointer table.
        const int pointer = layout.map_group_pointers + (group - 1) * 2;
        return rom().near_pointer(pointer, RomFile::bank_of(pointer)) + (number - 1) * 9;
    }
    /// Those of the home town.
    int attributes() const { return near(map(24, 4) + 3, map(24, 4)); }
    // Events and scripts share the bank byte at 6; the address of the scripts is at 7 and that of
    // the events at 9.
    int events() const { return near(attributes() + 9, attributes() + 6); }
    int scripts() const { return near(attributes() + 7, attributes() + 6); }
};

// The dump has 128 banks of 0x4000 bytes, so 1 << 21 is the first offset behind it.
constexpr int LAST_BANK = 127;

TEST(WorldChecks, EachFindsItsOwnFault) {
    struct Case {
        const char* message;
        std::function<void(LandDump&)> damage;
    };
    // Messages are compared whole, numbers included, so a case also fixes which entry gets the
    // blame. The damage must pass the checks that come before the one it is meant for, or an
    // earlier message would appear instead. Places are worked out before put() writes, so the
    // pointers followed are still sound ones.
    const Case cases[] = {
        {"No world layout for quenloe.", [](auto& d) { d.layout.map_group_counts.clear(); }},

        {"Overworld sprite table is outside the cartridge.",
         [](auto& d) { d.layout.overworld_sprite_count = 0; }},
        {"Overworld sprite palettes are outside the cartridge.",
         [](auto& d) { d.layout.overworld_sprite_palettes = -1; }},
        {"Overworld sprite palette 5 has bit 15 set.",
         [](auto& d) { d.put(d.layout.overworld_sprite_palettes + 41, {0x80}); }},
        {"Overworld sprite palette table does not start with red.",
         [](auto& d) { d.put(d.layout.overworld_sprite_palettes, {0}); }},
        {"Overworld sprite 3 has an invalid CPU address.",
         [](auto& d) {
             // Address 0x8000 is the first one behind the window for switched banks, 0x4000 to
             // 0x7FFF.
             d.put(d.sprite(3), {0, 0x80});
         }},
        {"Overworld sprite 3 has an invalid byte length.",
         [](auto& d) { d.put(d.sprite(3) + 2, {24}); }},
        {"Overworld sprite 3 has unknown type 4.", [](auto& d) { d.put(d.sprite(3) + 4, {4}); }},
        {"Overworld sprite 3 has palette 8.", [](auto& d) { d.put(d.sprite(3) + 5, {8}); }},
        {"Overworld sprite 3 graphics are truncated.",
         [](auto& d) {
             // The address is valid, but 0x7F80 in the last bank leaves 128 bytes for a length of
             // 192.
             d.put(d.sprite(3), {0x80, 0x7F, 192, LAST_BANK});
         }},

        {"Overworld mon icons are outside the cartridge.",
         [](auto& d) { d.layout.overworld_icons = -1; }},
        {"IconPointers is outside the cartridge.", [](auto& d) { d.layout.overworld_icons = 77; }},
        {"IconPointers entry 2 names $4000, which is not icon 2.",
         [](auto& d) {
             // The pointer table takes the 78 bytes before the icons, two for each entry, so entry
             // 2 is at 78 - 4 = 74 bytes before them. This is also why icons at offset 77 leave no
             // room for the table.
             d.put(d.layout.overworld_icons - 74, {0, 0x40});
         }},
        {"MonMenuIcons entry 7 is icon 39, which is not one of the 38.",
         [](auto& d) { d.put(d.layout.overworld_icons - 78 - 245, {39}); }},
        {"HeldItemIcons is outside the cartridge.", [](auto& d) { d.layout.held_item_icons = -1; }},
        {"HeldItemIcons tile 1 is not a bordered box.",
         [](auto& d) { d.put(d.layout.held_item_icons + 31, {0}); }},
        {"PartyMenuOBPals is outside the cartridge.",
         [](auto& d) { d.layout.party_menu_ob_palettes = -1; }},
        {"PartyMenuOBPals colour 1/2 is not colour data.",
         [](auto& d) { d.put(d.layout.party_menu_ob_palettes + 13, {0x80}); }},
        {"PartyMenuOBPals palette 0 does not end in black.",
         [](auto& d) { d.put(d.layout.party_menu_ob_palettes + 6, {1}); }},
        {"PartyMenuOBPals' two palettes are not the source's pair.",
         [](auto& d) {
             // Replaces the first colour of the second palette, 8 bytes in. Zero is valid colour
             // data and the closing black stays as it was, so just the comparison of the pair can
             // fail.
             d.put(d.layout.party_menu_ob_palettes + 8, {0, 0});
         }},

        {"Emote table is outside the cartridge.", [](auto& d) { d.layout.emotes = -1; }},
        {"Emote 1 has an invalid CPU address.",
         [](auto& d) {
             // Emote records are 6 bytes long, so this is the address of emote 1. Zero lies below
             // the window, where sprite 3 above was tried behind it.
             d.put(d.layout.emotes + 6, {0, 0});
         }},
        {"Emote 1 is 48 bytes, not 4 tiles.", [](auto& d) { d.put(d.layout.emotes + 8, {48}); }},
        {"Emote 1 loads to tile $F9, not $F8.",
         [](auto& d) {
             // The target becomes 0x8F90, and (0x8F90 - 0x8000) / 16 is tile $F9.
             d.put(d.layout.emotes + 10, {0x90, 0x8F});
         }},
        {"cut_tree graphics are outside the cartridge.",
         [](auto& d) { d.layout.cut_tree_gfx = 1 << 21; }},
        {"thyrwen graphics do not start with the sheet's first row.",
         [](auto& d) { d.put(d.layout.thyrwen_gfx + 7, {0}); }},
        {"The heal machine palette is outside the cartridge.",
         [](auto& d) { d.layout.heal_machine_palette = -1; }},
        {"Heal machine palette colour 1 is not colour data.",
         [](auto& d) { d.put(d.layout.heal_machine_palette + 3, {0x80}); }},
        {"The heal machine palette does not run white to black.",
         [](auto& d) { d.put(d.layout.heal_machine_palette + 6, {1}); }},

        {"Overworld palette data is outside the cartridge.",
         [](auto& d) { d.layout.world_palette_offset = -1; }},
        {"A special map palette is outside the cartridge.",
         [](auto& d) { d.layout.special_map_palettes[2] = -1; }},
        {"The mansion's yellow palette is outside the cartridge.",
         [](auto& d) { d.layout.mansion_palette_yellow = -1; }},
        {"Overworld animation asset lava is outside the cartridge.",
         [](auto& d) { d.layout.world_animation_assets.lava.offset = 1 << 21; }},
        {"The map group roof table is outside the cartridge.",
         [](auto& d) { d.layout.map_group_roofs = -1; }},
        {"The roof tiles are outside the cartridge.", [](auto& d) { d.layout.roof_tiles = -1; }},
        {"The roof palettes are outside the cartridge.",
         [](auto& d) { d.layout.roof_palettes = -1; }},

        {"Tileset 0 record is outside the ROM.", [](auto& d) { d.layout.tilesets = -1; }},
        {"Tileset 4 has an invalid far pointer.",
         [](auto& d) {
             d.put(d.tileset(4) + 4, {0, 0x80});
         }},
        {"Tileset 0 graphics decoded to 0 bytes, expected at least 1536.",
         [](auto& d) { d.put(d.far(d.tileset(0)), {0xFF}); }},
        {"Tileset 4 tables are shorter than their verified layout.",
         [](auto& d) {
             // Address 0x7F20 in the last bank leaves 224 bytes before the cartridge ends.
             d.put(d.tileset(4) + 6, {LAST_BANK, 0x20, 0x7F});
         }},
        {"Tileset 0 palette map is outside the cartridge.",
         [](auto& d) { d.layout.tileset_palette_bank = 200; }},
        {"Tileset 0 uses unknown animation function $1234.",
         [](auto& d) {
             // Commands are 4 bytes with the function in the last two, so byte 6 begins the
             // function of the second command.
             d.put(d.motion(0) + 6, {0x34, 0x12});
         }},
        {"Tileset 4 animation table has no terminator.",
         [](auto& d) {
             const int at = d.layout.world_animation_assets.tower.offset; // large enough
             // Turns the offset into an address in the window: 0xFD000 would become 0x5000. The
             // bank is lost on the way, so the place has to be in bank 63, where the program will
             // be looked for.
             d.put(d.tileset(4) + 9, {at & 255, 0x40 | (at >> 8 & 0x3F)});
             // Every command calls $42FE, so no done command turns up in 256 bytes. The function
             // has to be one the layout knows, or the message would be about an unknown function.
             d.fill(at, 64, {0, 0, 0xFE, 0x42});
         }},

        {"Map group 1 pointer is outside the ROM.",
         [](auto& d) { d.layout.map_group_pointers = -1; }},
        {"Map group 3 starts at invalid address $8000.",
         [](auto& d) {
             // Two bytes for each pointer, so group 3 is at (3 - 1) * 2 = 4.
             d.put(d.layout.map_group_pointers + 4, {0, 0x80});
         }},
        {"Map 24/4 references tileset 37.", [](auto& d) { d.put(d.map(24, 4) + 1, {37}); }},
        {"Map 24/4 has an invalid attributes pointer.",
         [](auto& d) {
             d.put(d.map(24, 4) + 3, {0, 0});
         }},
        {"Map 24/4 has dimensions 41x12 blocks.", [](auto& d) { d.put(d.attributes() + 2, {41}); }},
        {"Map 24/4 block data is outside the ROM.",
         [](auto& d) {
             // Only 16 bytes are left behind 0x7FF0 in the last bank, too few for this map's
             // blocks.
             d.put(d.attributes() + 3, {LAST_BANK, 0xF0, 0x7F});
         }},
        {"Map 24/4 uses block 128 in a 128-block tileset.",
         [](auto& d) { d.put(d.far(d.attributes() + 3), {128}); }},
        {"Map 24/4 has an invalid scripts or events pointer.",
         [](auto& d) {
             // Clears the events address alone; the scripts address before it stays valid.
             d.put(d.attributes() + 9, {0, 0});
         }},
        {"Map 24/4 has undefined connection flags $18.",
         [](auto& d) { d.put(d.attributes() + 11, {0x18}); }},
        {"Map 24/4 connection records are truncated or invalid.",
         [](auto& d) { d.put(d.attributes() + 12, {27}); }},
        {"Map 24/4 has an out-of-bounds warp at 20,5.",
         [](auto& d) { d.put(d.events() + 4, {20}); }},
        {"Map 24/4 has an out-of-bounds coordinate event.",
         [](auto& d) {
             // No warps, then one coordinate event whose second byte is its row. The map is 12
             // blocks high with two rows to a block, so rows run from 0 to 23 and 24 is the first
             // one outside.
             d.put(d.events() + 2, {0, 1, 0, 24, 0});
         }},
        {"Map 24/4 has an out-of-bounds background event.",
         [](auto& d) {
             // With no warps and no coordinate events the third count follows at once. The single
             // background event is in row 0 at column 20, the column that was already too far for
             // the warp above.
             d.put(d.events() + 2, {0, 0, 1, 0, 20});
         }},
        {"Map 24/4 has 33 scene scripts.", [](auto& d) { d.put(d.scripts(), {33}); }},
        {"Map 24/4 has 17 callbacks.",
         [](auto& d) {
             // The count of callbacks comes right after the scene scripts, so with none of those
             // it is the second byte.
             d.put(d.scripts(), {0, 17});
         }},

        {"Standard script 2 has an invalid far pointer.",
         [](auto& d) {
             // The table begins at the start of bank 47 with 3 bytes for each script, a bank and
             // an address. Entry 2 begins at 6 and its address at 7.
             d.put(47 * 0x4000 + 7, {0, 0});
         }},
    };
    const LandDump sound = LandDump::compose("quenloe");
    // Without this, a fault already in the kit could be taken for the work of a case.
    EXPECT_EQ(sound.message(), "");
    for (const Case& c : cases) {
        LandDump broken = sound;
        c.damage(broken);
        EXPECT_EQ(broken.message(), c.message);
    }
}

// What runs off the end of a dump, with the home town's events and scripts as its last bytes.
TEST(WorldChecks, FindEventsThatEndTooEarly) {
    struct Case {
        const char* message;
        Bytes events, scripts;
    };
    // An event block has two leading bytes, then the counts of warps, coordinate, background and
    // object events, each followed by its entries. Every row stops just before a count or inside
    // an entry: {0, 0, 1, 0, 0, 0, 0} promises one warp and breaks off within it. Scripts have two
    // counts, scenes and callbacks. The side left empty is the one that is not being tested.
    const Case cases[] = {
        {"Map 24/4 events are outside the ROM.", {0}, {}},
        {"Map 24/4 has no warp-event count.", {0, 0}, {}},
        {"Map 24/4 warp events are truncated.", {0, 0, 1, 0, 0, 0, 0}, {}},
        {"Map 24/4 has no coordinate-event count.", {0, 0, 0}, {}},
        {"Map 24/4 coordinate events are truncated.", {0, 0, 0, 1, 0}, {}},
        {"Map 24/4 has no background-event count.", {0, 0, 0, 0}, {}},
        {"Map 24/4 background events are truncated.", {0, 0, 0, 0, 1, 0}, {}},
        {"Map 24/4 has no object-event count.", {0, 0, 0, 0, 0}, {}},
        {"Map 24/4 object events are truncated.", {0, 0, 0, 0, 0, 1, 0}, {}},
        {"Map 24/4 scene scripts are truncated.", {}, {1, 0, 0}},
        {"Map 24/4 has no callback count.", {}, {0}},
        {"Map 24/4 callbacks are truncated.", {}, {0, 1, 0}},
    };
    const LandDump sound = LandDump::compose("belvan");
    for (const Case& c : cases) {
        LandDump broken = sound;
        const int attributes = broken.attributes();
        const Bytes& tail = c.events.empty() ? c.scripts : c.events;
        const auto end = static_cast<int>(broken.bytes.size());
        // The last byte of the tail is the last byte of the dump, so reading one byte more runs
        // off the end.
        const int at = end - static_cast<int>(tail.size());
        std::ranges::copy(tail, broken.bytes.begin() + at);
        // An empty list of events and no scripts lie just before, for the case that needs them.
        const int other = at - 16;
        // Zeros serve for either side: the events need six of them, two leading bytes and four
        // counts, and the scripts need two.
        broken.fill(other, 16, {0});
        // Keeps the position within a bank and moves it into the window, so the last byte of the
        // dump becomes 0x7FFF.
        const auto address = [](int offset) { return 0x4000 + offset % 0x4000; };
        const int events = address(c.events.empty() ? other : at);
        const int scripts = address(c.events.empty() ? at : other);
        // One bank byte serves both addresses, so the tail and the zeros before it must both lie
        // in the last bank.
        broken.put(attributes + 6,
                   {LAST_BANK, scripts & 255, scripts >> 8, events & 255, events >> 8});
        EXPECT_EQ(broken.message(), c.message);
    }
}

TEST(WorldImport, TellsHowFarItHasCome) {
    const LandDump dump = LandDump::compose("belvan");
    std::map<std::string, std::vector<int>> stages; // how often, and the last numbers
    Gen2Job job(dump.rom(), std::make_shared<Gen2Layout::LayoutProfile>(dump.layout),
                RomCache::in_memory(), [&](std::string_view stage, int done, int total) {
                    auto& calls = stages[std::string(stage)];
                    // The new list is built from the old count before it replaces it, so the first
                    // call stores 1 and later ones add to it.
                    calls = {calls.empty() ? 1 : calls[0] + 1, done, total};
                });
    ImportStep("import_world", import_world).finish(job);
    EXPECT_FALSE(job.failed()) << job.outcome().message;
    // Compares the whole map, so a stage of any other name would fail too. The callback comes 368
    // times for 368 maps and 29 times for 29 tilesets, and the last call of each has done equal to
    // total.
    EXPECT_EQ(stages, (std::map<std::string, std::vector<int>>{{"world_maps", {368, 368, 368}},
                                                               {"world_tilesets", {29, 29, 29}}}));
    EXPECT_EQ(int_of(job.counts(), "world_map_count"), 368);
    EXPECT_EQ(int_of(job.counts(), "overworld_effect_count"), 17);
}

} // namespace
} // namespace tavrel::Gen2Import
