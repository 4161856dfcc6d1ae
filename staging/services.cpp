#include "game/core/text.h"
#include "game/world/endings/hall_of_fame.h"
#include "game/world/menus/boxes/storage_menu.h"
#include "game/world/screen/battles/wild_meetings.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/scripts/script_pages.h"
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
    return game.stage().overlays.is_open(HostSlot::SERVICE);
}

/// Each generation has PCs of its own.
void open_pc(StagedGame& game, Mode gen1, Mode gen2) {
    if (!service_open(game) && game.has_party("The PC preview needs a party")) {
        refresh_party(game.stage());
        tavrel::open_pc(game.stage(), {.mode = game.world().gen1 ? gen1 : gen2});
        game.note("PC open");
    }
}

void tobrixs_pc(StagedGame& game, const StagingWishes&) {
    if (service_open(game) || !game.has_party("TOBRIX'S PC preview needs a party")) {
        return;
    }
    if (game.world().gen1) {
        tavrel::open_pc(game.stage(), {.mode = Mode::GEN1_TOBRIXS_PC});
    } else {
        open_service(game.stage(), open_storage(menu_world(game.stage())));
    }
}

void mirelk_center_pc(StagedGame& game, const StagingWishes&) {
    if (game.save().hall_of_fame.empty()) {
        for (const int flag : {ENGINE_VELLDEX, ENGINE_HALL_OF_FAME}) {
            give_flag(game, flag);
        }
        enter_hall_of_fame(game.save(), game.data());
    }
    open_pc(game, Mode::GEN1_MIRELK_CENTER, Mode::MIRELK_CENTER);
}

void players_pc(StagedGame& game, const StagingWishes&) {
    open_pc(game, Mode::GEN1_PLAYERS_PC, Mode::PLAYERS_HOUSE);
}

void mailbox(StagedGame& game, const StagingWishes&) {
    constexpr int FLOWER_MAIL = 182;
    if (game.world().gen1) {
        game.note("Nobody writes letters on this cartridge");
        return;
    }
    Gen2SaveData& save = game.save();
    if (save.mailbox.empty()) {
        for (const char* author : {"MOM", "PRUVIN", "TOBRIX"}) {
            save.mailbox.push_back(
                Gen2SaveMail::compose({}, author, save.player_id, 1, FLOWER_MAIL));
        }
    }
    open_pc(game, Mode::PLAYERS_HOUSE, Mode::PLAYERS_HOUSE);
}

void mom_bank(StagedGame& game, const StagingWishes& with) {
    using Dial = requests::MomBankDial;
    open_script_page(game.stage(),
                     {.values = Dial{.mode = with.word("mode") == "withdraw" ? Dial::Mode::WITHDRAW
                                                                             : Dial::Mode::DEPOSIT,
                                     .saved = with.number("saved"),
                                     .held = with.number("held")}});
}

/// The last step of a repel, with another one in the pack.
void repel_renewal(StagedGame& game, const StagingWishes&) {
    constexpr int REPEL = 20;
    if (service_open(game)) {
        return;
    }
    game.ask_mod("renew_repels");
    game.own(REPEL, 2);
    game.state().set(&WorldValues::repel_steps, 1);
    count_step(game.state());
    if (!offer_repel_renewal(game.stage())) {
        game.note("Repel renewal preview: nothing to offer");
    }
}

constexpr Situation SITUATIONS[] = {
    {"tobrixs_pc", "", "the boxes", tobrixs_pc, 30},
    {"mirelk_center_pc", "", "the PC of a centre, with a champion's hall of fame",
     mirelk_center_pc},
    {"players_pc", "", "the PC in the player's house", players_pc},
    {"mailbox", "", "the same with three letters", mailbox},
    {"mom_bank", "mode=deposit saved=1200 held=3000", "money for mom, or back from her (withdraw)",
     mom_bank},
    {"repel_renewal", "", "a repel wears off while there is another", repel_renewal, 90},
};

} // namespace

std::span<const Situation> services() {
    return SITUATIONS;
}

} // namespace tavrel::staging
