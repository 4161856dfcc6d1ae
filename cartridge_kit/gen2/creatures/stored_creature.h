#pragma once

#include <string>

#include "cartridge_kit/creatures.h"
#include "cartridge_kit/gen2/creatures/move_book.h"
#include "cartridge_kit/gen2/creatures/trainer_classes.h"

namespace tavrel {

/// A creature ready to fight, as saves and the tables of given creatures keep it: 48 bytes and 11
/// more with its name.
Bytes stored_creature(Gen2Kit& kit, const Creature& kind, const TrainedCreature& trained,
                      const MoveBook& moves, const std::string& name);

} // namespace tavrel
