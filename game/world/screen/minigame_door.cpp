/*
 * Opens the minigame a script asks for and carries its outcome back to the script. Door is called
 * with the value held in the request, and the overload for its type makes the page or rules first,
 * so that a failure returns false with the map still showing. Except for surfing, the map then
 * fades out before the screen opens. When a game closes, its listener calls leave, which closes
 * the overlay, fades the map back in, and only then completes the request and shows the script's
 * results.
 */
#include "game/world/screen/minigame_door.h"

#include <memory>
#include <string>
#include <utility>

#include "game/data/game_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/options/options.h"
#include "game/world/minigames/card_flip_screen.h"
#include "game/world/minigames/glyvane_printer_screen.h"
#include "game/world/minigames/glyvane_puzzle_screen.h"
#include "game/world/minigames/slot_machine_screen.h"
#include "game/world/minigames/surfing/surfing_screen.h"
#include "game/world/overworld/map_identity.h"
#include "game/world/screen/map_fades.h"
#include "game/world/screen/script_results.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

/// Four decimal digits, each in four bits.
int decimal_word(int number) {
    // 1234 becomes 0x1234. Digits above the thousands are dropped, so 12345 becomes 0x2345.
    return number / 1000 % 10 << 12 | number / 100 % 10 << 8 | number / 10 % 10 << 4 | number % 10;
}
// The way back, from the low sixteen bits: 0x1234 becomes 1234.
int number_of(int word) {
    return (word >> 12 & 15) * 1000 + (word >> 8 & 15) * 100 + (word >> 4 & 15) * 10 + (word & 15);
}

class Door {
public:
    // Door is a temporary that ends with open_minigame, while the screens live on. The callbacks
    // therefore capture the stage and never `this`.
    explicit Door(WorldStage& stage) : stage_(stage) {}

    bool operator()(const requests::GlyvanePuzzle& asked) const {
        using Page = Gen2GlyvanePuzzlePage;
        return enter(
            "glyvane_puzzle", Page::from_data(stage_.data, asked.puzzle),
            [&stage = stage_](const std::shared_ptr<const Page>& page) {
                auto& game = open<GlyvanePuzzleScreen>(stage, HostSlot::GLYVANE_PUZZLE, page,
                                                       stage.encounter_random);
                // The script gets 1 for a solved puzzle and 0 for one that was left. The map music
                // is not started again here.
                stage.overlays.listen(HostSlot::GLYVANE_PUZZLE, game.closed, [&stage](bool solved) {
                    leave(stage, HostSlot::GLYVANE_PUZZLE, RuntimeAnswer::of(solved ? 1 : 0));
                });
            });
    }

    bool operator()(const requests::GlyvanePrinter& asked) const {
        using Page = Gen2GlyvanePrinterPage;
        // With nothing caught no page is even made, and the request is refused before any fade.
        return asked.caught > 0 &&
               enter("glyvane_printer",
                     Page::from_data(stage_.data, stage_.services.options.textbox_frame),
                     [&stage = stage_](const std::shared_ptr<const Page>& page) {
                         constexpr HostSlot SLOT = HostSlot::GLYVANE_PRINTER;
                         auto& printer = open<GlyvanePrinterScreen>(stage, SLOT, page);
                         // Giving up brings the map music back while the printer stays open;
                         // closing it starts the music as well, before the fade back. That is why
                         // leave is not asked for music.
                         stage.overlays.listen(SLOT, printer.gave_up,
                                               [&stage] { play_map_music(stage); });
                         stage.overlays.listen(SLOT, printer.closed, [&stage] {
                             play_map_music(stage);
                             leave(stage, SLOT, {});
                         });
                     });
    }

    bool operator()(const requests::CardFlip& asked) const {
        using Page = Gen2CardFlipPage;
        return enter(
            "card_flip", Page::from_data(stage_.data, stage_.services.options.textbox_frame),
            [&stage = stage_, asked](const std::shared_ptr<const Page>& page) {
                // Worked out inside the callback, so the colours follow the time of day at which
                // the screen opens, not the one at which the fade began.
                const Palette objects =
                    stage.data.sprites().overworld_sprite_palette(0, map_time_of_day(stage.world));
                auto& game = open<CardFlipScreen>(stage, HostSlot::CARD_FLIP, page, objects,
                                                  asked.coins, stage.encounter_random);
                stage.overlays.listen(HostSlot::CARD_FLIP, game.closed, [&stage](int coins) {
                    leave_with(stage, HostSlot::CARD_FLIP, coins);
                });
            });
    }

