/*
 * Turns a map's event table and its list of scripts into rows. read_events takes the counts and
 * pointers of the table and hands each record to the EventReader method that KINDS names for it.
 * read_map_scripts walks a list that has no count, up to a type of 0, and calls read_conditions
 * where an entry leads to a table instead of a script. Both add to the caller's one vector of
 * scripts, which keeps what was added before a failure and may hold a place twice.
 */
#include "game/gen3/importer/world/event_reader.h"

#include "game/core/numbers.h"
#include "game/gen3/layout/maps.h"
#include "game/gen3/layout/pointers.h"
#include "game/gen3/world/event_format.h"

namespace tavrel::Gen3Import {

using namespace Gen3Layout;

namespace {

// Four counts of one byte, then four pointers of 4 bytes: 4 + 4 * 4 = 20.
constexpr int EVENT_TABLE_BYTES = 20;
constexpr int LAST_HIDDEN_ITEM_KIND = 7, FIRST_HIDDEN_ITEM_KIND = 5;

// A map script is a type byte and a 4-byte pointer; a condition is two 16-bit numbers and a
// pointer.
constexpr int MAP_SCRIPT_BYTES = 5, CONDITION_BYTES = 8;
constexpr int CONDITIONAL_SCRIPTS[] = {2, 4}; ///< types that lead to a table of conditions

/// A script to read with the map. An address may also point at the dump's first byte, where none
/// is.
void add_root(std::vector<int>& scripts, int script) {
    // A failed read_script() passes a negative number here before it reports the failure, so that
    // must not get in either.
    if (script > 0) {
        scripts.push_back(script);
    }
}

/// Reads the records of one map, one kind after another.
class EventReader {
public:
    EventReader(const RomFile& rom, const LayoutProfile& layout, std::vector<int>& scripts)
        : rom_(rom), layout_(layout), hawe_(layout.group == Gen3Group::HAWE), scripts_(scripts) {}

    using Kind = bool (EventReader::*)(int at, Record& row);

    bool read_object(int at, Record& row);
    bool read_warp(int at, Record& row);
    bool read_coord(int at, Record& row);
    bool read_background(int at, Record& row);

private:
    /// A script may be missing, but not lie outside of the dump.
    bool read_script(int at, Record& row) {
        // A null pointer gives 0 and passes, while a bad one gives a negative number and fails the
        // record.
        const int script = rom_.u32le(at) == 0 ? 0 : read_pointer(rom_, at, 1, 1);
        row["script_offset"] = script;
        add_root(scripts_, script);
        return script >= 0;
    }

