/*
 * Tests whether a layout's offsets lead to readable texts, tables and warps in the given ROM. Each
 * verify function returns the first refusal it meets, with a message that names the place, or an
 * ok result when its tests hold. Texts are looked up with facility_text, the reader that the
 * importers use, and an empty answer counts as a failure. Runs of texts go through check_run, and
 * verify_intro also covers the name lists, the letter grids, the special warps and the link menu.
 */
#include <vector>

#include "game/core/text.h"
#include "game/gen1/importer/layout_checks.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/importer/texts/facility_runs.h"
#include "game/gen1/layout/cable_club.h"
#include "game/gen1/layout/cutscenes.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/pages.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

Result check_run(const RomFile& rom, const LayoutProfile& layout, const FacilityRun& run) {
    // The run holds a pointer to a member of the layout, so one function can check any run against
    // any layout.
    const int start = layout.*run.texts->run;
    if (start == ABSENT) {
        return {}; // other editions have it
    }
    for (const TextSlot& text : run.texts->texts()) {
        const int at = facility_text_offset(layout, *run.texts, text.name);
        // A failed decode shows only as an empty string, so a slot whose text is meant to be empty
        // could not pass here.
        if (facility_text(rom, at).empty()) {
            return Result::refusal(
                format_text("%s's %s box does not decode at $%05X.", std::string(run.name).c_str(),
                            std::string(text.name).c_str(), static_cast<unsigned>(at)));
        }
    }
    return {};
}

/// A new game's warp, then those to the rooms at the long wire.
Result check_special_warps(const RomFile& rom, const LayoutProfile& layout) {
    const auto map_of = [&](std::size_t row) {
        // Row 0 is the new game's warp and the club's rows count from 1, the same order in which
        // read_special_warps reads them.
        return rom.u8(layout.new_game_warp + static_cast<int>(row) * SPECIAL_WARP_SIZE);
    };
    // Tileset numbers count from 0, so one equal to the count is already out of range.
    if (!is_real_map(map_of(0)) ||
        rom.u8(layout.new_game_warp + NEW_GAME_WARP_TILESET_AT) >= tileset_count(layout.id)) {
        return Result::refusal(format_text("NewGameWarp names map %d.", map_of(0)));
    }
    for (std::size_t row = 1; row <= CABLE_CLUB_WARP_ROWS.size(); ++row) {
        // The integer division finds the first row of each pair: rows 1 and 2 give 1, rows 3 and 4
        // give 3. Both rows of a pair must lead to the same map, and a host is simply compared
        // with itself.
        const std::size_t host = (row - 1) / 2 * 2 + 1; // whose guest follows
        if (!is_real_map(map_of(row)) || map_of(row) != map_of(host)) {
            return Result::refusal(format_text("%s's special warp names map %d.",
                                               std::string(CABLE_CLUB_WARP_ROWS[row - 1]).c_str(),
                                               map_of(row)));
        }
    }
    return {};
}

} // namespace

Result verify_facility_text(const RomFile& rom, const LayoutProfile& layout) {
    // The runs of the mart, the day care and the trades are not in facility_runs(), so they are
    // added around it to pass the same check.
    std::vector<FacilityRun> runs = {{"mart", &MART_TEXT_AT}, {"day_care", &DAY_CARE_TEXT_AT}};
    runs.insert(runs.end(), facility_runs().begin(), facility_runs().end());
    runs.push_back({"npc_trade", &NPC_TRADE_TEXT_AT});
    for (const FacilityRun& run : runs) {
        if (Result result = check_run(rom, layout, run); !result.ok) {
            return result;
        }
    }
    // The greeting lies outside the mart's run and has its own offset, so the loop above does not
    // reach it.
    return facility_text(rom, layout.mart_greeting).empty()
               ? Result::refusal("VellmartGreetingText does not decode.")
               : Result();
}

Result verify_dex_ratings(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int WHOLE_INDEX = 152;
    if (facility_text(rom, layout.dex_ratings - TEXT_FAR_STUB_BYTES).empty()) {
        return Result::refusal("DexCompletionText does not decode.");
    }
    for (int row = 0; row < DEX_RATING_ROWS; ++row) {
        const int at = layout.dex_ratings + row * DEX_RATING_ROW_SIZE, threshold = rom.u8(at);
        // Thresholds climb by one DEX_RATING_STEP per row, starting at one step in row 0, so row 2
        // must read three steps. The last row leaves that pattern and must read 152.
        if (threshold != (row == DEX_RATING_ROWS - 1 ? WHOLE_INDEX : (row + 1) * DEX_RATING_STEP)) {
            return Result::refusal(format_text("DexRatingsTable row %d reads %d.", row, threshold));
        }
        if (facility_text(rom, near_target(rom, at + 1)).empty()) {
            return Result::refusal(format_text("DexRatingsTable row %d has no text.", row));
        }
    }
    return {};
}

Result verify_intro(const RomFile& rom, const LayoutProfile& layout) {
    // Both runs end up in one record of the intro, so they are checked together and share one
    // message.
    for (const TextSlots* run : {&INTRO_TEXT_AT, &INTRO_NAME_TEXT_AT}) {
        for (const TextSlot& text : run->texts()) {
            if (facility_text(rom, facility_text_offset(layout, *run, text.name)).empty()) {
                return Result::refusal(format_text("the intro's %s box does not decode.",
                                                   std::string(text.name).c_str()));
            }
        }
    }
    constexpr int MENU_CODES = 48;
    const ExpectedText new_name = layout.text("new_name");
    for (const auto& [name, offset] :
         {std::pair("default_names_player", layout.default_names_player),
          std::pair("default_names_rival", layout.default_names_rival)}) {
        const std::string read = Gen1Text::decode(rom, offset, MENU_CODES);
        // read_names takes the first row for the one that asks for another name, so both lists
        // must open on that text.
        if (!new_name.opens(read)) {
            // Only what stands before the first '<' is quoted. Without one, find gives npos and
            // substr keeps the whole text.
            return Result::refusal(format_text("%s opens on \"%s\", not \"%s\".", name,
                                               read.substr(0, read.find('<')).c_str(),
                                               new_name.c_str()));
        }
    }
    for (const int table : {0, ALPHABET_STRIDE}) {
        // Cells count from 0, so the last one of a grid is ROWS * COLUMNS - 1 from its start.
        // Testing that cell in both grids also tests the stride between them.
        const int last = table + ALPHABET_ROWS * ALPHABET_COLUMNS - 1;
        if (rom.u8(layout.intro_alphabet + last) != CHAR_ED) {
            return Result::refusal(format_text("the alphabet at +$%02X does not end on <ED>.",
                                               static_cast<unsigned>(table)));
        }
    }
    if (Result warps = check_special_warps(rom, layout); !warps.ok) {
        return warps;
    }
    const std::string read = Gen1Text::decode(rom, layout.link_menu_rows, MENU_CODES);
    const ExpectedText first = layout.text("link_menu_first_row");
    return first.opens(read) ? Result()
                             : Result::refusal(format_text(
                                   "CableClubOptionsText opens on \"%s\", not \"%s\".",
                                   read.substr(0, read.find('<')).c_str(), first.c_str()));
}

} // namespace tavrel::Gen1Import
