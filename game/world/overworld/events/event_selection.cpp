/*
 * Finds what on the current map answers to a cell or to the player's look, and makes of it a
 * ScriptRequest for the dispatcher. events_at() lists by cell what the map data hold;
 * active_events_at() drops what flags and scenes rule out and puts the living objects in place of
 * the listed ones; request_for_event() then builds the request. Tiles, field moves and the ball
 * quest have finders of their own. These only read the world, while the functions at the end put
 * the map's callbacks and scene in line or run them at once.
 */
#include "game/world/overworld/events/event_selection.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/overlay/check_ids.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/gen2_world_tileset.h"
#include "game/data/world/map_data.h"
#include "game/import/layout/shared_content.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/events/event_habits.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/ground/blocks.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/overworld/player/bicycle.h"
#include "game/world/rules/field/collision.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/script/script_request.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

// Low byte first: 0x34, 0x12 gives 0x1234. The caller must have made sure that place + 1 lies
// within the bytes.
int word_at(ByteView bytes, std::size_t place) {
    return bytes[place] | bytes[place + 1] << 8;
}

/// What the script address of an event points at when it is no script.
ByteView event_bytes(const Overworld& world, int address) {
    // An address of 0 or less gives an empty view, which the callers' size checks turn away.
    return address > 0 ? world.data.maps().world_script(world.map->events.bank, address)
                       : ByteView{};
}

/// Mods may put another item in a place.
struct ItemFind {
    int item = 0, quantity = 1;
};
ItemFind catalogued_item(const Overworld& world, int event_index, ItemFind find) {
    if (!world.data.has_content_overlay()) {
        return find;
    }
    // The original find goes along as the default row, and a field that the row lacks falls back
    // to it too. A quantity below 1 becomes 1.
    const auto row = world.data.overlaid_check(
        event_check_id(CheckKind::ITEM, world.map->group, world.map->number, event_index),
        std::make_shared<Record>(Record{{"item", find.item}, {"quantity", find.quantity}}));
    return {small_int_of(*row, "item", find.item),
            std::max(small_int_of(*row, "quantity", find.quantity), 1)};
}

/// A sign that answers by a flag: its script, nothing while the flag is not as it wants it.
std::optional<int> conditional_script(const Overworld& world, const BackgroundEvent& sign) {
    // Bytes 0 and 1 hold the flag, 2 and 3 the script address. With 05 00 00 41 on an IF_NOT_SET
    // sign, wanted is false: while flag 5 is clear the script is 0x4100, and once it is set there
    // is none.
    const ByteView bytes = event_bytes(world, sign.script);
    const bool wanted = sign.type == BackgroundEvent::IF_SET;
    return bytes.size() >= 4 && world.state->is_event_flag_active(word_at(bytes, 0)) == wanted
               ? std::optional(word_at(bytes, 2))
               : std::nullopt;
}

bool sign_counts(const Overworld& world, int index) {
    const BackgroundEvent& sign = world.map->events.bg_events[index];
    switch (sign.type) {
        case BackgroundEvent::IF_SET:
        case BackgroundEvent::IF_NOT_SET:
            return conditional_script(world, sign).has_value();
        case BackgroundEvent::ITEM: {
            // Once its flag is set, a hidden item no longer counts and cannot be found again.
            const auto hidden = hidden_item(world, index);
            return hidden && !world.state->is_event_flag_active(hidden->flag);
        }
        default:
            return true;
    }
}

bool step_counts(const Overworld& world, const CoordEvent& event) {
    // On a map without scenes a coord event counts whatever scene it names.
    return world.map->scripts.scenes.empty() ||
           event.scene == world.state->map_scene(world.map->id());
}

ScriptRequest request_on_map(const Overworld& world, ScriptKind kind, Cell cell, int script) {
    ScriptRequest request;
    request.kind = kind;
    request.map = world.map->id();
    request.cell = cell;
    request.bank = world.map->events.bank;
    request.script = script;
    return request;
}

// The second test is what lets trainer_request() read the trainer's data without a check of its
// own.
bool is_trainer(const Gen2WorldObject& object) {
    return object.event.object_type == SharedContent::OBJECTTYPE_TRAINER && object.event.trainer;
}

