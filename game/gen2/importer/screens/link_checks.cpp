/*
 * Decides whether the offsets a layout gives for gifts, the printer and the trade border really
 * lead to that data in the cartridge at hand. Each verify function stops at the first thing that
 * does not fit and returns a refusal that tells it; a default Result means that nothing was found
 * wrong. Prompt, printer texts, diploma and border come through the functions of link_reader,
 * which the import calls as well, so both sides decode the same bytes in the same way. The
 * functions share no state and need no order among themselves.
 */
#include <algorithm>

#include "game/core/text.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/importer/screens/link_reader.h"
#include "game/gen2/layout/graphics/font.h"
#include "game/gen2/layout/screens/link_screens.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// What a gift may be: items, and things for the player's room.
constexpr int MYSTERY_GIFT_ITEM_NUMBERS[MYSTERY_GIFT_TABLE_ROWS] = {
    173, 78, 84, 80, 79, 74, 41, 51, 49, 83, 44, 53, 33,  185, 186, 188, 109, 174, 39,
    4,   42, 43, 65, 63, 24, 22, 34, 23, 64, 21, 40, 140, 26,  62,  32,  187, 189};
// Like the items above, these are compared by position: a table with the right numbers in another
// order is refused.
constexpr int MYSTERY_GIFT_DECO_NUMBERS[MYSTERY_GIFT_TABLE_ROWS] = {
    22, 26, 27, 28, 29, 30, 31, 32, 33, 34, 13, 14, 16, 35, 37, 38, 8,  9, 15,
    17, 23, 25, 1,  2,  4,  5,  6,  7,  10, 18, 41, 12, 42, 20, 3,  36, 39};

// Compares the table byte by byte and reports the first row that differs. The numbers are indexed
// without a check of their own, so they must be at least as many as the rows viewed.
Result check_gift_table(const RomFile& rom, const char* name, int offset,
                        std::span<const int> numbers) {
    const ByteView rows = rom.view(offset, MYSTERY_GIFT_TABLE_ROWS);
    if (rows.empty()) {
        return Result::refusal(format_text("MysteryGift %s is outside the cartridge.", name));
    }
    for (std::size_t i = 0; i < rows.size(); ++i) {
        if (rows[i] != numbers[i]) {
            // Rows count from 0 and values are shown in hex: an item table with 85 in place of 84
            // gives "row 2 is $55, expected $54".
            return Result::refusal(format_text("MysteryGift %s row %zu is $%02X, expected $%02X.",
                                               name, i, static_cast<unsigned>(rows[i]),
                                               static_cast<unsigned>(numbers[i])));
        }
    }
    return {};
}

} // namespace

