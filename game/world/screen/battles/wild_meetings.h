#pragma once

namespace tavrel {

struct Overworld;
struct WorldStage;

/// Wild creatures on the player's way, and the repel that keeps them off.

bool meet_wild_on_step(WorldStage& stage); ///< whether a battle begins
void meet_wild_on_turn(WorldStage& stage); ///< second generation: after turning on the spot

/// The level below which a repel keeps creatures off.
int repel_level(const Overworld& world);

/// Tells the player, once, that the repel has worn off; whether it did. A mod may offer the next
/// one.
bool offer_repel_renewal(WorldStage& stage);

} // namespace tavrel
