/*
 * Checks that a layout's region map offsets lead to real data, going from the sheets through
 * regions, icons, cards and palettes to the landmarks. The readers that the import uses are called
 * here as well, so what passes has been decoded the same way. Where exact bytes are not at hand,
 * the checks test what the data must obey, such as symmetry, tile limits or a shared bank.
 * verify_town_map runs them in order and stops at the first refusal.
 */
#include <algorithm>

#include "game/core/text.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/importer/screens/town_map_reader.h"
#include "game/gen2/layout/screens/screen_offsets.h"
#include "game/gen2/layout/world/world_offsets.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// A 2bpp tile has eight rows of two bytes each.
constexpr int NEST_ICON_ROWS = 8;

// Mirrors a row of eight pixels left to right: 0x16 becomes 0x68. The shift binds tighter than the
// mask, so bit 0 lands in bit 7, and bits above the eighth are dropped.
int reversed(int byte) {
    int result = 0;
    for (int bit = 0; bit < 8; ++bit) {
        result |= (byte >> bit & 1) << (7 - bit);
    }
    return result;
}

// The unpacked size must match exactly, which is stricter than write_packed_sheets, where a longer
// result passes.
Result check_sheets(const RomFile& rom, const LayoutProfile& layout) {
    const std::tuple<const char*, int, int> sheets[] = {
        {"town map graphic", layout.town_map.gfx, TOWN_MAP_TILES},
        {"Vellgear graphic", layout.town_map.vellgear_gfx, VELLGEAR_TILES},
        {"Vellgear sprites", layout.town_map.sprites, VELLGEAR_SPRITE_TILES},
    };
    Gen2Lz lz;
    for (const auto& [what, offset, tiles] : sheets) {
        const int size = static_cast<int>(lz.decompress(rom.bytes(), offset).size());
        if (size != tiles * TILE_BYTES_2BPP) {
            return Result::refusal(format_text("The %s decompressed to %d bytes, wanted %d.", what,
                                               size, tiles * TILE_BYTES_2BPP));
        }
    }
    // The icon is stored uncompressed, so only its bounds can be tested here.
    if (!rom.in_bounds(layout.town_map.fast_ship, FAST_SHIP_TILES * TILE_BYTES_2BPP)) {
        return Result::refusal("The Fast Ship icon is outside the cartridge.");
    }
    return {};
}

Result check_regions(const RomFile& rom, const LayoutProfile& layout) {
    for (const auto& [name, offset] : {std::pair("quessaly", layout.town_map.quessaly),
                                       {"durnholt", layout.town_map.durnholt}}) {
        const Bytes cells = read_town_map_region(rom, offset);
        // The reader answers with no cells when it meets no terminator, so that case is refused
        // here too, as a map of 0 cells.
        if (cells.size() != TOWN_MAP_REGION_CELLS) {
            return Result::refusal(format_text("The %s map is %zu cells, wanted %d.", name,
                                               cells.size(), TOWN_MAP_REGION_CELLS));
        }
        // Tile numbers start at zero, so TOWN_MAP_TILES is the first number without a tile.
        const auto stray =
            std::ranges::find_if(cells, [](int cell) { return cell >= TOWN_MAP_TILES; });
        if (stray != cells.end()) {
            return Result::refusal(format_text("The %s map names tile $%02X, past its %d tiles.",
                                               name, *stray, TOWN_MAP_TILES));
        }
    }
    return {};
}

// Recognises the icon by its shape instead of by stored bytes: no row is blank and each is its own
// mirror image.
Result check_nest_icon(const RomFile& rom, const LayoutProfile& layout) {
    const ByteView icon = rom.view(dex_nest_icon_offset(layout), TILE_BYTES_2BPP);
    if (icon.empty()) {
        return Result::refusal("The dex nest icon is outside the cartridge.");
    }
    for (int row = 0; row < NEST_ICON_ROWS; ++row) {
        // The two bit planes alternate, so row 3 is in bytes 6 and 7.
        const int low = icon[static_cast<std::size_t>(row) * 2];
        const int high = icon[static_cast<std::size_t>(row) * 2 + 1];
        // Zero is its own mirror image, so without this test an empty stretch of the cartridge
        // would pass as symmetric.
        if (low == 0 && high == 0) {
            return Result::refusal(format_text("Dex nest icon row %d is blank.", row));
        }
        // Both planes must mirror for the colours to do so. 0x3C reads the same reversed and
        // passes; 0x38 turns into 0x1C and is refused.
        if (low != reversed(low) || high != reversed(high)) {
            return Result::refusal(format_text("Dex nest icon row %d is not symmetric.", row));
        }
    }
    return {};
}

