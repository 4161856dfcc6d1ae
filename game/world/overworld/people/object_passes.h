#pragma once

#include "game/data/records/map_place.h"

namespace tavrel {

class Random;
struct Gen2WorldObject;
struct Overworld;

/// The people of a map as they walk and look about by themselves.

/// The first and the last cell that the handheld's screen shows, seen from the player's.
inline constexpr Cell SCREEN_FIRST{-4, -4}, SCREEN_LAST{5, 4};

/// Within them. The first generation knows nobody beyond.
bool is_on_screen(const Overworld& world, Cell cell);

/// Once in a pass, while nothing holds the map. True if anybody has to be drawn anew; without a
/// source of chance everybody stands still.
bool advance_object_steps_pass(Overworld& world, Random* random);

/// Once in every pass: whoever a script moves. False if there is nobody.
bool advance_scripted_steps_pass(Overworld& world);

/// While a script moves one object, or the player (-1), all others stand still, except for who
/// follows it.
void freeze_all_other_objects(Overworld& world, int index);
void unfreeze_all_objects(Overworld& world);

/// Keeps an object's cell and facing for when the objects are loaded again.
void remember_object_position(Overworld& world, const Gen2WorldObject& object);

} // namespace tavrel
