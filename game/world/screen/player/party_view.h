#pragma once

namespace tavrel {

struct HostWorld;
struct WorldStage;

/// Tells the overworld of the party and of who plays it: after every change of the save.
void refresh_party(WorldStage& stage);

/// The game as those see it who change the save.
HostWorld host_of(WorldStage& stage);

} // namespace tavrel
