/*
 * Reads the slot machine, the surfing game, the printer's messages and the diploma out of the
 * dump, as records of number lists or decoded text. The readers keep no state and can run in any
 * order; read_surfing builds on read_wave_functions, which turns machine code into kinds and
 * operands. An offset of 0 or less marks content that the edition does not have, and the surfing
 * and printer readers then return an empty record before they touch the dump.
 */
#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/importer/screens/minigame_reader.h"
#include "game/gen1/layout/field/hidden_objects.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/pages.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/layout/surfing.h"
#include "game/import/cache/rom_cache.h"
#include "game/import/layout/shared_content.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

Value read_slots(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int ROW = 20;
    List reels, palettes;
    for (int reel = 0; reel < SLOTS_WHEELS; ++reel) {
        reels.push_back(
            numbers_at(rom, layout.slots_wheels + reel * SLOTS_WHEEL_BYTES, SLOTS_WHEEL_BYTES));
    }
    // The palettes are joined into one flat list: with four colours each, colour c of palette p is
    // entry 4p + c.
    for (const Value& palette : read_pal_packet(rom, layout, layout.pal_packet_slots)) {
        const List& colours = as_list(palette);
        palettes.insert(palettes.end(), colours.begin(), colours.end());
    }
    return Record{
        {"tilemap", numbers_at(rom, layout.slots_tilemap, SLOTS_TILEMAP_ROWS * ROW)},
        {"reels", std::move(reels)},
        {"palettes", std::move(palettes)},
        {"blocks", read_attr_blocks(rom, layout.blk_packet_slots)},
        {"attributes", number_list(read_bg_map_attributes(rom, layout, layout.blk_packet_slots))}};
}

Value read_slots_text(const RomFile& rom, const LayoutProfile& layout) {
    return facility_texts(rom, layout, SLOTS_TEXT_AT);
}

namespace {

/// Loads the heights at both sides and the address of a pattern, then returns or goes on to one of
/// two other routines. Empty for any other code.
Record read_wave_function(const RomFile& rom, const LayoutProfile& layout, int at) {
    // The expected code is LD BC at 0, LD DE at 3 and the return or jump at 6, as each load takes
    // three bytes.
    constexpr int PATTERN_AT = 3, LAST_AT = 6;
    // This routine is recognised by its address alone, before any of its bytes is read, and its
    // record has no heights or pattern.
    if (at == layout.surfing_choose_wave) {
        return {{"kind", "choose"}};
    }
    const int bank = RomFile::bank_of(layout.surfing_wave_functions);
    // The word after LD DE is an address in the bank of the function table; less the start of the
    // patterns it becomes an offset into them.
    const int pattern =
        RomFile::linear(bank, rom.u16le(at + PATTERN_AT + 1)) - layout.surfing_wave_patterns;
    // A pattern must begin exactly on a row of its table. If rows took 8 bytes, an offset of 16
    // would be pattern 2, while 17 or a negative one would be refused.
    if (rom.u8(at) != SCRIPT_LD_BC || rom.u8(at + PATTERN_AT) != SCRIPT_LD_DE || pattern < 0 ||
        pattern % SURFING_WAVE_PATTERN_SIZE != 0 ||
        pattern / SURFING_WAVE_PATTERN_SIZE >= SURFING_WAVE_PATTERNS) {
        return {};
    }
    // Worked out even where a return follows, but only the two jump cases look at it.
    const int target = banked(bank, rom.u16le(at + LAST_AT + 1));
    const char* kind = nullptr;
    if (rom.u8(at + LAST_AT) == SCRIPT_RET) {
        kind = "hold";
    } else if (rom.u8(at + LAST_AT) == SCRIPT_JP && target == layout.surfing_advance_wave) {
        kind = "advance";
    } else if (rom.u8(at + LAST_AT) == SCRIPT_JP && target == layout.surfing_reset_wave) {
        kind = "reset";
    }
    // LD BC stores its low byte first, so C at +1 is the right height and B at +2 the left one:
    // the operand $0509 gives left 5 and right 9.
    return kind ? Record{{"kind", kind},
                         {"left", rom.u8(at + 2)},
                         {"right", rom.u8(at + 1)},
                         {"pattern", pattern / SURFING_WAVE_PATTERN_SIZE}}
                : Record();
}

} // namespace

List read_wave_functions(const RomFile& rom, const LayoutProfile& layout) {
    List functions;
    for (int row = 0; row < SURFING_WAVE_FUNCTIONS; ++row) {
        Record function = read_wave_function(
            rom, layout, near_target(rom, layout.surfing_wave_functions + row * POINTER_SIZE));
        // One unknown routine empties the whole list, because leaving it out would shift the
        // functions behind it to wrong numbers.
        if (function.empty()) {
            return {};
        }
        functions.push_back(std::move(function));
    }
    return functions;
}

