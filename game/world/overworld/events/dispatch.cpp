/*
 * Runs the overworld's scripts from the state kept in world.scripts: the active runner, the
 * requests that wait in line, and the runners that travel while their map is set up. A request
 * enters through enqueue_script(), which notes the moment; run_next() turns it into a runner, and
 * take_result() applies what the runner answered and says whether the next may start. run_on()
 * repeats this until a script waits or nothing is left. Answers from outside reach the active
 * runner through informed_script(), and resume() takes up the line again.
 */
#include "game/world/overworld/events/dispatch.h"

#include <array>
#include <utility>

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/encounters/bug_contest.h"
#include "game/world/overworld/events/clock_and_schedule.h"
#include "game/world/overworld/events/command_queues.h"
#include "game/world/overworld/events/event_habits.h"
#include "game/world/overworld/events/event_selection.h"
#include "game/world/overworld/events/script_effects.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/maps/warps.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/overworld/people/object_passes.h"
#include "game/world/overworld/people/trainer_sight.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/script/deeds/presentations.h"
#include "game/world/script/script_runner.h"

namespace tavrel {

namespace {

using Status = ScriptResult::Status;

// A travelling runner counts too, so no scene, sight or step script starts on the new map before
// that runner has gone on.
bool idle(const Overworld& world) {
    const ScriptQueue& scripts = world.scripts;
    return !scripts.active && scripts.waiting.empty() && scripts.travelling.empty();
}

/// Adds what a script could ask about the moment at which it was called for.
void complete(const Overworld& world, ScriptRequest& request) {
    // Fields are filled only while unset, that is negative, empty or, for the landmark, 0, so what
    // the caller has put in stays. contest_minutes alone is read anew each time.
    const Player& player = world.player;
    if (request.collision < 0) {
        request.collision = collision_code_at(world, request.cell.value_or(player.cell));
    }
    if (!request.clock) {
        const WorldTime& time = world.time;
        request.clock = {time.day, time.hour, time.minute, time.cur_day};
    }
    if (request.facing < 0) {
        request.facing = player.facing;
    }
    if (!request.player_cell) {
        request.player_cell = player.cell;
    }
    if (request.object_event_flags.empty()) {
        for (const Gen2WorldObject& object : world.objects) {
            request.object_event_flags.push_back(object.event.event_flag);
            request.objects_there.push_back(object.active);
        }
    }
    if (request.environment < 0) {
        request.environment = world.map->environment;
    }
    if (request.landmark == 0) {
        request.landmark = landmark_backup(world);
    }
    request.contest_minutes = bug_contest_minutes_remaining(world);
    if (request.player_id < 0) {
        request.player_id = player.id;
    }
    if (!request.party) {
        request.party = world.party;
    }
    if (request.field_move_items.empty()) {
        for (const int move : Gen2WorldFieldMove::hm_field_moves()) {
            if (const int item = item_field_move_source(world, move)) {
                request.field_move_items[move] = item;
            }
        }
    }
    if (request.player_name.empty()) {
        request.player_name = player.name;
    }
    if (request.rival_name.empty()) {
        request.rival_name = world.rival_name;
    }
}

// The runner is given a warp check that refers to world, so world must outlive it and stay where
// it is.
std::unique_ptr<Gen2WorldScriptRunner> begin_script(Overworld& world, ScriptRequest request) {
    auto runner = std::make_unique<Gen2WorldScriptRunner>(
        world.data, *world.state, std::move(request),
        [&world](MapId map, Cell cell) { return validate_script_warp(world, map, cell); },
        world.random.script);
    runner->set_command_queues(command_queue_types(world));
    return runner;
}

void apply_result_events(Overworld& world, ScriptResult& result) {
    auto produced = apply_script_events(world, result.events);
    std::move(produced.begin(), produced.end(), std::back_inserter(result.events));
}

/// The script has ended: the clock, the map and the player become what it wanted.
void finish(Overworld& world, ScriptResult& result) {
    // Clock and daylight saving are taken from a completed script alone; after any other ending
    // only the events are applied.
    if (result.status == Status::COMPLETE) {
        if (result.clock) { // only the day was asked for, and meanwhile time went on
            // If the script completes with day 3 while the world stands at 10:02, the world
            // becomes day 3, 10:02. The result is rewritten to tell the same.
            WorldTime time = world.time;
            time.day = result.clock->day;
            set_world_clock(world, time);
            result.clock = {time.day, time.hour, time.minute, time.cur_day};
        }
        world.daylight_saving = result.dst_enabled.value_or(world.daylight_saving);
    }
    apply_result_events(world, result);
}

// Not for a script that waits or travels: its runner must live on to be answered later.
void end_active_script(Overworld& world) {
    world.scripts.active.reset();
    unfreeze_all_objects(world);
}

bool waits_for_map(const ScriptResult& result) {
    const auto* wait = result.pending ? std::get_if<pending::Wait>(&*result.pending) : nullptr;
    return wait && wait->what == pending::Wait::For::ARRIVAL;
}

bool builds_map_anew(const ScriptEvent& event) {
    return event.as<events::MapReload>() || event.as<events::BattleMapReload>();
}

/// The active script, which knows by now what has become of the world while it waited.
Gen2WorldScriptRunner& informed_script(Overworld& world) {
    // A fresh request holds nothing but the map, so complete() reads the rest from the world as it
    // is now. There must be an active script; the callers see to that.
    ScriptRequest moment;
    moment.map = world.map->id();
    complete(world, moment);
    world.scripts.active->notice(moment);
    return *world.scripts.active;
}

/// The script that led the player to this map goes on here.
ScriptResult go_on_after_arrival(Overworld& world) {
    ScriptQueue& scripts = world.scripts;
    // The last to leave goes on first. If script A leads here and a callback B of this map leads
    // further, B resumes before A. active must be empty, or its runner would be lost.
    scripts.active = std::move(scripts.travelling.back());
    scripts.travelling.pop_back();
    scripts.active->set_command_queues(command_queue_types(world));
    return informed_script(world).complete_wait();
}

/// Takes in what the active script answered; false while it waits for more than its map.
bool take_result(Overworld& world, ScriptResults& results, ScriptResult result) {
    const bool waits = result.status == Status::WAITING;
    if (waits) {
        // What the script did before it began to wait has to be in the world by now, since
        // informed_script() reads the world when the script goes on.
        apply_result_events(world, result);
    } else {
        finish(world, result);
    }
    const bool waited_for_map = waits_for_map(result), travels = tells_of<events::Warped>(result);
    results.push_back(std::move(result));
    // A wait for arrival without a warp leads to no other map, so it is answered at once. Each
    // such step leaves its own entry in results.
    if (waited_for_map && !travels) {
        return take_result(world, results, informed_script(world).complete_wait());
    }
    // Parking the runner empties active, so that the new map's scripts can run first. An ended or
    // parked script gives true; one that waits for the player stays active and gives false.
    if (waited_for_map) {
        world.scripts.travelling.push_back(std::move(world.scripts.active));
    } else if (!waits) {
        end_active_script(world);
    }
    return !waits || waited_for_map;
}

/// What the next script in line answers, nothing if none is left.
std::optional<ScriptResult> run_next(Overworld& world) {
    ScriptQueue& scripts = world.scripts;
    // The scene comes last: idle() demands an empty line and no travelling runner, and until then
    // the && leaves scene_pending untouched. The scene's script goes into waiting, where it is
    // picked up just below.
    if (idle(world) && std::exchange(scripts.scene_pending, false)) {
        queue_map_scene(world);
    }
    if (!scripts.waiting.empty()) {
        ScriptRequest next = std::move(scripts.waiting.front());
        scripts.waiting.pop_front();
        scripts.active = begin_script(world, std::move(next));
        return scripts.active->advance();
    }
    // The masks come after all waiting scripts, the map's callbacks among them, and before the
    // travelling script goes on.
    if (scripts.masks_pending) {
        load_object_masks(world);
    }
    if (!scripts.travelling.empty()) {
        return go_on_after_arrival(world);
    }
    return {};
}

/// Runs the active script and all in line behind it until one waits. The answer is for the first.
void run_on(Overworld& world, ScriptResults& results, bool acknowledge = false, int choice = -1) {
    constexpr std::size_t MOST_AT_ONCE = 200; ///< maps may lead into each other for ever
    // Without an active script the || stops at once and the loop begins with the line. The
    // player's input goes to the script that was already active, not to those started in the loop.
    const bool runs = world.scripts.active != nullptr;
    bool ended =
        !runs || take_result(world, results, informed_script(world).advance(acknowledge, choice));
    while (ended) {
        // From the 201st result on, all scripts that are active, waiting or travelling are
        // dropped. run_next() then has only the masks left to load, answers nothing, and the loop
        // ends.
        if (results.size() > MOST_AT_ONCE) {
            world.scripts = {.masks_pending = true, .scene_ran = true};
        }
        std::optional<ScriptResult> next = run_next(world);
        ended = next && take_result(world, results, std::move(*next));
    }
}

/// Goes on after an answer that was not given by run_event_queue().
ScriptResults resume(Overworld& world, ScriptResult result) {
    ScriptResults results;
    if (take_result(world, results, std::move(result))) {
        run_on(world, results);
    }
    return results;
}

/// What the player talks to on the faced cell: the first person who stands still, else all signs.
std::vector<EventPlace> faced_events(const Overworld& world, Cell faced) {
    for (const EventPlace event : active_events_at(world, object_facing_cell(world))) {
        if (event.kind == EventPlace::OBJECT && !world.objects[event.index].is_stepping()) {
            return {event};
        }
    }
    std::vector<EventPlace> signs = active_events_at(world, faced);
    // A sign without a script must go here: left in the list, it would keep interact() from trying
    // the tile and the field moves, and would count as a find.
    std::erase_if(signs, [&](EventPlace event) {
        return event.kind != EventPlace::SIGN ||
               !sign_answers(world.map->events.bg_events[event.index], world.player.facing) ||
               script_of_sign(world, event.index) <= 0;
    });
    return signs;
}

} // namespace

// The first that applies ends the search: a script already there, the first generation's map
// script, the ball quest, people and signs, the tile, the field moves. So a quest goes before the
// person's own script.
ScriptResults interact(Overworld& world) {
    if (script_busy(world)) {
        return run_event_queue(world);
    }
    if (world.events.maps_run_themselves) {
        return world.gen1_scripts->interact(world);
    }
    const Cell faced = facing_cell(world);
    if (auto quest = bc_ball_request(world, faced, false)) {
        return run_script(world, std::move(*quest));
    }
    const std::vector<EventPlace> events = faced_events(world, faced);
    // Set to false as well, so that an earlier find does not linger. A beaten trainer with nothing
    // more to say still counts, though he brings no request.
    world.scripts.talk_click = !events.empty();
    if (!events.empty()) {
        for (const EventPlace event : events) {
            if (auto request = request_for_event(world, event)) {
                enqueue_script(world, std::move(*request));
            }
        }
        return run_event_queue(world);
    }
    auto request = tile_collision_request(world, faced);
    if (!request) {
        request = field_move_prompt_request(world, faced);
    }
    if (!request) {
        return {};
    }
    world.scripts.talk_click = true;
    return run_script(world, std::move(*request));
}

ScriptResults dispatch_sight_events(Overworld& world) {
    if (world.events.maps_run_themselves) {
        return world.gen1_scripts->look_around(world);
    }
    if (idle(world)) {
        auto request = find_sight_request(world);
        if (!request) {
            // Leaves without running the line, so a scene held back on entry stays pending until
            // dispatch_script_events() comes.
            return {};
        }
        enqueue_script(world, std::move(*request));
    }
    return run_event_queue(world);
}

ScriptResults dispatch_script_events(Overworld& world, bool coord_events) {
    const Cell cell = world.player.cell;
    // The quest takes the place of the cell's own events. Otherwise all of these stand in line
    // before the first one runs.
    if (coord_events && idle(world)) {
        if (auto quest = bc_ball_request(world, cell, true)) {
            enqueue_script(world, std::move(*quest));
        } else {
            for (const EventPlace event : active_events_at(world, cell)) {
                if (event.kind == EventPlace::COORD) {
                    if (auto request = request_for_event(world, event)) {
                        enqueue_script(world, std::move(*request));
                    }
                }
            }
        }
    }
    return run_event_queue(world);
}

ScriptResults dispatch_map_entry(Overworld& world) {
    if (idle(world)) {
        queue_map_callbacks(world);
        world.scripts.scene_pending = !world.scripts.scene_ran;
    }
    ScriptResults results = run_event_queue(world);
    load_object_masks(world);
    return results;
}

ScriptResults run_entry_callbacks(Overworld& world) {
    ScriptQueue& scripts = world.scripts;
    if (scripts.waiting.empty()) {
        return {};
    }
    const Gen2WorldMap* const map = world.map;
    // With the flag taken away, run_next() cannot start the scene behind the callbacks. It is put
    // back only on the same map and if no scene has run: a callback that led elsewhere leaves the
    // flags to the map it reached.
    const bool scene = std::exchange(scripts.scene_pending, false);
    ScriptResults results = run_event_queue(world);
    if (world.map == map && !scripts.scene_ran) {
        scripts.scene_pending = scene;
    }
    return results;
}

// While a script runs or waits, callbacks of this type are neither run nor kept for later; the
// call merely lets the line go on.
ScriptResults dispatch_callbacks(Overworld& world, int type) {
    if (idle(world)) {
        queue_map_callbacks(world, type);
    }
    return run_event_queue(world);
}

ScriptResults run_pitfall_landing(Overworld& world) {
    ScriptRequest request;
    request.kind = ScriptKind::PITFALL;
    request.map = world.map->id();
    request.bank = world.map->events.bank;
    return run_script(world, std::move(request));
}

// A held script of the first generation goes before the active runner. Read the answer before the
// script goes on, since the runner is destroyed at its end.
const Pending* pending_script_input(const Overworld& world) {
    if (world.gen1_scripts->holding()) {
        return world.gen1_scripts->pending();
    }
    return world.scripts.active ? world.scripts.active->pending() : nullptr;
}

const pending::Wait* pending_script_wait(const Overworld& world) {
    const Pending* pending = pending_script_input(world);
    return pending ? std::get_if<pending::Wait>(pending) : nullptr;
}

const RuntimeRequest* pending_runtime_request(const Overworld& world) {
    const Pending* pending = pending_script_input(world);
    return pending ? std::get_if<RuntimeRequest>(pending) : nullptr;
}

ScriptResults run_event_queue(Overworld& world, bool acknowledge, int choice) {
    if (world.gen1_scripts->holding()) {
        return acknowledge ? world.gen1_scripts->advance(world, choice) : ScriptResults{};
    }
    ScriptResults results;
    run_on(world, results, acknowledge, choice);
    return results;
}

ScriptResults choose_script_input(Overworld& world, int choice) {
    return run_event_queue(world, true, choice);
}

ScriptResults cancel_script_input(Overworld& world) {
    return world.scripts.active ? resume(world, informed_script(world).cancel_input())
                                : ScriptResults{};
}

ScriptResults complete_runtime_request(Overworld& world, const RuntimeAnswer& answer) {
    if (world.gen1_scripts->holding() && pending_runtime_request(world)) {
        ScriptResults results = world.gen1_scripts->advance(world, -1, &answer);
        // A blank result stands for an answer that was taken with nothing to tell; an empty list
        // means that no script was there to take it.
        return results.empty() ? ScriptResults(1) : results;
    }
    if (!world.scripts.active) {
        return {};
    }
    ScriptResult result = informed_script(world).complete_runtime_request(answer);
    // Kept apart from resume(), which would go on with the next in line. The events are applied
    // but no clock, as the status is not COMPLETE.
    if (result.status == Status::RECOVERED) {
        // The player wakes up elsewhere, whatever stood in line.
        finish(world, result);
        end_active_script(world);
        world.scripts.waiting.clear();
        world.scripts.travelling.clear();
        ScriptResults results;
        results.push_back(std::move(result));
        return results;
    }
    return resume(world, std::move(result));
}

ScriptResults complete_script_wait(Overworld& world) {
    if (world.gen1_scripts->holding()) {
        return pending_script_wait(world) ? world.gen1_scripts->advance(world, -1)
                                          : ScriptResults{};
    }
    return world.scripts.active ? resume(world, informed_script(world).complete_wait())
                                : ScriptResults{};
}

bool script_busy(const Overworld& world) {
    return !idle(world) || world.gen1_scripts->holding();
}

bool script_stops_the_map(const Overworld& world) {
    const pending::Wait* wait = pending_script_wait(world);
    // A held script stops the map unless it waits for movement; text and requests stop it too. For
    // the others the wait itself decides by runs_the_map, and scripts that merely stand in line
    // stop the map.
    if (world.gen1_scripts->holding()) {
        return !wait || wait->what != pending::Wait::For::MOVEMENT;
    }
    return script_busy(world) && !(wait && wait->runs_the_map);
}

std::string_view party_holder(const Overworld& world) {
    if (const RuntimeRequest* request = pending_runtime_request(world)) {
        using Role = requests::DayCare::Role;
        if (const auto* day_care = request->as<requests::DayCare>()) {
            return day_care->role == Role::MAN || day_care->role == Role::LADY ? "day_care" : "";
        }
        return request->as<requests::Trade>()       ? "trade"
               : request->as<requests::PartyHeal>() ? "heal_machine"
                                                    : "";
    }
    const pending::Wait* wait = pending_script_wait(world);
    if (!wait || wait->scene != pending::Wait::Scene::HEAL_MACHINE) {
        return "";
    }
    return wait->machine_type == HEAL_MACHINE_HALL_OF_FAME ? "hall_of_fame" : "heal_machine";
}

bool take_talk_click(Overworld& world) {
    return std::exchange(world.scripts.talk_click, false);
}

void enqueue_script(Overworld& world, ScriptRequest request) {
    if (request.script > 0 || is_synthesized(request.kind)) {
        // The moment is that of the asking, not of the start: the second of two scripts in line
        // begins with the cell, clock and party noted here, even if the first has changed them.
        complete(world, request);
        world.scripts.waiting.push_back(std::move(request));
    }
}

ScriptResults run_script(Overworld& world, ScriptRequest request) {
    enqueue_script(world, std::move(request));
    return run_event_queue(world);
}

void run_script_aside(Overworld& world, ScriptRequest request) {
    complete(world, request);
    const auto runner = begin_script(world, std::move(request));
    ScriptResult result = runner->advance();
    // Waits for a map are answered on the spot. At any other wait the loop ends, the events so far
    // are applied, and the runner goes with this function, the rest of its script unrun.
    while (waits_for_map(result)) {
        std::erase_if(result.events, builds_map_anew); // that is being done just now
        apply_result_events(world, result);
        result = runner->complete_wait();
    }
    finish(world, result);
}

} // namespace tavrel
