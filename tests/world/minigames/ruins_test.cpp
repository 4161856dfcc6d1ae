/*
 * Tests the sliding of pieces in the ruins' puzzle and the printer screen for the forms found
 * there. The puzzle is driven through advance(), which takes the button just pressed and the
 * buttons held, and reports the sounds of that step; the tests read those sounds to learn whether
 * something happened. go_to() finds its way on copies of the board, so no test needs to know how
 * the cells are joined.
 */
#include <gtest/gtest.h>

#include <deque>
#include <set>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/random.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/input/vell_button.h"
#include "game/world/minigames/glyvane_printer_screen.h"
#include "game/world/minigames/glyvane_puzzle.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

using Puzzle = Gen2GlyvanePuzzle;

int cursor_of(const Puzzle& board) {
    return board.view(0).cursor;
}

/// Presses directions until the cursor stands there, by the shortest way.
void go_to(Puzzle& board, int cell) {
    // A breadth-first search over copies of the board, with the cursor's cell as the mark of a
    // visited state. Each copy keeps what its board was carrying, so replacing board with the copy
    // that arrives equals having pressed the buttons. If no way exists, board stays as it was.
    std::deque<Puzzle> tried{board};
    std::set<int> seen{cursor_of(board)};
    while (!tried.empty()) {
        const Puzzle here = tried.front();
        tried.pop_front();
        if (cursor_of(here) == cell) {
            board = here;
            return;
        }
        for (const Button direction : VellButton::DIRECTIONS) {
            Puzzle next = here;
            next.advance(direction, {});
            if (seen.insert(cursor_of(next)).second) {
                tried.push_back(next);
            }
        }
    }
    ADD_FAILURE() << "no way to " << cell;
}

TEST(RuinsPuzzle, IsSolvedByCarryingEveryPiece) {
    Random random(7);
    Puzzle board(random);
    std::vector<int> sounds;
    for (int cell = 0; cell < Puzzle::CELLS; ++cell) {
        const int piece = board.view(0).pieces[static_cast<std::size_t>(cell)];
        // Empty cells and pieces already in place are passed over. That includes pieces which this
        // loop has put down in a cell it reaches later.
        if (piece == 0 || Puzzle::solved_piece_at(cell) == piece) {
            continue;
        }
        go_to(board, cell);
        EXPECT_EQ(board.advance(Button::A, {}).sounds, std::vector{Gen2Sfx::SFX_MEGA_KICK});
        int home = 0;
        // Has no upper bound: it relies on each piece having a cell in the solved picture.
        while (Puzzle::solved_piece_at(home) != piece) {
            ++home;
        }
        go_to(board, home);
        sounds = board.advance(Button::A, {}).sounds;
    }
    // sounds still holds the result of the last piece put down, the only one that must also bring
    // the sound of success.
    EXPECT_EQ(sounds, (std::vector{Gen2Sfx::SFX_PLACE_PUZZLE_PIECE_DOWN, Gen2Sfx::SFX_1ST_PLACE}));
    EXPECT_FALSE(board.view(16).cursor_visible);
    board.advance(Button::START, {});
    EXPECT_FALSE(board.finished()) << "only A and B leave a whole picture";
    board.advance(Button::B, {});
    EXPECT_TRUE(board.solved());
}

TEST(RuinsPuzzle, MovesRoundTheBoxAndOnWhileADirectionIsHeld) {
    ScriptedRandom in_order{0};
    struct Case {
        int from;
        Button press;
        int to;
    };
    // The cells are numbered in rows of six. Down from 24 is 30, but 25 has no way down to 31, and
    // along the bottom row the cursor jumps between 30 and 35 past the four cells between them.
    const Case cases[] = {{24, Button::DOWN, 30}, {25, Button::DOWN, 25}, {30, Button::RIGHT, 35},
                          {35, Button::LEFT, 30}, {30, Button::LEFT, 30}, {0, Button::UP, 0}};
    for (const Case& c : cases) {
        Puzzle board(in_order);
        go_to(board, c.from);
        // A sound comes exactly when the cursor moves; a blocked press is silent.
        EXPECT_EQ(board.advance(c.press, {}).sounds.empty(), c.from == c.to);
        EXPECT_EQ(cursor_of(board), c.to) << "from " << c.from;
    }
    Puzzle board(in_order);
    const Button held[] = {Button::RIGHT};
    board.advance(Button::RIGHT, held);
    std::vector<int> steps;
    // Frame 1 is the first after the press itself. The held direction repeats at frame 15 and then
    // five frames later.
    for (int frame = 1; frame <= 20; ++frame) {
        if (!board.advance(Button::NONE, held).sounds.empty()) {
            steps.push_back(frame);
        }
    }
    EXPECT_EQ(steps, (std::vector{15, 20}));
}

TEST(RuinsPrinter, ShowsEveryFormAndGivesUpPrinting) {
    TestServices with;
    const TestGame game(imported_cartridge("quenloe"));
    GlyvanePrinterScreen printer(with.services, *game, Gen2GlyvanePrinterPage::from_data(*game, 0));
    int gave_up = 0, closed = 0;
    printer.gave_up.listen([&] { ++gave_up; });
    printer.closed.listen([&] { ++closed; });
    printer.handle_button(Button::LEFT);
    EXPECT_EQ(printer.slot(), 26) << "the vacant one";
    printer.handle_button(Button::RIGHT);
    // Taken after one step left and one back, so it shows the slot the screen opened with.
    const Picture menu = flatten(printer.frame({160, 144}));
    printer.handle_button(Button::A);
    EXPECT_NE(flatten(printer.frame({160, 144})), menu);
    // Must not turn the menu behind the opened page: after B the picture has to equal the one
    // taken before.
    printer.handle_button(Button::RIGHT);
    printer.handle_button(Button::B);
    EXPECT_EQ(flatten(printer.frame({160, 144})), menu);
    printer.handle_button(Button::B);
    EXPECT_EQ(gave_up, 1);
    EXPECT_EQ(closed, 1);
}

} // namespace
} // namespace tavrel
