/*
 * Turns one map's record in the ROM into the row that the cache keeps. It follows pointers from
 * the record to the attributes, and from there to blocks, scripts and events; the connection
 * records lie directly behind the attributes. A MapReader serves a single call: it stops at the
 * first fault, which comes back as a refusal that names the map. Width, height and bank must be
 * known before the events and scripts are read, since the bounds checks and the collected
 * addresses rest on them. Addresses that events lead to wait in leads_ until the scripts have
 * handed theirs to the collector.
 */
#include "game/gen2/importer/world/map_reader.h"

#include "game/core/text.h"
#include "game/gen2/layout/world/world_offsets.h"
#include "game/import/layout/shared_content.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// Stored with all bits set, these mean "none". The rows carry -1 for both, so 0 stays a real hour
// and a real flag.
constexpr int NO_HOUR = 0xFF, NO_EVENT = 0xFFFF;
constexpr int FIRST_CELL = 4; ///< of objects, as they are stored

int event_flag_at(const RomFile& rom, int at) {
    const int flag = rom.u16le(at);
    return flag == NO_EVENT ? -1 : flag;
}

// All the event rows store y in front of x, so the offsets look swapped here and in the functions
// below.
Record warp_row(const RomFile& rom, int at) {
    return {{"x", rom.u8(at + 1)},
            {"y", rom.u8(at)},
            {"destination", rom.u8(at + 2)},
            {"map_group", rom.u8(at + 3)},
            {"map_number", rom.u8(at + 4)}};
}

// The script is only an address within a bank; the bank is the map's own and is kept once, in the
// events record.
Record coord_event_row(const RomFile& rom, int at) {
    return {{"scene", rom.u8(at)},
            {"x", rom.u8(at + 2)},
            {"y", rom.u8(at + 1)},
            {"script", rom.u16le(at + 4)}};
}

Record bg_event_row(const RomFile& rom, int at) {
    return {{"x", rom.u8(at + 1)},
            {"y", rom.u8(at)},
            {"type", rom.u8(at + 2)},
            {"script", rom.u16le(at + 3)}};
}

// Two bytes hold two values each: $21 at byte 4 gives x_radius 1 and y_radius 2, and $21 at byte 7
// gives palette 2 and object_type 1. Positions are stored four too high, so a stored 4 becomes
// cell 0 and a stored 3 becomes -1.
Record object_row(const RomFile& rom, int at) {
    const auto hour = [&](int offset) {
        const int stored = rom.u8(at + offset);
        return stored == NO_HOUR ? -1 : stored;
    };
    return {{"sprite", rom.u8(at)},
            {"x", rom.u8(at + 2) - FIRST_CELL},
            {"y", rom.u8(at + 1) - FIRST_CELL},
            {"movement", rom.u8(at + 3)},
            {"x_radius", rom.u8(at + 4) & 15},
            {"y_radius", rom.u8(at + 4) >> 4},
            {"hour_1", hour(5)},
            {"hour_2", hour(6)},
            {"palette", rom.u8(at + 7) >> 4},
            {"object_type", rom.u8(at + 7) & 15},
            {"sight_range", rom.u8(at + 8)},
            {"script", rom.u16le(at + 9)},
            {"event_flag", event_flag_at(rom, at + 11)}};
}

/// The lists of a map's events in their order.
struct EventList {
    const char* key;
    const char* name; ///< in messages
    // Serves both as the step from row to row and as the length that must fit in the ROM.
    int size;
    Record (*read)(const RomFile&, int at);
};
// The order is that of the ROM. read_events goes through this table with one moving position, so
// two rows swapped here would misread every list from there on. The references below pick their
// rows by index and must follow any change.
constexpr EventList EVENT_LISTS[] = {
    {"warps", "warp", MAP_WARP_EVENT_SIZE, warp_row},
    {"coord_events", "coordinate", MAP_COORD_EVENT_SIZE, coord_event_row},
    {"bg_events", "background", MAP_BG_EVENT_SIZE, bg_event_row},
    {"objects", "object", MAP_OBJECT_EVENT_SIZE, object_row},
};
// References and not copies, because the readers tell the lists apart by address, as in &list ==
// &WARPS. A copy would never compare equal.
constexpr const EventList &WARPS = EVENT_LISTS[0], &BG_EVENTS = EVENT_LISTS[2],
                          &OBJECTS = EVENT_LISTS[3];

