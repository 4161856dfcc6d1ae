#pragma once

#include "game/data/records/map_place.h"
#include "game/world/overworld/player/step.h"

namespace tavrel {

struct Overworld;

/// One object, or the player, can walk behind another until the map is left. Indexes are those of
/// the map's objects; -1 stands for the player.

/// Ends any other following. With a follower out of sight nobody follows; a leader out of sight
/// changes nothing. Who does not follow exactly goes to the leader's side at once.
void start_object_follow(Overworld& world, int follower, int leader, bool exact = true);
void stop_object_follow(Overworld& world);

/// The object is out of sight: it follows nobody any more, and nobody follows it.
void stop_following(Overworld& world, int index);

/// The leader leaves a cell, by a step that takes so many passes: who follows him steps towards it,
/// as fast, and no sooner than he where a script has queued that step behind others. Nothing but
/// the edge of the map stops a follower.
void advance_followers(Overworld& world, int leader, Cell left, int passes = STEP_PASSES_WALK);

} // namespace tavrel
