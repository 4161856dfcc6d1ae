#pragma once

#include <vector>

#include "cartridge_kit/creatures.h"
#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/gen2/creatures/move_book.h"

namespace tavrel {

/// All 151 who live on a cartridge of the first generation, by their numbers in the index. Our
/// creatures keep theirs as far as it reaches; the others move into gaps. Types and changes that
/// came later are turned into what there was. Also makes their names known.
std::vector<Creature> read_population(Gen1Kit& kit);

/// Not the one who fills every gap.
bool is_inhabitant(const Creature& creature);

/// The label of a picture. Whoever fills the gaps has one in each bank of pictures.
std::string picture_label(const Gen1Kit& kit, const Creature& creature, bool back);

/// Where the pictures of a species must lie.
int picture_bank(const Gen1Kit& kit, int index);

/// A move of our country as these cartridges number it; 0 for one that came later.
int first_move_number(int number);

/// All 165 moves by number, with the types that there were.
std::vector<KitMove> read_first_moves(Gen1Kit& kit);

} // namespace tavrel
