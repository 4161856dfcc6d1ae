/*
 * Tests the opening, the slot machine, the surfing game and the credits at the places the layout
 * gives, and returns the refusal of the first test that fails. The readers hand back an empty or
 * short list for malformed data, which is why many tests just compare a size with the count the
 * layout constants expect. Code is tested by a single opcode at its start or close behind it.
 * Pieces that an edition may lack are skipped when their place is not above zero. Nothing is
 * written, so no verify function depends on another having run.
 */
#include "game/core/text.h"
#include "game/gen1/importer/layout_checks.h"
#include "game/gen1/importer/screens/minigame_reader.h"
#include "game/gen1/importer/screens/opening_reader.h"
#include "game/gen1/layout/attribute_blocks.h"
#include "game/gen1/layout/cable_club.h"
#include "game/gen1/layout/cutscenes.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/facility_texts.h"
#include "game/gen1/layout/field/hidden_objects.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/palettes.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/layout/surfing.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

/// A packet of colours or of where they go.
struct Packet {
    // Serves the refusal messages; nothing is looked up by it.
    const char* name;
    // Points to the member that holds the packet's offset, so one table serves all editions:
    // layout.*packet.place reads the number from the profile at hand.
    LayoutNumber Places::*place;
    // How many rows the packet must decode to. Only the loop over BLOCK_PACKETS reads it; the
    // other two tables leave it at 0.
    std::size_t rows = 0;
};

constexpr Packet PALETTE_PACKETS[] = {
    {"pal_packet_splash", &Places::pal_packet_splash},
    {"pal_packet_intro", &Places::pal_packet_intro},
    {"pal_packet_title", &Places::pal_packet_title},
};
constexpr Packet BLOCK_PACKETS[] = {
    {"blk_packet_splash", &Places::blk_packet_splash, OPENING_ATTR_BLK_ROWS},
    {"blk_packet_intro", &Places::blk_packet_intro, OPENING_ATTR_BLK_ROWS},
    {"blk_packet_title", &Places::blk_packet_title, OPENING_ATTR_BLK_ROWS},
    {"blk_packet_battle", &Places::blk_packet_battle, BATTLE_ATTR_BLK_ROWS},
    {"blk_packet_generic", &Places::blk_packet_generic, 1},
};

/// Those with a map for the colour model, by the names of their screens.
constexpr Packet MAPPED_PACKETS[] = {
    {"splash", &Places::blk_packet_splash}, {"intro", &Places::blk_packet_intro},
    {"title", &Places::blk_packet_title},   {"generic", &Places::blk_packet_generic},
    {"battle", &Places::blk_packet_battle}, {"slots", &Places::blk_packet_slots},
};

// Tests the packets of both tables above. Those of the slot machine are in neither and are tested
// by verify_slots.
Result check_packets(const RomFile& rom, const LayoutProfile& layout) {
    for (const Packet& packet : PALETTE_PACKETS) {
        // The first byte alone is compared, so this proves the place of the packet and not the
        // palettes in it.
        if (rom.u8(layout.*packet.place) != PAL_SET_COMMAND) {
            return Result::refusal(format_text("%s does not open on PAL_SET.", packet.name));
        }
    }
    for (const Packet& packet : BLOCK_PACKETS) {
        // A malformed packet comes back with another number of rows, so the size covers both a
        // wrong place and a wrong length.
        if (read_attr_blocks(rom, layout.*packet.place).size() != packet.rows) {
            return Result::refusal(
                format_text("%s does not hold %zu ATTR_BLK rows.", packet.name, packet.rows));
        }
    }
    return {};
}

/// What the colour model shows must be what the packets say.
Result check_attribute_maps(const RomFile& rom, const LayoutProfile& layout) {
    // A background map is 32 tiles wide, more than the screen shows, so the rows of a screen lie
    // 32 bytes apart. With 18 rows to a screen, two screens take 2 * 18 * 32 = 1152 bytes.
    constexpr std::size_t ROW = 32, TWO_SCREENS = 2 * SCREEN_HEIGHT_TILES * ROW;
    for (const Packet& packet : MAPPED_PACKETS) {
        const int place = layout.*packet.place;
        const Bytes map = read_bg_map_attributes(rom, layout, place);
        // Must come before the comparison below, which indexes the map without a test of its own.
        if (map.size() < TWO_SCREENS) {
            return Result::refusal(
                format_text("BGMapAttributes for %s holds %zu bytes.", packet.name, map.size()));
        }
        // Works out from the packet which palette each cell of the screen gets, row by row without
        // the hidden columns.
        const Bytes cells = cell_palettes(read_attr_blocks(rom, place));
        for (std::size_t cell = 0; cell < cells.size(); ++cell) {
            // Turns a cell of the screen into a place in the wider map. With 20 columns, cell 21
            // is row 1, column 1, and so byte 1 * 32 + 1 = 33.
            if (map[cell / SCREEN_WIDTH_TILES * ROW + cell % SCREEN_WIDTH_TILES] != cells[cell]) {
                return Result::refusal(
                    format_text("BGMapAttributes for %s differs from its ATTR_BLK at cell %zu.",
                                packet.name, cell));
            }
        }
    }
    return {};
}

