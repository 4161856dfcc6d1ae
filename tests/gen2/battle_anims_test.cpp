/*
 * Checks the battle animation tables from three sides: faults planted in a dump must each get
 * their own message, a small cartridge built by hand shows where read_battle_anims draws its
 * limits, and scripts are played to their end. AnimDump supplies the full dumps and SmallAnims the
 * small one. A script is reached through its pointer table and handed to Gen2BattleAnimScript as
 * bytes, the address of the first of them and a start address.
 */
#include <gtest/gtest.h>

#include "game/core/text.h"
#include "game/data/graphics/battle_anim_data.h"
#include "game/gen2/importer/world/battle_anim_reader.h"
#include "game/gen2/script/battle_anim_script.h"
#include "tests/gen2/kit_dump.h"

namespace tavrel::Gen2Import {
namespace {

struct AnimDump : KitDump {
    // The base is built before `at`, so the layout is already there when the reference binds to
    // part of it.
    explicit AnimDump(const char* id)
        : KitDump(id, {write_moves, write_places, write_battle_anims}), at(layout->battle_anims) {}

    const Gen2Layout::LayoutProfile::BattleAnims& at;
};

TEST(BattleAnimChecks, EachTableFindsItsOwnFault) {
    const AnimDump dump("quenloe");
    const auto& at = dump.at;
    const auto check = verify_battle_anims;
    // behind() follows an entry of a pointer table, so these are the places in the dump where
    // script 33 and frameset 15 begin.
    const int tackle = dump.behind(at.scripts, 33), flame = dump.behind(at.framesets, 15);
    // Turns a place in the dump into the address the messages print: with banks of 0x4000 bytes,
    // 0x8123 becomes $4123.
    const auto address = [](int offset) {
        return static_cast<unsigned>(0x4000 + offset % RomFile::BANK_SIZE);
    };
    // Both strings need names, because the fault list holds only their c_str() pointers.
    const std::string astray = format_text(
        "Battle animation body at $%04X branches to $8000, outside the bank.", address(tackle));
    const std::string unknown =
        format_text("Frameset stream at $%04X names OAM set 216, past the table.", address(flame));
    // The offsets follow from the record sizes. Pointers take 2 bytes, so scripts + 66 is entry
    // 33; OAM sets take 4 and objects 6, so objects + 8 to + 11 are bytes 2 to 5 of object 1. A
    // count is itself the first bad number: 185 framesets end at 184, and 216 OAM sets at 215.
    expect_faults(
        dump,
        {
            {check,
             at.scripts + 66,
             {0, 0x80},
             "Battle animation 33 points at $8000, outside the bank."},
            {check,
             dump.behind(at.scripts, 1) + 4,
             {2},
             "Battle animation 1 is not POUND's: byte 4 is $02, expected $31."},
            {check, tackle, {0xFC, 0x00, 0x80}, astray.c_str()},
            {check, at.sine + 32, {1}, "Battle animation sine table byte 32 is $01, expected $00."},
            {check, at.framesets + 8, {0, 0x3F}, "Frameset 4 points at $3F00, outside the bank."},
            {check, flame, {216}, unknown.c_str()},
            {check, at.oam_sets + 5, {0}, "OAM set 1 holds no sprites."},
            {check,
             at.oam_sets + 6,
             {0, 0x3F},
             "OAM set 1 points at $3F00 for 4 sprites, outside the bank."},
            {check,
             at.object_gfx + 5,
             {0xFF},
             "Battle animation graphics 1 point outside the cartridge."},
            {check,
             at.objects + 8,
             {185},
             "Battle animation object 1 names frameset 185, past the table."},
            {check,
             at.objects + 9,
             {80},
             "Battle animation object 1 names callback 80, past the table."},
            {check,
             at.objects + 10,
             {8},
             "Battle animation object 1 names palette 8, past the eight."},
            {check,
             at.objects + 11,
             {42},
             "Battle animation object 1 names graphics 42, past the table."},
        });
}

/// Tables that all lead to one entry each, which lies before its table. Bank 1, so that a place in
/// the dump is its address.
struct SmallAnims {
    // What the constructor does not write stays zero, so the object table is 188 records of zeros.
    Bytes bytes = Bytes(0x8000);
    Gen2Layout::LayoutProfile layout;

