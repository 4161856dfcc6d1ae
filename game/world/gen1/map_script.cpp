#include "game/world/gen1/map_script.h"

#include <algorithm>
#include <utility>

#include "game/core/sound/gen1_sfx.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/map_data.h"
#include "game/gen1/layout/field_effects.h"
#include "game/gen1/layout/script/memory.h"
#include "game/world/gen1/cable_club.h"
#include "game/world/gen1/movement.h"
#include "game/world/gen1/resolution.h"
#include "game/world/gen1/safari.h"
#include "game/world/gen1/sounds.h"
#include "game/world/gen1/step_runner.h"
#include "game/world/gen1/trainers.h"
#include "game/world/overworld/events/event_selection.h"
#include "game/world/overworld/events/script_waits.h"
#include "game/world/overworld/ground/boulders.h"
#include "game/world/overworld/maps/gen1_maps.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/trainer_sight.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/script/script_result.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

using Results = Gen1Scripts::Results;

constexpr int DEEPEST_ENTRY = 4; ///< maps that lead on as soon as they are entered

int script_byte_in(const NodeList& nodes) {
    const NodePtr table = find_node(
        nodes, [](const ScriptNode& node) { return node.op == NodeOp::MAP_SCRIPT_TABLE; });
    return table ? table->get(Node::BYTE) : -1;
}

/// Its panel may ask for a key first.
bool is_lift(const Gen2WorldMap& map) {
    return std::ranges::any_of(map.texts, [](const Value& text) {
        const NodeList nodes = nodes_from(list_of(as_record(text), "script"));
        return find_node(nodes, [](const ScriptNode& node) {
                   return node.op == NodeOp::ELEVATOR;
               }) != nullptr;
    });
}

bool boulder_rolls(const Gen1World& gen1) {
    const Gen2WorldObject* boulder = object_at(gen1, gen1.world.first.walk.last_boulder);
    return (boulder && boulder->is_stepping()) || object_movement_running(gen1.world);
}

/// What a boulder raises once it lies still.
Steps boulder_dust(Gen1World& gen1) {
    constexpr int FRAMES = Gen1Layout::BOULDER_DUST_STEPS * Gen1Layout::BOULDER_DUST_STEP_FRAMES;
    Gen1Walk& walk = gen1.world.first.walk;
    return {wait_frames(FRAMES,
                        events::Presentation{.kind = events::Show::BOULDER_DUST,
                                             .facing = std::exchange(walk.dust_facing, -1),
                                             .sounds = {{.frame = FRAMES,
                                                         .kind = sounds::Sound::Kind::GEN1_SOUND,
                                                         .index = Gen1Sfx::SFX_CUT}}})};
}

int map_state(Gen1World& gen1, int byte) {
    return gen1.state().values().gen1_map_scripts.of(byte);
}

/// A script waits, somebody walks because it wants that or leads the player, or it has led him to
/// another map.
bool scene_goes_on(const Gen1World& gen1, const Gen2WorldMap* map, bool walks) {
    return walks || !gen1.memory.steps.empty() || gen1.memory.led_walk || gen1.world.map != map;
}

/// The map's script asks where the player is now, not where a walk is taking him. What it lets
/// happen goes by the walk's end again.
Steps resolve_on_the_way(Gen1World& gen1, const NodeList& nodes) {
    Cell& cell = gen1.world.player.cell;
    const Cell walks_to = std::exchange(cell, reached_cell(gen1.world));
    Steps steps = resolve_script(gen1, nodes);
    cell = walks_to;
    return steps;
}

Steps take_current_state(Gen1World& gen1) {
    if (!gen1.memory.entry.empty()) {
        return std::exchange(gen1.memory.entry, {});
    }
    const int mask = std::exchange(gen1.world.first.map_load_pending, 0);
    return resolve_on_the_way(gen1, nodes_of(gen1, gen1_map_load_script(gen1.world, mask)));
}