/// The label's border is one corner mirrored into four, then one edge that serves above and below.
Result check_label(const RomFile& rom, const LayoutProfile& layout) {
    const ByteView label =
        rom.view(fly_map_label_offset(layout), FLY_MAP_LABEL_TILES * TILE_BYTES_1BPP);
    if (label.empty()) {
        return Result::refusal("The fly map label border is outside the cartridge.");
    }
    // A 1bpp row is a single byte, so the tile and the row give its place directly.
    const auto row_of = [&](int tile, int row) {
        return int{label[static_cast<std::size_t>(tile * TILE_BYTES_1BPP + row)]};
    };
    for (int row = 0; row < TILE_BYTES_1BPP; ++row) {
        // The row at the same distance from the bottom edge: of eight rows, row 0 pairs with row
        // 7.
        const int below = TILE_BYTES_1BPP - 1 - row;
        // Tile 0 is the model corner. Tile 1 is its left-right mirror, and tiles 2 and 3 are tiles
        // 0 and 1 upside down. Tiles 4 and 5 must be equal, and the same upside down, since one
        // edge serves above and below.
        const bool is_border =
            row_of(1, row) == reversed(row_of(0, row)) && row_of(2, row) == row_of(0, below) &&
            row_of(3, row) == row_of(1, below) && row_of(5, row) == row_of(4, row) &&
            row_of(4, below) == row_of(4, row);
        if (!is_border) {
            return Result::refusal(
                format_text("Fly map label row %d is not the border's own shape.", row));
        }
    }
    // Blank tiles satisfy all the mirror tests above. Looking at tiles 0 and 4 is enough, because
    // the others have been shown to be copies or mirrors of these two.
    for (const int tile : {0, 4}) {
        const ByteView rows =
            label.subspan(static_cast<std::size_t>(tile) * TILE_BYTES_1BPP, TILE_BYTES_1BPP);
        if (std::ranges::count(rows, 0) == TILE_BYTES_1BPP) {
            return Result::refusal("The fly map label border is blank.");
        }
    }
    return {};
}

// Covers the cards' tile maps and then their texts. Both readers give all or nothing, so a single
// bad card is reported as 0 tilemaps.
Result check_device(const RomFile& rom, const LayoutProfile& layout) {
    const std::vector<Bytes> cards = read_vellgear_cards(rom, layout);
    if (cards.size() != VELLGEAR_CARD_ORDER.size()) {
        return Result::refusal(
            format_text("The Vellgear cards decoded to %zu tilemaps, wanted %zu.", cards.size(),
                        VELLGEAR_CARD_ORDER.size()));
    }
    for (std::size_t card = 0; card < cards.size(); ++card) {
        // Two ranges of cell values are allowed: those below the end of the Vellgear sheet, and
        // those from Gen2Text::SPACE up, which are characters. Only the values between them are
        // stray.
        const auto stray = std::ranges::find_if(cards[card], [](int cell) {
            return cell >= VELLGEAR_FIRST_TILE + VELLGEAR_TILES && cell < Gen2Text::SPACE;
        });
        if (stray != cards[card].end()) {
            return Result::refusal(format_text("The %s card names tile $%02X, past its sheets.",
                                               VELLGEAR_CARD_ORDER[card].data(), *stray));
        }
    }
    const std::vector<std::string> texts = read_vellgear_texts(rom, layout);
    if (texts.empty()) {
        return Result::refusal("The Vellgear texts did not decode.");
    }
    const auto blank = std::ranges::find(texts, "");
    // An empty text can still decode without an error, so it is looked for separately. Texts come
    // in the order of their names, which lets the position pick the name for the message.
    if (blank != texts.end()) {
        const auto which = static_cast<std::size_t>(blank - texts.begin());
        return Result::refusal(
            format_text("Vellgear text %s is empty.", VELLGEAR_TEXT_NAMES[which].data()));
    }
    return {};
}