struct Direction {
    const char* name;
    int flag;
};
// The order matters: read_connections takes no direction from a record but gives the records to
// the set flags in this order. With only south and east set, the first record is south and the
// second is east.
constexpr Direction DIRECTIONS[] = {
    {"north", MAP_CONNECTION_FLAG_NORTH},
    {"south", MAP_CONNECTION_FLAG_SOUTH},
    {"west", MAP_CONNECTION_FLAG_WEST},
    {"east", MAP_CONNECTION_FLAG_EAST},
};
constexpr int ALL_DIRECTIONS = MAP_CONNECTION_FLAG_NORTH | MAP_CONNECTION_FLAG_SOUTH |
                               MAP_CONNECTION_FLAG_WEST | MAP_CONNECTION_FLAG_EAST;

/// The code of each cell; block 0 has none.
List collision_of(ByteView blocks, int width, int height, ByteView codes) {
    // Cells go row by row across the whole map, not block by block. Were SIDE 2 and the map 10
    // blocks wide, cell x 5, y 3 would lie in block 3 / 2 * 10 + 5 / 2 = 12, and there at place 1
    // + 1 * 2 = 3.
    constexpr int SIDE = MAP_BLOCK_CELL_WIDTH;
    List cells;
    cells.reserve(blocks.size() * SIDE * SIDE);
    for (int y = 0; y < height * SIDE; ++y) {
        for (int x = 0; x < width * SIDE; ++x) {
            // y / SIDE must be rounded down before the width multiplies it, so the order of the
            // factors counts.
            const int block = blocks[static_cast<std::size_t>(y / SIDE * width + x / SIDE)];
            const int cell = block * TILESET_COLLISION_BYTES_PER_BLOCK + x % SIDE + y % SIDE * SIDE;
            // No check here: the block numbers were held against the tileset's block_count before
            // this is called.
            cells.push_back(block == 0 ? -1 : codes[static_cast<std::size_t>(cell)]);
        }
    }
    return cells;
}

// Good for one reading only, since leads_ is never emptied. It keeps references to the ROM and the
// layout, which must outlive it.
class MapReader {
public:
    MapReader(const RomFile& rom, const LayoutProfile& layout, int group, int number,
              ReferenceCollector* collector)
        : rom_(rom), layout_(layout), group_(group), number_(number), collector_(collector) {}

    MapRead read(int header, std::span<const TilesetRead> tilesets) {
        MapRead map;
        // The row is filled only after the last check, so it is still empty when a refusal goes
        // out. Faults are worded to follow the map's name: "Map 3/7 " and "references tileset 40."
        // make one sentence.
        if (!read(header, tilesets, map.row)) {
            static_cast<Result&>(map) =
                Result::refusal(format_text("Map %d/%d ", group_, number_) + fault_);
        }
        return map;
    }

private:
    /// Something that an event leads to, to be collected after the map's own scripts.
    struct Lead {
        // Which of the collector's methods takes the address: the one for scripts, for data or for
        // texts.
        void (ReferenceCollector::*add)(BankedAddress);
        // Within bank_, which collect() adds.
        int address;
    };

    // Answers false, so that a check can record its fault and leave in one statement.
    bool refuse(std::string fault) {
        fault_ = std::move(fault);
        return false;
    }

