/*
 * Holds one constant table for each of the two generations and picks between them by the
 * generation of the loaded game data, so that callers read a habit instead of comparing
 * generations themselves.
 */
#include "game/world/screen/player/player_habits.h"

#include "game/data/game_data.h"
#include "game/input/input_gate.h"
#include "game/rom/rom_registry.h"
#include "game/world/menus/boxes/storage_menu.h"
#include "game/world/menus/gen1/pc.h"
#include "game/world/menus/pc/pc_menu.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {
namespace {

using Mode = requests::Pc::Mode;

// The lambdas fix the mode that open_gen1_pc wants as its second argument. They must capture
// nothing, since only then do they convert to the plain function pointers of the struct.
constexpr PlayerHabits FIRST_GENERATION = {
    .buttons_wait_for_a_pass = true,
    .select_uses_an_item = false,
    .repeat_delay_frames = InputGate::GEN1_REPEAT_DELAY_FRAMES,
    .all_menus_repeat = true,
    .map_returns_with_start = false,
    .open_pc = [](const MenuWorld& game) { return open_gen1_pc(game, Mode::GEN1_MIRELK_CENTER); },
    .open_storage = [](const MenuWorld& game) { return open_gen1_pc(game, Mode::GEN1_TOBRIXS_PC); },
};

constexpr PlayerHabits SECOND_GENERATION = {
    .buttons_wait_for_a_pass = false,
    .select_uses_an_item = true,
    .repeat_delay_frames = InputGate::REPEAT_DELAY_FRAMES,
    .all_menus_repeat = false,
    .map_returns_with_start = true,
    .open_pc = [](const MenuWorld& game) { return open_pc(game, Mode::MIRELK_CENTER); },
    .open_storage = open_storage,
};

} // namespace

// Whatever is not GEN1 gets the second table. Both live as long as the program, so the reference
// may be kept.
const PlayerHabits& PlayerHabits::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace tavrel
