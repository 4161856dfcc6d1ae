
/*
 * Lets scripts read the game that is running, in two topics: the map, and what the player has.
 * Most methods go through world() to the Overworld of the stage, while party and progress take the
 * stage itself because they need its save as well. Values are put into new records and lists for
 * each answer, with cells written as {x, y}. Where there is nothing to tell, some methods answer
 * an empty Value, which the script sees as nil.
 */
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/mods/api/mod_apis.h"
#include "game/mods/world/mod_progress.h"
#include "game/save/save_data.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/ground/hidden_items.h"
#include "game/world/overworld/ground/occupancy.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/view.h"
#include "game/world/rules/creatures/creature_habits.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {

namespace {

// A reference into the stage, not a copy, so it holds no longer than the stage does. The call has
// to be one whose object is a WorldStage.
Overworld& world(const ModCall& call) {
    return call.self<WorldStage>().world;
}

// The one place that decides how a cell looks to scripts. Sizes go through it, too, so the width
// comes first.
List place(Cell cell) {
    return {cell.x, cell.y};
}

constexpr ModMethod PLACES[] = {
    {"map", "() -> map", "group, number, landmark, and size in cells.",
     [](ModCall& call) {
         const MapId map = map_id(world(call));
         call.answer(Record{{"group", map.group},
                            {"number", map.number},
                            {"landmark", landmark(world(call))},
                            {"size", place(map_size_cells(world(call)))}});
     }},
    {"player", "() -> player",
     "cell, facing (0 down, 1 up, 2 left, 3 right), moving, name and whether she is a girl.",
     [](ModCall& call) {
         const Overworld& w = world(call);
         call.answer(Record{{"cell", place(w.player.cell)},
                            {"facing", w.player.facing},
                            {"moving", w.step.in_progress()},
                            {"name", w.player.name},
                            {"female", w.player.female}});
     }},
    {"objects", "() -> list", "Who can be seen on the map: index, cell, facing and sprite.",
     [](ModCall& call) {
         List objects;
         for (const Gen2WorldObject& object : world(call).objects) {
             // Objects that are not active are left out, so a place in the answer is not the
             // number of the object. With 0 and 2 active, the second entry has index 2, which is
             // why each record names its index.
             if (object.active) {
                 objects.push_back(Record{{"index", object.index},
                                          {"cell", place(object.cell)},
                                          {"facing", object.facing},
                                          {"sprite", object.event.sprite}});
             }
         }
         call.answer(objects);
     }},
    {"can_walk_to", "(cell) -> flag", "Whether the player could step onto a cell.",
     [](ModCall& call) { call.answer(can_walk_to(world(call), call.cell(1))); }},
    {"terrain", "(cell) -> name", "\"grass\" or \"surf\" where wild creatures are met, else nil.",
     [](ModCall& call) {
         const Cell cell = call.cell(1);
         // The terrain is asked for only where wild creatures can be met. A cell that has a
         // terrain but no encounters therefore gives nil.
         const auto method = can_encounter_wild_mon_at(world(call), cell)
                                 ? terrain_at(world(call), cell)
                                 : std::nullopt;
         call.answer(method ? Value(name_of(*method)) : Value());
     }},
    {"hidden_items", "() -> list", "cell, item and taken.",
     [](ModCall& call) {
         List items;
         // Items that were taken already stay in the list, marked by their flag, so a script has
         // to look at `taken` itself.
         for (const HiddenItemPlace& item : hidden_items(world(call))) {
             items.push_back(
                 Record{{"cell", place(item.cell)}, {"item", item.item}, {"taken", item.taken}});
         }
         call.answer(items);
     }},
    {"time", "() -> time",
     "day of the week (0 is Sunday), hour, minute, and time_of_day: 0 morning, 1 day, 2 night.",
     [](ModCall& call) {
         const Overworld& w = world(call);
         // The time of day is the one the world keeps for its objects; it is not worked out from
         // the hour here, so scripts should not expect to derive one from the other.
         call.answer(Record{{"day", w.time.day},
                            {"hour", w.time.hour},
                            {"minute", w.time.minute},
                            {"time_of_day", w.object_time_of_day}});
     }},
};

constexpr ModMethod POSSESSIONS[] = {
    {"inventory", "() -> table", "How many the player has, by item.",
     [](ModCall& call) {
         Record items;
         for (const auto& [item, quantity] : world(call).state->values().items) {
             // A Record has text for its keys, so the number of the item is written out: three of
             // item 4 become {"4": 3}.
             items[std::to_string(item)] = quantity;
         }
         call.answer(items);
     }},
    {"party", "() -> list", "species, level, is_egg and happiness of each member.",
     [](ModCall& call) {
         const WorldStage& stage = call.self<WorldStage>();
         // The save holds the party, but whether creatures grow fond depends on the cartridge, so
         // that comes from the habits for the stage's data.
         call.answer(
             Gen2ModProgress::party_of(stage.save(), CreatureHabits::of(stage.data).grow_fond));
     }},
    {"party_holder", "() -> name",
     "Who has the party while a script waits: \"day_care\", \"trade\", \"heal_machine\", "
     "\"hall_of_fame\"; nil for the player.",
     [](ModCall& call) {
         const std::string_view holder = party_holder(world(call));
         // An empty name means that the player has the party. It becomes nil, so that a script can
         // test it directly; an empty text would count as true in Lua.
         call.answer(holder.empty() ? Value() : Value(holder));
     }},
    {"progress", "() -> progress",
     "badges (a bit for each), money, seen_count, caught_species, play_hours and so on.",
     [](ModCall& call) {
         const WorldStage& stage = call.self<WorldStage>();
         call.answer(Gen2ModProgress::of(&stage.world, stage.save()));
     }},
    {"roamers", "() -> list", "Creatures that roam, by slot: species, level, hp, dvs and map.",
     [](ModCall& call) {
         List roamers;
         // No slot is skipped, so the order in the answer is that of the slots in the state.
         for (const Roamer& roamer : world(call).state->values().roaming_mons) {
             // The braces turn each field into an int, so that it goes out as a number whatever
             // small type it has. They also refuse to compile if a field ever becomes too wide for
             // an int.
             roamers.push_back(Record{{"species", int{roamer.species}},
                                      {"level", int{roamer.level}},
                                      {"hp", int{roamer.hp}},
                                      {"dvs", int{roamer.dvs}},
                                      {"map_group", roamer.map.group},
                                      {"map_number", roamer.map.number}});
         }
         call.answer(roamers);
     }},
    {"event_flag", "(flag) -> flag", "As the cartridge's scripts number them.",
     [](ModCall& call) {
         call.answer(world(call).state->is_event_flag_active(call.number(1, -1)));
     }},
    {"engine_flag", "(flag) -> flag", "",
     [](ModCall& call) {
         call.answer(world(call).state->is_engine_flag_active(call.number(1, -1)));
     }},
};

// The titles become headings below "world" in the manual, in this order.
constexpr ModTopic WORLD_TOPICS[] = {{"The map", PLACES}, {"The player's things", POSSESSIONS}};

} // namespace

// Can be constinit because the topics and their methods are constexpr, so the object is complete
// before any code runs at startup.
constinit const ModApi MOD_WORLD_API{
    "world", "The game that is played. It can be read here; what shall happen is requested.",
    WORLD_TOPICS};

} // namespace tavrel
