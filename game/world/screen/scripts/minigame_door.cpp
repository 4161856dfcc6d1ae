/*
 * Opens the minigames as overlays for a waiting script and brings their results back to it. An
 * opener first builds the page or game it needs; if that fails it leaves a note and returns false,
 * and no overlay is opened. Otherwise it listens for the closing, which leads through `leave`: the
 * overlay goes, the map fades in, and only then is the script's request completed with the answer.
 */
#include "game/world/screen/scripts/minigame_door.h"

#include <memory>
#include <utility>

#include "game/data/game_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/options/options.h"
#include "game/world/minigames/card_flip_screen.h"
#include "game/world/minigames/glyvane_printer_screen.h"
#include "game/world/minigames/glyvane_puzzle_screen.h"
#include "game/world/minigames/slot_machine_screen.h"
#include "game/world/minigames/surfing/surfing_screen.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/screen/map/map_fades.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

/// Four decimal digits, each in four bits.
int decimal_word(int number) {
    // 1234 becomes 0x1234. Higher digits are lost: 12345 becomes 0x2345.
    return number / 1000 % 10 << 12 | number / 100 % 10 << 8 | number / 10 % 10 << 4 | number % 10;
}
int number_of(int word) {
    // The way back: 0x0250 gives 250. Bits above the lowest sixteen are ignored.
    return (word >> 12 & 15) * 1000 + (word >> 8 & 15) * 100 + (word >> 4 & 15) * 10 + (word & 15);
}

int frame_style(const WorldStage& stage) {
    return stage.services.options.textbox_frame;
}

// Returns false so that an opener can refuse in a single statement.
bool refuse(WorldStage& stage, const char* why) {
    stage.note(why);
    return false;
}

template <typename Screen, typename... Args>
Screen& open(WorldStage& stage, OverlaySlot slot, Args&&... args) {
    // Services and data come first in the constructors of the screens opened this way; the rest is
    // passed on as given. The overlays own the screen, and the caller gets a reference.
    return stage.overlays.open(
        slot, std::make_unique<Screen>(stage.services, stage.data, std::forward<Args>(args)...));
}

/// Back to the map, and then the script goes on.
void leave(WorldStage& stage, OverlaySlot slot, const RuntimeAnswer& answer, bool music = false) {
    stage.overlays.close(slot);
    stage.redraw = true;
    // Answer and flag are copied into the callback, which may run after this call has returned.
    // The map's music starts before the script goes on, so a tune that the script starts next is
    // not replaced by it.
    close_faded_menu(stage, [&stage, answer, music] {
        if (music) {
            play_map_music(stage);
        }
        show_script_results(stage, complete_runtime_request(stage.world, answer));
    });
}

/// The script hears how many coins the player has when he leaves.
void pay_out(WorldStage& stage, OverlaySlot slot, auto& game, bool music = true) {
    // Fits any screen whose `closed` passes a number of coins.
    stage.overlays.listen(slot, game.closed, [&stage, slot, music](int coins) {
        RuntimeAnswer answer;
        answer.coins = coins;
        leave(stage, slot, answer, music);
    });
}

} // namespace

bool open_slot_machine(WorldStage& stage, const requests::SlotMachine& asked) {
    constexpr OverlaySlot SLOT = OverlaySlot::SLOT_MACHINE;
    auto opened = SlotMachineScreen::open(stage.services, stage.data, asked.coins, asked.lucky,
                                          stage.encounter_random);
    if (!opened) {
        return refuse(stage, "Slot machine unavailable: slots_art_unavailable");
    }
    auto& machine = stage.overlays.open(SLOT, std::move(opened));
    // The map's music is started on leaving only if the machine's own does not outlast it.
    pay_out(stage, SLOT, machine, !machine.music_outlasts());
    return true;
}

bool open_card_flip(WorldStage& stage, const requests::CardFlip& asked) {
    constexpr OverlaySlot SLOT = OverlaySlot::CARD_FLIP;
    auto page = Gen2CardFlipPage::from_data(stage.data, frame_style(stage));
    if (!page) {
        return refuse(stage, "Card flip unavailable: card_flip_art_unavailable");
    }
    const Palette objects =
        stage.data.sprites().overworld_sprite_palette(0, map_time_of_day(stage.world));
    pay_out(stage, SLOT,
            open<CardFlipScreen>(stage, SLOT, std::move(page), objects, asked.coins,
                                 stage.encounter_random));
    return true;
}

bool open_glyvane_puzzle(WorldStage& stage, const requests::GlyvanePuzzle& asked) {
    constexpr OverlaySlot SLOT = OverlaySlot::GLYVANE_PUZZLE;
    auto page = Gen2GlyvanePuzzlePage::from_data(stage.data, asked.puzzle);
    if (!page) {
        return refuse(stage, "Glyvane puzzle unavailable: glyvane_puzzle_art_unavailable");
    }
    auto& game = open<GlyvanePuzzleScreen>(stage, SLOT, std::move(page), stage.encounter_random);
    stage.overlays.listen(SLOT, game.closed, [&stage](bool solved) {
        // The script gets 1 for a solved puzzle and 0 for one that was left. No music is asked
        // for, so `leave` starts none.
        leave(stage, SLOT, RuntimeAnswer::of(solved ? 1 : 0));
    });
    return true;
}

bool open_glyvane_printer(WorldStage& stage, const requests::GlyvanePrinter& asked) {
    constexpr OverlaySlot SLOT = OverlaySlot::GLYVANE_PRINTER;
    auto page = Gen2GlyvanePrinterPage::from_data(stage.data, frame_style(stage));
    // Having the page is not enough: with a count of 0 or less there is nothing to print, and the
    // script is refused as well.
    if (!page || asked.caught <= 0) {
        return refuse(stage, "Glyvane printer unavailable: no Glyvane caught");
    }
    auto& printer = open<GlyvanePrinterScreen>(stage, SLOT, std::move(page));
    // Giving up brings the map's music back while the screen is still open; it is closed by the
    // other signal.
    stage.overlays.listen(SLOT, printer.gave_up, [&stage] { play_map_music(stage); });
    stage.overlays.listen(SLOT, printer.closed, [&stage] {
        // Started here, ahead of the fade, which is why `leave` is not asked for music. The answer
        // is empty, as there is no result to report.
        play_map_music(stage);
        leave(stage, SLOT, {});
    });
    return true;
}

bool open_surfing(WorldStage& stage, const requests::Surfing& asked) {
    constexpr OverlaySlot SLOT = OverlaySlot::SURFING;
    auto game = SurfingGame::create(stage.data, stage.encounter_random,
                                    {.best_score = number_of(asked.hi_score),
                                     .with_companion = asked.surfing_zumbrel,
                                     .may_leave = asked.select_quits});
    if (!game) {
        return refuse(stage, "Surfing minigame unavailable: no beach on this cartridge");
    }
    auto& screen =
        stage.overlays.open(SLOT, std::make_unique<SurfingScreen>(stage.services, std::move(game)));
    stage.overlays.listen(SLOT, screen.closed, [&stage](int best) {
        RuntimeAnswer answer;
        // Packed again, so that the script gets the score in the form in which it gave it.
        answer.hi_score = decimal_word(best);
        leave(stage, SLOT, answer, true);
    });
    return true;
}

} // namespace tavrel
