#pragma once

#include <string>

namespace tavrel {
struct WorldStage;
}

namespace tavrel::workbench {

/// Drives a game to its limits, to see whether every page has room for it: a player of that name,
/// long nicknames, a full party and pack, and numbers that have no digit left.
void go_to_limits(WorldStage& stage, const std::string& name);

} // namespace tavrel::workbench