std::optional<ScriptRequest> object_request(const Overworld& world, int index) {
    const ObjectEvent& event = world.map->events.objects[index];
    const Gen2WorldObject& object = world.objects[index];
    if (event.script <= 0) {
        return {};
    }
    if (is_trainer(object)) {
        return trainer_request(world, index); // nothing if he has no more to say
    }
    ScriptRequest request = request_on_map(world, ScriptKind::OBJECT, object.cell, event.script);
    request.event_index = request.object_index = index;
    request.event_flag = event.event_flag;
    // The address of an item ball leads to two bytes, item and quantity. 0x12, 0x00 becomes item
    // 0x12 once, as the 0 is raised to 1; with item 0 or too few bytes the request stays a plain
    // OBJECT.
    if (event.object_type == SharedContent::OBJECTTYPE_ITEMBALL) {
        const ByteView bytes = event_bytes(world, event.script);
        if (bytes.size() >= 2 && bytes[0] > 0) {
            const ItemFind find =
                catalogued_item(world, index, {bytes[0], std::max<int>(bytes[1], 1)});
            request.kind = ScriptKind::ITEM_BALL;
            request.item = find.item;
            request.quantity = find.quantity;
        }
    }
    return request;
}

std::optional<ScriptRequest> sign_request(const Overworld& world, int index) {
    const int script = script_of_sign(world, index);
    if (script <= 0) {
        return {};
    }
    const BackgroundEvent& sign = world.map->events.bg_events[index];
    ScriptRequest request = request_on_map(world, ScriptKind::SIGN, sign.cell, script);
    request.event_index = index;
    if (sign.type == BackgroundEvent::ITEM) {
        // This can be read unchecked: script_of_sign() gave a script above 0, which for an item
        // sign means that hidden_item() found one and its flag is clear.
        const auto hidden = hidden_item(world, index);
        request.kind = ScriptKind::HIDDEN_ITEM;
        request.item = hidden->item;
        request.flag = hidden->flag;
    }
    return request;
}

/// Somebody may want to surf from where he stands onto a cell.
bool surf_prompt_applies(const Overworld& world, Cell cell) {
    return world.player.mode != MovementMode::SURF && !always_on_bike(world) &&
           collision_permission_at(world, cell) == Gen2WorldCollision::WATER_TILE &&
           !edge_step_blocked(world, world.player.cell, collision_code_at(world, cell),
                              facing_direction(world));
}

ScriptRequest callback_request(const Overworld& world, const MapScripts::Callback& callback) {
    // No cell is set, so complete() takes the collision under the player. The bank is that of the
    // map's scripts, not of its events.
    ScriptRequest request;
    request.kind = ScriptKind::CALLBACK;
    request.map = world.map->id();
    request.bank = world.map->scripts.bank;
    request.script = callback.script;
    request.callback_type = callback.type;
    return request;
}

} // namespace

std::vector<EventPlace> events_at(const Gen2WorldMap& map, Cell cell) {
    std::vector<EventPlace> found;
    // Warps come first and objects last, and each index counts from 0 in the list of its own kind.
    // Objects are found where the map data put them, not where they have walked.
    const auto look = [&](EventPlace::Kind kind, const auto& list) {
        for (int i = 0; i < static_cast<int>(list.size()); ++i) {
            if (list[i].cell == cell) {
                found.push_back({kind, i});
            }
        }
    };
    look(EventPlace::WARP, map.events.warps);
    look(EventPlace::COORD, map.events.coord_events);
    look(EventPlace::SIGN, map.events.bg_events);
    look(EventPlace::OBJECT, map.events.objects);
    return found;
}

std::vector<EventPlace> active_events_at(const Overworld& world, Cell cell) {
    const MapEvents& events = world.map->events;
    std::vector<EventPlace> found = events_at(*world.map, cell);
    std::erase_if(found, [&](EventPlace event) {
        // All listed objects go, since the map data know only their starting cells; the loop below
        // adds those that are active and occupy the cell now. Warps stay without a condition.
        return event.kind == EventPlace::OBJECT ||
               (event.kind == EventPlace::SIGN && !sign_counts(world, event.index)) ||
               (event.kind == EventPlace::COORD &&
                !step_counts(world, events.coord_events[event.index]));
    });
    for (const Gen2WorldObject& object : world.objects) {
        if (object.active && object.occupies(cell)) {
            found.push_back({EventPlace::OBJECT, object.index});
        }
    }
    return found;
}

const WarpEvent* warp_at(const Overworld& world, Cell cell) {
    const int number = warp_index_at(world, cell);
    return number > 0 ? &world.map->events.warps[number - 1] : nullptr;
}

int warp_index_at(const Overworld& world, Cell cell) {
    const std::vector<WarpEvent>& warps = world.map->events.warps;
    // The last warps_dropped entries are left out: of 5 warps with 1 dropped, numbers 1 to 4 can
    // be found. The number is 1 more than the place in the list, as 0 means none.
    const int count = static_cast<int>(warps.size()) - world.first.warps_dropped;
    for (int i = 0; i < count; ++i) {
        if (warps[i].cell == cell) {
            return i + 1;
        }
    }
    return 0;
}