    const RomFile& rom_;
    const LayoutProfile& layout_;
    // Chooses between the record forms of HAWE and the other groups.
    const bool hawe_;
    std::vector<int>& scripts_;
};

bool EventReader::read_object(int at, Record& row) {
    const int kind = rom_.u8(at + 2);
    row = {{"local_id", rom_.u8(at)},
           {"graphics_id", rom_.u8(at + 1)},
           {"kind", kind},
           {"x", rom_.s16le(at + 4)},
           {"y", rom_.s16le(at + 6)}};
    // A clone uses the bytes from 8 on for its target, so none of the fields below apply and it
    // adds no script.
    if (kind == Gen3EventFormat::CLONE && hawe_) {
        const int number = rom_.u16le(at + 12), group = rom_.u16le(at + 14);
        row["target_local_id"] = rom_.u8(at + 8);
        row["target_number"] = number;
        row["target_group"] = group;
        return valid_map(layout_, group, number);
    }
    const int ranges = rom_.u8(at + 10);
    row["elevation"] = rom_.u8(at + 8);
    row["movement_type"] = rom_.u8(at + 9);
    // The low four bits are x and the high four y: 0x21 gives a range of 1 in x and 2 in y.
    row["movement_range_x"] = ranges & 15;
    row["movement_range_y"] = ranges >> 4;
    row["trainer_type"] = rom_.u16le(at + 12);
    row["trainer_sight_or_berry_tree_id"] = rom_.u16le(at + 14);
    const bool sound = read_script(at + 16, row);
    row["flag"] = rom_.u16le(at + 20);
    // Outside HAWE a clone gets here too and is refused, like any other kind but 0.
    return sound && kind == 0;
}

bool EventReader::read_warp(int at, Record& row) {
    const int number = rom_.u8(at + 6), group = rom_.u8(at + 7);
    row = {{"x", rom_.s16le(at)},        {"y", rom_.s16le(at + 2)}, {"elevation", rom_.u8(at + 4)},
           {"warp_id", rom_.u8(at + 5)}, {"number", number},        {"group", group}};
    // Both bytes must hold the same marker. If just one does, the pair has to pass as a real map.
    const bool is_marker = group == number && (group == Gen3EventFormat::DYNAMIC_MAP ||
                                               group == Gen3EventFormat::NO_MAP);
    return is_marker || valid_map(layout_, group, number);
}

bool EventReader::read_coord(int at, Record& row) {
    // The bytes FF FF are 65535 on HAWE and -1 elsewhere.
    const auto place = [&](int offset) { return hawe_ ? rom_.u16le(offset) : rom_.s16le(offset); };
    row = {{"x", place(at)},
           {"y", place(at + 2)},
           {"elevation", rom_.u8(at + 4)},
           {"variable", rom_.u16le(at + 6)},
           {"value", rom_.u16le(at + 8)}};
    return read_script(at + 12, row);
}

bool EventReader::read_background(int at, Record& row) {
    const int kind = rom_.u8(at + 5);
    row = {{"x", rom_.u16le(at)},
           {"y", rom_.u16le(at + 2)},
           {"elevation", rom_.u8(at + 4)},
           {"kind", kind}};
    if (kind >= FIRST_HIDDEN_ITEM_KIND && kind <= LAST_HIDDEN_ITEM_KIND) {
        row["item"] = rom_.u16le(at + 8);
        row["hidden_item_id"] = hawe_ ? rom_.u8(at + 10) : rom_.u16le(at + 10);
        if (hawe_) {
            // The top bit is the flag and the other seven the quantity: 0x85 is 5 items with
            // underfoot set.
            const int found = rom_.u8(at + 11);
            row["quantity"] = found & 0x7F;
            row["underfoot"] = (found & 0x80) != 0;
        }
        return true;
    }
    // Here the four bytes are an id, which must not be read as a pointer. On HAWE this kind goes
    // on to the script below.
    if (kind == Gen3EventFormat::SECRET_BASE && !hawe_) {
        row["secret_base_id"] = rom_.u32le(at + 8);
        return true;
    }
    return read_script(at + 8, row);
}

// How to find and read one kind of record. The stride is both the step between records and their
// share of the size that has to fit in the dump.
struct EventKind {
    const char* key;
    int stride;
    EventReader::Kind read;
};
// The order is that of the counts and pointers in the event table, so a row's index finds both:
// warps, at index 1, have their count at byte 1 and their pointer at byte 8.
constexpr EventKind KINDS[] = {
    {"objects", 24, &EventReader::read_object},
    {"warps", 8, &EventReader::read_warp},
    {"coords", 16, &EventReader::read_coord},
    {"backgrounds", 12, &EventReader::read_background},
};

/// Rows of variable, value and script up to a variable of 0.
std::optional<List> read_conditions(const RomFile& rom, int at, std::vector<int>& scripts) {
    List conditions;
    // Only the variable is asked for, as the row that ends the table need not have more than those
    // two bytes. Leaving the dump before a 0 counts as broken.
    for (; rom.in_bounds(at, 2); at += CONDITION_BYTES) {
        const int variable = rom.u16le(at);
        if (variable == 0) {
            return conditions;
        }
        const int script = read_pointer(rom, at + 4, 1, 1);
        if (script < 0) {
            break;
        }
        conditions.push_back(Record{
            {"variable", variable}, {"value", rom.u16le(at + 2)}, {"script_offset", script}});
        add_root(scripts, script);
    }
    return std::nullopt;
}

} // namespace

std::optional<Record> read_events(const RomFile& rom, const LayoutProfile& layout, int offset,
                                  std::vector<int>& scripts) {
    if (!rom.in_bounds(offset, EVENT_TABLE_BYTES)) {
        return std::nullopt;
    }
    EventReader reader(rom, layout, scripts);
    Record events;
    for (int i = 0; const EventKind& kind : KINDS) {
        const int count = rom.u8(offset + i);
        // With a count of 0 the pointer is not looked at, so its value cannot refuse the map.
        const int list =
            count == 0 ? 0
                       : read_pointer(rom, offset + 4 + 4 * i, std::int64_t{count} * kind.stride);
        if (list < 0) {
            return std::nullopt;
        }
        List rows;
        rows.reserve(static_cast<std::size_t>(count));
        for (int number = 0; number < count; ++number) {
            Record row;
            // One bad record drops the events of all kinds, not just its own row.
            if (!(reader.*kind.read)(list + number * kind.stride, row)) {
                return std::nullopt;
            }
            rows.push_back(std::move(row));
        }
        events[kind.key] = std::move(rows);
        ++i;
    }
    return events;
}

std::optional<List> read_map_scripts(const RomFile& rom, const LayoutProfile& layout, int offset,
                                     std::vector<int>& scripts) {
    List rows;
    if (offset == 0) {
        return rows;
    }
    // A higher type means that this is no list of scripts, or that its end was missed.
    const int last_type = layout.group == Gen3Group::FP ? 6 : 7;
    for (int at = offset; rom.in_bounds(at); at += MAP_SCRIPT_BYTES) {
        const int type = rom.u8(at);
        if (type == 0) {
            return rows;
        }
        const bool conditional = is_one_of(type, CONDITIONAL_SCRIPTS);
        // A table of conditions needs at least the two bytes of its closing variable, a script
        // just one.
        const int place = read_pointer(rom, at + 1, conditional ? 2 : 1, 1);
        if (type > last_type || place < 0) {
            break;
        }
        if (!conditional) {
            rows.push_back(Record{{"type", type}, {"script_offset", place}});
            add_root(scripts, place);
            continue;
        }
        std::optional<List> conditions = read_conditions(rom, place, scripts);
        if (!conditions) {
            break;
        }
        rows.push_back(Record{
            {"type", type}, {"table_offset", place}, {"conditions", std::move(*conditions)}});
    }
    return std::nullopt;
}

} // namespace tavrel::Gen3Import
