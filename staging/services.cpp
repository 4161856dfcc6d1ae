/*
 * Opens the PCs, shops and other counters without walking to them. A typical function checks that
 * the service slot is free, puts into the save or the state what the screen needs, such as coins,
 * letters or items, and then opens the page. show_pc does the checking and opening for several
 * PCs, and has_counter makes the check for counters of one generation. rows_of turns the words of
 * an argument into the rows that a request carries.
 */
#include "game/core/text.h"
#include "game/rom/rom_registry.h"
#include "game/world/endings/hall_of_fame.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/rules/pack/nutrelles.h"
#include "game/world/screen/battles/wild_meetings.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/player/player_habits.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/scripts/script_requests.h"
#include "game/world/script/runtime_request.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/steps.h"
#include "game/world/state/world_state.h"
#include "staging/staged_game.h"
#include "staging/steps.h"
#include "staging/topics.h"

namespace tavrel::staging {
namespace {

using Mode = requests::Pc::Mode;

bool service_open(StagedGame& game) {
    return game.stage().overlays.is_open(OverlaySlot::SERVICE);
}

/// Each generation has PCs of its own.
void show_pc(StagedGame& game, Mode gen1, Mode gen2) {
    // The slot is tested first, so an open service ends it before has_party is asked about the
    // party. The refresh comes before the opening, so that the PC starts from the party as it is
    // now.
    if (!service_open(game) && game.has_party("The PC preview needs a party")) {
        refresh_party(game.stage());
        open_pc(game.stage(), {.mode = game.first_generation() ? gen1 : gen2});
        game.note("PC open");
    }
}

void tobrixs_pc(StagedGame& game, const StagingWishes&) {
    if (service_open(game) || !game.has_party("TOBRIX'S PC preview needs a party")) {
        return;
    }
    open_service(game.stage(),
                 PlayerHabits::of(game.data()).open_storage(menu_world(game.stage())));
}

void mirelk_center_pc(StagedGame& game, const StagingWishes&) {
    // Done for an empty hall of fame alone, so one that has entries is left as it is. Both flags
    // are set before the entry is made, and these changes stay even if show_pc then opens nothing.
    if (game.save().hall_of_fame.empty()) {
        for (const int flag : {ENGINE_VELLDEX, ENGINE_HALL_OF_FAME}) {
            give_flag(game, flag);
        }
        enter_hall_of_fame(game.save(), game.data());
    }
    show_pc(game, Mode::GEN1_MIRELK_CENTER, Mode::MIRELK_CENTER);
}

void players_pc(StagedGame& game, const StagingWishes&) {
    show_pc(game, Mode::GEN1_PLAYERS_PC, Mode::PLAYERS_HOUSE);
}

void mailbox(StagedGame& game, const StagingWishes&) {
    constexpr int FLOWER_MAIL = 182;
    if (game.first_generation()) {
        game.note("Nobody writes letters on this cartridge");
        return;
    }
    Gen2SaveData& save = game.save();
    // Letters already there are kept; the three are written just for an empty mailbox.
    if (save.mailbox.empty()) {
        for (const char* author : {"MOM", "PRUVIN", "TOBRIX"}) {
            save.mailbox.push_back(
                Gen2SaveMail::compose({}, author, save.player_id, 1, FLOWER_MAIL));
        }
    }
    // The same mode twice, because the first generation has left above and its argument is not
    // used.
    show_pc(game, Mode::PLAYERS_HOUSE, Mode::PLAYERS_HOUSE);
}

void mom_bank(StagedGame& game, const StagingWishes& with) {
    using Dial = requests::MomBankDial;
    // Any mode but "withdraw" means a deposit, a misspelt one included.
    open_page_for(game.stage(),
                  {.values = Dial{.mode = with.word("mode") == "withdraw" ? Dial::Mode::WITHDRAW
                                                                          : Dial::Mode::DEPOSIT,
                                  .saved = with.number("saved"),
                                  .held = with.number("held")}});
}

// Counters

/// "54:180;55:500:9": a row for each, with so many numbers.
template <typename Row>
std::vector<Row> rows_of(const StagingWishes& with, std::string_view argument) {
    std::vector<Row> rows;
    // Fields are filled in the order in which Row::fields visits them. In "54:180;55:500:9" the
    // first row has no third number, so a third field hands over an empty text together with its
    // present value. Numbers beyond the last field are not read.
    for (const std::string& text : split_text(with.word(argument), ';')) {
        const std::vector<std::string> numbers = split_text(text, ':');
        std::size_t place = 0;
        Row::fields(rows.emplace_back(), [&](std::string_view, int& number) {
            number = static_cast<int>(
                number_of_text(place < numbers.size() ? numbers[place] : std::string(), number));
            ++place;
        });
    }
    return rows;
}

void mart(StagedGame& game, const StagingWishes& with) {
    std::vector<int> items;
    // Items are split by semicolons because spaces already separate the arguments of a row:
    // "5;18;20;43;2;3" arrives as one word and gives six items.
    for (const std::string& item : split_text(with.word("items"), ';')) {
        items.push_back(static_cast<int>(number_of_text(item)));
    }
    if (!service_open(game)) {
        open_shop(game.stage(), {.dialog = with.number("dialog"), .items = std::move(items)});
    }
}

/// Each generation has counters that the other lacks, or whose scripts do all the selling.
bool has_counter(StagedGame& game, int generation) {
    const bool here = game.data().generation() == generation;
    if (!here) {
        game.note("No such counter on this cartridge");
    }
    return here && !service_open(game);
}

void vending(StagedGame& game, const StagingWishes& with) {
    using Drink = requests::Vending::Drink;
    if (has_counter(game, RomRegistry::GEN1)) {
        open_page_for(game.stage(), {.values = requests::Vending{rows_of<Drink>(with, "drinks")}});
    }
}

void prizes(StagedGame& game, const StagingWishes& with) {
    constexpr int COIN_CASE = 69, COINS = 600;
    if (has_counter(game, RomRegistry::GEN1)) {
        // The case and the coins are given after the check, so a refused call changes neither. 600
        // coins cover the 180 and 500 of the usual rows but not the 9999.
        game.own(COIN_CASE);
        game.state().apply_changes({.coins = COINS});
        open_page_for(game.stage(), {.values = requests::Prize{
                                         .tms = with.flag("machines"),
                                         .rows = rows_of<requests::Prize::Row>(with, "rows")}});
    }
}

void point_prizes(StagedGame& game, const StagingWishes&) {
    constexpr int POINTS = 4;
    if (has_counter(game, RomRegistry::GEN2)) {
        game.state().apply_changes({.miravo_card_balance = POINTS});
        open_page_for(game.stage(), {.values = requests::FarellePrize()});
    }
}

void nutrelle_choice(StagedGame& game, const StagingWishes&) {
    if (has_counter(game, RomRegistry::GEN2)) {
        // One of each nut goes into the pack before the page opens, so that there is something to
        // choose from.
        for (const Nutrelle& nutrelle : NUTRELLES) {
            game.own(nutrelle.item);
        }
        open_page_for(game.stage(), {.values = requests::NutrelleSelection{"Which nut, then?"}});
    }
}

/// The last step of a repel, with another one in the pack.
void repel_renewal(StagedGame& game, const StagingWishes&) {
    constexpr int REPEL = 20;
    if (service_open(game)) {
        return;
    }
    game.ask_mod("renew_repels");
    game.own(REPEL, 2);
    // With one step left, count_step uses it up without moving the player, which is the moment for
    // the offer. The repels have to be in the pack by then.
    game.state().set(&WorldValues::repel_steps, 1);
    count_step(game.state());
    if (!offer_repel_renewal(game.stage())) {
        game.note("Repel renewal preview: nothing to offer");
    }
}

constexpr Situation SERVICES[] = {
    {"tobrixs_pc", "", "the boxes", tobrixs_pc, 30},
    {"mirelk_center_pc", "", "the PC of a centre, with a champion's hall of fame",
     mirelk_center_pc},
    {"players_pc", "", "the PC in the player's house", players_pc},
    {"mailbox", "", "the same with three letters", mailbox},
    {"mom_bank", "mode=deposit saved=1200 held=3000", "money for mom, or back from her (withdraw)",
     mom_bank},
    {"mart", "items=5;18;20;43;2;3 dialog=0", "somebody sells these, and buys", mart, 120},
    {"vending", "drinks=20:200;18:300;43:350", "a machine with drinks and their prices", vending,
     120},
    {"prizes", "rows=54:180;55:500:9;56:9999:12 machines=0",
     "creatures for coins, with their levels, or machines", prizes, 120},
    {"point_prizes", "", "what there is for the points of a card", point_prizes, 120},
    {"nutrelle_choice", "", "one of the nuts in the pack", nutrelle_choice, 120},
    {"repel_renewal", "", "a repel wears off while there is another", repel_renewal, 90},
};

} // namespace

std::span<const Situation> services() {
    return SERVICES;
}

} // namespace tavrel::staging