Result check_tile_lists(const RomFile& rom, const LayoutProfile& layout) {
    constexpr Size CREATURE = {7, 7};
    for (int map = 0; map < INTRO_TILEMAPS; ++map) {
        // The tilemaps follow one another from INTRO_TILEMAP_FIRST, while the message counts them
        // from 1.
        if (!(read_tile_id_list(rom, layout, INTRO_TILEMAP_FIRST + map).size == CREATURE)) {
            return Result::refusal(format_text("ShadrokIntroTiles%d is not 7x7.", map + 1));
        }
    }
    // Tile codes of the trade start at 49, so the valid ones run from 49 up to, but not including,
    // 49 + TRADE_GFX_TILES.
    constexpr int FIRST_TILE = 49;
    for (const auto& [row, name] : TRADE_TILEMAPS) {
        const Bytes ids = read_tile_id_list(rom, layout, row).ids;
        // The test for an empty list is needed because any_of finds nothing in one, and a
        // malformed tilemap would pass.
        if (ids.empty() || std::ranges::any_of(ids, [](int tile) {
                return tile < FIRST_TILE || tile >= FIRST_TILE + TRADE_GFX_TILES;
            })) {
            return Result::refusal(
                format_text("%s's tilemap names a tile past TradingAnimationGraphics.",
                            std::string(name).c_str()));
        }
    }
    return {};
}

/// Pieces that only some editions have.
Result check_own_opening(const RomFile& rom, const LayoutProfile& layout) {
    // One place stands for the whole group: where there are no title creatures, the hops of the
    // second fighter are not tested either.
    if (layout.title_mons > 0) {
        for (int row = 0; row < TITLE_MONS; ++row) {
            // The table holds internal indexes, and a result below 1 means that the index belongs
            // to no species.
            if (dex_of_index(rom, layout, rom.u8(layout.title_mons + row)) < 1) {
                return Result::refusal(format_text("TitleMons row %d is no species.", row));
            }
        }
        if (read_kessaran_animations(rom, layout).size() != INTRO_KESSARAN_ANIMS) {
            return Result::refusal(
                "IntroKessaranAnimation1 to 7 do not each end on ANIMATION_END.");
        }
    }
    // The place is tested first, so an edition without these frames is not refused for a count of
    // zero.
    if (layout.ostrin_intro_frames > 0 &&
        read_animated_object_frames(rom, layout.ostrin_intro_frames, OSTRIN_INTRO_FRAMESETS)
                .size() != OSTRIN_INTRO_FRAMESETS) {
        return Result::refusal(
            "OstrinIntro_AnimatedObjectFramesData does not hold eleven framesets.");
    }
    return {};
}

} // namespace

// Runs the tests common to the editions first and those for single editions last. Once result is a
// refusal the later steps are passed over, so the caller gets the message of the first failure.
Result verify_opening(const RomFile& rom, const LayoutProfile& layout) {
    if (read_small_star_waves(rom, layout).size() != SPLASH_SMALL_STAR_WAVES) {
        return Result::refusal("SmallStarsWaveCoordsPointerTable does not hold four waves.");
    }
    Result result = check_packets(rom, layout);
    // Editions without a table of attribute maps have nothing to compare with the packets.
    if (result.ok && layout.bg_map_attributes_pointers > 0) {
        result = check_attribute_maps(rom, layout);
    }
    if (result.ok) {
        result = check_tile_lists(rom, layout);
    }
    if (result.ok && rom.u8(layout.trade_info_text) != TRADE_INFO_RULE) {
        result = Result::refusal("Trade_MonInfoText does not open on a rule.");
    }
    return result.ok ? check_own_opening(rom, layout) : result;
}

