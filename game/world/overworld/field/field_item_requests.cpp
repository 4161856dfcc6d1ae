/*
 * Works out what a key, a flute, a bottle or Sweet Scent does where the player stands. Most
 * functions leave the world alone and answer with a refusal or with a script request for the
 * caller to run; the scripts come from the signs and objects of the current map. The flute takes
 * two calls: vell_flute_request finds out who wakes, and play_flute takes its answer to the
 * scripts.
 */
#include "game/world/overworld/field/field_item_requests.h"

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/gen1_special_data.h"
#include "game/data/world/map_data.h"
#include "game/gen1/layout/field/companion.h"
#include "game/gen2/layout/world/maps.h"
#include "game/gen2/script/world_script.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/overworld/events/event_selection.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/script/script_result.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

constexpr Cell CARD_KEY_SLOT{14, 2}, BASEMENT_DOOR{18, 6};

ItemScript refuse(const char* reason) {
    return {Result::failure(reason)};
}

// The address counts within the bank of the current map's events, so it must come from this map.
// The offset lets a script start behind its beginning.
ScriptRequest item_script(const Overworld& world, int address, int offset = 0) {
    ScriptRequest request;
    request.kind = ScriptKind::ITEM;
    request.map = world.map->id();
    request.cell = world.player.cell;
    request.bank = world.map->events.bank;
    request.script = address;
    request.offset = offset;
    return request;
}

/// What the slot or the door in front of the player runs.
ItemScript faced_script(const Overworld& world) {
    // The first sign with a script above 0 wins. Events of other kinds count as 0 and are passed
    // over.
    for (const EventPlace event : active_events_at(world, facing_cell(world))) {
        const int script = event.kind == EventPlace::SIGN ? script_of_sign(world, event.index) : 0;
        if (script > 0) {
            return {Result::success(), item_script(world, script)};
        }
    }
    return refuse("missing_script");
}

/// The first command of a name in the straight run of a script; a failure where there is none.
ScriptCommand find_command(const Overworld& world, int address, std::string_view name) {
    const ByteView bytes = world.data.maps().world_script(world.map->events.bank, address);
    ScriptCommand command = Gen2WorldScript::command_at(bytes, 0, world.quenloe);
    // Goes from command to command by their widths, so one at offset 4 of width 3 is followed by
    // the one at 7. Jumps are not followed, and the search ends at the first command that cannot
    // be read, which is then the failure returned.
    while (command.ok && command.name != name) {
        command = Gen2WorldScript::command_at(bytes, command.offset + command.width, world.quenloe);
    }
    return command;
}

} // namespace

SweetScent sweet_scent_request(Overworld& world, Random& random) {
    if (party_slot_with_move(world, Gen2WorldFieldMove::MOVE_SWEET_SCENT) < 0) {
        return {Result::failure("move_not_known")};
    }
    // Ground without wild encounters and a draw that brings none give the same answer,
    // "no_encounter".
    if (can_encounter_wild_mon_at(world, world.player.cell)) {
        if (auto encounter = encounter_request(world, random, {.forced = true})) {
            return {Result::success(), std::move(encounter)};
        }
    }
    return {Result::failure("no_encounter")};
}

// The slot must be faced from below: the right cell alone is not enough, the player has to look up
// as well.
ItemScript card_key_request(const Overworld& world) {
    return world.map->name != Gen2Layout::CARD_KEY_MAP ? refuse("wrong_map")
           : world.player.facing != FACING_UP || facing_cell(world) != CARD_KEY_SLOT
               ? refuse("not_facing_slot")
               : faced_script(world);
}

// Unlike the card key, this asks for no direction, just for the door to be in front of the player.
ItemScript basement_key_request(const Overworld& world) {
    return world.map->name != Gen2Layout::BASEMENT_KEY_MAP ? refuse("wrong_map")
           : facing_cell(world) != BASEMENT_DOOR           ? refuse("not_facing_door")
                                                           : faced_script(world);
}

std::optional<ScriptRequest> spritzel_request(const Overworld& world) {
    const Gen2WorldObject* object = object_at(world, object_facing_cell(world));
    if (!object || !object->is_barkmim()) {
        return std::nullopt;
    }
    // Whoever talks to it is asked whether to use the bottle; the answer stands behind the
    // question.
    const ScriptCommand asks = find_command(world, object->event.script, "iftrue");
    // An object whose script holds no such branch cannot be used with the bottle, and nothing is
    // requested.
    if (!asks.ok) {
        return std::nullopt;
    }
    // The search starts anew at the target of the branch. The request begins right behind
    // "closetext": found at offset 5 with width 1, it starts at 6, so the question and its text
    // are skipped.
    const ScriptCommand asked = find_command(world, asks.address, "closetext");
    return asked.ok ? std::optional(item_script(world, asks.address, asked.offset + asked.width))
                    : std::nullopt;
}

FluteResult vell_flute_request(Overworld& world) {
    const Cell cell = world.player.cell;
    if (world.companion && world.map->number == Gen1Layout::OSSARD_VELLCENTER) {
        // The companion wakes if it is not following and stands next to the player. On this map
        // the answer is given here either way, and no sleeper is looked for.
        const bool woke = !world.companion->following() && world.companion->is_next_to(cell);
        return {woke, woke};
    }
    const auto sleeper =
        world.data.gen1_places().gen1_lummoth_flute(world.map->number, {cell.x, cell.y});
    // No sleeper is near this cell, or its beat flag is already set: the empty result wakes
    // nobody.
    if (!sleeper || world.state->is_event_flag_active(sleeper->beat)) {
        return {};
    }
    // The request itself changes the state: the fight flag is set before play_flute is called, so
    // this is no mere query.
    world.state->set_event_flag(sleeper->fight);
    return {true};
}

// Nobody woken means no script and empty results. The companion mark tells the scripts which of
// the two cases it was.
ScriptResults play_flute(Overworld& world, const FluteResult& flute) {
    return flute.woke ? world.gen1_scripts->play_flute(world, flute.companion) : ScriptResults{};
}

} // namespace tavrel
