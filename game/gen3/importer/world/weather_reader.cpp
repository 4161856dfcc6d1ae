/*
 * Checks the graphics of the field-move band, Wobrelle's spots and the weather and adds them to a
 * FieldGraphicsRead: the bytes go into runs kept by offset, and the members hold those offsets.
 * read_banner and read_weather do not use each other's results, so their order is free. A refusal
 * can leave earlier runs in place, so a refused read is incomplete.
 */
#include <algorithm>

#include "game/core/text.h"
#include "game/gen3/codecs/vka_lz.h"
#include "game/gen3/codecs/vka_tiles.h"
#include "game/gen3/importer/world/effect_reader.h"
#include "game/gen3/layout/pictures.h"
#include "game/gen3/layout/pointers.h"
#include "game/gen3/world/weather_format.h"

namespace tavrel::Gen3Import {

using namespace Gen3Layout;

namespace {

/// Tiles, colours and a map of the band: the first tile is blank, and the map names none that is
/// not there.
bool keep_streaks(const RomFile& rom, int at, int tile_bytes, ByteRuns& runs) {
    using namespace Gen3BannerFormat;
    // Qualified because read_weather uses another PALETTE_BYTES, which is visible here too.
    const int map = at + tile_bytes + Gen3BannerFormat::PALETTE_BYTES;
    // Tiles, palette and map lie back to back, so one view covers them all. It has to be tested
    // for empty before its first tile is looked at.
    const ByteView block = rom.view(at, map - at + 2 * TILEMAP_WORDS);
    if (block.empty() || std::ranges::any_of(block.first(VkaTiles::TILE_BYTES),
                                             [](int byte) { return byte != 0; })) {
        return false;
    }
    for (int i = 0; i < TILEMAP_WORDS; ++i) {
        const int word = rom.u16le(map + 2 * i);
        // The low ten bits name a tile and the top four must be clear. Bits 10 and 11 may be set:
        // 0x0405 is tile 5, while 0x1005 is refused.
        if ((word & 1023) >= tile_bytes / VkaTiles::TILE_BYTES || word >> 12 != 0) {
            return false;
        }
    }
    runs.keep(at, block);
    return true;
}

/// The tables by which a drought changes colours; Hadrune and Wenthal have none.
Result keep_drought(const RomFile& rom, const LayoutProfile& layout, List& offsets,
                    ByteRuns& runs) {
    using namespace Gen3WeatherFormat;
    const bool is_packed = layout.drought_colors == ABSENT;
    if (is_packed && layout.drought_palette_pointers == ABSENT) {
        return {};
    }
    for (int table = 0; table < DROUGHT_TABLES; ++table) {
        // For packed tables this number means nothing, as it is worked out from ABSENT; the
        // pointer below replaces it.
        int at = layout.drought_colors + table * DROUGHT_BYTES;
        if (is_packed) {
            at = read_pointer(rom, layout.drought_palette_pointers + table * POINTER_SIZE, 4, 1);
            // A stream that unpacks to too little is cut to nothing, so that the one test for
            // empty below catches it as well as a plain table outside the dump.
            Bytes colors = VkaLz::decompress(rom.bytes(), at);
            // The last copy of a stream may run over.
            colors.resize(colors.size() < DROUGHT_BYTES ? 0 : DROUGHT_BYTES);
            runs.keep(at, std::move(colors));
        } else {
            runs.keep(at, rom.view(at, DROUGHT_BYTES));
        }
        if (runs.at(at).empty()) {
            return Result::refusal(format_text("Colour table %d of the drought is broken.", table));
        }
        offsets.push_back(at);
    }
    return {};
}

} // namespace

Result read_banner(const RomFile& rom, const LayoutProfile& layout, FieldGraphicsRead& read) {
    using namespace Gen3BannerFormat;
    const int indoors = layout.field_move_streaks_indoors, outdoors = layout.field_move_streaks;
    if (!keep_streaks(rom, indoors, TILE_BYTES_INDOORS, read.field_move_streaks) ||
        !keep_streaks(rom, outdoors, TILE_BYTES_OUTDOORS, read.field_move_streaks)) {
        return Result::refusal("The band of field moves is broken.");
    }
    read.members["field_move_streaks"] = List{indoors, outdoors};

    constexpr int FIRST_X = 8, LAST_X = 41;
    const int spots = layout.wobrelle_spots;
    const ByteView run = rom.view(spots, SPOTS * SPOT_BYTES);
    for (int spot = 0; spot < SPOTS; ++spot) {
        const int x = rom.u8(spots + spot * SPOT_BYTES);
        // An empty run is noticed at spot 0. Of each spot only the first byte, its x, is held to a
        // range.
        if (run.empty() || x < FIRST_X || x > LAST_X) {
            return Result::refusal(format_text("Wobrelle's spot %d is broken.", spot));
        }
    }
    read.wobrelle_spots.keep(spots, run);
    read.members["wobrelle_spots"] = spots;
    return {};
}

Result read_weather(const RomFile& rom, const LayoutProfile& layout, FieldGraphicsRead& read) {
    const ByteView palette = rom.view(layout.weather_palette, PALETTE_BYTES);
    if (palette.empty()) {
        return Result::refusal("The weather's palette leaves the dump.");
    }
    read.weather.keep(layout.weather_palette, palette);
    List drought;
    if (const Result kept = keep_drought(rom, layout, drought, read.weather); !kept) {
        return kept;
    }
    Record sheets;
    int at = layout.weather_sheets;
    // The sheets lie one behind the other without offsets of their own, so the order and sizes in
    // SHEETS have to match the dump.
    for (const Gen3WeatherFormat::Sheet& sheet : Gen3WeatherFormat::SHEETS) {
        const ByteView run = rom.view(at, sheet.bytes);
        if (run.empty()) {
            return Result::refusal("The weather's sheets leave the dump.");
        }
        read.weather.keep(at, run);
        sheets[sheet.name] = at;
        at += sheet.bytes;
    }
    // "summed" is false both for packed tables and for none at all; an empty "drought" list marks
    // the latter.
    read.members["weather"] = Record{{"palette", layout.weather_palette},
                                     {"drought", std::move(drought)},
                                     {"summed", layout.drought_colors != ABSENT},
                                     {"sheets", std::move(sheets)}};
    return {};
}

} // namespace tavrel::Gen3Import