// Checks the map that gives tiles their palettes, then the palettes themselves.
Result check_palettes(const RomFile& rom, const LayoutProfile& layout) {
    const ByteView map = rom.view(layout.town_map.palette_map, TOWN_MAP_PALETTE_MAP_BYTES);
    if (map.empty()) {
        return Result::refusal("The region palette map is outside the cartridge.");
    }
    for (std::size_t i = 0; i < map.size(); ++i) {
        // Each byte holds two palette numbers, one in each half: $52 stands for 2 and 5. Both must
        // be below TOWN_MAP_PALETTES.
        if ((map[i] & 15) >= TOWN_MAP_PALETTES || map[i] >> 4 >= TOWN_MAP_PALETTES) {
            return Result::refusal(
                format_text("Region palette map byte %zu is $%02X, past its %d palettes.", i,
                            map[i], TOWN_MAP_PALETTES));
        }
    }
    constexpr int PALETTE_BYTES = TOWN_MAP_PALETTE_COLORS * 2;
    for (const auto& [name, offset] : {std::pair("palette", layout.town_map.palette),
                                       {"palette_female", layout.town_map.palette_female}}) {
        // A set with a negative offset is passed over, as a cartridge may lack the female one.
        if (offset < 0) {
            continue;
        }
        if (!rom.in_bounds(offset, TOWN_MAP_PALETTES * PALETTE_BYTES)) {
            return Result::refusal(format_text("The region %s is outside the cartridge.", name));
        }
        for (int palette = 0; palette < TOWN_MAP_PALETTES; ++palette) {
            // Only the opening colour is compared. It is the same for each palette, so a wrong
            // offset or a wrong palette size shows up as a different word at one of these steps.
            const int first = rom.u16le(offset + palette * PALETTE_BYTES);
            if (first != TOWN_MAP_PALETTE_FIRST_COLOR) {
                return Result::refusal(format_text("Region %s %d opens on $%04X, expected $%04X.",
                                                   name, palette, first,
                                                   TOWN_MAP_PALETTE_FIRST_COLOR));
            }
        }
    }
    return {};
}

// Bounds come first, then bank and position for each record, and last the names of the first and
// last landmarks.
Result check_landmarks(const RomFile& rom, const LayoutProfile& layout) {
    const int count = landmark_count(layout);
    // A count below 1 is refused here, as the last landmark is later looked up at count - 1.
    if (count < 1 || !rom.in_bounds(landmark_offset(layout, 0), count * LANDMARK_RECORD_SIZE)) {
        return Result::refusal("The landmark table is outside the cartridge.");
    }
    const int bank = RomFile::bank_of(landmark_offset(layout, 0));
    for (int index = 0; index < count; ++index) {
        const int record = landmark_offset(layout, index);
        // Names must lie in the table's own bank. All pointers are tested before the first name is
        // decoded.
        if (RomFile::bank_of(landmark_name_offset(rom, layout, index)) != bank) {
            return Result::refusal(format_text("Landmark %d's name pointer leaves bank $%02X.",
                                               index, static_cast<unsigned>(bank)));
        }
        const bool at_origin = rom.u8(record) == 0 && rom.u8(record + 1) == 0;
        // Works both ways: record 0 has to be at (0,0), and a later record must not be.
        if (at_origin != (index == 0)) {
            return Result::refusal(
                format_text("Landmark %d is at (0,0); only LANDMARK_SPECIAL is.", index));
        }
    }
    // Matching both ends ties down the start of the table and its count; a count that is one off
    // would read another name at the end.
    for (const auto& [index, expected] :
         {std::pair(0, layout.text("first_landmark")), {count - 1, layout.text("last_landmark")}}) {
        const std::string name =
            Gen2Text::decode(rom, landmark_name_offset(rom, layout, index), LANDMARK_NAME_BYTES);
        if (name != expected) {
            return Result::refusal(format_text("Landmark %d: expected %s, read %s.", index,
                                               expected.c_str(), name.c_str()));
        }
    }
    // This is the last check to run, so its message becomes the answer of verify_town_map. A check
    // added after it would replace that message.
    return Result::success("Region map verified.");
}

} // namespace

Result verify_town_map(const RomFile& rom, const LayoutProfile& layout) {
    if (layout.town_map.gfx < 0) {
        return Result::success("No region map on this cartridge.");
    }
    Result result;
    // The loop keeps the latest result, so the answer is either the first refusal or what the last
    // check returned.
    for (LayoutCheck::Function* check : {check_sheets, check_regions, check_nest_icon, check_label,
                                         check_device, check_palettes, check_landmarks}) {
        result = check(rom, layout);
        if (!result.ok) {
            break;
        }
    }
    return result;
}

} // namespace tavrel::Gen2Import
