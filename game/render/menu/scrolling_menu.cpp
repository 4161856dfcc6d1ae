#include "game/render/menu/scrolling_menu.h"

#include "game/data/game_data.h"
#include "game/input/input_gate.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen2ScrollingMenu {

namespace {

/// In what the lists of the two generations differ.
struct ListHabits {
    int rest_frames;
    int poll_frames;          ///< from one look at the buttons to the next
    bool rest_when_rows_move; ///< otherwise after each step of the cursor
};

constexpr ListHabits FIRST_GENERATION = {
    .rest_frames = 6,
    .poll_frames = 1,
    .rest_when_rows_move = true,
};

constexpr ListHabits SECOND_GENERATION = {
    .rest_frames = 9,
    .poll_frames = 4,
    .rest_when_rows_move = false,
};

} // namespace

void after_press(InputGate& input, const GameData& data, ListPosition before, ListPosition now) {
    if (before == NOT_A_LIST || now == NOT_A_LIST || before == now) {
        return;
    }
    const ListHabits& habits =
        data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
    if (before.first_row != now.first_row || !habits.rest_when_rows_move) {
        input.stall(habits.rest_frames, habits.poll_frames);
    }
}

} // namespace tavrel::Gen2ScrollingMenu
