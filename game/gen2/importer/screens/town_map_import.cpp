/*
 * Decodes the region map: tile cells, device cards and their texts, palettes and landmarks go into
 * one record, and the tiles go out as sheets. The three readers at the top are also called by the
 * checks, and they answer with nothing at all when their data is malformed. A negative graphics
 * offset means that there is no region map, which gives an empty record and no sheets.
 */
#include <algorithm>

#include "game/gen2/importer/graphics/palette_reader.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/screens/packed_sheets.h"
#include "game/gen2/importer/screens/town_map_reader.h"
#include "game/gen2/layout/screens/screen_offsets.h"
#include "game/gen2/layout/world/world_offsets.h"
#include "game/import/codecs/vell_tiles.h"
#include "game/import/text/gen2_text.h"
#include "game/import/text/gen2_text_stream.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

// Collects cells up to the terminator, which is not kept. It must come within the first
// TOWN_MAP_REGION_BYTES bytes; a run without one, or one that leaves the dump, gives no cells.
Bytes read_town_map_region(const RomFile& rom, int region) {
    Bytes cells;
    while (cells.size() < TOWN_MAP_REGION_BYTES) {
        const std::int64_t at = region + static_cast<std::int64_t>(cells.size());
        if (region < 0 || !rom.in_bounds(at)) {
            return {};
        }
        const int cell = rom.u8(at);
        if (cell == TOWN_MAP_REGION_TERMINATOR) {
            return cells;
        }
        cells.push_back(static_cast<std::uint8_t>(cell));
    }
    return {};
}

// Cards are stored one after another as pairs of a tile and a count, each card closed by a
// terminator. One bad card drops them all, since the start of the next would be unknown.
std::vector<Bytes> read_vellgear_cards(const RomFile& rom, const LayoutProfile& layout) {
    const ByteView window = rom.view(layout.town_map.cards, VELLGEAR_CARD_TILEMAP_BYTES);
    std::vector<Bytes> cards;
    std::size_t at = 0;
    while (cards.size() < VELLGEAR_CARD_ORDER.size()) {
        Bytes card;
        // The terminator is looked for only where a pair starts, so a count may have the same
        // value.
        for (; at < window.size() && window[at] != VELLGEAR_CARD_TERMINATOR; at += 2) {
            // A tile in the window's last byte has no count after it.
            if (at + 1 == window.size()) {
                return {};
            }
            // The count is the second byte: the pair 5, 3 adds three cells of tile 5.
            card.insert(card.end(), window[at + 1], window[at]);
        }
        // Also catches a window that runs out in the middle of a card.
        if (card.size() != VELLGEAR_CARD_CELLS) {
            return {};
        }
        cards.push_back(std::move(card));
        // Steps over the terminator to the next card's first pair.
        ++at;
    }
    return cards;
}

// The window has room for all texts at their greatest length, and a single one that fails to
// decode drops the whole list.
std::vector<std::string> read_vellgear_texts(const RomFile& rom, const LayoutProfile& layout) {
    const ByteView window =
        rom.view(layout.town_map.card_texts,
                 VELLGEAR_TEXT_MAX_BYTES * static_cast<int>(VELLGEAR_TEXT_NAMES.size()));
    std::vector<std::string> texts;
    std::int64_t at = 0;
    while (texts.size() < VELLGEAR_TEXT_NAMES.size()) {
        DecodedText text =
            Gen2TextStream::decode(window, at, Gen2TextStream::in_words(rom.words()));
        if (!text.ok) {
            return {};
        }
        texts.push_back(std::move(text.text));
        at = text.bytes;
    }
    return texts;
}

namespace {

// One flat list: palette p starts at entry p * TOWN_MAP_PALETTE_COLORS.
List palettes_at(const RomFile& rom, int offset) {
    return read_colours(rom, offset, TOWN_MAP_PALETTES * TOWN_MAP_PALETTE_COLORS);
}

List landmark_rows(const RomFile& rom, const LayoutProfile& layout) {
    List rows;
    for (int index = 0; index < landmark_count(layout); ++index) {
        const int record = landmark_offset(layout, index);
        const int name = landmark_name_offset(rom, layout, index);
        // Clips the read at the end of the dump: a name that starts 10 bytes before it asks for at
        // most 10.
        const ByteView codes = rom.view(name, std::min(LANDMARK_NAME_BYTES, rom.size() - name));
        // The name stays as raw character codes without its terminator; if none is found, all the
        // codes viewed are kept.
        const auto end = std::ranges::find(codes, Gen2Text::TERMINATOR);
        // Stored positions include a fixed offset that is taken off here, so a record stored at
        // (0,0) comes out with negated offsets.
        rows.push_back(Record{{"x", rom.u8(record) - LANDMARK_OAM_X},
                              {"y", rom.u8(record + 1) - LANDMARK_OAM_Y},
                              {"codes", List(codes.begin(), end)}});
    }
    return rows;
}

} // namespace

Value read_town_map(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::TownMap& map = layout.town_map;
    if (map.gfx < 0) {
        return Record();
    }
    Record result{
        {"quessaly", number_list(read_town_map_region(rom, map.quessaly))},
        {"durnholt", number_list(read_town_map_region(rom, map.durnholt))},
        {"palette_map", number_list(rom.view(map.palette_map, TOWN_MAP_PALETTE_MAP_BYTES))},
        {"palettes", palettes_at(rom, map.palette)},
        {"landmarks", landmark_rows(rom, layout)},
    };
    // The key is left out, not set to an empty list, when the cartridge has one set.
    if (map.palette_female >= 0) {
        result["palettes_female"] = palettes_at(rom, map.palette_female);
    }
    Record cards, texts;
    for (const Bytes& card : read_vellgear_cards(rom, layout)) {
        // The record's size before the insertion is the card's index, so the names must differ for
        // it to advance. The texts below are named the same way.
        cards[VELLGEAR_CARD_ORDER[cards.size()]] = number_list(card);
    }
    for (const std::string& text : read_vellgear_texts(rom, layout)) {
        texts[VELLGEAR_TEXT_NAMES[texts.size()]] = text;
    }
    result["cards"] = std::move(cards);
    result["card_texts"] = std::move(texts);
    return result;
}

void import_town_map_sheets(Gen2Job& job) {
    const LayoutProfile::TownMap& map = job.layout.town_map;
    if (map.gfx < 0) {
        return;
    }
    const PackedSheet sheets[] = {
        {"town_map", map.gfx, TOWN_MAP_TILES},
        {"vellgear", map.vellgear_gfx, VELLGEAR_TILES},
        {"vellgear_sprites", map.sprites, VELLGEAR_SPRITE_TILES},
    };
    // The label is uncompressed 1bpp, so it cannot join the group; it is written only if the group
    // was.
    if (write_packed_sheets(job, sheets)) {
        const int label = fly_map_label_offset(job.layout);
        job.write_sheet("fly_map_label",
                        VellTiles::decode_1bpp_strip(job.rom.bytes(), label, FLY_MAP_LABEL_TILES));
    }
}

} // namespace tavrel::Gen2Import
