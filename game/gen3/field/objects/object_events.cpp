/*
 * Fills the slots of the field's objects from the map's templates as they come near the camera,
 * steps each active object once a frame, and empties the slots again. The stage holds what is
 * shared: slots, templates, camera and event data; the steppers in Parts work on it and add
 * sounds, scripts and the like to one list of requests, which step_movements hands to the caller.
 * A movement given with hold goes before the one an object's type would choose, until it is
 * cleared. When the camera enters another map, cross_seam must run after the camera has changed
 * maps and before follow_camera, so that templates and cells count from the new map.
 */
#include "game/gen3/field/objects/object_events.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "game/gen3/field/events/berry_trees.h"
#include "game/gen3/field/objects/collisions.h"
#include "game/gen3/field/objects/movement_steps.h"
#include "game/gen3/field/objects/movement_types.h"
#include "game/gen3/field/places.h"
#include "game/gen3/world/behaviors.h"
#include "game/gen3/world/effects.h"

namespace tavrel {

namespace {

// Templates count cells from the map's own corner, objects count them on the grid. This is added
// when a template becomes an object and taken off on the way back.
constexpr Cell MAP_CORNER = Gen3MapGrid::CORNER;

/// Objects are there in this window round the view, in cells from its first one.
constexpr int VIEW_LEFT = 2, VIEW_RIGHT = 17, VIEW_BOTTOM = 16;

constexpr int DIZAZER_TRAINERS = 2; ///< on each of its floors

// Trees to cut and rocks to break in Hadrune and Wenthal, and the flags that keep them away.
constexpr int FIRST_OBSTACLE = 95, LAST_OBSTACLE = 96;
constexpr int FIRST_HIDE_FLAG = 17, LAST_HIDE_FLAG = 31;
// How many columns and rows from the camera's position, or from the edge of the map, still count
// as near.
constexpr Cell NEAR{8, 6};

/// Sets off what lies under a boulder.
constexpr int HAWE_BOULDER_SWITCH = 32;

// Both cells must be counted on the grid, and both ends belong to the window. With pos at 10, 10
// it takes in x from 8 to 27 and y from 10 to 26.
bool is_in_view(Cell cell, Cell pos) {
    return cell.x >= pos.x - VIEW_LEFT && cell.x <= pos.x + VIEW_RIGHT && cell.y >= pos.y &&
           cell.y <= pos.y + VIEW_BOTTOM;
}

/// What a clone is made from; null if there is no such row.
const Gen3ObjectTemplate* target_of(const Gen3FieldData& data, const Gen3ObjectTemplate& clone) {
    // Rows are numbered from 1, so a target_row of 0 becomes -1 and finds nothing. The map is
    // tested before its objects are looked at, as the target map may not exist.
    const Gen3Map* const map = data.map(clone.target);
    const int row = clone.target_row - 1;
    return map && row >= 0 && row < static_cast<int>(map->objects.size())
               ? &map->objects[static_cast<std::size_t>(row)]
               : nullptr;
}

/// Its own name, looks and place; all else is its target's.
Gen3ObjectTemplate merged(const Gen3FieldData& data, const Gen3ObjectTemplate& clone) {
    const Gen3ObjectTemplate* const target = target_of(data, clone);
    if (!target) {
        return clone;
    }
    // The target fields are put back along with the clone's own name and place, because spawn
    // looks the target up again from the merged row.
    Gen3ObjectTemplate made = *target;
    made.local_id = clone.local_id;
    made.graphics_id = clone.graphics_id;
    made.kind = clone.kind;
    made.cell = clone.cell;
    made.target = clone.target;
    made.target_row = clone.target_row;
    return made;
}

} // namespace

// Members are built in the order they are declared, and each piece gets references to those above
// it, so this order must stay. As the pieces refer to each other, the whole must not be moved or
// copied once it is built.
struct Gen3ObjectEvents::Parts {
    Parts(Gen3ObjectStage& stage, Gen3ObjectSprites& sprites)
        : looks(stage, sprites),
          effects(stage, sprites),
          ground(stage, sprites, effects, requests),
          actions(stage, effects, ground, requests),
          movements(stage, looks, effects, actions, requests) {}