    bool read(int header, std::span<const TilesetRead> tilesets, Record& row) {
        if (!rom_.in_bounds(header, MAP_RECORD_SIZE)) {
            return refuse("record is outside the ROM.");
        }
        const int tileset_number = rom_.u8(header + 1);
        if (tileset_number >= std::ssize(tilesets)) {
            return refuse(format_text("references tileset %d.", tileset_number));
        }
        const TilesetRead& tileset = tilesets[static_cast<std::size_t>(tileset_number)];
        // Three banks are in play: byte 0 of the record is for the attributes, byte 3 of the
        // attributes for the blocks, and byte 6 for scripts and events. A negative offset means
        // that the pointer leads nowhere.
        const int attributes = rom_.near_pointer(header + 3, rom_.u8(header));
        if (attributes < 0 || !rom_.in_bounds(attributes, MAP_ATTRIBUTES_SIZE)) {
            return refuse("has an invalid attributes pointer.");
        }
        // Height is stored before width. Both are kept in members, because is_on_map needs them
        // later.
        width_ = rom_.u8(attributes + 2);
        height_ = rom_.u8(attributes + 1);
        if (width_ < 1 || width_ > MAP_MAX_WIDTH_BLOCKS || height_ < 1 ||
            height_ > MAP_MAX_HEIGHT_BLOCKS) {
            return refuse(format_text("has dimensions %dx%d blocks.", width_, height_));
        }
        const int blocks_at = rom_.near_pointer(attributes + 4, rom_.u8(attributes + 3));
        if (blocks_at < 0 || !rom_.in_bounds(blocks_at, width_ * height_)) {
            return refuse("block data is outside the ROM.");
        }
        const ByteView blocks = rom_.view(blocks_at, width_ * height_);
        // collision_of uses these numbers as an index into the tileset's codes, so each must be
        // proved first. A tileset of 128 blocks allows 0 to 127.
        for (const int block : blocks) {
            if (block >= tileset.block_count) {
                return refuse(format_text("uses block %d in a %d-block tileset.", block,
                                          tileset.block_count));
            }
        }
        // Must be set before any event is read: add_trainer and note_leads resolve addresses with
        // it.
        bank_ = rom_.u8(attributes + 6);
        const int scripts_at = rom_.near_pointer(attributes + 7, bank_);
        const int events_at = rom_.near_pointer(attributes + 9, bank_);
        if (scripts_at < 0 || events_at < 0) {
            return refuse("has an invalid scripts or events pointer.");
        }
        const int flags = rom_.u8(attributes + 11);
        // An unknown flag would have no place in the order of the records, so it is refused and
        // not ignored.
        if (flags & ~ALL_DIRECTIONS) {
            return refuse(
                format_text("has undefined connection flags $%02X.", static_cast<unsigned>(flags)));
        }
        List connections = read_connections(attributes + MAP_ATTRIBUTES_SIZE, flags);
        // An empty list is a fault only if some flag is set; a map without neighbours has none
        // either.
        if (flags != 0 && connections.empty()) {
            return refuse("connection records are truncated or invalid.");
        }
        Record events{{"bank", bank_}, {"address", rom_.u16le(attributes + 9)}};
        Record scripts{{"bank", bank_}, {"address", rom_.u16le(attributes + 7)}};
        // The events only note their leads, while the scripts are collected as they are read. The
        // loop after this therefore puts the events' addresses behind the map's own scripts.
        if (!read_events(events_at, events) || !read_scripts(scripts_at, scripts)) {
            return false;
        }
        for (const Lead& lead : leads_) {
            collect(lead);
        }
        row = {{"group", group_},
               {"number", number_},
               {"tileset", tileset_number},
               {"environment", rom_.u8(header + 2)},
               {"location", rom_.u8(header + 5)},
               {"music", rom_.u8(header + 6)},
               {"phone_flag", rom_.u8(header + 7) >> 4},
               {"palette", rom_.u8(header + 7) & 15},
               {"fish_group", rom_.u8(header + 8)},
               {"border_block", rom_.u8(attributes)},
               {"width_blocks", width_},
               {"height_blocks", height_},
               {"blocks", number_list(blocks)},
               {"collision", collision_of(blocks, width_, height_, tileset.collision)},
               {"collision_width", width_ * MAP_BLOCK_CELL_WIDTH},
               {"collision_height", height_ * MAP_BLOCK_CELL_WIDTH},
               {"connection_flags", flags},
               {"connections", std::move(connections)},
               {"scripts", std::move(scripts)},
               {"events", std::move(events)}};
        name_map(row);
        return true;
    }

    /// A few maps are known to rules by a name of their own, which the edition's facts give.
    void name_map(Record& row) const {
        // The row has a "name" only if the layout's texts give one, so its readers must expect the
        // key to be absent.
        const std::string number = map_name(true, group_, number_);
        if (const std::string name = text_of(layout_.texts, number); !name.empty()) {
            row["name"] = name;
        }
    }