Value read_surfing(const RomFile& rom, const LayoutProfile& layout) {
    if (layout.surfing_minigame <= 0) {
        return Record();
    }
    constexpr int STATE_SIZE = 3, LONGEST = 64;
    // A tile map is read as one byte a cell without an end mark, so the size alone sets its
    // length: 20 by 18 cells are 360 bytes.
    const auto tile_map = [&](int offset, Size size) {
        return numbers_at(rom, offset, size.width * size.height);
    };
    const auto string = [&](int offset) {
        return number_list(bytes_before(rom, offset, Gen1Text::TERMINATOR, LONGEST));
    };
    // These places are matched by index with SURFING_TEXT_TILES, which gives the name and the
    // number of tiles, so both must keep the same order.
    const int text_places[] = {layout.surfing_hi_score_text, layout.surfing_hp_left_text,
                               layout.surfing_radness_text, layout.surfing_total_text};
    Record texts;
    for (std::size_t i = 0; i < std::size(text_places); ++i) {
        texts[SURFING_TEXT_TILES[i].name] =
            numbers_at(rom, text_places[i], SURFING_TEXT_TILES[i].tiles);
    }
    return Record{
        {"spawn_states",
         byte_rows(rom, layout.surfing_spawn_states, SURFING_SPAWN_STATES, STATE_SIZE)},
        {"frames", read_animated_object_frames(rom, layout.surfing_frames, SURFING_FRAMESETS)},
        {"oam_sets", read_animated_object_oam(rom, layout.surfing_oam, SURFING_OAM_SETS)},
        {"ly_sine", signed_numbers_at(rom, layout.surfing_ly_sine, SURFING_LY_SINE_BYTES)},
        {"sine_words", words_at(rom, layout.surfing_sine_words, SURFING_SINE_WORDS)},
        {"metatiles",
         byte_rows(rom, layout.surfing_metatiles, SURFING_METATILES, SURFING_METATILE_TILES)},
        {"wave_patterns", byte_rows(rom, layout.surfing_wave_patterns, SURFING_WAVE_PATTERNS,
                                    SURFING_WAVE_PATTERN_SIZE)},
        {"wave_functions", read_wave_functions(rom, layout)},
        {"wave_starts", numbers_at(rom, layout.surfing_wave_starts, SURFING_WAVE_STARTS)},
        {"tempos", words_at(rom, layout.surfing_tempos, SURFING_TEMPOS)},
        {"tilemaps",
         Record{{"beach_intro", tile_map(layout.surfing_beach_intro, SURFING_BEACH_INTRO)},
                {"title", tile_map(layout.surfing_title_tilemap, SURFING_TITLE_TILEMAP)},
                {"beach_outro", tile_map(layout.surfing_beach_outro, SURFING_BEACH_OUTRO)},
                {"use_control_pad",
                 numbers_at(rom, layout.surfing_use_control_pad, SURFING_USE_CONTROL_PAD_TILES)},
                {"to_surf_rad",
                 numbers_at(rom, layout.surfing_to_surf_rad, SURFING_TO_SURF_RAD_TILES)}}},
        {"texts", std::move(texts)},
        {"static_tiles", numbers_at(rom, layout.surfing_static_tiles, SURFING_STATIC_TILES)},
        {"status_bar", numbers_at(rom, layout.surfing_status_bar, SURFING_STATUS_BAR_TILES)},
        {"high_score",
         Record{{"tilemap_1", tile_map(layout.high_score_tilemap_1, HIGH_SCORE_TILEMAP_1)},
                {"tilemap_2", tile_map(layout.high_score_tilemap_2, HIGH_SCORE_TILEMAP_2)},
                {"beach", string(layout.high_score_beach_text)},
                {"hi", string(layout.high_score_hi_text)},
                {"points", string(layout.high_score_points_text)}}},
        {"portrait", Record{{"ot", string(layout.portrait_ot_text)},
                            {"id", string(layout.portrait_id_text)},
                            {"stats", string(layout.portrait_stats_text)},
                            {"blank", string(layout.portrait_blank_text)}}}};
}

Value read_printer_strings(const RomFile& rom, const LayoutProfile& layout) {
    Record strings;
    if (layout.printer_strings <= 0) {
        return strings;
    }
    const auto string = [&](int offset) {
        return Gen1Text::decode(rom, offset, PRINTER_STRING_MAX);
    };
    int pointer = layout.printer_strings;
    // The address table is walked in step with the names, so their order decides which text is
    // stored under which name.
    for (const std::string_view name : SharedContent::PRINTER_STATUS_STRINGS) {
        strings[name] = string(near_target(rom, pointer));
        pointer += POINTER_SIZE;
    }
    // The loop leaves the pointer at the address that follows the status strings, which belongs to
    // this text. The last text has an offset of its own in the profile and needs no address from
    // the table.
    strings["wrong_device"] = string(near_target(rom, pointer));
    strings["press_b"] = string(layout.printer_press_b);
    return strings;
}

/// Empty strings between the four are passed over.
Value read_diploma(const RomFile& rom, const LayoutProfile& layout) {
    List strings;
    // The strings lie one after another without addresses, so each is found from the end of the
    // one before. If the dump ends first, the list stays shorter.
    for (int at = layout.diploma_strings; strings.size() < DIPLOMA_STRINGS && rom.in_bounds(at);
         ++at) {
        const Bytes codes = bytes_before(rom, at, Gen1Text::TERMINATOR, DIPLOMA_STRING_MAX);
        if (!codes.empty()) {
            strings.push_back(number_list(codes));
        }
        // This moves to the terminator, and the loop's own step goes past it: 5 codes at 100 lead
        // to 105, then to 106. Where there are no codes, only that step is taken.
        at += static_cast<int>(codes.size());
    }
    return Record{{"strings", std::move(strings)}};
}

} // namespace tavrel::Gen1Import