    // Both machines use the same slot and answer with coins in the same way; only the rules and
    // the screen differ.
    bool operator()(const requests::SlotMachine& asked) const {
        return stage_.world.gen1 ? enter_old_machine(asked) : enter_machine(asked);
    }

    /// It comes up at once, and its music ends with it.
    bool operator()(const requests::Surfing& asked) const {
        // The best score comes as a decimal word and is unpacked for the game, then packed again
        // for the answer when the screen closes.
        std::shared_ptr game = SurfingGame::create(stage_.data, stage_.encounter_random,
                                                   {.best_score = number_of(asked.hi_score),
                                                    .with_companion = asked.surfing_zumbrel,
                                                    .may_leave = asked.select_quits});
        if (!game) {
            return false;
        }
        // Opened directly, without enter and its fade. The screen takes over the game, so `game`
        // must not be used after this.
        auto& screen = stage_.overlays.open(
            HostSlot::SURFING, std::make_unique<SurfingScreen>(stage_.services, std::move(game)));
        stage_.overlays.listen(HostSlot::SURFING, screen.closed, [&stage = stage_](int best) {
            RuntimeAnswer answer;
            answer.hi_score = decimal_word(best);
            leave(stage, HostSlot::SURFING, answer, true);
        });
        return true;
    }

    // Takes every request that has no overload of its own. An exact overload is preferred to this
    // template, so a new minigame only needs its own operator above.
    bool operator()(const auto&) const { return false; }

private:
    bool enter_machine(const requests::SlotMachine& asked) const {
        using Page = Gen2SlotMachinePage;
        return enter(
            "slot_machine", Page::from_data(stage_.data, stage_.services.options.textbox_frame),
            [&stage = stage_, asked](const std::shared_ptr<const Page>& page) {
                auto& game =
                    open<Gen2SlotMachineScreen>(stage, HostSlot::SLOT_MACHINE, page, asked.coins,
                                                asked.lucky, stage.encounter_random);
                stage.overlays.listen(HostSlot::SLOT_MACHINE, game.closed, [&stage](int coins) {
                    leave_with(stage, HostSlot::SLOT_MACHINE, coins);
                });
            });
    }

    bool enter_old_machine(const requests::SlotMachine& asked) const {
        return enter(
            "slot_machine",
            Gen1SlotMachine::create(stage_.data, asked.coins, asked.lucky, stage_.encounter_random),
            [&stage = stage_](const std::shared_ptr<Gen1SlotMachine>& rules) {
                auto& game = open<Gen1SlotMachineScreen>(stage, HostSlot::SLOT_MACHINE, rules);
                stage.overlays.listen(HostSlot::SLOT_MACHINE, game.closed, [&stage](int coins) {
                    leave_with(stage, HostSlot::SLOT_MACHINE, coins);
                });
            });
    }

    /// Fades the map out first. False without a page.
    template <typename OwnedPage, typename Open>
    bool enter(const std::string& menu, OwnedPage made, Open open) const {
        // Shared, so that the page can be held by the callback, which may be copied, and by the
        // screen after it.
        const std::shared_ptr page(std::move(made));
        if (page) {
            // The page is captured by value and so stays alive until the screen opens, however
            // long the fade takes.
            fade_to_menu(stage_, menu, [page, open] { open(page); });
        }
        return page != nullptr;
    }

    template <typename Screen, typename... Args>
    static Screen& open(WorldStage& stage, HostSlot slot, Args&&... args) {
        return stage.overlays.open(slot, std::make_unique<Screen>(stage.services, stage.data,
                                                                  std::forward<Args>(args)...));
    }

    /// Back to the map, and then the script goes on.
    static void leave(WorldStage& stage, HostSlot slot, const RuntimeAnswer& answer,
                      bool music = false) {
        // The overlay is closed before the fade back begins, so the map is what comes into view.
        stage.overlays.close(slot);
        stage.redraw = true;
        // The answer and the music flag are captured as copies, because the caller's own are gone
        // once the fade has run. Music comes before the results, so what the script does next has
        // the last word.
        close_faded_menu(stage, [&stage, answer, music] {
            if (music) {
                play_map_music(stage);
            }
            show_script_results(stage, complete_runtime_request(stage.world, answer));
        });
    }

    static void leave_with(WorldStage& stage, HostSlot slot, int coins) {
        RuntimeAnswer answer;
        answer.coins = coins;
        // Coin games start the map music again only outside gen1.
        leave(stage, slot, answer, !stage.world.gen1);
    }

    WorldStage& stage_;
};

} // namespace

bool open_minigame(WorldStage& stage, const RuntimeRequest& request) {
    return request.values.visit(Door(stage));
}

} // namespace tavrel
