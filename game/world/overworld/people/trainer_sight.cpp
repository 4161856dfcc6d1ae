/*
 * Searches the people of the map for a trainer whose line of sight reaches the player, and makes
 * the request for his script out of it. First it is settled who looks out at all, then where the
 * player stands on his line. The search itself changes nothing in the world. Who is noted in
 * looking_away is passed over, so a battle that could not begin is not offered again at the next
 * search.
 */
#include "game/world/overworld/people/trainer_sight.h"

#include "game/core/log.h"
#include "game/core/text.h"
#include "game/data/records/gen2_world_map.h"
#include "game/import/layout/shared_content.h"
#include "game/world/overworld/events/event_habits.h"
#include "game/world/overworld/events/event_selection.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_passes.h"
#include "game/world/overworld/people/people_habits.h"
#include "game/world/script/script_request.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

/// One who never counts as beaten would see the player again right after the battle, for ever.
bool can_be_beaten(const Gen2WorldObject& object) {
    // Who has no trainer record passes; a record with a negative flag number does not.
    return !object.event.trainer || object.event.trainer->event_flag >= 0;
}

// Two conditions hang on the habits of the world: with sleep_off_screen he must be on the screen,
// and unless the maps run themselves he needs a script above 0.
bool looks_out(const Overworld& world, const Gen2WorldObject& object) {
    const Gen2WorldState& state = *world.state;
    return object.active && can_be_beaten(object) &&
           !world.object_overrides.looking_away.contains({world.map->id(), object.index}) &&
           object.event.object_type == SharedContent::OBJECTTYPE_TRAINER &&
           object.event.sight_range > 0 && !object.event_flag_active(state) &&
           !object.trainer_flag_active(state) &&
           (!world.people.sleep_off_screen || is_on_screen(world, object.cell)) &&
           (world.events.maps_run_themselves || object.event.script > 0);
}

/// How far along his sight the player stands; 0 if he does not see him.
int distance_seen(const Overworld& world, const Gen2WorldObject& trainer) {
    // The reach is the part of the way that lies along his sight, and the way must be nothing
    // else. Looking right from (4,4) with a range of 3, he sees (6,4) at 2. For (6,5) the way
    // (2,1) is not (2,0), which gives 0; behind him at (3,4) the reach is -1 and becomes 0.
    const Cell way = world.player.cell - trainer.cell, sight = direction_of(trainer.facing);
    const int reach = way.x * sight.x + way.y * sight.y;
    return way == sight * reach && reach <= trainer.event.sight_range ? std::max(reach, 0) : 0;
}

} // namespace

std::optional<Sighting> find_sighting(const Overworld& world) {
    // Without a party the question who is fit is left out.
    if (world.state->values().trainer_sightings_off ||
        (world.party && !world.party->anybody_fit())) {
        return std::nullopt;
    }
    // The order of the objects decides, not who is nearest.
    for (const Gen2WorldObject& object : world.objects) {
        if (looks_out(world, object)) {
            if (const int distance = distance_seen(world, object); distance > 0) {
                return Sighting{object.index, direction_of(object.facing), distance};
            }
        }
    }
    return std::nullopt;
}

std::optional<ScriptRequest> find_sight_request(const Overworld& world) {
    const auto sighting = find_sighting(world);
    if (!sighting) {
        return std::nullopt;
    }
    auto request = trainer_request(world, sighting->object_index);
    // Without a request of the trainer kind, the object's ordinary event is taken; if there is
    // none either, the result is empty.
    if (!request) {
        request = request_for_event(world, {EventPlace::OBJECT, sighting->object_index});
    }
    if (request) {
        request->direction = sighting->direction;
        request->distance = sighting->distance;
    }
    return request;
}

void look_away(Overworld& world, int object_index, std::string_view reason) {
    const MapId map = world.map->id();
    // The order matters: a wrong index is never noted, a trainer already noted is not logged
    // twice, and the note is made even where there is no log.
    if (object_index < 0 || object_index >= std::ssize(world.objects) ||
        !world.object_overrides.looking_away.insert({map, object_index}).second || !world.log) {
        return;
    }
    world.log->error("world",
                     format_text("The trainer %d of map %d/%d could not begin his battle: ",
                                 object_index, map.group, map.number) +
                         std::string(reason));
}

} // namespace tavrel
