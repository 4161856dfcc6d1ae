/*
 * Turns a map's cached records into typed warps, events, objects, connections and scripts, and
 * turns several of these back into records. Each from_cache hands the lists of a row to rows_of,
 * which applies one small maker to every entry; the makers pick fields by key through helpers such
 * as cell_of and map_of. The tables EDGES and OBJECT_NUMBERS serve both reading and writing, so a
 * key listed there is spelled once for both ways. The functions keep nothing between calls.
 */
#include "game/data/records/map_events.h"

namespace tavrel {
namespace {

// The flag number by which a row says that it has no event; flag_of_event turns it into -1.
constexpr int NO_EVENT = 0xFFFF;

// Pairs the text under "direction" with a step of one cell. North is UP, (0, -1), because y grows
// downwards.
constexpr struct {
    const char* name;
    Cell direction;
} EDGES[] = {{"north", UP}, {"south", DOWN}, {"west", LEFT}, {"east", RIGHT}};

Cell cell_of(const Record& row) {
    return {small_int_of(row, "x"), small_int_of(row, "y")};
}

MapId map_of(const Record& row) {
    return {small_int_of(row, "map_group"), small_int_of(row, "map_number")};
}

// The address is a record of its own under the key, with its own bank; address_record writes the
// same shape.
BankedAddress address_of(const Record& row, const char* key) {
    const Record& place = record_of(row, key);
    return {small_int_of(place, "bank"), small_int_of(place, "address")};
}

Record address_record(BankedAddress at) {
    return {{"bank", at.bank}, {"address", at.address}};
}

// Gives -1 for the number 0xFFFF and the fallback for a row without the key. An object falls back
// to 0 and a trainer to -1.
int flag_of_event(const Record& row, int fallback) {
    const int flag = small_int_of(row, "event_flag", fallback);
    return flag == NO_EVENT ? -1 : flag;
}

// The values are matched to the fields of TrainerEvent by position, so their order here must
// follow the order of declaration there.
TrainerEvent trainer_of(const Record& row) {
    return {flag_of_event(row, -1),           small_int_of(row, "trainer_group"),
            small_int_of(row, "trainer_id"),  address_of(row, "seen_text"),
            address_of(row, "win_text"),      address_of(row, "loss_text"),
            small_int_of(row, "after_script")};
}

/// The whole numbers of an object's row. What the row lacks keeps the default of its field.
constexpr struct {
    const char* key;
    // A pointer to a member lets object_of and ObjectEvent::to_record walk the same table. A new
    // int field needs just a line here to be both read and written.
    int ObjectEvent::*field;
} OBJECT_NUMBERS[] = {
    {"sprite", &ObjectEvent::sprite},
    {"movement", &ObjectEvent::movement},
    {"x_radius", &ObjectEvent::x_radius},
    {"y_radius", &ObjectEvent::y_radius},
    {"hour_1", &ObjectEvent::hour_1},
    {"hour_2", &ObjectEvent::hour_2},
    {"palette", &ObjectEvent::palette},
    {"object_type", &ObjectEvent::object_type},
    {"sight_range", &ObjectEvent::sight_range},
    {"script", &ObjectEvent::script},
    {"event_flag", &ObjectEvent::event_flag},
    {"text", &ObjectEvent::text},
    {"trainer_class", &ObjectEvent::trainer_class},
    {"trainer_number", &ObjectEvent::trainer_number},
    {"species", &ObjectEvent::species},
    {"level", &ObjectEvent::level},
    {"item", &ObjectEvent::item},
    {"toggle_index", &ObjectEvent::toggle_index},
};

ObjectEvent object_of(const Record& row) {
    ObjectEvent object;
    object.cell = cell_of(row);
    for (const auto& [key, field] : OBJECT_NUMBERS) {
        // The field's present value is the fallback, so the defaults in ObjectEvent hold: a row
        // without "movement" keeps 1, one without "hour_1" keeps -1.
        object.*field = small_int_of(row, key, object.*field);
    }
    // The loop has stored the flag as it stands in the row, so 0xFFFF is still 65535 there. This
    // second reading makes it -1 and has to follow the loop, which would overwrite it.
    object.event_flag = flag_of_event(row, object.event_flag);
    object.toggle_on = flag_of(row, "toggle_on", true);
    // Without a nested record the optional stays empty, which differs from a trainer whose fields
    // are all defaults.
    if (value_of(row, "trainer").is_object()) {
        object.trainer = trainer_of(record_of(row, "trainer"));
    }
    return object;
}

/// Every record of a list, made into a row.
template <typename Make>
auto rows_of(const List& list, Make make) {
    // The call inside decltype is never run; it just yields the row type, so functions and lambdas
    // serve alike as makers.
    std::vector<decltype(make(Record()))> rows;
    rows.reserve(list.size());
    for (const Value& entry : list) {
        // No entry is skipped, so a row has the same index as its entry. Warps are referred to by
        // their count, and dropping a garbled one would shift those after it.
        rows.push_back(make(as_record(entry)));
    }
    return rows;
}

} // namespace

MapEvents MapEvents::from_cache(const Record& row) {
    MapEvents events;
    events.bank = small_int_of(row, "bank");
    events.address = small_int_of(row, "address");
    events.warps = rows_of(list_of(row, "warps"), [](const Record& warp) {
        return WarpEvent{cell_of(warp), small_int_of(warp, "destination"), map_of(warp)};
    });
    events.coord_events = rows_of(list_of(row, "coord_events"), [](const Record& event) {
        return CoordEvent{cell_of(event), small_int_of(event, "scene"),
                          small_int_of(event, "script")};
    });
    events.bg_events = rows_of(list_of(row, "bg_events"), [](const Record& event) {
        return BackgroundEvent{cell_of(event), small_int_of(event, "type"),
                               small_int_of(event, "script"), small_int_of(event, "text")};
    });
    events.objects = rows_of(list_of(row, "objects"), object_of);
    events.hidden_events = rows_of(list_of(row, "hidden_events"), [](const Record& event) {
        // The whole record is kept beside the cell, as script and arguments are not unpacked here.
        return HiddenEvent{cell_of(event), event};
    });
    events.card_key = rows_of(list_of(row, "card_key"), [](const Record& door) {
        // The "x" and "y" of a door count blocks, not cells; cell_of merely fetches the pair.
        return CardKeyDoor{cell_of(door), small_int_of(door, "block"), small_int_of(door, "flag")};
    });
    events.dungeon_holes = rows_of(list_of(row, "dungeon_holes"), [](const Record& hole) {
        return DungeonHole{cell_of(hole), small_int_of(hole, "destination")};
    });
    return events;
}

std::vector<MapConnection> MapConnection::from_cache(const List& rows) {
    return rows_of(rows, [](const Record& row) {
        MapConnection connection;
        // A text that matches no edge leaves the direction at (0, 0), which equals NO_DIRECTION.
        // The connection still gets its row.
        for (const auto& edge : EDGES) {
            if (text_of(row, "direction") == edge.name) {
                connection.direction = edge.direction;
            }
        }
        connection.map = map_of(row);
        connection.length = small_int_of(row, "length");
        connection.target_width_blocks = small_int_of(row, "target_width_blocks");
        connection.x_offset = small_int_of(row, "x_offset");
        connection.y_offset = small_int_of(row, "y_offset");
        return connection;
    });
}

MapScripts MapScripts::from_cache(const Record& row) {
    MapScripts scripts;
    scripts.bank = small_int_of(row, "bank");
    scripts.address = small_int_of(row, "address");
    scripts.scenes = rows_of(list_of(row, "scenes"), [](const Record& scene) {
        return Scene{small_int_of(scene, "id"), small_int_of(scene, "script")};
    });
    scripts.callbacks = rows_of(list_of(row, "callbacks"), [](const Record& callback) {
        // The nodes stay an unparsed value, as do the entry and state lists below.
        return Callback{small_int_of(callback, "type"), small_int_of(callback, "script"),
                        small_int_of(callback, "mask"), value_of(callback, "nodes")};
    });
    scripts.entry = list_of(row, "entry");
    scripts.states = list_of(row, "states");
    return scripts;
}

// Uses the keys that MapEvents::from_cache reads for a warp, so both must change together.
Record WarpEvent::to_record() const {
    return {{"x", cell.x},
            {"y", cell.y},
            {"destination", destination},
            {"map_group", map.group},
            {"map_number", map.number}};
}

Record CoordEvent::to_record() const {
    return {{"scene", scene}, {"x", cell.x}, {"y", cell.y}, {"script", script}};
}

Record BackgroundEvent::to_record() const {
    return {{"x", cell.x}, {"y", cell.y}, {"type", type}, {"script", script}, {"text", text}};
}

// A flag that was read as 0xFFFF goes out as -1, and flag_of_event leaves -1 as it is, so reading
// the record again gives the same trainer.
Record TrainerEvent::to_record() const {
    return {{"event_flag", event_flag},
            {"trainer_group", group},
            {"trainer_id", id},
            {"seen_text", address_record(seen_text)},
            {"win_text", address_record(win_text)},
            {"loss_text", address_record(loss_text)},
            {"after_script", after_script}};
}

Record ObjectEvent::to_record() const {
    Record row{{"x", cell.x}, {"y", cell.y}};
    for (const auto& [key, field] : OBJECT_NUMBERS) {
        // Writes every number of the table, defaults included, so a mod finds all these keys even
        // where the cached row lacked them.
        row[key] = this->*field;
    }
    row["toggle_on"] = toggle_on;
    if (trainer) {
        row["trainer"] = trainer->to_record();
    }
    return row;
}

// The reverse search through EDGES. A direction that is none of the four leaves the record without
// a "direction" key.
Record MapConnection::to_record() const {
    Record row;
    for (const auto& edge : EDGES) {
        if (edge.direction == direction) {
            row["direction"] = edge.name;
        }
    }
    row["map_group"] = map.group;
    row["map_number"] = map.number;
    row["length"] = length;
    row["target_width_blocks"] = target_width_blocks;
    row["x_offset"] = x_offset;
    row["y_offset"] = y_offset;
    return row;
}

} // namespace tavrel