    /// One record for each flag; a single bad one empties the list.
    List read_connections(int at, int flags) const {
        List connections;
        for (const Direction& direction : DIRECTIONS) {
            if (!(flags & direction.flag)) {
                continue;
            }
            const int group = rom_.u8(at), number = rom_.u8(at + 1);
            // Map numbers begin at 1 and run up to the group's count, which is itself allowed.
            if (!rom_.in_bounds(at, MAP_CONNECTION_RECORD_SIZE) || number < 1 ||
                number > map_group_count(layout_, group)) {
                return {};
            }
            // The two offsets are signed: a stored $F8 is -8. The pointers are kept as they are
            // stored.
            connections.push_back({{"direction", direction.name},
                                   {"map_group", group},
                                   {"map_number", number},
                                   {"target_block_pointer", rom_.u16le(at + 2)},
                                   {"map_pointer", rom_.u16le(at + 4)},
                                   {"length", rom_.u8(at + 6)},
                                   {"target_width_blocks", rom_.u8(at + 7)},
                                   {"y_offset", rom_.s8(at + 8)},
                                   {"x_offset", rom_.s8(at + 9)},
                                   {"window_pointer", rom_.u16le(at + 10)}});
            // Moves on only for a set flag, since the records are packed without gaps for absent
            // directions.
            at += MAP_CONNECTION_RECORD_SIZE;
        }
        return connections;
    }

    bool read_events(int at, Record& events) {
        if (!rom_.in_bounds(at, MAP_EVENT_HEADER_SIZE)) {
            return refuse("events are outside the ROM.");
        }
        at += MAP_EVENT_HEADER_SIZE;
        for (const EventList& list : EVENT_LISTS) {
            if (!rom_.in_bounds(at)) {
                return refuse(format_text("has no %s-event count.", list.name));
            }
            List rows;
            // Each list is a count byte and then its rows. A count of 0 uses up just that byte and
            // still stores an empty list; either way the position ends on the next list's count.
            for (int left = rom_.u8(at++); left > 0; --left, at += list.size) {
                if (!rom_.in_bounds(at, list.size)) {
                    return refuse(format_text("%s events are truncated.", list.name));
                }
                Record row = list.read(rom_, at);
                // Objects are exempt; theirs may even be negative once FIRST_CELL is taken off.
                if (&list != &OBJECTS && !is_on_map(row)) {
                    return refuse(&list == &WARPS
                                      ? format_text("has an out-of-bounds warp at %d,%d.",
                                                    small_int_of(row, "x"), small_int_of(row, "y"))
                                      : format_text("has an out-of-bounds %s event.", list.name));
                }
                // A warp's row has no script to follow.
                if (&list != &WARPS) {
                    note_leads(list, row);
                }
                // Comes after note_leads, which may still add a "trainer" to the row.
                rows.push_back(std::move(row));
            }
            events[list.key] = std::move(rows);
        }
        return true;
    }

    // Tests the upper edge only. That is enough for the lists that come here, whose coordinates
    // are unsigned bytes.
    bool is_on_map(const Record& event) const {
        return int_of(event, "x") < width_ * MAP_BLOCK_CELL_WIDTH &&
               int_of(event, "y") < height_ * MAP_BLOCK_CELL_WIDTH;
    }

    void note_leads(const EventList& list, Record& event) {
        const int script = small_int_of(event, "script");
        bool runs = true;
        if (&list == &OBJECTS) {
            const int kind = small_int_of(event, "object_type");
            // If add_trainer succeeds it has noted all the leads itself. If it fails, the object
            // is treated by its kind as any other.
            if (kind == SharedContent::OBJECTTYPE_TRAINER && add_trainer(event, script)) {
                return;
            }
            // Whatever does not run a script is collected as data. Coordinate events keep the
            // default and count as scripts.
            runs = object_runs_script(kind);
        } else if (&list == &BG_EVENTS) {
            runs = bg_event_runs_script(small_int_of(event, "type"));
        }
        leads_.push_back(
            {runs ? &ReferenceCollector::add_script : &ReferenceCollector::add_data, script});
        if (&list == &BG_EVENTS) {
            const int kind = small_int_of(event, "type"), record = rom_.target({bank_, script});
            // For these two kinds the address leads to a record of four bytes, whose last two are
            // the address of a script. That script is noted besides the record; if the record is
            // not in the ROM, nothing more is noted and the map is still accepted.
            if ((kind == BG_EVENT_IFSET || kind == BG_EVENT_IFNOTSET) && record >= 0 &&
                rom_.in_bounds(record, 4)) {
                leads_.push_back({&ReferenceCollector::add_script, rom_.u16le(record + 2)});
            }
        }
    }

