/*
 * Cuts the art and strings of the link features out of the cartridge, at the offsets of the
 * layout. Strings stand one behind another without a table of their starts, so next_string reads
 * one and moves the offset on to the next. The diploma and border readers also hold the codes of
 * their tilemaps against the number of tiles, and return nothing if one is too high. Failure is
 * told by an empty result, never by a message; wording a refusal is left to the callers.
 */
#include "game/gen2/importer/screens/link_reader.h"

#include <algorithm>
#include <optional>

#include "game/gen2/layout/graphics/font.h"
#include "game/gen2/layout/screens/link_screens.h"
#include "game/import/layout/shared_content.h"
#include "game/import/text/gen2_text.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// Counted in codes before the end code. Anything longer is taken for other data, not for a string.
constexpr int LONGEST_STRING = 256;

/// The string at the offset, which then stands behind its end code. The dump's end is one as well.
std::optional<std::string> next_string(const RomFile& rom, std::int64_t& offset) {
    if (!rom.in_bounds(offset)) {
        return std::nullopt;
    }
    const ByteView rest = rom.bytes().subspan(static_cast<std::size_t>(offset));
    // One byte more than the longest string, so that the end code of a string of exactly 256 codes
    // is still in view, at index 256.
    const ByteView possible = rest.first(std::min<std::size_t>(rest.size(), LONGEST_STRING + 1));
    const std::int64_t length =
        std::ranges::find(possible, Gen2Text::TERMINATOR) - possible.begin();
    // Without an end code the search stops at the end of the view. A full view then gives 257 and
    // is refused, while a shorter one, cut off by the end of the dump, gives at most 256 and
    // passes as a string.
    if (length > LONGEST_STRING) {
        return std::nullopt;
    }
    // Steps over the end code too: a string of 5 codes at 100 leaves the offset at 106. On the
    // failures above the offset stays where it was.
    offset += length + 1;
    return Gen2Text::decode(possible, 0, length, rom.words());
}

// Codes count from 0, so with a limit of 10 the highest that passes is 9. A map without codes
// passes.
bool is_below(const Bytes& codes, int limit) {
    return std::ranges::all_of(codes, [limit](int code) { return code < limit; });
}

} // namespace

Bytes read_gift_tiles(const RomFile& rom, const LayoutProfile& layout) {
    constexpr std::uint8_t SOLID = 0xFF;
    const LayoutProfile::MysteryGift& gift = layout.mystery_gift;
    // The order of the pieces fixes the number of each tile on the sheet: graphics first, then the
    // background, then the second graphics.
    Bytes tiles = rom.slice(gift.gfx, gift.tiles * TILE_BYTES_2BPP);
    // The background is stored with one bit for each pixel, and a row of a 2bpp tile takes two
    // bytes. The stored byte becomes the low plane and $FF the high one: $F0 turns into $F0 $FF,
    // four pixels of colour 3 and four of colour 2.
    for (const std::uint8_t row : rom.view(gift.background, MYSTERY_GIFT_BACKGROUND_BYTES)) {
        tiles.push_back(row);
        tiles.push_back(SOLID); // so that it is drawn in the two darker colours
    }
    if (gift.gfx2 >= 0) {
        const ByteView more = rom.view(gift.gfx2, MYSTERY_GIFT_GFX2_TILES * TILE_BYTES_2BPP);
        tiles.insert(tiles.end(), more.begin(), more.end());
        // One more tile, wholly in colour 3, which exists only together with the second graphics.
        tiles.insert(tiles.end(), TILE_BYTES_2BPP, SOLID);
    }
    return tiles;
}

std::string read_gift_prompt(const RomFile& rom, const LayoutProfile& layout) {
    std::int64_t at = layout.mystery_gift.prompt;
    return next_string(rom, at).value_or(std::string());
}

Record read_printer_texts(const RomFile& rom, const LayoutProfile& layout) {
    std::int64_t at = layout.printer_strings;
    Record texts;
    // The names have to be in the order of the strings in the cartridge, as each string starts
    // where the one before it ended.
    for (const std::string_view name : SharedContent::PRINTER_STATUS_STRINGS) {
        const auto text = next_string(rom, at);
        // The record is empty only in the first round, so this asks that the first string be empty
        // and leaves later ones free. One failure drops everything, because the start of the next
        // string is then unknown.
        if (!text || (texts.empty() && !text->empty())) {
            return {};
        }
        texts[name] = *text;
    }
    return texts;
}

SectionData read_diploma_art(const RomFile& rom, const LayoutProfile& layout) {
    SectionData art = read_section(rom, layout.diploma, DIPLOMA_SECTION);
    const bool is_sound = !art.empty() && is_below(art.at("page1"), DIPLOMA_TILES) &&
                          is_below(art.at("page2"), DIPLOMA_TILES);
    return is_sound ? art : SectionData();
}

SectionData read_border_art(const RomFile& rom, const LayoutProfile& layout) {
    const int tiles = layout.id == RomRegistry::QUENLOE ? LINK_BORDER_TILES_QUENLOE
                                                        : LINK_BORDER_TILES_BELVAN_CORRITH;
    SectionData art;
    if (layout.link_trade_tilemaps >= 0) {
        art = read_section(rom, layout.link_trade_tilemaps, LINK_TRADE_SECTION);
        // Runs while the art holds nothing but maps. The "tiles" are added further down for that
        // reason: their pixel bytes would be judged as tile codes here.
        const auto names_own_tiles = [tiles](const auto& map) {
            return is_below(map.second, tiles);
        };
        if (art.empty() || !std::ranges::all_of(art, names_own_tiles)) {
            return {};
        }
    }
    if (!rom.in_bounds(layout.link_border, tiles * TILE_BYTES_2BPP)) {
        return {};
    }
    art["tiles"] = rom.slice(layout.link_border, tiles * TILE_BYTES_2BPP);
    return art;
}

} // namespace tavrel::Gen2Import