    // The areas must not run into each other: the script table ends at 0x5000 + 278 * 2 = 0x522C,
    // before FRAMES, and the objects at 0x6A00 + 188 * 6 = 0x6E68, before SINE.
    static constexpr int SCRIPT = 0x4000, SCRIPTS = 0x5000, FRAMES = 0x5400, FRAMESETS = 0x5800,
                         SPRITES = 0x5E00, SETS = 0x6000, GFX = 0x6800, OBJECTS = 0x6A00,
                         SINE = 0x7000;

    SmallAnims() {
        layout.id = "belvan";
        layout.battle_anims.scripts = SCRIPTS;
        layout.battle_anims.objects = OBJECTS;
        layout.battle_anims.sine = SINE;
        layout.battle_anims.framesets = FRAMESETS;
        layout.battle_anims.oam_sets = SETS;
        layout.battle_anims.object_gfx = GFX;
        const Bytes blow = {0xD1, 0x01, 0xE0, 0x01, 0x31, 0xD0, 0x08, 0x88, 0x38,
                            0x00, 0x06, 0xD0, 0x01, 0x88, 0x38, 0x00, 0x10, 0xFF};
        put(SCRIPT, blow);
        put(FRAMES, {0, 1, 0xFD, 1, 0xFF});
        for (int i = 0; i < 278; ++i) {
            put(SCRIPTS + i * 2, {SCRIPT & 0xFF, SCRIPT >> 8});
        }
        for (int i = 0; i < 185; ++i) {
            put(FRAMESETS + i * 2, {FRAMES & 0xFF, FRAMES >> 8});
        }
        for (int i = 0; i < 216; ++i) {
            put(SETS + i * 4, {0, 2, SPRITES & 0xFF, SPRITES >> 8});
        }
        for (int i = 0; i < Gen2Layout::BATTLE_ANIM_SINE_SAMPLES; ++i) {
            const int word = Gen2Layout::BATTLE_ANIM_SINE_WAVE[static_cast<std::size_t>(i)];
            put(SINE + i * 2,
                {static_cast<std::uint8_t>(word), static_cast<std::uint8_t>(word >> 8)});
        }
    }
    // There is no bounds check, so at + data.size() must stay within the 0x8000 bytes.
    void put(int at, const Bytes& data) { std::ranges::copy(data, bytes.begin() + at); }

