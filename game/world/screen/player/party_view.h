#pragma once

namespace tavrel {

struct HostWorld;
struct WorldStage;

/// Tells the overworld of the party and of who plays it: after every change of the save.
void refresh_party(WorldStage& stage);

/// Of a member, as the overworld knows the party; 0 if there is none.
int species_of_member(const WorldStage& stage, int member);

/// The game as those see it who change the save.
HostWorld host_of(WorldStage& stage);

} // namespace tavrel
