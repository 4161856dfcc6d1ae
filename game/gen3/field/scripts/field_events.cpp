/*
 * Answers what the player sets off on the map: a warp underfoot or ahead, a script of somebody or
 * something it looks at, or the weather that a trigger names. An event found through lies_at has
 * to fit in both cell and elevation. The ways off the map test ground and direction first and end
 * in warp_at, which begins the warp itself, so a true answer means that the frame is spent.
 * Talking changes only variables and returns the script for the caller to start.
 */
#include "game/gen3/field/scripts/field_events.h"

#include <algorithm>

#include "game/gen3/world/behaviors.h"
#include "game/gen3/world/event_format.h"

namespace tavrel {

std::optional<Gen3Weather> Gen3FieldEvents::weather_of(int trigger) {
    constexpr Gen3Weather WEATHERS[] = {
        Gen3Weather::SUNNY_CLOUDS,
        Gen3Weather::SUNNY,
        Gen3Weather::RAIN,
        Gen3Weather::SNOW,
        Gen3Weather::RAIN_THUNDERSTORM,
        Gen3Weather::FOG_HORIZONTAL,
        Gen3Weather::FOG_DIAGONAL,
        Gen3Weather::VOLCANIC_ASH,
        Gen3Weather::SANDSTORM,
        Gen3Weather::SHADE,
        Gen3Weather::DROUGHT,
    };
    // A trigger of 0 wraps round to a huge unsigned number, so the one comparison below turns it
    // away together with those past the table. Trigger 1 gives place 0, SUNNY_CLOUDS, and 11 gives
    // place 10, DROUGHT.
    const auto place = static_cast<std::size_t>(trigger - 1);
    if (place < std::size(WEATHERS)) {
        return WEATHERS[place];
    }
    // The cast takes any number, so the result counts only if it equals one of the two cycles.
    const auto cycle = static_cast<Gen3Weather>(trigger);
    return cycle == Gen3Weather::ROUTE119_CYCLE || cycle == Gen3Weather::ROUTE123_CYCLE
               ? std::optional(cycle)
               : std::nullopt;
}

/// Of what the player looks at: on ground that joins all heights, anything will do.
int Gen3FieldEvents::front_elevation() const {
    // In lies_at it is the event's own 0 that fits all heights; a 0 from here matches just those
    // events that have elevation 0 themselves.
    return stage_.camera().grid->elevation_at(player().current) != 0 ? player().previous_elevation
                                                                     : 0;
}

// The first warp that fits is taken, and its index in the map's list is what from_event() gets. If
// that refuses, nothing has begun and the caller may go on with the frame.
bool Gen3FieldEvents::warp_at(Cell cell, int elevation, std::string_view mode) {
    const Gen3Map& map = stage_.map();
    const auto warp = std::ranges::find_if(
        map.warps, [&](const Gen3WarpEvent& event) { return lies_at(event, cell, elevation); });
    if (warp == map.warps.end() ||
        !stage_.warps.from_event(map, static_cast<int>(warp - map.warps.begin()))) {
        return false;
    }
    stage_.begin_warp(mode, false);
    return true;
}

// Escalators differ from the other ground here only in the mode they hand on. Arrows and stairs
// that need a direction belong to warp_ahead.
bool Gen3FieldEvents::warp_underfoot() {
    const int behavior = behavior_at(player().current);
    const bool escalator =
        behavior == Gen3Behavior::ESCALATOR_UP || behavior == Gen3Behavior::ESCALATOR_DOWN;
    return (escalator || behavior == Gen3Behavior::WARP_STAIRS ||
            behavior == Gen3Behavior::WARP_LADDER || behavior == Gen3Behavior::WARP_DOOR) &&
           warp_at(player().current, player().previous_elevation, escalator ? "escalator" : "warp");
}

/// Whether the player stands still and goes the way that it looks.
bool Gen3FieldEvents::walks_ahead(Gen3Direction pad) const {
    // A pad that differs from the facing fails, so a press that would first turn the player sets
    // nothing off.
    return pad != NOWHERE && pad == player().facing &&
           stage_.player->tile_state() != Gen3Player::Tile::TRANSITION &&
           !stage_.player->is_carried();
}

bool Gen3FieldEvents::warp_ahead(Gen3Direction pad) {
    const Gen3Group group = stage_.objects->group();
    const int behavior = behavior_at(player().current);
    // walks_ahead has ruled out NOWHERE, so ground that names no direction cannot match the pad.
    return walks_ahead(pad) &&
           (Gen3Behavior::arrow_warp(behavior, group) == pad ||
            Gen3Behavior::stair_warp(behavior, group) == pad) &&
           warp_at(player().current, player().previous_elevation, "warp");
}

// The door is the cell north of the player, so the warp is looked up there and not underfoot. As
// warp_at begins the warp, it has to come last.
bool Gen3FieldEvents::door_ahead(Gen3Direction pad) {
    const Cell door = next_cell(player().current, NORTH);
    return pad == NORTH && walks_ahead(pad) && behavior_at(door) == Gen3Behavior::WARP_DOOR &&
           warp_at(door, front_elevation(), "door");
}

std::optional<Gen3FieldEvents::Talk> Gen3FieldEvents::talk() {
    if (!is_straight(player().facing)) {
        return std::nullopt;
    }
    // An object with a script wins over a background event on the same cell.
    std::optional<Talk> found = talk_to_object();
    return found ? found : read_background();
}

std::optional<Gen3FieldEvents::Talk> Gen3FieldEvents::talk_to_object() {
    const Cell ahead = next_cell(player().current, player().facing);
    // The player is an object too and must not be found as its own partner, so its slot counts as
    // nobody.
    const auto somebody_at = [&](Cell cell) {
        const int slot = stage_.objects->at_position(cell, front_elevation());
        return slot >= 0 && !stage_.objects->object(slot).is_player ? slot : -1;
    };
    int slot = somebody_at(ahead);
    // Over a counter the search goes one cell further the same way, but only if nobody stands on
    // the counter's own cell.
    if (slot < 0 && behavior_at(ahead) == Gen3Behavior::COUNTER) {
        slot = somebody_at(next_cell(ahead, player().facing));
    }
    if (slot < 0) {
        return std::nullopt;
    }
    const Gen3Object& object = stage_.objects->object(slot);
    // Both variables are set before the script is looked up, so they hold this object even if it
    // has none and talk() goes on to the background.
    stage_.events->var_set(Gen3EventData::VAR_LAST_TALKED, object.local_id);
    stage_.events->var_set(Gen3EventData::VAR_FACING, player().facing);
    const Gen3ObjectTemplate* const from =
        stage_.objects->template_by_id(object.local_id, object.map);
    return from && from->script != 0 ? std::optional<Talk>({from->script, slot}) : std::nullopt;
}

std::optional<Gen3FieldEvents::Talk> Gen3FieldEvents::read_background() {
    /// The way that one has to look, by the kind of the event; any way for all other kinds.
    constexpr Gen3Direction WAYS[] = {NOWHERE, NORTH, SOUTH, EAST, WEST};
    constexpr int FIRST_SILENT = 5; // hidden items, then places for secret bases
    const Cell ahead = next_cell(player().current, player().facing);
    const auto& events = stage_.map().backgrounds;
    const auto event = std::ranges::find_if(events, [&](const Gen3BackgroundEvent& candidate) {
        return lies_at(candidate, ahead, front_elevation());
    });
    // Only the first event that fits is judged: if it has no script or is silent, others on the
    // same cell are not tried.
    if (event == events.end() || event->script == 0 ||
        (event->kind >= FIRST_SILENT && event->kind <= Gen3EventFormat::SECRET_BASE)) {
        return std::nullopt;
    }
    // Kinds 1 to 4 index the table: kind 1 asks for NORTH, so a player who faces EAST gets nothing
    // from it. Kind 0 keeps NOWHERE and answers from all sides.
    const Gen3Direction way =
        event->kind > 0 && event->kind < FIRST_SILENT ? WAYS[event->kind] : NOWHERE;
    if (way != NOWHERE && way != player().facing) {
        return std::nullopt;
    }
    stage_.events->var_set(Gen3EventData::VAR_FACING, player().facing);
    return Talk{event->script, -1};
}

} // namespace tavrel
