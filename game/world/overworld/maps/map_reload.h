#pragma once

namespace tavrel {

struct Overworld;

/// Builds the current map anew where it stands, as after a battle: its blocks and its people, but
/// neither the player nor the music. Everybody goes on where he was.
void reload_current_map(Overworld& world);

/// A whirlpool that comes back under the player, calmed or not, is calm: it would throw him to and
/// fro for ever.
void calm_whirlpool_here(Overworld& world);

/// The state has changed, perhaps in the middle of a change of map: whoever its flags hide goes,
/// and the player mounts the bicycle if they order him to.
void on_world_state_changed(Overworld& world);

/// Forgets changed blocks and the field moves and escapes that wait for their text.
void forget_map_changes(Overworld& world);

} // namespace tavrel