Results run_current_state(Gen1World& gen1) {
    Steps steps = take_current_state(gen1);
    return steps.empty() ? Results() : run_steps(gen1, std::move(steps));
}

/// Words and pauses may pass unseen, but no question and no fight.
bool asks_for_more(const Step& step) {
    return step.as<step::Choice>() || step.as<step::Ask>() || step.as<step::GoOn>();
}
bool speaks(const Step& step) {
    return step.as<step::Text>() || step.as<step::Button>() || asks_for_more(step);
}

/// What the map's script did comes before what a trainer says.
Results joined(Results first, Results second) {
    if (first.empty() || second.empty()) {
        return first.empty() ? second : first;
    }
    auto& events = second.front().events;
    events.insert(events.begin(), first.front().events.begin(), first.front().events.end());
    return second;
}

/// A state that only names the next one leads on at once: in between the player could walk away.
Results run_map_script(Gen1World& gen1, int byte) {
    constexpr int MOST_STATES = 8; ///< they may lead back to each other
    const Gen2WorldMap* map = gen1.world.map;
    Results results;
    bool leads_on = true;
    for (int states = 0; states < MOST_STATES && leads_on; ++states) {
        const int before = map_state(gen1, byte);
        gen1.memory.patrol.begin_pass(before);
        results = joined(std::move(results), run_current_state(gen1));
        leads_on = !scene_goes_on(gen1, map, scripted_movement_in_progress(gen1.world)) &&
                   map_state(gen1, byte) != before;
    }
    return results;
}

/// The first trainer who sees the player comes up to him, with his music.
Steps trainer_who_sees(Gen1World& gen1) {
    const auto sighting = find_sighting(gen1.world);
    if (!sighting) {
        return {};
    }
    const int index = sighting->object_index;
    gen1.memory.last_object = index;
    const ObjectEvent& event = gen1.world.objects[static_cast<std::size_t>(index)].event;
    Resolution from = Resolution::begin(gen1, index);
    Steps talk = trainer_steps(from, gen1.world.map->text_at(event.text), index, true);
    if (talk.empty()) {
        return {};
    }
    Steps steps;
    announce_trainer(gen1, event.trainer_class, steps);
    steps.push_back(
        step::Ask{requests::TrainerApproach{index, sighting->distance, sighting->direction}, {}});
    add(steps, std::move(talk));
    return steps;
}

} // namespace

int script_byte_of(Gen1World& gen1, int map) {
    if (map == gen1.world.map->number) {
        return script_byte_in(nodes_of(gen1, gen1.world.map->scripts.entry));
    }
    const Gen2WorldMap* other = gen1.data().maps().world_map(0, map);
    return other ? script_byte_in(nodes_from(other->scripts.entry)) : -1;
}

const NodeList& state_nodes(Gen1World& gen1, int state) {
    static const NodeList NONE;
    for (const Value& value : gen1.world.map->scripts.states) {
        const Record& row = as_record(value);
        if (small_int_of(row, "id", -1) == state) {
            return nodes_of(gen1, list_of(row, "nodes"));
        }
    }
    return NONE;
}

void leave_map(Gen1World& gen1, MapId target) {
    ScriptMemory& memory = gen1.memory;
    memory.steps.clear();
    memory.pending.reset();
    memory.entry.clear();
    memory.volatiles = {};
    memory.text_table = -1;
    memory.patrol = {};
    memory.lost = false; // a defeat is over where one wakes up
    memory.nodes.clear();
    if (!is_link_room(gen1.data(), target.number)) {
        leave_link_rooms(gen1);
    }
    const Gen2WorldMap* map = gen1.data().maps().world_map(target.group, target.number);
    gen1.world.first.lift = map && is_lift(*map) ? gen1.world.first.warped_from : std::nullopt;
}

