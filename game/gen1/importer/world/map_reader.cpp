/*
 * Reads a map in two steps, so that other scripts can still change the draft in between. read_map
 * fills the draft from the header, then adds texts, trainers, hidden events and scripts, each step
 * building on what the earlier ones left there; a refused header ends it at once. finish_map then
 * empties the draft into one record for the cache. script_ends looks at all maps together, because
 * the end of a script is only known from where the next one in its bank begins.
 */
#include "game/gen1/importer/world/map_reader.h"

#include <bit>

#include "game/core/text.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/tilesets.h"
#include "game/import/cache/rom_cache.h"
#include "game/import/layout/shared_content.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

// Offsets in the header, which begins with one byte each for tileset, height and width. The first
// three named here are words, the last is a byte of flags.
constexpr int BLOCKS_AT = 3, TEXTS_AT = 5, SCRIPT_AT = 7, CONNECTIONS_AT = 9;

struct Side {
    int flag;
    const char* name;
};
// The order is that of the records in the ROM. Changing it would give records to the wrong sides.
constexpr Side SIDES[] = {{MAP_CONNECTION_FLAG_NORTH, "north"},
                          {MAP_CONNECTION_FLAG_SOUTH, "south"},
                          {MAP_CONNECTION_FLAG_WEST, "west"},
                          {MAP_CONNECTION_FLAG_EAST, "east"}};
// All four flags together. A higher bit must be refused, because the count of set bits below would
// take it for one more record.
constexpr int ALL_SIDES = 15;

// Reads one record for each flagged side; the caller has checked that all of them lie in the ROM.
List read_connections(const RomFile& rom, int at, int flags) {
    List connections;
    for (const Side& side : SIDES) {
        if (!(flags & side.flag)) {
            continue;
        }
        // Bytes 7 and 8 are given twice, unsigned as alignment and signed as offset: $F8 is 248 in
        // one and -8 in the other.
        connections.push_back(Record{{"direction", side.name},
                                     {"map_group", 0},
                                     {"map_number", rom.u8(at)},
                                     {"target_block_pointer", rom.u16le(at + 1)},
                                     {"map_pointer", rom.u16le(at + 3)},
                                     {"length", rom.u8(at + 5)},
                                     {"target_width_blocks", rom.u8(at + 6)},
                                     {"y_alignment", rom.u8(at + 7)},
                                     {"x_alignment", rom.u8(at + 8)},
                                     {"y_offset", rom.s8(at + 7)},
                                     {"x_offset", rom.s8(at + 8)},
                                     {"window_pointer", rom.u16le(at + 9)}});
        // Moves on only for sides that are there, as absent ones take no room. With north and west
        // set, west is the second record.
        at += MAP_CONNECTION_RECORD_SIZE;
    }
    return connections;
}

/// The tile of each cell that decides whether one can stand there.
List collision_grid(const Tileset& tileset, ByteView blocks, int width, int height) {
    List grid;
    grid.reserve(blocks.size() * 4);
    for (int y = 0; y < height * MAP_BLOCK_CELL_WIDTH; ++y) {
        for (int x = 0; x < width * MAP_BLOCK_CELL_WIDTH; ++x) {
            // Cells run row by row over the whole map, two by two to a block. In a map 10 blocks
            // wide, cell 5,3 lies in block 1 * 10 + 2 = 12, at 1,1 within it.
            const auto block = static_cast<std::size_t>(y / 2 * width + x / 2);
            grid.push_back(tileset.meta[static_cast<std::size_t>(
                blocks[block] * TILESET_BLOCK_TILES + cell_tile_index(x % 2, y % 2))]);
        }
    }
    return grid;
}