    /// False if no trainer's record lies there; then the event leads to data like any other.
    bool add_trainer(Record& event, int address) {
        // Checked before anything is noted, so that a false answer leaves leads_ and the event
        // untouched.
        const int at = rom_.target({bank_, address});
        if (at < 0 || !rom_.in_bounds(at, MAP_TRAINER_SIZE)) {
            return false;
        }
        // The script begins right behind the record. This is an address within the bank, like all
        // leads, and not the ROM offset in `at`.
        const int after = address + MAP_TRAINER_SIZE;
        leads_.push_back({&ReferenceCollector::add_script, after});
        Record trainer{{"event_flag", event_flag_at(rom_, at)},
                       {"trainer_group", rom_.u8(at + 2)},
                       {"trainer_id", rom_.u8(at + 3)}};
        // The three text addresses follow each other at bytes 4, 6 and 8.
        for (int text_at = at + 4; const char* key : {"seen_text", "win_text", "loss_text"}) {
            const int text = rom_.u16le(text_at);
            leads_.push_back({&ReferenceCollector::add_text, text});
            trainer[key] = Record{{"bank", bank_}, {"address", text}};
            text_at += 2;
        }
        trainer["after_script"] = after;
        event["trainer"] = std::move(trainer);
        return true;
    }

    bool read_scripts(int at, Record& scripts) {
        if (!rom_.in_bounds(at)) {
            return refuse("scripts are outside the ROM.");
        }
        // Two lists lie one after the other, scenes and then callbacks, each behind its own count.
        // The second can be found only by walking through the first.
        const int scene_count = rom_.u8(at++);
        if (scene_count > MAP_MAX_SCENE_SCRIPTS) {
            return refuse(format_text("has %d scene scripts.", scene_count));
        }
        List scenes;
        for (int id = 0; id < scene_count; ++id, at += MAP_SCENE_SCRIPT_SIZE) {
            if (!rom_.in_bounds(at, MAP_SCENE_SCRIPT_SIZE)) {
                return refuse("scene scripts are truncated.");
            }
            // A scene's id is not stored; it is the place in the list.
            scenes.push_back({{"id", id}, {"script", rom_.u16le(at)}});
            collect({&ReferenceCollector::add_script, rom_.u16le(at)});
        }
        scripts["scenes"] = std::move(scenes);
        if (!rom_.in_bounds(at)) {
            return refuse("has no callback count.");
        }
        const int callback_count = rom_.u8(at++);
        if (callback_count > MAP_MAX_CALLBACKS) {
            return refuse(format_text("has %d callbacks.", callback_count));
        }
        List callbacks;
        for (int i = 0; i < callback_count; ++i, at += MAP_CALLBACK_SIZE) {
            if (!rom_.in_bounds(at, MAP_CALLBACK_SIZE)) {
                return refuse("callbacks are truncated.");
            }
            callbacks.push_back({{"type", rom_.u8(at)}, {"script", rom_.u16le(at + 1)}});
            collect({&ReferenceCollector::add_script, rom_.u16le(at + 1)});
        }
        scripts["callbacks"] = std::move(callbacks);
        return true;
    }

    void collect(const Lead& lead) const {
        // Without a collector the map is read and checked just the same, and its leads are
        // dropped.
        if (collector_) {
            (collector_->*lead.add)({bank_, lead.address});
        }
    }

    const RomFile& rom_;
    const LayoutProfile& layout_;
    const int group_, number_;
    ReferenceCollector* const collector_;

    std::string fault_;
    // In blocks; cells are these times MAP_BLOCK_CELL_WIDTH.
    int width_ = 0, height_ = 0;
    int bank_ = 0; ///< of scripts and events
    std::vector<Lead> leads_;
};

} // namespace

MapRead read_map(const RomFile& rom, const LayoutProfile& layout, int group, int group_pointer,
                 int number, std::span<const TilesetRead> tilesets, ReferenceCollector* collector) {
    // The offset is not checked here; the reader's first step refuses a record that does not fit
    // in the ROM.
    return MapReader(rom, layout, group, number, collector)
        .read(map_record_offset(layout, group_pointer, number), tilesets);
}

} // namespace tavrel::Gen2Import