Result verify_mystery_gift(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::MysteryGift& gift = layout.mystery_gift;
    // The block counts as absent only if both pins are negative. With just one of them negative
    // the single checks below decide.
    if (gift.gfx < 0 && gift.items < 0) {
        return Result::refusal("The cartridge has no Mystery Gift block.");
    }
    Result table = check_gift_table(rom, "items", gift.items, MYSTERY_GIFT_ITEM_NUMBERS);
    if (table.ok) {
        table = check_gift_table(rom, "decos", gift.decos, MYSTERY_GIFT_DECO_NUMBERS);
    }
    if (!table.ok) {
        return table;
    }
    // The count comes from the layout, not from the cartridge. Zero or less has to be refused
    // first, since a product of no bytes would say nothing about whether the graphics are there.
    if (gift.tiles <= 0 || !rom.in_bounds(gift.gfx, gift.tiles * TILE_BYTES_2BPP)) {
        return Result::refusal("MysteryGiftGFX runs past the cartridge.");
    }
    for (const auto& [name, offset, bytes] :
         {std::tuple("background", gift.background, MYSTERY_GIFT_BACKGROUND_BYTES),
          {"gfx2", gift.gfx2, MYSTERY_GIFT_GFX2_TILES * TILE_BYTES_2BPP}}) {
        // A negative offset passes, so a layout may leave out either piece. One that is given has
        // to fit as a whole.
        if (offset >= 0 && !rom.in_bounds(offset, bytes)) {
            return Result::refusal(format_text("MysteryGift %s runs past the cartridge.", name));
        }
    }
    // A colour takes two bytes, low byte first.
    constexpr int PALETTE_BYTES = MYSTERY_GIFT_PALETTE_COLORS * 2;
    if (gift.palettes <= 0 || !rom.in_bounds(gift.palette, gift.palettes * PALETTE_BYTES)) {
        return Result::refusal("The Mystery Gift palette is out of bounds.");
    }
    // $7FFF sets all three five-bit channels to 31, which is white. In the cartridge it stands as
    // the bytes $FF $7F.
    if (const int colour = rom.u16le(gift.palette); colour != 0x7FFF) {
        return Result::refusal(
            format_text("The Mystery Gift palette opens on $%04X, not white.", colour));
    }
    // A prompt that cannot be read comes back as an empty string, so it goes through the same test
    // as a wrong one.
    const std::string prompt = read_gift_prompt(rom, layout);
    if (!layout.text("mystery_gift.prompt").opens(prompt)) {
        return Result::refusal("The Mystery Gift prompt reads \"" + prompt + "\".");
    }
    return {};
}

Result verify_printer(const RomFile& rom, const LayoutProfile& layout) {
    if (layout.diploma < 0) {
        return {}; // no diploma on this cartridge
    }
    // Empty stands for two cases here: the section could not be read, or a page names a tile that
    // the diploma does not have.
    if (read_diploma_art(rom, layout).empty()) {
        return Result::refusal("The diploma's art and tilemaps do not walk.");
    }
    const Record texts = read_printer_texts(rom, layout);
    if (texts.empty()) {
        return Result::refusal("The printer's status strings do not walk.");
    }
    const std::string first = text_of(texts, "checking_link");
    // The reader judges no wording; it only asks that the first string be empty and that the
    // others can be read one behind the other. Comparing one known message is what ties the offset
    // to this very run of strings.
    if (!layout.text("printer_strings.checking_link").stands_in(first)) {
        return Result::refusal("The printer's status run opens on \"" + first + "\".");
    }
    if (layout.glyvane_printer_glyphs < 0) {
        return Result::refusal("No pin for the Glyvane printer's own glyphs.");
    }
    return {};
}

Result verify_link_border(const RomFile& rom, const LayoutProfile& layout) {
    // Unlike a missing diploma, a missing border is refused.
    if (layout.link_border < 0) {
        return Result::refusal("No pin for the trade screen's border.");
    }
    const SectionData art = read_border_art(rom, layout);
    if (art.empty()) {
        return Result::refusal("The trade screen's border does not walk.");
    }
    // The reader adds the maps wherever the layout has an offset for them, whatever the edition.
    // Comparing the two flags therefore catches both a third edition without its maps and another
    // edition with them.
    const bool has_screen = art.contains("screen"), third = layout.id == RomRegistry::QUENLOE;
    if (has_screen != third) {
        return Result::refusal(format_text("The trade border %s a screen tilemap.",
                                           has_screen ? "carries" : "carries no"));
    }
    if (third) {
        // The subspan does not check its range. It relies on the border tiles having been cut to
        // the full count of this edition, and on the textbox tiles lying within that count.
        const ByteView textbox = ByteView(art.at("tiles"))
                                     .subspan(LINK_TEXTBOX_FIRST_TILE * TILE_BYTES_2BPP,
                                              LINK_TEXTBOX_TILES * TILE_BYTES_2BPP);
        // Blank means that each byte is zero; a single other byte is enough to pass.
        if (std::ranges::count(textbox, 0) == std::ssize(textbox)) {
            return Result::refusal("The trade border's own textbox tiles are blank.");
        }
    }
    return {};
}

} // namespace tavrel::Gen2Import
