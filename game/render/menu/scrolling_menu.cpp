#include "game/render/menu/scrolling_menu.h"

#include "game/input/input_gate.h"

namespace tavrel::Gen2ScrollingMenu {

void after_press(InputGate& input, bool gen1, ListPosition before, ListPosition now) {
    if (before == NOT_A_LIST || now == NOT_A_LIST || before == now) {
        return;
    }
    if (!gen1) {
        input.stall(ZERO_FRAMES + POLL_FRAMES, POLL_FRAMES);
    } else if (before.first_row != now.first_row) {
        input.stall(GEN1_SCROLL_FRAMES);
    }
}

} // namespace tavrel::Gen2ScrollingMenu
