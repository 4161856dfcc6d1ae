/*
 * Tests whether the layout's offsets for the puzzle, the slot machine, the card flip and the
 * magnet train lead to data of the right shape. The first three pass at once if the layout has no
 * section for them, while the train has to be there. Reading a section proves little by itself, so
 * the checks look for patterns that chance data would hardly show: symbols that repeat, a column
 * of lights, tile codes within a range. The first mismatch ends a check with a refusal.
 */
#include <algorithm>

#include "game/core/text.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/importer/screens/minigame_reader.h"
#include "game/gen2/layout/graphics/font.h"
#include "game/gen2/layout/screens/link_screens.h"
#include "game/gen2/layout/screens/minigames.h"
#include "game/gen2/layout/world/tilesets.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

/// A light in each row, then tiles of the game's own sheets.
bool is_card_board(const Bytes& cells) {
    for (std::size_t i = 0; i < cells.size(); ++i) {
        const bool is_light = i % CARD_FLIP_TILEMAP_COLUMNS == 0;
        // The index runs through the map row by row, so a remainder of 0 is the first column. That
        // one must hold the unlit light, and all others a code below the font's first.
        if (is_light ? cells[i] != CARD_FLIP_LIGHT_OFF_TILE : cells[i] >= FONT_FIRST_CODE) {
            return false;
        }
    }
    return true;
}

} // namespace

Result verify_glyvane_puzzle(const RomFile& rom, const LayoutProfile& layout) {
    if (layout.glyvane_puzzle.section < 0) {
        return {}; // no puzzle on this cartridge
    }
    // This is also empty if the border tiles, which lie outside the section, do not fit into the
    // cartridge.
    const SectionData art = read_puzzle_art(rom, layout);
    if (art.empty()) {
        return Result::refusal("The Glyvane puzzle section does not walk.");
    }
    // The puzzle has no palette offset of its own; the import takes its colours from the
    // predefined palettes, so their pin is needed too.
    if (layout.predef_pals < 0) {
        return Result::refusal("No PredefPals pin for the Glyvane puzzle palette.");
    }
    return {};
}

Result verify_slots(const RomFile& rom, const LayoutProfile& layout) {
    if (layout.slots.section < 0) {
        return {}; // no slot machine on this cartridge
    }
    const SectionData machine = read_section(rom, layout.slots.section, SLOTS_SECTION);
    if (machine.empty()) {
        return Result::refusal("The slot machine section does not walk.");
    }
    const Bytes& reels = machine.at("reels");
    // The reels lie one behind another, each a strip of SLOTS_REEL_STRIP symbols.
    for (int reel = 0; reel < SLOTS_REELS; ++reel) {
        const auto symbols = reels.begin() + std::ptrdiff_t{reel} * SLOTS_REEL_STRIP;
        // A strip is longer than its reel: behind the SLOTS_REEL_SIZE symbols the first ones come
        // again. The tail must equal the start of the same strip.
        if (!std::equal(symbols + SLOTS_REEL_SIZE, symbols + SLOTS_REEL_STRIP, symbols)) {
            return Result::refusal(
                format_text("Reel %d does not repeat its own first symbols.", reel + 1));
        }
    }
    // A text that cannot be reached is kept as an empty one under its name, which lets the refusal
    // say which it was.
    for (const auto& [name, text] : read_slot_texts(rom, layout)) {
        if (as_text(text).empty()) {
            return Result::refusal("The slot machine's " + std::string(name) + " text is not one.");
        }
    }
    if (layout.slots.palettes < 0) {
        return Result::refusal("No pin for the slot machine's palettes.");
    }
    return {};
}

Result verify_card_flip(const RomFile& rom, const LayoutProfile& layout) {
    if (layout.card_flip.section < 0) {
        return {}; // no card flip on this cartridge
    }
    const SectionData table = read_section(rom, layout.card_flip.section, CARD_FLIP_SECTION);
    if (table.empty()) {
        return Result::refusal("The card flip section does not walk.");
    }
    if (!is_card_board(table.at("tilemap"))) {
        return Result::refusal("The card flip tilemap is not one.");
    }
    // Here a single bad text empties the whole record, so no name can be given.
    if (read_card_texts(rom, layout).empty()) {
        return Result::refusal("The card flip's texts do not walk.");
    }
    if (layout.card_flip.palettes < 0) {
        return Result::refusal("No pin for the card flip's palettes.");
    }
    return {};
}

Result verify_magnet_train(const RomFile& rom, const LayoutProfile& layout) {
    const SectionData maps = read_train_maps(rom, layout);
    if (maps.empty()) {
        return Result::refusal("The magnet train's tilemaps do not walk.");
    }
    // Two full rows of the background map.
    constexpr std::ptrdiff_t REPEATED = 2 * MAGNET_TRAIN_BG_COLUMNS;
    const Bytes& bushes = maps.at("bg");
    // The first two rows have to come again as the last two.
    if (!std::equal(bushes.begin(), bushes.begin() + REPEATED, bushes.end() - REPEATED)) {
        return Result::refusal("The magnet train's bushes do not repeat.");
    }
    for (const auto& [name, codes] : maps) {
        // Both maps may only name tiles that a tileset's blocks can use. The search stops at the
        // first code beyond them, and the refusal shows it in hex.
        const auto wrong =
            std::ranges::find_if(codes, [](int code) { return code >= TILESET_BLOCK_TILES; });
        if (wrong != codes.end()) {
            return Result::refusal(format_text("The magnet train's %s tilemap names tile $%02X.",
                                               std::string(name).c_str(),
                                               static_cast<unsigned>(*wrong)));
        }
    }
    return {};
}

} // namespace tavrel::Gen2Import