/// The header with everything that it leads to but texts and scripts.
Result read_header(const RomFile& rom, const LayoutProfile& layout,
                   const std::vector<Tileset>& tilesets, MapDraft& map) {
    const int number = map.number, header = map_header_offset(rom, layout, number);
    map.bank = map_bank(rom, layout, number);
    if (!rom.in_bounds(header, MAP_HEADER_SIZE)) {
        return Result::refusal(format_text("Map %d's header is outside the ROM.", number));
    }
    const int tileset_number = rom.u8(header);
    if (tileset_number >= std::ssize(tilesets)) {
        return Result::refusal(
            format_text("Map %d references tileset %d.", number, tileset_number));
    }
    const Tileset& tileset = tilesets[static_cast<std::size_t>(tileset_number)];
    const int height = rom.u8(header + 1), width = rom.u8(header + 2);
    // Height stands before width in the header. With both at least 1, the view below always asks
    // for some bytes.
    if (width < 1 || width > MAP_MAX_WIDTH_BLOCKS || height < 1 || height > MAP_MAX_HEIGHT_BLOCKS) {
        return Result::refusal(format_text("Map %d is %dx%d blocks.", number, width, height));
    }
    const ByteView blocks =
        rom.view(banked(map.bank, rom.u16le(header + BLOCKS_AT)), width * height);
    // At least one block was asked for, so an empty view can only mean that the range is not in
    // the ROM.
    if (blocks.empty()) {
        return Result::refusal(format_text("Map %d's block data is outside the ROM.", number));
    }
    // collision_grid uses each block as an index into the tileset without a test, so this has to
    // come before it.
    for (const int block : blocks) {
        if (block >= tileset.blocks) {
            return Result::refusal(format_text("Map %d uses block %d in a %d-block tileset.",
                                               number, block, tileset.blocks));
        }
    }
    const int flags = rom.u8(header + CONNECTIONS_AT), sides = header + MAP_HEADER_SIZE;
    if (flags > ALL_SIDES) {
        return Result::refusal(format_text("Map %d has undefined connection flags $%02X.", number,
                                           static_cast<unsigned>(flags)));
    }
    // The pointer to the object block stands behind the connection records, so its place depends
    // on their number: flags of 5 mean two records to pass over.
    const int objects =
        sides + std::popcount(static_cast<unsigned>(flags)) * MAP_CONNECTION_RECORD_SIZE;
    if (!rom.in_bounds(objects, MAP_OBJECT_POINTER_SIZE)) {
        return Result::refusal(
            format_text("Map %d's connection records run past the ROM.", number));
    }
    // Both stay addresses in the map's bank, not offsets in the ROM.
    map.texts_at = rom.u16le(header + TEXTS_AT);
    map.script = rom.u16le(header + SCRIPT_AT);
    const int song = map_song_offset(layout, number), song_bank = rom.u8(song + 1);
    // Lets the translator know what the audio bank's memory holds while this map's scripts run, if
    // the layout has an address for it.
    if (layout.audio_rom_bank > 0) {
        map.known.memory[layout.audio_rom_bank] = song_bank;
    }
    // Must be filled before read_events, which takes the collision size from it and puts the real
    // border block in place of the 0.
    map.row = {{"group", 0},
               {"number", number},
               {"tileset", tileset_number},
               {"music", rom.u8(song)},
               {"music_bank", song_bank},
               {"border_block", 0},
               {"width_blocks", width},
               {"height_blocks", height},
               {"blocks", number_list(blocks)},
               {"collision", collision_grid(tileset, blocks, width, height)},
               {"collision_width", width * MAP_BLOCK_CELL_WIDTH},
               {"collision_height", height * MAP_BLOCK_CELL_WIDTH},
               {"connection_flags", flags},
               {"connections", read_connections(rom, sides, flags)}};
    const int events = rom.u16le(objects);
    map.events = {{"bank", map.bank}, {"address", events}};
    return read_events(rom, layout, banked(map.bank, events), tileset.blocks, map);
}

/// Objects learn from their texts who is a trainer.
void carry_trainers(MapDraft& map) {
    for (Value& value : map.objects) {
        Record& object = value.as_object();
        const auto text = static_cast<std::size_t>(int_of(object, "text"));
        // Texts count from 1, so text 1 is texts[0]. An object with text 0, with a number past the
        // list or with a text that is no trainer's stays as it is.
        if (text < 1 || text > map.texts.size() || !map.texts[text - 1].trainer) {
            continue;
        }
        const Gen1Translator::TrainerHeader& trainer = *map.texts[text - 1].trainer;
        object["object_type"] = SharedContent::OBJECTTYPE_TRAINER;
        object["sight_range"] = trainer.sight_range;
        object["trainer"] = Record{{"event_flag", trainer.event_flag}};
    }
}

} // namespace

