#pragma once

#include "game/core/result.h"

namespace tavrel {

namespace refusals {
inline constexpr char CANNOT_GET_OFF[] = "cannot_get_off", NO_CYCLING_HERE[] = "no_cycling_here";
} // namespace refusals

struct Overworld;

/// The bicycle as an item of the pack.
struct BikeResult : Result {
    enum Kind { ON, OFF, CANT_GET_OFF } kind = ON;
    int music = 0; ///< what the map plays from now on
    int sprite = 0;
};

/// Gets on or off. Refusals are "cannot_use_bike" and, in the first generation, "cannot_get_off"
/// and "no_cycling_here".
BikeResult bike_request(Overworld& world);

/// A road that is only open to riders.
bool always_on_bike(const Overworld& world);
bool can_ride_bike_here(const Overworld& world);

/// Whether somebody who comes onto the map on the bicycle may go on riding.
bool stays_on_bike(const Overworld& world);
int bike_sprite(const Overworld& world);

} // namespace tavrel