    BattleAnimsRead read() const { return read_battle_anims(RomFile::from_bytes(bytes), layout); }
};

TEST(BattleAnimReader, KeepsWhatLiesBeforeATable) {
    const SmallAnims small;
    const RomFile rom = RomFile::from_bytes(small.bytes);
    const BattleAnimsRead anims = read_battle_anims(rom, small.layout);
    ASSERT_TRUE(anims.ok) << anims.message;
    EXPECT_EQ(anims.scripts.address, SmallAnims::SCRIPT);
    EXPECT_EQ(anims.scripts.table, SmallAnims::SCRIPTS);
    // The region runs from the body to the end of its table: 0x1000 bytes up to 0x5000, then 278
    // pointers, 4652 bytes in all.
    EXPECT_EQ(anims.scripts.bytes.size(), 0x1000u + 278 * 2);
    EXPECT_EQ(anims.framesets.address, SmallAnims::FRAMES);
    EXPECT_EQ(anims.oam_sets.address, SmallAnims::SPRITES);
    EXPECT_EQ(anims.objects.bytes.size(), 188u * 6);
}

TEST(BattleAnimReader, GivesUpOnWhatNeverEnds) {
    constexpr int LONG = 0x4100, CODES = 0x7800;
    // Sends script 0 alone to a run of waits closed by 0xFF; the others keep the short body. An
    // empty message means the read succeeded.
    const auto with_script = [&](int waits) {
        SmallAnims small;
        small.put(SmallAnims::SCRIPTS, {LONG & 0xFF, LONG >> 8});
        small.put(LONG, Bytes(static_cast<std::size_t>(waits), 1));
        small.put(LONG + waits, {0xFF});
        return small.read().message;
    };
    // The end counts too: 1023 waits and the 0xFF make 1024 commands, and one more is too many.
    EXPECT_EQ(with_script(1023), "");
    EXPECT_EQ(with_script(1024), "Battle animation body at $4100 never ends.");

    const auto with_frames = [&](int steps) {
        SmallAnims small;
        small.put(SmallAnims::FRAMESETS, {CODES & 0xFF, CODES >> 8});
        // The steps before the end need no writing, as the zeros already there serve as pairs of
        // 0, 0. Again the end counts, so 255 steps pass and 256 do not.
        small.put(CODES + steps * 2, {0xFE});
        return small.read().message;
    };
    EXPECT_EQ(with_frames(255), "");
    EXPECT_EQ(with_frames(256), "Frameset stream at $7800 never ends.");
}

TEST(BattleAnimImport, ReadsBackWhatTheCountryShows) {
    constexpr LayoutCheck CHECKS[] = {{"verify_battle_anims", verify_battle_anims}};
    constexpr ImportStep STEPS[] = {{"import_battle_anims", import_battle_anims}};
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        SCOPED_TRACE(id);
        const TestGame game = AnimDump(id).imported({CHECKS, STEPS, {}});

        // A lunge: the foe's feet are held, the picture moves, something bursts.
        const BattleAnimRegion scripts = *game->animations().battle_anim_region("scripts");
        Gen2BattleAnimScript bump(scripts.data, scripts.address,
                                  game->animations().battle_anim_address(33));
        std::vector<Gen2BattleAnimScript::Name> seen;
        // The cap turns a script that does not end into a failed expectation instead of a hang.
        for (int frame = 0; frame < 60 && !bump.finished(); ++frame) {
            for (const auto& command : bump.advance_frame()) {
                seen.push_back(command.name);
            }
        }
        EXPECT_TRUE(bump.finished() && !bump.failed());
        EXPECT_EQ(std::ranges::count(seen, Gen2BattleAnimScript::BG_EFFECT), 3);
        EXPECT_EQ(std::ranges::count(seen, Gen2BattleAnimScript::OBJ), 1);

        const BattleAnimObject burst = *game->animations().battle_anim_object(1);
        EXPECT_EQ(burst.gfx, 1);
        // Bank and address are taken from the value under test, so only the first and last fields
        // are really compared. The 20 returns below as 20 tiles of 64 pixels.
        EXPECT_EQ(game->animations().battle_anim_gfx(1),
                  (BattleAnimGfx{20, game->animations().battle_anim_gfx(1)->bank,
                                 game->animations().battle_anim_gfx(1)->address, true}));
        EXPECT_EQ(game->animations().battle_anim_gfx_indices(1).size(), 20u * 64);
        EXPECT_EQ(game->animations().battle_anim_sine().size(), 64u);
        EXPECT_FALSE(game->animations().battle_anim_gfx(40)->sheet);
    }
}

/// Nobody may stand still in a fight, whatever the number of the animation and what it is told.
TEST(BattleAnimImport, EveryAnimationEnds) {
    const AnimDump dump("belvan");
    const RomFile rom = dump.rom();
    const BattleAnimsRead anims = read_battle_anims(rom, *dump.layout);
    for (int number = 0; number < anims.scripts.count; ++number) {
        for (const int parameter : {0, 1, 5}) {
            // The pointer is an address, not a place in the region's bytes; the script needs
            // anims.scripts.address beside it to relate the two.
            const int start = rom.u16le(dump.at.scripts + number * 2);
            Gen2BattleAnimScript script(anims.scripts.bytes, anims.scripts.address, start,
                                        parameter, {0, 0, 1});
            int frames = 0;
            for (; frames < 900 && !script.finished(); ++frames) {
                script.advance_frame();
            }
            EXPECT_TRUE(script.finished() && !script.failed()) << number << ", " << parameter;
        }
    }
}

} // namespace
} // namespace tavrel::Gen2Import