Result verify_surfing(const RomFile& rom, const LayoutProfile& layout) {
    if (layout.surfing_minigame <= 0) {
        return {}; // only the third edition has a beach
    }
    if (read_wave_functions(rom, layout).size() != SURFING_WAVE_FUNCTIONS) {
        return Result::refusal(
            "SurfingMinigame's WaveFunctions do not each load a slice and its heights.");
    }
    if (read_animated_object_frames(rom, layout.surfing_frames, SURFING_FRAMESETS).size() !=
        SURFING_FRAMESETS) {
        return Result::refusal("SurfingZumbrelFrames does not hold 28 framesets.");
    }
    // Looks for a call as the first byte of the minigame and as the fourth byte of the diploma,
    // three bytes behind its start.
    return rom.u8(layout.surfing_minigame) == SCRIPT_CALL &&
                   rom.u8(layout.print_diploma + 3) == SCRIPT_CALL
               ? Result()
               : Result::refusal(
                     "SurfingZumbrelMinigame or PrintDiploma does not open where pinned.");
}

Result verify_slots(const RomFile& rom, const LayoutProfile& layout) {
    // The word that a wheel begins with, stored low byte first: the bytes 0 and 2 read as 2 * 256
    // = 512.
    constexpr int SEVEN = 512;
    if (rom.u8(layout.start_slot_machine) != SCRIPT_LD_A_MEM) {
        return Result::refusal("StartSlotMachine does not open on ld a, [nn].");
    }
    for (int reel = 0; reel < SLOTS_WHEELS; ++reel) {
        // The wheels lie SLOTS_WHEEL_BYTES apart, so a wrong start or length shows up at one of
        // these words.
        if (rom.u16le(layout.slots_wheels + reel * SLOTS_WHEEL_BYTES) != SEVEN) {
            return Result::refusal(
                format_text("SlotMachineWheel%d does not open on SLOTS7.", reel + 1));
        }
    }
    if (rom.u8(layout.pal_packet_slots) != PAL_SET_COMMAND) {
        return Result::refusal("PalPacket_Slots does not open on PAL_SET.");
    }
    if (read_attr_blocks(rom, layout.blk_packet_slots).size() != SLOTS_ATTR_BLK_ROWS) {
        return Result::refusal("BlkPacket_Slots does not hold five ATTR_BLK rows.");
    }
    // The texts are looked up by the same name that the message gives, and one that does not
    // decode comes back empty.
    for (const TextSlot& text : SLOTS_TEXT_AT.texts()) {
        if (facility_text(rom, facility_text_offset(layout, SLOTS_TEXT_AT, text.name)).empty()) {
            return Result::refusal(format_text("The slot machine's %s box does not decode.",
                                               std::string(text.name).c_str()));
        }
    }
    return {};
}

// Proves the order of the credits first, since the later tests count on it. The strings come next,
// then the commands that name them, the creatures those commands show and the legal notice.
Result verify_credits(const RomFile& rom, const LayoutProfile& layout) {
    const Bytes order = read_credits_order(rom, layout);
    if (order.empty()) {
        return Result::refusal("CreditsOrder does not end on CRED_THE_END.");
    }
    const int count = credits_string_count(layout.id);
    // Starts at the end of the cartridge so that the first string lowers it.
    int lowest = rom.size();
    for (int string = 0; string < count; ++string) {
        const int at = credits_string_offset(rom, layout, string);
        lowest = std::min(lowest, at);
        if (read_credits_string(rom, at).empty()) {
            return Result::refusal(format_text("Credits string %d does not decode.", string));
        }
    }
    // The first string must begin right behind the pointers, which proves the number of strings.
    // With 60 two-byte pointers the lowest string stands 120 bytes behind the table. The test
    // compares offsets; the division only serves the message.
    if (const int rows = (lowest - layout.credits_text_pointers) / POINTER_SIZE;
        lowest != layout.credits_text_pointers + count * POINTER_SIZE) {
        return Result::refusal(
            format_text("CreditsTextPointers holds %d rows, not %d.", rows, count));
    }
    int creatures = 0;
    for (const int command : order) {
        // Commands below count name strings and those from CREDITS_THE_END on are special. A
        // number between the two would lead past the table of pointers.
        if (command >= count && command < CREDITS_THE_END) {
            return Result::refusal(
                format_text("CreditsOrder names string %d of %d.", command, count));
        }
        creatures += shows_creature(command) ? 1 : 0;
    }
    // The list of creatures has no length of its own here, so as many rows are tested as the order
    // has commands that show one.
    for (int slot = 0; slot < creatures; ++slot) {
        if (dex_of_index(rom, layout, rom.u8(layout.credits_mons + slot)) < 1) {
            return Result::refusal(format_text("CreditsMons row %d is no species.", slot));
        }
    }
    return read_copyright_rows(rom, layout).size() == COPYRIGHT_ROWS
               ? Result()
               : Result::refusal("CopyrightTextString is not three rows.");
}

} // namespace tavrel::Gen1Import