MapRead read_map(ScriptTranslator& translator, const std::vector<Tileset>& tilesets, int number) {
    MapRead read;
    MapDraft& map = read.map;
    map.number = number;
    // The cast assigns only the Result part of `read`, so the draft in it is kept.
    if (static_cast<Result&>(read) = read_header(translator.rom, translator.layout, tilesets, map);
        !read.ok) {
        return read;
    }
    translator.label(number, {});
    // Signs and objects must be read by now, since they determine how many texts are looked for.
    read_texts(translator, map, map.texts_at,
               Gen1Translator::highest_text({{"bg_events", map.signs}, {"objects", map.objects}}),
               map.texts);
    // Needs both the objects from the header and the texts just read.
    carry_trainers(map);
    read_hidden_events(translator, map);
    read_scripts(translator, map);
    return read;
}

// Takes the draft by value because its lists are moved out; a caller that still needs its own must
// not move it in.
Record finish_map(ScriptTranslator& translator, MapDraft map, int script_end) {
    translator.label(map.number, {}); // other texts are read below
    // Has to come before the callbacks are written, as it removes marks from their nodes that the
    // game must not see.
    const List doors = card_key_doors(map);
    List callbacks, states, texts, hidden;
    for (const MapDraft::Callback& callback : map.callbacks) {
        callbacks.push_back(Record{{"mask", callback.mask}, {"nodes", to_list(callback.nodes)}});
    }
    for (std::size_t state = 0; state < map.states.size(); ++state) {
        // Leaves out states that were refused or that no script sets. The id keeps the state's own
        // number, so the ids may have gaps: 0, 2, 5.
        if (map.reached[state] && map.states[state]) {
            states.push_back(Record{{"id", state}, {"nodes", to_list(*map.states[state])}});
        }
    }
    for (const TextRow& text : map.texts) {
        texts.push_back(text.to_record());
    }
    for (const Gen1Translator::HiddenEvent& event : map.hidden) {
        hidden.push_back(event.to_record());
    }
    // The record always has "scenes", and the events "coord_events", but both are empty here.
    map.row["scripts"] = Record{{"bank", map.bank},
                                {"address", map.script},
                                {"scenes", List()},
                                {"callbacks", std::move(callbacks)},
                                {"entry", to_list(map.entry)},
                                {"states", std::move(states)}};
    map.row["texts"] = std::move(texts);
    map.row["alternate_texts"] = alternate_texts(map);
    map.row["movement_scripts"] = movement_scripts(translator.rom, translator.layout, map.number);
    // Already holds the bank and address from read_header; the lists are added to these.
    Record& events = map.events;
    events["warps"] = std::move(map.warps);
    events["coord_events"] = List();
    events["bg_events"] = std::move(map.signs);
    events["objects"] = std::move(map.objects);
    events["hidden_events"] = std::move(hidden);
    events["card_key"] = doors;
    // Uses only the bank and script address of the draft, so it does not matter that the lists
    // were moved out above.
    events["dungeon_holes"] = dungeon_holes(translator.rom, translator.layout, map, script_end);
    map.row["events"] = std::move(events);
    // A member of a parameter is not moved on its own when returned, so this saves a copy of the
    // whole map.
    return std::move(map.row);
}

// Returns addresses in the bank, by map number. Numbers that are no real map keep 0.
std::vector<int> script_ends(const RomFile& rom, const LayoutProfile& layout) {
    struct Start {
        int bank, address, map;
        // Compares the members in the order they are declared, so sorting puts the scripts of one
        // bank together, by address.
        auto operator<=>(const Start&) const = default;
    };
    std::vector<Start> starts;
    for (int map = 0; map < map_count(layout.id); ++map) {
        if (is_real_map(map)) {
            starts.push_back({map_bank(rom, layout, map),
                              rom.u16le(map_header_offset(rom, layout, map) + SCRIPT_AT), map});
        }
    }
    std::ranges::sort(starts);
    std::vector<int> ends(static_cast<std::size_t>(map_count(layout.id)));
    for (std::size_t i = 0; i < starts.size(); ++i) {
        // A script ends where the next in its bank starts: with $4100 and $4300 in one bank, the
        // first ends at $4300. The last has no successor and gets the end of the bank's address
        // range, $8000.
        const bool last = i + 1 == starts.size() || starts[i + 1].bank != starts[i].bank;
        ends[static_cast<std::size_t>(starts[i].map)] =
            last ? 2 * RomFile::BANK_SIZE : starts[i + 1].address;
    }
    return ends;
}

} // namespace tavrel::Gen1Import
