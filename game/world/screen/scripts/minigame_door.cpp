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
    return number / 1000 % 10 << 12 | number / 100 % 10 << 8 | number / 10 % 10 << 4 | number % 10;
}
int number_of(int word) {
    return (word >> 12 & 15) * 1000 + (word >> 8 & 15) * 100 + (word >> 4 & 15) * 10 + (word & 15);
}

class Door {
public:
    explicit Door(WorldStage& stage) : stage_(stage) {}

    bool operator()(const requests::GlyvanePuzzle& asked) const {
        constexpr HostSlot SLOT = HostSlot::GLYVANE_PUZZLE;
        auto page = Gen2GlyvanePuzzlePage::from_data(stage_.data, asked.puzzle);
        if (!page) {
            return refuse("Glyvane puzzle unavailable: glyvane_puzzle_art_unavailable");
        }
        auto& game = open<GlyvanePuzzleScreen>(SLOT, std::move(page), stage_.encounter_random);
        listen(SLOT, game.closed, [&stage = stage_](bool solved) {
            leave(stage, SLOT, RuntimeAnswer::of(solved ? 1 : 0));
        });
        return true;
    }

    bool operator()(const requests::GlyvanePrinter& asked) const {
        constexpr HostSlot SLOT = HostSlot::GLYVANE_PRINTER;
        auto page = Gen2GlyvanePrinterPage::from_data(stage_.data, frame_style());
        if (!page || asked.caught <= 0) {
            return refuse("Glyvane printer unavailable: no Glyvane caught");
        }
        auto& printer = open<GlyvanePrinterScreen>(SLOT, std::move(page));
        listen(SLOT, printer.gave_up, [&stage = stage_] { play_map_music(stage); });
        listen(SLOT, printer.closed, [&stage = stage_] {
            play_map_music(stage);
            leave(stage, SLOT, {});
        });
        return true;
    }

    bool operator()(const requests::CardFlip& asked) const {
        constexpr HostSlot SLOT = HostSlot::CARD_FLIP;
        auto page = Gen2CardFlipPage::from_data(stage_.data, frame_style());
        if (!page) {
            return refuse("Card flip unavailable: card_flip_art_unavailable");
        }
        const Palette objects =
            stage_.data.sprites().overworld_sprite_palette(0, map_time_of_day(stage_.world));
        pay_out(SLOT, open<CardFlipScreen>(SLOT, std::move(page), objects, asked.coins,
                                           stage_.encounter_random));
        return true;
    }

    bool operator()(const requests::SlotMachine& asked) const {
        constexpr HostSlot SLOT = HostSlot::SLOT_MACHINE;
        auto opened = SlotMachineScreen::open(stage_.services, stage_.data, asked.coins,
                                              asked.lucky, stage_.encounter_random);
        if (!opened) {
            return refuse("Slot machine unavailable: slots_art_unavailable");
        }
        auto& machine = stage_.overlays.open(SLOT, std::move(opened));
        pay_out(SLOT, machine, !machine.music_outlasts());
        return true;
    }

    bool operator()(const requests::Surfing& asked) const {
        constexpr HostSlot SLOT = HostSlot::SURFING;
        auto game = SurfingGame::create(stage_.data, stage_.encounter_random,
                                        {.best_score = number_of(asked.hi_score),
                                         .with_companion = asked.surfing_zumbrel,
                                         .may_leave = asked.select_quits});
        if (!game) {
            return refuse("Surfing minigame unavailable: no beach on this cartridge");
        }
        auto& screen = stage_.overlays.open(
            SLOT, std::make_unique<SurfingScreen>(stage_.services, std::move(game)));
        listen(SLOT, screen.closed, [&stage = stage_](int best) {
            RuntimeAnswer answer;
            answer.hi_score = decimal_word(best);
            leave(stage, SLOT, answer, true);
        });
        return true;
    }

    bool operator()(const auto&) const { return false; }

private:
    int frame_style() const { return stage_.services.options.textbox_frame; }

    bool refuse(const char* why) const {
        stage_.note(why);
        return false;
    }

    template <typename Screen, typename... Args>
    Screen& open(HostSlot slot, Args&&... args) const {
        return stage_.overlays.open(slot, std::make_unique<Screen>(stage_.services, stage_.data,
                                                                   std::forward<Args>(args)...));
    }

    template <typename... Args, typename Listener>
    void listen(HostSlot slot, Signal<Args...>& signal, Listener listener) const {
        stage_.overlays.listen(slot, signal, std::move(listener));
    }

    /// The script hears how many coins the player has when he leaves.
    void pay_out(HostSlot slot, auto& game, bool music = true) const {
        listen(slot, game.closed, [&stage = stage_, slot, music](int coins) {
            RuntimeAnswer answer;
            answer.coins = coins;
            leave(stage, slot, answer, music);
        });
    }

    /// Back to the map, and then the script goes on.
    static void leave(WorldStage& stage, HostSlot slot, const RuntimeAnswer& answer,
                      bool music = false) {
        stage.overlays.close(slot);
        stage.redraw = true;
        close_faded_menu(stage, [&stage, answer, music] {
            if (music) {
                play_map_music(stage);
            }
            show_script_results(stage, complete_runtime_request(stage.world, answer));
        });
    }

    WorldStage& stage_;
};

} // namespace

bool open_minigame(WorldStage& stage, const RuntimeRequest& request) {
    return request.values.visit(Door(stage));
}

} // namespace tavrel
