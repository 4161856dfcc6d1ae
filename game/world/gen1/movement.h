#pragma once

#include <vector>

#include "game/world/gen1/script_memory.h"
#include "game/world/gen1/step.h"

namespace tavrel {

/// How scripts move people about the map. Everybody is at once where his walk ends; the steps that
/// lead there are then seen pass by pass. Nothing but the edge of the map stops them.

using Replies = std::vector<ScriptEvent>;

/// A row of the map's objects, and the object that was made from it; null if the map does not have
/// it.
const ObjectEvent* object_row(const Gen1World& gen1, int index);
Gen2WorldObject* object_at(const Gen1World& gen1, int index);

void walk_player(Gen1World& gen1, const std::vector<WalkLeg>& legs, Replies& replies);
void walk_object(Gen1World& gen1, int index, const std::vector<int>& moves, Replies& replies);
void stand_object(Gen1World& gen1, int index);
void turn_object(Gen1World& gen1, int index, int facing, Replies& replies);
void place_object(Gen1World& gen1, int index, Cell cell);

/// The way from one object to the player or, unless `towards`, away from him.
std::vector<int> path_to_player(const Gen1World& gen1, const step::ObjectPath& asked);

/// -1 for an object that does not exist, or never comes and goes.
int toggle_index_of(const Gen1World& gen1, int object);
void toggle_object(Gen1World& gen1, int toggle, bool hidden);

/// A walk on which somebody leads the player. Each pass of the map's script takes it one stage
/// further.
void begin_led_walk(Gen1World& gen1, int table, int object);
void advance_led_walk(Gen1World& gen1, Replies& replies);

/// Codes of stored walks.
std::vector<WalkLeg> legs_of(const List& rows);
std::vector<int> moves_of(const List& codes);

} // namespace tavrel