    Gen3Requests requests; ///< since the last frame
    Gen3ObjectLooks looks;
    Gen3EffectSteps effects;
    Gen3GroundSteps ground;
    Gen3ActionSteps actions;
    Gen3MovementSteps movements;
};

Gen3ObjectEvents::Gen3ObjectEvents(std::shared_ptr<Gen3FieldCamera> camera,
                                   std::shared_ptr<Gen3EventData> events,
                                   std::shared_ptr<Gen3Palette> palette)
    : stage_(std::move(camera), std::move(events), std::move(palette)),
      parts_(std::make_unique<Parts>(stage_, sprites_)) {
    // The event data is shared, so berry trees that it already has are kept with their state and
    // only missing ones are made.
    if (!stage_.events->berries) {
        stage_.events->berries =
            std::make_shared<Gen3BerryTrees>(stage_.data, stage_.events->random);
    }
    load_templates();
}

Gen3ObjectEvents::~Gen3ObjectEvents() {
    // A destructor's body runs before the members go, so the runners end while the stage and the
    // sprites still exist.
    runners = {}; // what they show goes with them
}

// Objects step in slot order: each one finds the earlier slots already stepped in this frame and
// the later ones not yet. The two flags must be set before that, since they hold for every object
// in the frame.
Gen3Requests Gen3ObjectEvents::step_movements(bool player_dashing, bool player_centered) {
    Parts& parts = *parts_;
    parts.movements.player_dashing = player_dashing;
    parts.movements.player_centered = player_centered;
    parts.actions.levitate();
    for (Gen3Object& object : stage_.objects) {
        if (object.active) {
            step(object);
        }
    }
    // Inactive slots are passed on too, unlike in the loop above.
    for (Gen3Object& object : stage_.objects) {
        Gen3Disguises::step(object, stage_.slot_of(object), parts.requests);
    }
    parts.effects.step(parts.requests);
    for (const auto* runner :
         {&runners.banner, &runners.cut_grass, &runners.secret_power, &runners.bird}) {
        if (*runner) {
            (*runner)->animate(parts.requests);
        }
    }
    sprites_.step_reflections();
    // Takes everything gathered since the last call, including what deactivate added between
    // frames, and leaves an empty list. A caller that drops the result loses those requests.
    return std::exchange(parts.requests, {});
}

void Gen3ObjectEvents::step(Gen3Object& object) {
    Parts& parts = *parts_;
    parts.movements.set_up(object);
    // The flag is cleared before the effects run, so a new request made meanwhile is kept for the
    // next frame.
    if (std::exchange(object.trigger_ground_effects, false)) {
        parts.ground.run(object, Gen3GroundSteps::Moment::SPAWN);
    }
    // Going on wins over stopping: if both flags are set, disable_anim is cleared here, before the
    // test further down can pause the animation again.
    if (object.enable_anim) {
        object.anim.paused = object.disable_anim = object.enable_anim = false;
    }
    // A held movement runs instead of the type's own, whose state machine stands still meanwhile.
    if (object.held_movement_active) {
        step_held(object);
    } else if (!object.frozen) {
        parts.movements.step(object);
        // Carries out a freeze that had to wait for the end of a step. With single_movement_active
        // now false, freeze takes its immediate branch.
        if (object.freeze_when_idle && !object.single_movement_active) {
            freeze(object);
        }
    }
    // Comes before animate(), so the picture already stands still in this frame. The flag stays
    // set here, and the pause is renewed each frame until enable_anim lifts it.
    if (object.disable_anim) {
        object.anim.paused = true;
    }
    parts.looks.update_visibility(object);
    if (!object.fixed_priority) {
        parts.looks.update_subpriority(object);
    }
    object.anim.animate();
    // Taken over anew each frame after animate(), so that the affine part follows what the
    // sprite's animation says now.
    object.affine.enabled = object.anim.affine;
    object.affine.paused = object.affine_anim_paused;
    object.affine.animate();
}

// Runs in two stages. While advance returns false the action is under way; in the frame it returns
// true, both flags are set. From the next frame on the object is only kept still, and it stays
// held until clear_held lets it go.
void Gen3ObjectEvents::step_held(Gen3Object& object) {
    if (object.held_action_done) {
        object.held_movement_finished = true;
        parts_->actions.keep_still(object);
    } else if (parts_->actions.advance(object)) {
        object.held_action_done = object.held_movement_finished = true;
    }
}

// Objects come and go.

void Gen3ObjectEvents::load_templates() {
    // Rebuilding the list drops every change made through set_template_coords and
    // set_template_movement_type, and makes pointers from own_template and template_by_id into it
    // invalid.
    stage_.templates.clear();
    for (const Gen3ObjectTemplate& row : stage_.camera->map().objects) {
        stage_.templates.push_back(row.is_clone() ? merged(stage_.data, row) : row);
    }
}

// The result is not bound to the number of loaded rows: a Dizazer floor always gives 2. On a
// Virido floor the rows end at the first local id of 0, so ids 1, 2, 3, 0 give 3, and never more
// than there are slots.
int Gen3ObjectEvents::template_count() const {
    const int all = static_cast<int>(stage_.templates.size());
    const int layout = stage_.camera->map().layout_id;
    if (stage_.group != Gen3Group::THESSOL) {
        return all;
    }
    if (Gen3Places::is_dizazer_floor(layout)) {
        return DIZAZER_TRAINERS;
    }
    if (Gen3Places::is_virido_floor(layout)) {
        const auto end = std::ranges::find(stage_.templates, 0, &Gen3ObjectTemplate::local_id);
        return std::min(static_cast<int>(end - stage_.templates.begin()), Gen3ObjectStage::COUNT);
    }
    return all;
}

// Can be called again and again, since spawn refuses an object that is already there. A template
// whose flag is set stays away, which is how remove keeps its objects gone.
void Gen3ObjectEvents::spawn_in_view() {
    const int count = template_count();
    for (int i = 0; i < count; ++i) {
        // An index past the loaded rows stands for an empty template instead of reading outside
        // the list.
        const Gen3ObjectTemplate from = i < static_cast<int>(stage_.templates.size())
                                            ? stage_.templates[static_cast<std::size_t>(i)]
                                            : Gen3ObjectTemplate();
        if (is_in_view(from.cell + MAP_CORNER, stage_.camera->pos) &&
            !stage_.events->flag_get(from.flag)) {
            spawn(from, stage_.camera->map_id());
        }
    }
}

// The camera must already be on the new map, as both the templates and the shift are read from it.
// Cells now count from another corner, so every stored position moves along and the objects stay
// where they are on the ground: with a shift of 20, 0 a cell at 27, 9 becomes 7, 9. The movement
// range is relative to the initial cell and needs no change.
void Gen3ObjectEvents::cross_seam() {
    load_templates();
    stage_.events->clear_temp();
    const Cell shift = stage_.camera->shift();
    for (Gen3Object& object : stage_.objects) {
        if (object.active) {
            object.initial -= shift;
            object.current -= shift;
            object.previous -= shift;
            object.pixel_position = object.pixel_position - pixels_of(shift);
        }
    }
}

// An object goes only when both its present and its initial cell are out of view. If it went as
// soon as it had wandered out, the next call would spawn it again at home while home is still in
// view. Spawning comes first, so slots freed here are used from the next call on.
void Gen3ObjectEvents::follow_camera() {
    spawn_in_view();
    for (Gen3Object& object : stage_.objects) {
        if (object.active && object.local_id != Gen3Object::PLAYER &&
            !is_in_view(object.current, stage_.camera->pos) &&
            !is_in_view(object.initial, stage_.camera->pos)) {
            deactivate(object);
        }
    }
}

// Only the flag changes; the other fields stay until spawn overwrites the slot. The disguise is
// stepped at once, because the slot may have a new owner before the next frame.
void Gen3ObjectEvents::deactivate(Gen3Object& object) {
    object.active = false;
    Gen3Disguises::step(object, stage_.slot_of(object), parts_->requests);
}

/// In Hadrune and Wenthal trees and rocks at the seam of two maps stay away.
bool Gen3ObjectEvents::is_unwanted(const Gen3ObjectTemplate& from, const Cell* clone_at) {
    if (from.graphics_id < FIRST_OBSTACLE || from.graphics_id > LAST_OBSTACLE) {
        return false;
    }
    // Here the position is compared with template cells as they are, without MAP_CORNER.
    const Cell pos = stage_.camera->pos;
    if (clone_at && std::abs(clone_at->x - pos.x) <= NEAR.x &&
        std::abs(clone_at->y - pos.y) <= NEAR.y) {
        return true;
    }
    const Gen3Map& map = stage_.camera->map();
    // The position must be on the outermost row or column itself. On a map 40 wide, standing at x
    // 39 keeps away what is at x 31 or beyond.
    const Cell last{map.width - 1, map.height - 1}, cell = from.cell;
    const bool at_seam =
        (pos.x == 0 && cell.x <= NEAR.x) || (pos.x == last.x && cell.x >= last.x - NEAR.x) ||
        (pos.y == 0 && cell.y <= NEAR.y) || (pos.y == last.y && cell.y >= last.y - NEAR.y);
    if (!Gen3Places::is_outdoors(map.type) || !at_seam) {
        return false;
    }
    // Setting the flag makes spawn_in_view pass the object over even after the player has left the
    // edge. With a flag outside this range the object is only refused for the moment.
    if (from.flag >= FIRST_HIDE_FLAG && from.flag <= LAST_HIDE_FLAG) {
        stage_.events->flag_set(from.flag);
    }
    return true;
}

// Gives the slot, or -1 if the object is already there, no slot is free, a clone has no target, or
// the object is unwanted at a seam.
int Gen3ObjectEvents::spawn(const Gen3ObjectTemplate& wanted, MapId map) {
    // A clone takes its target's local id and map and only the cell from its own row. It is
    // therefore the same object as the one on the neighbouring map, and the test of identity keeps
    // it from appearing twice after the seam is crossed.
    const bool is_clone = stage_.group == Gen3Group::HAWE && wanted.is_clone();
    const Gen3ObjectTemplate* const from = is_clone ? target_of(stage_.data, wanted) : &wanted;
    map = is_clone ? wanted.target : map;
    const auto free = std::ranges::find(stage_.objects, false, &Gen3Object::active);
    // The order matters: from must be known before it is read, and is_unwanted comes last because
    // it can set a flag, which should happen only if the object would otherwise have come.
    if (!from || stage_.by_identity(Byte(from->local_id), map) || free == stage_.objects.end() ||
        (stage_.group == Gen3Group::HAWE &&
         is_unwanted(*from, is_clone ? &wanted.cell : nullptr))) {
        return -1;
    }
    // Built afresh and then moved over the slot, so nothing of the slot's last owner remains.
    Gen3Object object;
    object.active = true;
    object.graphics_id = stage_.resolved_graphics(from->graphics_id);
    object.movement_type = from->movement_type;
    object.local_id = from->local_id;
    object.map = map;
    object.initial = object.current = object.previous = wanted.cell + MAP_CORNER;
    object.pixel_position = pixels_of(object.current);
    // Only the low four bits count: 19 gives elevation 3.
    object.current_elevation = object.previous_elevation = from->elevation & 15;
    object.movement_range = from->movement_range;
    // A range of 0 would mean no limit, so types that keep to a range get at least 1 on each axis:
    // 0, 3 becomes 1, 3.
    if (stage_.movement_type(object.movement_type).ranged) {
        object.movement_range = {std::max(object.movement_range.x, 1),
                                 std::max(object.movement_range.y, 1)};
    }
    object.trainer_type = from->trainer_type;
    object.trainer_range = from->sight_or_berry_tree;
    set_direction(object, stage_.initial_facing(object.movement_type));
    *free = std::move(object);
    parts_->looks.dress(*free);
    return stage_.slot_of(*free);
}

void Gen3ObjectEvents::remove(int local_id, MapId map) {
    // Without the flag, spawn_in_view would bring the object back as long as its cell is in view.
    // If no active object is found, the flag is left alone too.
    if (Gen3Object* const object = by_identity(local_id, map)) {
        if (const Gen3ObjectTemplate* const from = template_by_id(local_id, map)) {
            stage_.events->flag_set(from->flag);
        }
        deactivate(*object);
    }
}

// An elevation of 0 or less asks for any height, and an object at elevation 0 matches every
// height. Only the current cell counts, so an object in the middle of a step is found where it is
// going. The lowest slot wins; -1 means nobody.
int Gen3ObjectEvents::at_position(Cell cell, int elevation) const {
    const auto found = std::ranges::find_if(stage_.objects, [=](const Gen3Object& object) {
        return object.active && object.current == cell &&
               (elevation <= 0 || object.current_elevation == 0 ||
                object.current_elevation == elevation);
    });
    return found == stage_.objects.end() ? -1 : stage_.slot_of(*found);
}

// For the camera's map it searches the loaded templates, with the changes made to them; for
// another map, the unchanged rows of the data. Null if the map or the id is unknown.
const Gen3ObjectTemplate* Gen3ObjectEvents::template_by_id(int local_id, MapId map) const {
    const Gen3Map* const other = map == stage_.camera->map_id() ? nullptr : stage_.data.map(map);
    if (!other && map != stage_.camera->map_id()) {
        return nullptr;
    }
    const auto& rows = other ? other->objects : stage_.templates;
    const auto found = std::ranges::find(rows, local_id, &Gen3ObjectTemplate::local_id);
    return found == rows.end() ? nullptr : &*found;
}

// Movements that somebody gives.

bool Gen3ObjectEvents::hold(Gen3Object& object, int action) {
    // Refuses instead of replacing: the caller must look at the result, or the movement is lost
    // without notice. The number must have a row among the actions of this group of games.
    if (!object.active || is_overridden(object) || !gen3_action_row(stage_.group, action)) {
        return false;
    }
    // Thawing gives back the animation that freeze had paused, so the movement does not play with
    // a still picture. The action is set after clear_held, which would wipe it.
    unfreeze(object);
    clear_held(object);
    object.movement_action = action;
    object.held_movement_active = true;
    return true;
}

// For giving one movement after another: a finished one makes room, while a running one is left
// for hold to judge.
bool Gen3ObjectEvents::hold_next(Gen3Object& object, int action) {
    clear_held_if_finished(object);
    return hold(object, action);
}

Gen3Held Gen3ObjectEvents::held_status(const Gen3Object& object) {
    return !object.held_movement_active    ? Gen3Held::NONE
           : object.held_movement_finished ? Gen3Held::FINISHED
                                           : Gen3Held::RUNNING;
}

// Also sets movement_state to 0, so the machine of the object's type starts from its first state
// when it takes over again.
void Gen3ObjectEvents::clear_held(Gen3Object& object) {
    object.movement_action = -1;
    object.held_movement_active = object.held_movement_finished = object.held_action_done = false;
    object.movement_frame = object.action_step = object.movement_state = 0;
}

// Returns the status from before clearing, so a caller sees FINISHED once and NONE after that.
Gen3Held Gen3ObjectEvents::clear_held_if_finished(Gen3Object& object) {
    const Gen3Held status = held_status(object);
    if (status == Gen3Held::FINISHED) {
        clear_held(object);
    }
    return status;
}

// An object in the middle of a step is not stopped between two cells: it only gets
// freeze_when_idle, and step freezes it later. True therefore means frozen or about to be.
// Refusing an object that is already frozen protects the backups, which would otherwise both be
// overwritten with true.
bool Gen3ObjectEvents::freeze(Gen3Object& object) {
    if (object.held_movement_active || object.frozen) {
        return false;
    }
    object.freeze_when_idle = object.single_movement_active;
    if (!object.freeze_when_idle) {
        object.frozen = true;
        object.anim_paused_backup = std::exchange(object.anim.paused, true);
        object.affine_anim_paused_backup = std::exchange(object.affine_anim_paused, true);
    }
    return true;
}

// Calls off a waiting freeze as well. The backups are used only if the object was really frozen,
// since otherwise they are left from an earlier time.
void Gen3ObjectEvents::unfreeze(Gen3Object& object) {
    object.freeze_when_idle = false;
    if (std::exchange(object.frozen, false)) {
        object.anim.paused = object.anim_paused_backup;
        object.affine_anim_paused = object.affine_anim_paused_backup;
    }
}

// With -1, which at_position gives for nobody, everyone but the player freezes.
void Gen3ObjectEvents::freeze_except_player(int slot) {
    for (Gen3Object& object : stage_.objects) {
        if (object.active && !object.is_player && stage_.slot_of(object) != slot) {
            freeze(object);
        }
    }
}

void Gen3ObjectEvents::unfreeze_all() {
    for (Gen3Object& object : stage_.objects) {
        if (object.active) {
            unfreeze(object);
        }
    }
}

// Changing them.

void Gen3ObjectEvents::set_graphics_id(Gen3Object& object, int graphics_id) {
    parts_->looks.change(object, graphics_id);
}

// With facing_locked the two directions part: an object locked to the south and sent east has
// movement_direction east and still faces south.
void Gen3ObjectEvents::set_direction(Gen3Object& object, Gen3Direction direction) {
    object.previous_movement_direction = object.facing;
    if (!object.facing_locked) {
        object.facing = direction;
    }
    object.movement_direction = direction;
}

void Gen3ObjectEvents::turn(Gen3Object& object, Gen3Direction direction) {
    set_direction(object, direction);
    if (!object.inanimate) {
        // Uses the facing and not the argument, so an object with a locked facing keeps its
        // picture.
        object.anim.start(anim_offset(object.facing));
        object.anim.seek(0);
    }
}

// Takes a grid cell and breaks off any step or held movement. The marks of the old ground are
// cleared and the trigger is set, so the next step looks at the new ground. The initial cell
// stays, and with it the centre of the movement range.
void Gen3ObjectEvents::move_to_map_coords(Gen3Object& object, Cell cell) {
    object.current = object.previous = cell;
    object.pixel_position = pixels_of(cell);
    object.single_movement_active = false;
    object.trigger_ground_effects = true;
    object.has_shadow = object.has_reflection = false;
    object.in_short_grass = object.in_flowing_water = object.in_sand_pile = object.in_hot_springs =
        false;
    clear_held(object);
}

// Changes what the next spawn makes, not the object that is already there, and lasts until the
// templates are loaded again.
void Gen3ObjectEvents::set_template_movement_type(int local_id, int type) {
    if (Gen3ObjectTemplate* const from = own_template(local_id)) {
        from->movement_type = type;
    }
}

// The cell counts from the map's corner, without MAP_CORNER.
void Gen3ObjectEvents::set_template_coords(int local_id, Cell cell) {
    if (Gen3ObjectTemplate* const from = own_template(local_id)) {
        from->cell = cell;
    }
}

Gen3ObjectTemplate* Gen3ObjectEvents::own_template(int local_id) {
    const auto found = std::ranges::find(stage_.templates, local_id, &Gen3ObjectTemplate::local_id);
    return found == stage_.templates.end() ? nullptr : &*found;
}

// The loaded templates belong to the camera's map alone. Without this test, an object left over
// from the neighbouring map could change a row that merely has the same local id.
void Gen3ObjectEvents::override_template_movement_type(const Gen3Object& object, int type) {
    if (object.map == stage_.camera->map_id()) {
        set_template_movement_type(object.local_id, type);
    }
}

void Gen3ObjectEvents::override_template_coords(const Gen3Object& object) {
    if (object.map == stage_.camera->map_id()) {
        set_template_coords(object.local_id, object.current - MAP_CORNER);
    }
}

void Gen3ObjectEvents::set_trainer_movement_type(Gen3Object& object, int type) {
    object.movement_type = type;
    // The state numbers belong to the old type's machine, so the new one must start from 0.
    object.direction_sequence_index = object.player_copyable_movement = object.movement_state = 0;
}

// What is in the way.

Gen3Collision Gen3ObjectEvents::collision_at(const Gen3Object& object, Cell cell,
                                             Gen3Direction direction) const {
    return Gen3Collisions::at(stage_, object, cell, direction);
}

int Gen3ObjectEvents::collision_flags_at(const Gen3Object& object, Cell cell,
                                         Gen3Direction direction) const {
    return Gen3Collisions::flags_at(stage_, object, cell, direction);
}

// Returns its own list, apart from the one that step_movements gives out, so the caller has to
// carry out both.
Gen3Requests Gen3ObjectEvents::boulder_landing(const Gen3Object& boulder) {
    Gen3Requests requests;
    const int behavior = stage_.behavior_at(boulder.current);
    const Cell cell = boulder.current - MAP_CORNER;
    if (stage_.group != Gen3Group::HAWE) {
        return requests;
    }
    if (behavior == Gen3Behavior::HAWE_HOLE) {
        // The flag that brings it back one floor below stands where trainers have their type.
        const Gen3ObjectTemplate* const from =
            template_by_id(boulder.local_id, stage_.camera->map_id());
        const int below = from ? from->trainer_type : 0;
        // Sets the boulder's own flag, so it stays away from this floor; clearing the other one
        // lets it appear below.
        remove(boulder.local_id, boulder.map);
        stage_.events->flag_clear(below);
        requests.push_back(Gen3Request::sound("fall"));
    } else if (behavior == HAWE_BOULDER_SWITCH) {
        // Events count cells from the map's corner, hence the converted cell. Each event on it
        // adds a request for its script; nothing is run here.
        for (const Gen3CoordEvent& event : stage_.camera->map().coords) {
            if (event.cell == cell) {
                Gen3Request request{Gen3Request::Kind::SCRIPT};
                request.script = event.script;
                requests.push_back(request);
            }
        }
    }
    return requests;
}

// Effects.

Gen3ObjectEvents::Effect Gen3ObjectEvents::start_effect_sprite(const Gen3Object& object, int effect,
                                                               int limit, bool follow,
                                                               Gen3Requests& requests) {
    return parts_->effects.start(object, effect, limit, follow, requests);
}

Gen3ObjectEvents::Effect Gen3ObjectEvents::start_surf_blob(const Gen3Object& player, Cell cell) {
    return parts_->effects.start_surf_blob(player, cell);
}

Gen3ObjectEvents::Effect Gen3ObjectEvents::start_underwater_bob(const Gen3Object& player) {
    return parts_->effects.start_underwater_bob(player);
}

void Gen3ObjectEvents::destroy_effect_sprite(const Effect& effect) {
    parts_->effects.destroy(effect);
}

bool Gen3ObjectEvents::field_effect_active(int effect) const {
    // An effect may be known in three places: to a runner that is still active, in the stage's
    // set, or in the list of the effect steps.
    for (const auto* runner : {&runners.banner, &runners.cut_grass, &runners.secret_power}) {
        if (Gen3FieldRunners::active(*runner) && (*runner)->effect() == effect) {
            return true;
        }
    }
    return stage_.task_effects.contains(effect) || parts_->effects.is_listed(effect);
}

// Berry trees.

bool Gen3ObjectEvents::berry_tree_sparkling(int local_id, MapId map) {
    // False also when no such tree is there.
    const Gen3Object* const tree = by_identity(local_id, map);
    return tree && tree->berry_sparkling;
}

void Gen3ObjectEvents::mark_berry_tree_picked(int local_id, MapId map) {
    if (Gen3Object* const tree = by_identity(local_id, map)) {
        tree->berry_just_picked = true;
    }
}

void Gen3ObjectEvents::allow_seen_berry_growth() {
    if (stage_.group == Gen3Group::HAWE) {
        return;
    }
    for (const Gen3Object& object : stage_.objects) {
        // Narrows the wide spawn window to 15 by 9 cells, beginning three rows below the camera's
        // position. With the camera at 10, 10 a tree at 17, 17 gives 7, 4 and may grow; one at 17,
        // 12 gives 7, -1 and is left out.
        const Cell place = object.current - stage_.camera->pos - Cell{0, 3};
        if (object.active && object.movement_type == Gen3MovementTypes::BERRY_TREE &&
            place.x >= 0 && place.x <= 14 && place.y >= 0 && place.y <= 8) {
            // For a berry tree, trainer_range holds the number of the tree.
            stage_.events->berries->allow_growth(object.trainer_range);
        }
    }
}

} // namespace tavrel