namespace {

/// Nothing is heard and nobody walks before the map is seen: its own song begins with it, and the
/// companion is placed.
bool waits_for_the_picture(const Step& step) {
    const auto* event = step.as<step::Event>();
    return (event && event->event.as<events::Presentation>()) || step.as<step::Wait>() ||
           step.as<step::Walk>() || step.as<step::ObjectMove>() || step.as<step::ObjectPath>() ||
           step.as<step::Emote>() || step.as<step::Companion>() ||
           step.as<step::CompanionMovement>();
}

} // namespace

void enter_map(Gen1World& gen1) {
    ScriptMemory& memory = gen1.memory;
    if (memory.nested_entries >= DEEPEST_ENTRY) {
        return;
    }
    ++memory.nested_entries;
    memory.entry.clear();
    std::vector<ScriptEvent> unheard; // the map is not seen yet
    Steps steps = resolve_script(
        gen1, nodes_of(gen1, gen1_map_load_script(gen1.world, Gen1Layout::MAP_LOAD_BOTH)));
    const auto later = std::ranges::find_if(steps, waits_for_the_picture);
    Steps rest(std::make_move_iterator(later), std::make_move_iterator(steps.end()));
    steps.erase(later, steps.end());
    run_immediate(gen1, steps, unheard); // may lead to another map, which leaves its own rest
    add(memory.entry, std::move(steps));
    add(memory.entry, std::move(rest));
    --memory.nested_entries;
}

Results look_around(Gen1World& gen1) {
    if (!gen1.memory.steps.empty()) {
        return {};
    }
    std::vector<ScriptEvent> unheard;
    advance_led_walk(gen1, unheard);
    if (boulder_on_its_way(gen1.world)) { // its hole or its switch waits for it
        return boulder_rolls(gen1) ? Results() : run_steps(gen1, boulder_dust(gen1));
    }
    // What the map began as it was entered comes first.
    if (Steps end = gen1.memory.entry.empty() ? safari_end(gen1) : Steps(); !end.empty()) {
        return run_steps(gen1, std::move(end));
    }
    const Gen2WorldMap* map = gen1.world.map;
    const int byte = script_byte_of(gen1, map->number), state = map_state(gen1, byte);
    Results of_map = run_map_script(gen1, byte);
    // The player goes his own way past somebody who never comes to rest.
    const bool walks = gen1.memory.patrol.goes_on() ? gen1.world.step.in_progress()
                                                    : scripted_movement_in_progress(gen1.world);
    // A trainer's battle would lead its state elsewhere.
    if (scene_goes_on(gen1, map, walks) || map_state(gen1, byte) != state) {
        return of_map;
    }
    Steps trainer = trainer_who_sees(gen1);
    return trainer.empty() ? of_map
                           : joined(std::move(of_map), run_steps(gen1, std::move(trainer)));
}

void note_blackout(Gen1World& gen1) {
    Steps& steps = gen1.memory.steps;
    steps.clear();
    gen1.world.first.map_load_pending = 0; // else the load script would run in place of the state
    const bool awaited = std::exchange(gen1.memory.lost, true);
    gen1.memory.outcome_asked = false;
    Steps scene = take_current_state(gen1);
    if (!gen1.memory.outcome_asked && std::ranges::any_of(scene, speaks)) {
        return; // he will hear it all when he comes back
    }
    run_steps(gen1, std::move(scene));
    // The state behind a fight may speak or pause before it notes the defeat. After one with a wild
    // creature, any state would begin a scene that nobody sees.
    while (awaited && !steps.empty() && std::ranges::none_of(steps, asks_for_more)) {
        steps.erase(steps.begin());
        run_steps(gen1);
    }
}

WarpEvent warp_taken(const Overworld& world, const WarpEvent& warp) {
    const auto& lift = world.first.lift;
    if (!lift) {
        return warp;
    }
    WarpEvent taken = warp;
    taken.destination = lift->warp;
    taken.map = {0, lift->map};
    return taken;
}

} // namespace tavrel
