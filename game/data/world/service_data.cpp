/*
 * Answers each question by looking it up in the sections of tables(), so the lists and records it
 * hands out are references, not copies. Only the menus are indexed beforehand, by bank and address
 * in a PlaceTable that the constructor fills. Where a row becomes a small struct, an empty row
 * becomes nullopt, so that a missing place is not taken for one whose numbers are all 0.
 */
#include "game/data/world/service_data.h"

#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"

namespace tavrel {

namespace {

// Gives the size as an int, so that it can be compared with the signed indexes callers pass in,
// negative ones included.
int size_of(const List& list) {
    return static_cast<int>(list.size());
}

} // namespace

// The base is initialised before the member, which is why tables() can already be used to build
// menus_.
ServiceData::ServiceData(const GameData& data)
    : GameTopic(data), menus_(tables(), Section::MENUS) {}

int ServiceData::world_menu_count() const {
    return static_cast<int>(tables().record(Section::MENUS).size());
}

const Record& ServiceData::world_menu(int bank, int address) const {
    return menus_.row(bank, address);
}

int ServiceData::world_mart_count() const {
    return size_of(list_of(tables().record(Section::MARTS), "marts"));
}

// An index outside the list, negative ones included, gets the "default" record. With 3 marts, 2 is
// the last of the list and 3 or -1 gives the default.
const Record& ServiceData::world_mart(int index) const {
    const Record& marts = tables().record(Section::MARTS);
    return index >= 0 && index < world_mart_count() ? record_at(list_of(marts, "marts"), index)
                                                    : record_of(marts, "default");
}

const List& ServiceData::world_mart_special(std::string_view variant) const {
    return list_of(record_of(tables().record(Section::MARTS), "special"), variant);
}

// Tree 1 is entry 0 of the list. The number is widened to 64 bits before 1 is taken off, so that
// even the lowest int cannot overflow.
int ServiceData::world_fruit_tree_item(int tree) const {
    return as_small_int(value_at(tables().list(Section::FRUIT_TREES), std::int64_t{tree} - 1));
}

int ServiceData::spawn_point_count() const {
    return size_of(list_of(tables().record(Section::SPAWNS), "spawns"));
}

std::optional<SpawnPoint> ServiceData::spawn_point(int index) const {
    const Record& row = record_at(list_of(tables().record(Section::SPAWNS), "spawns"), index);
    return row.empty() ? std::nullopt
                       : std::optional(SpawnPoint{small_int_of(row, "map_group"),
                                                  small_int_of(row, "map_number"),
                                                  small_int_of(row, "x"), small_int_of(row, "y")});
}

int ServiceData::flypoint_count() const {
    return size_of(list_of(tables().record(Section::SPAWNS), "flypoints"));
}

std::optional<Flypoint> ServiceData::flypoint(int index) const {
    const Record& row = record_at(list_of(tables().record(Section::SPAWNS), "flypoints"), index);
    return row.empty()
               ? std::nullopt
               : std::optional(Flypoint{small_int_of(row, "landmark"), small_int_of(row, "spawn")});
}

int ServiceData::world_phone_contact_count() const {
    return size_of(list_of(tables().record(Section::PHONE), "contacts"));
}

const Record& ServiceData::world_phone_contact(int index) const {
    return record_at(list_of(tables().record(Section::PHONE), "contacts"), index);
}

const Record& ServiceData::world_special_phone_call(int index) const {
    return record_at(list_of(tables().record(Section::PHONE), "special_calls"), index);
}

const Record& ServiceData::world_phone_metadata() const {
    return record_of(tables().record(Section::PHONE), "metadata");
}

// The kind is compared exactly, so an empty or misspelt one also picks the out-of-area script.
std::optional<BankedAddress> ServiceData::world_phone_script(std::string_view kind) const {
    const Record& script = record_of(
        world_phone_metadata(), kind == "just_talk" ? "just_talk_script" : "out_of_area_script");
    return script.empty() ? std::nullopt
                          : std::optional(BankedAddress{small_int_of(script, "bank"),
                                                        small_int_of(script, "address")});
}

int ServiceData::world_trade_count() const {
    return size_of(tables().list(Section::WORLD_TRADES));
}

const Record& ServiceData::world_trade(int index) const {
    return record_at(tables().list(Section::WORLD_TRADES), index);
}

// The values fill WorldServiceCounts by position. All its fields are ints, so two values in the
// wrong order would still compile; keep this order and that of the struct the same.
WorldServiceCounts ServiceData::world_service_counts() const {
    const Record& audio = tables().record(Section::AUDIO);
    return {world_menu_count(),
            world_mart_count(),
            world_phone_contact_count(),
            size_of(list_of(audio, "music")),
            size_of(list_of(audio, "sfx")),
            size_of(list_of(audio, "cries"))};
}

} // namespace tavrel