std::optional<ScriptRequest> request_for_event(const Overworld& world, EventPlace event) {
    switch (event.kind) {
        case EventPlace::OBJECT:
            return object_request(world, event.index);
        case EventPlace::SIGN:
            return sign_request(world, event.index);
        case EventPlace::COORD: {
            const CoordEvent& step = world.map->events.coord_events[event.index];
            if (step.script <= 0) {
                return {};
            }
            ScriptRequest request =
                request_on_map(world, ScriptKind::COORD_EVENT, step.cell, step.script);
            request.event_index = event.index;
            return request;
        }
        case EventPlace::WARP:
            break;
    }
    return {};
}

std::optional<ScriptRequest> trainer_request(const Overworld& world, int object_index) {
    const Gen2WorldObject& object = world.objects[object_index];
    if (!is_trainer(object)) {
        return {};
    }
    const auto& trainer = object.event.trainer;
    // The flag picks script and phase together: the event's own script before the trainer is
    // beaten, after_script from then on. If the one picked is 0, there is no request at all.
    const bool beaten = object.trainer_flag_active(*world.state);
    const int script = beaten ? trainer->after_script : object.event.script;
    if (script <= 0) {
        return {};
    }
    ScriptRequest request = request_on_map(world, ScriptKind::TRAINER, object.cell, script);
    request.event_index = request.object_index = object_index;
    request.event_flag = object.event.event_flag;
    request.trainer = {trainer->group,       trainer->id,       trainer->event_flag,
                       trainer->seen_text,   trainer->win_text, trainer->loss_text,
                       trainer->after_script};
    request.trainer_phase = beaten ? ScriptRequest::Phase::AFTER : ScriptRequest::Phase::INITIAL;
    return request;
}

std::optional<HiddenItem> hidden_item(const Overworld& world, int sign_index) {
    const MapEvents& events = world.map->events;
    const ByteView bytes = event_bytes(world, events.bg_events[sign_index].script);
    // Three bytes are needed, a flag of two and an item that is not 0: 05 01 1E gives flag 0x0105
    // and item 0x1E.
    if (bytes.size() < 3 || bytes[2] == 0) {
        return {};
    }
    // For the catalogue, signs are numbered on behind the objects: with 6 objects, sign 2 is event
    // 8. So a hidden item never shares its number with an item ball.
    const int index = static_cast<int>(events.objects.size()) + sign_index;
    return HiddenItem{word_at(bytes, 0), catalogued_item(world, index, {bytes[2]}).item};
}

int script_of_sign(const Overworld& world, int sign_index) {
    const BackgroundEvent& sign = world.map->events.bg_events[sign_index];
    switch (sign.type) {
        case BackgroundEvent::IF_SET:
        case BackgroundEvent::IF_NOT_SET:
            return conditional_script(world, sign).value_or(0);
        // For an item the address leads to data, not to a script. It merely says that there is
        // something to find, and sign_request() changes the kind accordingly.
        case BackgroundEvent::ITEM:
            return sign_counts(world, sign_index) ? sign.script : 0;
        case BackgroundEvent::COPY:
            return 0;
        default:
            return sign.type >= BackgroundEvent::READ && sign.type <= BackgroundEvent::LEFT
                       ? sign.script
                       : 0;
    }
}

bool sign_answers(const BackgroundEvent& sign, int facing) {
    switch (sign.type) {
        case BackgroundEvent::READ:
        case BackgroundEvent::IF_SET:
        case BackgroundEvent::IF_NOT_SET:
        case BackgroundEvent::ITEM:
            return true;
        // The direction is the one in which the player looks, so an UP sign is read from below.
        case BackgroundEvent::UP:
            return facing == FACING_UP;
        case BackgroundEvent::DOWN:
            return facing == FACING_DOWN;
        case BackgroundEvent::RIGHT:
            return facing == FACING_RIGHT;
        case BackgroundEvent::LEFT:
            return facing == FACING_LEFT;
        default:
            return false;
    }
}

std::optional<ScriptRequest> tile_collision_request(const Overworld& world, Cell cell) {
    const int index =
        Gen2WorldCollision::tile_collision_std_index(gen2_code_at(world, cell), world.quenloe);
    const auto script = index >= 0 ? world.data.maps().world_standard_script(index) : std::nullopt;
    if (!script) {
        return {};
    }
    ScriptRequest request = request_on_map(world, ScriptKind::TILE, cell, script->address);
    // A standard script comes with its own bank, which must replace that of the map's events put
    // in by request_on_map().
    request.bank = script->bank;
    return request;
}

