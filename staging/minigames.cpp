/*
 * Opens the minigames and plays them by pressing buttons, as a player would. A game is opened in
 * its overlay slot, then a loop lets frames pass, looks at the game's state and answers it with a
 * press. A screen may close during a frame, so the loops fetch it from its slot again instead of
 * keeping a pointer, and stop once it is gone. The counts and bets come from the arguments of the
 * table's rows.
 */
#include <algorithm>

#include "game/render/page/games/glyvane_pages.h"
#include "game/world/minigames/card_flip_screen.h"
#include "game/world/minigames/glyvane_puzzle_screen.h"
#include "game/world/minigames/slot_machine_screen.h"
#include "game/world/minigames/surfing/surfing_screen.h"
#include "game/world/screen/scripts/script_requests.h"
#include "game/world/script/runtime_request.h"
#include "staging/staged_game.h"
#include "staging/topics.h"

namespace tavrel::staging {
namespace {

/// The open game, or null.
template <typename Screen>
Screen* game_in(StagedGame& game, OverlaySlot slot) {
    // The cast is unchecked, so Screen must be the type that lives in this slot; a null host stays
    // null.
    return static_cast<Screen*>(game.stage().overlays.host(slot));
}

/// Opens a game unless it is open.
bool open(StagedGame& game, OverlaySlot slot, const RuntimeRequest& request) {
    // False also when the game was open before, and the callers then leave it alone;
    // drive_slot_machine is the way to go on with an open machine.
    return !game.stage().overlays.is_open(slot) && open_page_for(game.stage(), request);
}

/// Presses a button between two frames.
void tap(StagedGame& game, Button button) {
    game.journey.screen().handle_button(button);
    game.journey.screen().release_button(button);
}

/// A frame in which nothing waits for a sound to end.
void quiet_frame(StagedGame& game) {
    game.stage().services.sound.stop_effects();
    game.frames(1);
}

// Surfing

void surf(StagedGame& game, const StagingWishes& with) {
    using Part = SurfingGame::Part;
    constexpr int MOST_FRAMES = 20000;
    const int hold_from = with.number("hold_from"),
              hold_end = hold_from + with.number("hold_frames"),
              wanted = with.number("until_routine");
    Gen2WorldScreen& screen = game.journey.screen();
    int left = with.number("frames");
    bool reached = wanted < 0;
    // Frames are counted down from the moment the wanted part is reached, that frame included, or
    // from the start if wanted is negative. With until_routine=-1 and frames=300 it runs 300
    // frames; MOST_FRAMES ends the wait for a part that does not come.
    for (int frame = 0; frame < MOST_FRAMES && (!reached || left > 0); ++frame) {
        const auto* surfing = game_in<SurfingScreen>(game, OverlaySlot::SURFING);
        if (!surfing) {
            return;
        }
        if (frame == hold_from) {
            screen.handle_button(Button::RIGHT);
        }
        // RIGHT is down for the frames from hold_from to hold_end - 1: 10 and 5 give frames 10 to
        // 14. The test for a negative hold_from matters because -1 and 1 would make hold_end 0 and
        // release a button that was not pressed.
        if (hold_from >= 0 && frame == hold_end) {
            screen.release_button(Button::RIGHT);
        }
        const Part part = surfing->game().part();
        // Kept from before the frame, because the part may change during it and A must be released
        // exactly when it was pressed.
        const bool leaves = part == Part::LEAVE || part == Part::EXHAUSTED;
        if (leaves) {
            screen.handle_button(Button::A);
        }
        game.frames(1);
        if (leaves) {
            screen.release_button(Button::A);
        }
        surfing = game_in<SurfingScreen>(game, OverlaySlot::SURFING);
        reached = reached || (surfing && static_cast<int>(surfing->game().part()) == wanted);
        left -= reached ? 1 : 0;
    }
}

void surfing(StagedGame& game, const StagingWishes& with) {
    if (open(game, OverlaySlot::SURFING, {.values = requests::Surfing{.surfing_zumbrel = true}})) {
        surf(game, with);
    }
}

// The slot machine

void drive_slot_machine(StagedGame& game, const StagingWishes& with) {
    using Prompt = SlotMachine::Prompt;
    constexpr int MENU_FRAMES = 16, MOST_COINS = 3;
    const auto machine = [&]() -> SlotMachine* {
        auto* screen = game_in<SlotMachineScreen>(game, OverlaySlot::SLOT_MACHINE);
        return screen ? &screen->machine() : nullptr;
    };
    game.wait([&] { return !machine() || machine()->prompt() == Prompt::BET; }, MENU_FRAMES);
    if (!machine()) {
        return;
    }
    // The cursor is taken to start at three coins, with fewer below: bet=1 goes down twice, bet=3
    // not at all. The clamp turns a bet of 0 into two steps and one of 5 into none.
    for (int down = std::clamp(MOST_COINS - with.number("bet"), 0, 2); down > 0; --down) {
        tap(game, Button::DOWN);
    }
    tap(game, Button::A);
    for (int frame = with.number("frames"); frame > 0 && machine(); --frame) {
        quiet_frame(game);
        if (machine() && machine()->reel_waits()) {
            tap(game, Button::A);
        }
    }
}

void slot_machine(StagedGame& game, const StagingWishes& with) {
    if (open(game, OverlaySlot::SLOT_MACHINE,
             {.values = requests::SlotMachine{with.number("coins"), with.flag("lucky")}})) {
        drive_slot_machine(game, with);
    }
}

void card_flip(StagedGame& game, const StagingWishes& with) {
    using Prompt = Gen2CardFlip::Prompt;
    if (!open(game, OverlaySlot::CARD_FLIP, {.values = requests::CardFlip{with.number("coins")}})) {
        return;
    }
    const auto table = [&] { return game_in<CardFlipScreen>(game, OverlaySlot::CARD_FLIP); };
    for (int frame = with.number("frames"); frame > 0 && table(); --frame) {
        quiet_frame(game);
        if (table() && table()->game().prompt() != Prompt::NONE) {
            tap(game, Button::A);
        }
    }
}

// The puzzle of the ruins

constexpr int SIDE = GlyvanePuzzleView::SIDE;

void walk_to_cell(StagedGame& game, int cell) {
    const auto walk = [&](Button direction, int cells) {
        for (; cells > 0; --cells) {
            tap(game, direction);
        }
    };
    // The cursor's place is not asked for: SIDE steps left and up bring it to the first cell from
    // anywhere, provided that it stops at the edge. Cells count row by row, so with a SIDE of 6
    // cell 14 is two down and two right.
    walk(Button::LEFT, SIDE);
    walk(Button::UP, SIDE);
    walk(Button::DOWN, cell / SIDE);
    walk(Button::RIGHT, cell % SIDE);
}

/// Picks a piece up or puts it down, and lets it be heard.
void grasp(StagedGame& game) {
    constexpr int SOUND_FRAMES = 4;
    tap(game, Button::A);
    for (int frame = 0; frame < SOUND_FRAMES; ++frame) {
        quiet_frame(game);
    }
}

void glyvane_puzzle(StagedGame& game, const StagingWishes& with) {
    if (!open(game, OverlaySlot::GLYVANE_PUZZLE,
              {.values = requests::GlyvanePuzzle{with.number("puzzle")}}) ||
        !with.flag("solve")) {
        return;
    }
    for (int piece = 1; piece <= Gen2GlyvanePuzzle::PIECES; ++piece) {
        const auto* puzzle = game_in<GlyvanePuzzleScreen>(game, OverlaySlot::GLYVANE_PUZZLE);
        if (!puzzle) {
            return;
        }
        // Read anew for each piece, since the moves before it have changed the board.
        const auto pieces = puzzle->board().view(0).pieces;
        const auto lies = std::ranges::find(pieces, piece);
        int home = 0;
        // There is no other end to this search, so each number from 1 to PIECES must have a home
        // in the solved board.
        while (Gen2GlyvanePuzzle::solved_piece_at(home) != piece) {
            ++home;
        }
        walk_to_cell(game, lies == pieces.end() ? 0 : static_cast<int>(lies - pieces.begin()));
        grasp(game);
        walk_to_cell(game, home);
        grasp(game);
    }
}

constexpr Situation MINIGAMES[] = {
    {"surfing", "frames=300 hold_from=-1 hold_frames=0 until_routine=-1",
     "the surfing game; RIGHT is held for a while, and a part of the game reached first", surfing,
     0},
    {"slot_machine", "coins=100 lucky=0 bet=1 frames=0",
     "a slot machine, played for so many frames", slot_machine, 0},
    {"drive_slot_machine", "bet=1 frames=60", "the open slot machine is played on",
     drive_slot_machine, 0, true},
    {"card_flip", "coins=100 frames=60", "the card game, played for so many frames", card_flip, 0},
    {"glyvane_puzzle", "puzzle=0 solve=0", "the puzzle of the ruins, perhaps solved",
     glyvane_puzzle, 1},
};

} // namespace

std::span<const Situation> minigames() {
    return MINIGAMES;
}

} // namespace tavrel::staging
