/*
 * Runs the field frame by frame and carries out changes of map. In step() the player acts only
 * while the controls are free; then come the script, the movements and the requests, of which
 * those that start or resume a script are answered here. One long-lived context holds the controls
 * across frames, while scripts of map loading and some of the ground get a context of their own
 * and must end within the call. A warp is merely pending until complete_warp() is called, and
 * meanwhile the long-lived script stands still.
 */
#include "game/gen3/field/scripts/script_host.h"

#include <algorithm>
#include <utility>

#include "game/gen3/field/objects/isle_creature.h"

namespace tavrel {

namespace {

// The scripts of a map that run while it is loaded, before and after its objects appear.
constexpr int BEFORE_GRID = 3, BEFORE_OBJECTS = 1, ON_ARRIVAL = 5;

int keys_of(std::span<const Button> buttons) {
    // Indexed by the number of the Button, so the order has to follow that enum. The first entry
    // adds no key.
    constexpr int KEYS[] = {0,          Gen3Key::UP, Gen3Key::DOWN,  Gen3Key::LEFT,  Gen3Key::RIGHT,
                            Gen3Key::A, Gen3Key::B,  Gen3Key::START, Gen3Key::SELECT};
    int keys = 0;
    for (const Button button : buttons) {
        keys |= KEYS[static_cast<std::size_t>(button)];
    }
    return keys;
}

void append(Gen3Requests& all, Gen3Requests more) {
    std::ranges::move(more, std::back_inserter(all));
}

} // namespace

Gen3ScriptHost::Gen3ScriptHost(std::unique_ptr<Gen3ObjectEvents> objects,
                               std::unique_ptr<Gen3Avatar> player)
    : stage_(std::move(objects), std::move(player)),
      context_(stage_.data, *stage_.events, stage_.requests) {}

Gen3Requests Gen3ScriptHost::step(std::span<const Button> held, std::span<const Button> pressed,
                                  const LookOut& look_out) {
    const int held_keys = keys_of(held), new_keys = keys_of(pressed);
    stage_.player->update_tile_state();
    // A script that act() starts locks the controls and still gets its first tick below, in the
    // same frame.
    if (!stage_.events->controls_locked) {
        act(held_keys, new_keys, look_out);
    }
    run_script(new_keys);
    append(stage_.requests, stage_.player->step_movement_tasks());
    append(stage_.requests,
           stage_.objects->step_movements(stage_.player->dashing(),
                                          stage_.player->tile_state() == Gen3Player::Tile::CENTER));
    Gen3Requests handed_out;
    // Taking the whole list leaves an empty one for the next frame. A script started from here has
    // missed run_script() and begins one frame later.
    for (Gen3Request& request : std::exchange(stage_.requests, {})) {
        if (request.kind == Gen3Request::Kind::SCRIPT) {
            start(request.script, stage_.selected);
        } else if (request.kind == Gen3Request::Kind::SCRIPT_ENABLE) {
            resume();
        } else {
            handed_out.push_back(std::move(request));
        }
    }
    return handed_out;
}

/// What the player does in this frame: the first of these that comes to something.
void Gen3ScriptHost::act(int held_keys, int new_keys, const LookOut& look_out) {
    const Gen3Direction pad = gen3_pad_direction(held_keys);
    // The order is the priority: the map's own events, then look_out, then a warp. Whichever
    // answers true has used up the frame, and the player does not step.
    if (comes_first(look_out) || events_.warp_ahead(pad)) {
        return;
    }
    // Holding the button is not enough, it has to be newly pressed. If there is nobody to talk to,
    // the player may still walk in this frame.
    if ((new_keys & Gen3Key::A) != 0 && stage_.player->accepts_field_buttons()) {
        if (const auto talk = events_.talk()) {
            return start(talk->script, talk->selected);
        }
    }
    // door_ahead() has already begun the warp when it answers true, so the player must not step as
    // well.
    if (!events_.door_ahead(pad)) {
        append(stage_.requests, stage_.player->step(pad, new_keys, held_keys));
    }
}

bool Gen3ScriptHost::comes_first(const LookOut& look_out) {
    return run_field_events() || (look_out && look_out());
}

/// What happens by itself; whether that takes the frame.
bool Gen3ScriptHost::run_field_events() {
    // Cleared in each frame in which the player may act, so a script that starts by itself finds
    // nobody left over from an earlier talk.
    stage_.events->var_set(Gen3EventData::VAR_LAST_TALKED, 0);
    stage_.selected = -1;
    const bool arrived = stage_.player->tile_state() == Gen3Player::Tile::CENTER &&
                         stage_.player->running_state() == Gen3Player::Running::MOVING;
    // One arrival can last several frames. In the first the mark is false, so steps becomes true
    // and the mark is set; in the next steps is false; the first frame without arrival clears the
    // mark.
    ground_has_answered_ = ground_has_answered_ && arrived;
    // After a fault the state is FAULT and not STOPPED, so a broken frame script is not started
    // again in every frame.
    if (context_.state() == Gen3ScriptContext::State::STOPPED &&
        context_.start_map_script(stage_.map(), Gen3ScriptContext::FRAME_TABLE)) {
        take_controls(-1);
        return true;
    }
    const bool steps = arrived && !std::exchange(ground_has_answered_, true);
    if (steps) {
        count_step_on_isle(stage_.objects->stage());
    }
    // Coordinate events get one chance per arrival, but the warp underfoot is tried in each frame
    // of it. Forced tiles hold back both, though the step has been counted.
    return arrived && !stage_.player->on_forced_tile() &&
           ((steps && run_coord_events()) || events_.warp_underfoot());
}

/// What lies under the player; whether a script has taken the controls.
bool Gen3ScriptHost::run_coord_events() {
    const Gen3Object& player = stage_.player->object();
    // Weather and scripts without a variable let the search go on to further events on the cell;
    // the first script whose variable matches takes the controls and ends it.
    for (const Gen3CoordEvent& event : stage_.map().coords) {
        if (!Gen3FieldEvents::lies_at(event, player.current, player.previous_elevation)) {
            continue;
        }
        if (event.script == 0) {
            if (const auto weather = Gen3FieldEvents::weather_of(event.variable)) {
                Gen3Request request{Gen3Request::Kind::WEATHER};
                request.weather = *weather;
                stage_.requests.push_back(request);
            }
        } else if (event.variable == 0) {
            // A context of its own leaves context_ alone, and the script is over before the next
            // event is looked at.
            Gen3ScriptContext script(stage_.data, *stage_.events, stage_.requests);
            script.start(event.script);
            run_at_once(script);
        } else if (stage_.events->var_get(event.variable) == Byte(event.value)) {
            start(event.script);
            return true;
        }
    }
    return false;
}

// The script that has the controls.

void Gen3ScriptHost::start(int script, int selected) {
    context_.start(script);
    take_controls(selected);
}

// Expects context_ to be started already. The wait of an earlier script is dropped, since its end
// would otherwise be taken for that of the new one.
void Gen3ScriptHost::take_controls(int selected) {
    stage_.selected = selected;
    commands_.forget_wait();
    script_active_ = true;
    stage_.events->controls_locked = true;
}

void Gen3ScriptHost::resume() {
    context_.resume();
    // Being resumed does not free the player by itself: an active script keeps the lock until it
    // ends, and a pending warp until it is completed.
    stage_.events->controls_locked = script_active_ || stage_.warp_pending;
}

void Gen3ScriptHost::recover() {
    // While a script is active, its message and the halted objects are its own affair, so nothing
    // is released.
    if (!script_active_) {
        commands_.release();
    }
}

void Gen3ScriptHost::run_script(int new_keys) {
    const bool done =
        context_.state() == Gen3ScriptContext::State::NATIVE_WAIT && commands_.is_done(new_keys);
    // The script must not go on while the player is leaving the map, so it gets no tick until the
    // warp is completed.
    if (!stage_.warp_pending) {
        context_.tick(done, [this](const Gen3Instruction& command) {
            commands_.run(command, context_, false);
        });
    }
    // Faults end the script too, so the player is not left locked by one. A pending warp or a move
    // in use still keeps the controls.
    if (script_active_ && context_.has_ended()) {
        script_active_ = false;
        stage_.events->controls_locked = stage_.warp_pending || stage_.uses_move();
    }
    // Comes after the tick, so movements and halts that the script has just ordered begin in this
    // frame.
    commands_.step();
}

// Scripts that have to end within the frame.

void Gen3ScriptHost::run_map_script(int type) {
    Gen3ScriptContext script(stage_.data, *stage_.events, stage_.requests);
    if (script.start_map_script(stage_.map(), type)) {
        run_at_once(script);
    }
}

void Gen3ScriptHost::run_at_once(Gen3ScriptContext& script) {
    // Each pass stands for a frame, so a delay of 3 uses up three passes and no real time.
    for (int frame = 0; frame < Gen3ScriptContext::BUDGET; ++frame) {
        script.tick(false,
                    [&](const Gen3Instruction& command) { commands_.run(command, script, true); });
        if (script.has_ended()) {
            return;
        }
        // resume() can only come from outside this call, so such a wait would never end here.
        if (script.state() == Gen3ScriptContext::State::WAITING) {
            return script.fail("immediate_script_wait");
        }
    }
    script.fail("instruction_budget");
}

// Warps.

Gen3Requests Gen3ScriptHost::enter(const Gen3WarpTarget& target) {
    // Entering is treated as a warp that is pending and completed at once, so the map is loaded
    // the same way in both cases.
    stage_.warps.destination = target;
    stage_.warp_pending = true;
    stage_.warp_by_script = false;
    return complete_warp();
}

// Leaves the lock on the controls as it is; complete_warp() lifts it once the map is loaded.
void Gen3ScriptHost::forget_script() {
    context_.stop();
    commands_.reset();
    script_active_ = false;
    stage_.selected = -1;
}

Gen3Requests Gen3ScriptHost::complete_warp() {
    if (!stage_.warp_pending) {
        return {};
    }
    const Gen3WarpTarget target = stage_.warps.destination;
    // Opened before anything is changed, so if the target cannot be had, the old map is still
    // whole and the player stays on it.
    const std::shared_ptr<Gen3FieldCamera> camera =
        stage_.warps.exists(target)
            ? Gen3FieldCamera::open(stage_.data, target.map, stage_.warps.position())
            : nullptr;
    if (camera) {
        load_map(camera);
        Gen3Request loaded{Gen3Request::Kind::MAP_LOADED};
        loaded.map = target.map;
        loaded.at = camera->pos;
        stage_.requests.push_back(loaded);
    } else {
        context_.stop();
        // Has to be cleared before recover(), which does nothing while a script is active.
        script_active_ = false;
        recover();
        Gen3Request error{Gen3Request::Kind::SCRIPT_ERROR, "missing_warp_map"};
        error.target = target;
        stage_.requests.push_back(error);
    }
    stage_.warp_pending = false;
    stage_.events->controls_locked = false;
    // Includes what the scripts of the new map have asked for, which stands before MAP_LOADED in
    // the list.
    return std::exchange(stage_.requests, {});
}

/// The table of arrivals is only for those who come through a warp: it says how they stand there.
void Gen3ScriptHost::follow_camera() {
    // Kept in a variable because it decides about scripts on both sides of the objects' own
    // follow_camera().
    const bool crossed = stage_.camera().crossed();
    if (crossed) {
        stage_.objects->cross_seam();
        run_map_script(BEFORE_GRID);
        run_map_script(BEFORE_OBJECTS);
    }
    stage_.objects->follow_camera();
    if (crossed) {
        run_map_script(ON_ARRIVAL);
    }
}

void Gen3ScriptHost::load_map(std::shared_ptr<Gen3FieldCamera> camera) {
    Gen3ScriptStage& stage = stage_;
    // Needs the map and cell that the player is leaving, so it has to precede the change of
    // camera.
    stage.warps.commit(stage.map().id, stage.player_cell());
    stage.events->clear_temp();
    forget_script();

    // The first scripts still see who was on the map before and, for a moment, its ground.
    const std::shared_ptr<Gen3MapGrid> grid = std::exchange(camera->grid, stage.camera().grid);
    // The old objects serve the first scripts, now with the new camera, which carries the old
    // ground until the BEFORE_GRID scripts have run.
    stage.objects->stage().camera = camera;
    stage.objects->load_templates();
    run_map_script(BEFORE_GRID);
    // From here on scripts reach the new ground, and BEFORE_OBJECTS can still prepare it while
    // none of the new objects has appeared.
    camera->grid = grid;
    run_map_script(BEFORE_OBJECTS);

    auto objects =
        std::make_unique<Gen3ObjectEvents>(camera, stage.events, stage.objects->stage().palette);
    // The templates were loaded into the old objects and the scripts above ran with them there, so
    // they are moved over and not loaded afresh.
    objects->stage().templates = std::move(stage.objects->stage().templates);
    // The player changes over while the old objects still exist; they are replaced only
    // afterwards. CORNER turns the camera's position into a grid cell.
    stage.player =
        stage.player->arrive(*objects, camera->pos + Gen3MapGrid::CORNER, stage.warp_by_script);
    stage.objects = std::move(objects);
    stage.objects->spawn_in_view();
    // Runs after the objects have appeared, so that the scripts of arrival can find them.
    run_map_script(Gen3ScriptContext::ARRIVAL_TABLE);
    run_map_script(ON_ARRIVAL);
}

} // namespace tavrel
