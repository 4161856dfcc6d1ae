#pragma once

namespace tavrel {

namespace requests {
struct TrainerApproach;
}
struct WorldStage;

/// A trainer has seen the player: surprise, then he walks up, and the script goes on.
void start_trainer_approach(WorldStage& stage, const requests::TrainerApproach& request);
void advance_trainer_approach(WorldStage& stage); ///< once a frame

} // namespace tavrel