std::optional<ScriptRequest> field_move_prompt_request(const Overworld& world, Cell cell) {
    using namespace Gen2WorldFieldMove;
    const int code = gen2_code_at(world, cell);
    // The request names no script address; kind, move and tile_ok carry what is asked.
    ScriptRequest request = request_on_map(world, ScriptKind::FIELD_MOVE_PROMPT, cell, 0);
    request.bank = 0;
    // The codes with a move of their own are tested before surf, so such a tile is never offered
    // for surfing, even if it counts as water.
    if (cut_tree_tile(code)) {
        request.move = MOVE_CUT;
    } else if (whirlpool_tile(code)) {
        request.move = MOVE_WHIRLPOOL;
        request.tile_ok =
            whirlpool_replacement(world.tileset->number, block_at(world, block_of(cell)))
                .has_value();
    } else if (waterfall_tile(code)) {
        request.move = MOVE_WATERFALL;
        request.tile_ok = world.player.facing == FACING_UP;
    } else if (headbutt_tile(code)) {
        request.move = MOVE_HEADBUTT;
    } else if (surf_prompt_applies(world, cell)) {
        request.move = MOVE_SURF;
    } else {
        return {};
    }
    return request;
}

std::optional<ScriptRequest> bc_ball_request(const Overworld& world, Cell cell, bool stepped) {
    using Quest = ScriptRequest::BallQuest;
    constexpr MapId HOUSE{11, 9}, PRUVINS_HOUSE{8, 4}, SHRINE{3, 44};

    const int stage = world.state->values().bc_ball_stage;
    if (!world.events.bc_ball_takes_an_errand || stage == BC_BALL_DISABLED ||
        stage == BC_BALL_FINISHED) {
        return {};
    }
    const MapId map = map_id(world);
    const Cell faced = object_facing_cell(world);
    Quest action = Quest::NONE;
    // After a step, cell is the player's own; at a press of A it is the faced one. The delivery
    // answers to both, by 3,7 or 4,7 underfoot or by 3,1 faced; the other two stages need the
    // press.
    if (map == HOUSE && stage == BC_BALL_OFFERED &&
        (stepped ? cell == Cell{3, 7} || cell == Cell{4, 7} : faced == Cell{3, 1})) {
        action = Quest::DELIVERY;
    } else if (stepped) {
        return {};
    } else if (map == PRUVINS_HOUSE && (stage == BC_BALL_HELD || stage == BC_BALL_CHECKING)) {
        const Gen2WorldObject* object = object_at(world, faced);
        if (object && (object->index == 0 || object->index == 3)) {
            action = Quest::PRUVIN;
        }
    } else if (map == SHRINE && stage == BC_BALL_READY && cell == Cell{8, 22}) {
        action = Quest::SHRINE;
    }
    if (action == Quest::NONE) {
        return {};
    }
    ScriptRequest request = request_on_map(world, ScriptKind::BC_BALL, cell, 0);
    request.action = action;
    return request;
}

void queue_map_callbacks(Overworld& world, int type) {
    // The type is not looked at here: the map's own script takes over the entry, and this function
    // puts nothing in line.
    if (world.events.maps_run_themselves) {
        world.gen1_scripts->enter_map(world);
        return;
    }
    for (const MapScripts::Callback& callback : world.map->scripts.callbacks) {
        if (type < 0 || callback.type == type) {
            enqueue_script(world, callback_request(world, callback));
        }
    }
}

void run_map_callbacks_now(Overworld& world, int type) {
    // Each runs to its end, or to a wait that gives it up, before the next starts. The line is not
    // used, so a script that is active meanwhile keeps its place.
    for (const MapScripts::Callback& callback : world.map->scripts.callbacks) {
        if (type < 0 || callback.type == type) {
            run_script_aside(world, callback_request(world, callback));
        }
    }
}

bool queue_map_scene(Overworld& world) {
    // Set even if no row fits, so that dispatch_map_entry() does not ask for the scene again.
    world.scripts.scene_ran = true;
    const int scene = world.state->map_scene(world.map->id());
    for (const MapScripts::Scene& row : world.map->scripts.scenes) {
        if (row.id == scene) {
            ScriptRequest request;
            request.kind = ScriptKind::SCENE;
            request.map = world.map->id();
            request.bank = world.map->scripts.bank;
            request.script = row.script;
            request.scene = scene;
            enqueue_script(world, std::move(request));
            // Only the first row with the scene's id counts, and one without a script gives false
            // like no row at all.
            return row.script > 0;
        }
    }
    return false;
}

} // namespace tavrel
