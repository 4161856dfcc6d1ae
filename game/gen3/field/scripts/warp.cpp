/*
 * Works out where warps lead and remembers the places around them. from_event() sets the
 * destination and, depending on the two maps, the escape and dynamic places; commit() shifts
 * location to last and destination to location.
 */
#include "game/gen3/field/scripts/warp.h"

#include "game/gen3/field/places.h"
#include "game/gen3/world/wrapping.h"

namespace tavrel {

namespace {

const Gen3WarpEvent* warp_of(const Gen3Map& map, int warp) {
    return warp >= 0 && warp < static_cast<int>(map.warps.size())
               ? &map.warps[static_cast<std::size_t>(warp)]
               : nullptr;
}

bool leads_back(const Gen3WarpEvent& warp) {
    return warp.map.number == Gen3EventFormat::DYNAMIC_MAP;
}

} // namespace

Gen3WarpTarget Gen3Warp::record(MapId map, int warp, Cell cell) {
    // A warp number of 255 becomes -1, which warp_of() treats as no warp, so that the cell counts
    // instead.
    return {{signed8(map.group), signed8(map.number)},
            signed8(warp),
            {signed8(cell.x), signed8(cell.y)}};
}

bool Gen3Warp::from_event(const Gen3Map& from, int warp) {
    const Gen3WarpEvent* const event = warp_of(from, warp);
    if (!event) {
        return false;
    }
    if (leads_back(*event)) {
        destination = dynamic;
        return exists(destination);
    }
    // The destination is replaced even if its map does not exist and the result is false.
    destination = record(event->map, event->warp);
    const Gen3Map* const to = data_.map(destination.map);
    if (!to) {
        return false;
    }
    if (Gen3Places::is_outdoors(from.type) && !Gen3Places::is_outdoors(to->type)) {
        escape = record(from.id, -1, event->cell + DOWN);
    }
    if (const Gen3WarpEvent* const exit = warp_of(*to, destination.warp);
        exit && leads_back(*exit)) {
        dynamic = record(from.id, warp, event->cell);
    }
    return true;
}

Cell Gen3Warp::position() const {
    const Gen3Map& map = *data_.map(destination.map);
    if (const Gen3WarpEvent* const event = warp_of(map, destination.warp)) {
        return event->cell;
    }
    const Cell cell = destination.cell;
    // Without a usable warp or cell the player arrives in the middle: (10, 8) on a map of 20 by
    // 16.
    return cell.x >= 0 && cell.y >= 0 ? cell : Cell{map.width / 2, map.height / 2};
}

Gen3WarpTarget Gen3Warp::fall_destination(Cell cell) const {
    // A hole that equals a default target counts as unset.
    return hole == Gen3WarpTarget() ? last : record(hole.map, -1, cell);
}

void Gen3Warp::commit(MapId map, Cell cell) {
    if (location.map != map) { // it has walked there
        location = record(map, -1);
    }
    location.cell = cell;
    last = location;
    location = destination;
}

} // namespace tavrel
