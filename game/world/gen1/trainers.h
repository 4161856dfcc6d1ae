#pragma once

#include <string>
#include <string_view>

#include "game/core/record.h"
#include "game/world/gen1/resolution.h"
#include "game/world/gen1/step.h"

namespace tavrel {

/// Trainers of the first generation, and creatures that stand on a map and fight like them.

/// What a trainer says, and his battle unless he is beaten. Nothing for a text without a trainer.
/// He knows what the script has done that leads to him, and that knows what he has done. `seen`: he
/// has already come up to the player.
Steps trainer_steps(Resolution& from, const Record& text, int object, bool seen = false);

/// What the cartridge tells of a trainer at a battle's end, by its name there: "defeated",
/// "lost"...
std::string trainer_text(const Overworld& world, std::string_view name, std::string_view trainer);

/// The music that announces a class. It begins when the text before it has been printed.
void announce_trainer(const Gen1World& gen1, int trainer_class, Steps& steps);

/// `beaten` is what the trainer says when the player has won.
BattleSetup trainer_battle(const Resolution& from, int trainer_class, int number,
                           std::string_view beaten);

/// The creature that an object of the current map is.
BattleSetup standing_creature(const Gen1World& gen1, int object);

} // namespace tavrel
