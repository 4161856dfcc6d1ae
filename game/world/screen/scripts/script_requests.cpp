#include "game/world/screen/scripts/script_requests.h"

#include <string>
#include <string_view>
#include <tuple>

#include "game/save/save_store.h"
#include "game/world/cutscenes/magnet_train.h"
#include "game/world/hosts/party_requests.h"
#include "game/world/hosts/requests_host.h"
#include "game/world/menus/gen1/counters.h"
#include "game/world/menus/talks/choice_pages.h"
#include "game/world/menus/talks/script_talk.h"
#include "game/world/menus/talks/service_talks.h"
#include "game/world/overworld/events/phone_calls.h"
#include "game/world/screen/battles/approaching_trainer.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/map/map_fades.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/player/player_gear.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/scripts/cable_club.h"
#include "game/world/screen/scripts/creature_events.h"
#include "game/world/screen/scripts/endings.h"
#include "game/world/screen/scripts/house_radio.h"
#include "game/world/screen/scripts/minigame_door.h"
#include "game/world/screen/scripts/script_habits.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

bool go_on_with(WorldStage& stage, const RuntimeAnswer& answer) {
    show_script_results(stage, complete_runtime_request(stage.world, answer));
    return true;
}

/// What a player answers who wants nothing.
RuntimeAnswer usual_answer(const WorldStage& stage) {
    const RuntimeRequest* request = pending_runtime_request(stage.world);
    return request ? form_of(*request).usual(*request) : RuntimeAnswer();
}

/// Nobody has to be asked. Gifts, trades and the like change the save.
bool answer_as_usual(WorldStage& stage) {
    stage.faded_menu = FadedMenu::NONE; // nothing has opened from which to come back
    const PartyAnswer answer = complete_request(host_of(stage), usual_answer(stage));
    if (!answer.trade || answer.results.empty()) {
        show_answer(stage, answer);
        return true;
    }
    refresh_party(stage);
    show_trade(stage, *answer.trade,
               [&stage, results = answer.results] { show_script_results(stage, results); });
    return true;
}

// Answers without a page; true if the script has gone on.

template <typename Battle>
bool fight(WorldStage& stage, const Battle& battle) {
    start_script_battle(stage, battle.setup);
    return !battle_under_way(stage);
}

bool let_approach(WorldStage& stage, const requests::TrainerApproach& approach) {
    start_trainer_approach(stage, approach);
    return false;
}

bool play(WorldStage& stage, const requests::Audio& /*asked*/) {
    const RuntimeRequest request = *pending_runtime_request(stage.world);
    answer_sound_request(stage, request);
    return !stage.sound_wait.waiting;
}

bool save(WorldStage& stage, const requests::QuickSave& /*asked*/) {
    const auto go_on = [&stage](bool saved) {
        return go_on_with(stage, RuntimeAnswer::of(saved ? 1 : 0));
    };
    if (ScriptHabits::of(stage.data).saving_is_not_asked) {
        // Unless another window has saved meanwhile.
        const Result saved = save_world(stage);
        if (saved.reason != Gen2SaveStore::CHANGED_ELSEWHERE) {
            return go_on(saved.ok);
        }
    }
    ask_to_save(stage, go_on);
    return false;
}

bool crown(WorldStage& stage, const requests::HallOfFame& /*asked*/) {
    return !crown_champion(stage) && go_on_with(stage, RuntimeAnswer());
}

bool turn_on(WorldStage& stage, const requests::MapRadio& radio) {
    return !turn_house_radio_on(stage, radio.station) && go_on_with(stage, RuntimeAnswer::of(0));
}

bool ring(WorldStage& stage, const requests::PhoneCall& /*asked*/) {
    ring_for_script(stage.world);
    return false;
}

bool move_guest(WorldStage& stage, const requests::DayCareMon& asked) {
    const HostWorld host = host_of(stage);
    const DayCareMove moved = asked.withdraw ? gen1_day_care_withdraw(host)
                                             : gen1_day_care_deposit(host, asked.party_index);
    if (moved.results.empty()) {
        stage.note("The day care refuses: " + moved.reason);
        return go_on_with(stage, RuntimeAnswer::failure(moved.reason));
    }
    refresh_party(stage);
    show_script_results(stage, moved.results);
    return true;
}

// Pages; false if nothing opens.

/// Somebody who does something for the player's creatures, and what he has to know.
template <auto begin, auto... fields>
bool talk(WorldStage& stage, const auto& request) {
    if (!stage.save() || stage.save()->party.empty()) {
        return false;
    }
    auto opened = open_talk(menu_world(stage));
    MenuScreen& menu = *opened;
    open_service(stage, std::move(opened));
    begin(menu, request.*fields...);
    return true;
}

/// A page that fills in the answer.
template <auto page>
bool choose(WorldStage& stage, const auto& request) {
    const auto answer = std::make_shared<RuntimeAnswer>();
    auto opened = page(menu_world(stage), request, answer);
    if (!opened) {
        return false;
    }
    open_service(stage, std::move(opened), [&stage, answer] {
        show_answer(stage, complete_request(host_of(stage), *answer));
    });
    return true;
}

/// A counter that sells by itself.
template <auto page>
bool sell(WorldStage& stage, const auto& request) {
    open_service(stage, page(menu_world(stage), request));
    return true;
}

/// For what only shows something.
Then back_to_script(WorldStage& stage) {
    return [&stage, answer = usual_answer(stage)] {
        close_faded_menu(stage, [&stage, answer] { go_on_with(stage, answer); });
    };
}

bool show_town_map(WorldStage& stage, const requests::TownMap& /*asked*/) {
    return open_town_map(stage, back_to_script(stage));
}

bool show_entry(WorldStage& stage, const requests::VelldexEntry& entry) {
    return open_index_entry(stage, entry.species, entry.whole, back_to_script(stage));
}

bool ride_train(WorldStage& stage, const requests::MagnetTrain& ride) {
    auto opened = Gen2MagnetTrainScreen::open(stage.services, stage.data, ride.to_mercadon,
                                              {.tileset = stage.world.tileset,
                                               .time_of_day = stage.world.object_time_of_day,
                                               .female = stage.world.player.female});
    if (!opened) {
        return false;
    }
    auto& screen = stage.overlays.open(OverlaySlot::MAGNET_TRAIN, std::move(opened));
    stage.overlays.listen(OverlaySlot::MAGNET_TRAIN, screen.closed, [&stage] {
        stage.overlays.close(OverlaySlot::MAGNET_TRAIN);
        stage.redraw = true;
        go_on_with(stage, RuntimeAnswer());
    });
    return true;
}

// The table

/// What the map does before a page opens.
struct PageFade {
    FadedMenu menu = FadedMenu::NONE; ///< NONE: nothing, the page opens at once
    bool cleared = false;             ///< the screen is held clear, instead of fading to white
};

/// Who serves a kind of request.
template <typename Request>
struct Row {
    /// Opens a page, which lets the script go on; false where the cartridge has none.
    bool (*page)(WorldStage& stage, const Request& request) = nullptr;
    PageFade fade{};

    /// Answers without a page; true if the script has gone on.
    bool (*answer)(WorldStage& stage, const Request& request) = nullptr;
};

/// All that scripts ask. What has no page, or cannot open it, is answered as usual. A kind of
/// request without a row does not compile.
constexpr std::tuple REQUESTS{
    // Battles
    Row<requests::Battle>{.answer = fight},
    Row<requests::CatchTutorial>{.answer = fight},
    Row<requests::TrainerApproach>{.answer = let_approach},

    // Creatures that come and go
    Row<requests::Gift>{name_gift},
    Row<requests::ContestMon>{name_contest_mon},
    Row<requests::Trade>{},
    Row<requests::DayCareMon>{.answer = move_guest},

    // The party
    Row<requests::PartySelection>{choose_member, {FadedMenu::PARTY, true}},
    Row<requests::PartyHeal>{},
    Row<requests::SerpeltMoveset>{},
    Row<requests::Nickname>{name_member, {FadedMenu::NAME_RATER_NAMING}},
    Row<requests::NameRater>{talk<talk_with_name_rater>},
    Row<requests::MoveDeleter>{talk<talk_with_move_deleter>},
    Row<requests::MoveTutor>{talk<talk_with_move_tutor, &requests::MoveTutor::move>,
                             {FadedMenu::MOVE_TUTOR}},
    Row<requests::DayCare>{talk<talk_at_day_care, &requests::DayCare::role>},

    // Shops and services
    Row<requests::Mart>{open_shop},
    Row<requests::Vending>{sell<open_vending>},
    Row<requests::Prize>{sell<open_prizes>},
    Row<requests::FarellePrize>{talk<talk_at_prize_counter>},
    Row<requests::Pc>{open_pc},
    Row<requests::MomBankDial>{choose<open_bank_dial>},
    Row<requests::NutrelleSelection>{choose<open_nutrelles>},
    Row<requests::Elevator>{choose<open_elevator>},
    Row<requests::MagnetTrain>{ride_train},
    Row<requests::ScriptMenu>{choose<open_script_menu>},
    Row<requests::ScriptList>{choose<open_script_list>},

    // The phone and the radio
    Row<requests::PhoneCall>{.answer = ring},
    Row<requests::SpecialPhoneCall>{},
    Row<requests::MapRadio>{.answer = turn_on},
    Row<requests::Swarm>{},

    // Things to look at
    Row<requests::TownMap>{show_town_map, {FadedMenu::TOWN_MAP}},
    Row<requests::VelldexEntry>{show_entry, {FadedMenu::VELLDEX_ENTRY}},
    Row<requests::Diploma>{show_diploma, {FadedMenu::DIPLOMA}},
    Row<requests::Printer>{show_print},
    Row<requests::PartyPrint>{print_member},

    // Games within the game
    Row<requests::SlotMachine>{open_slot_machine, {FadedMenu::SLOT_MACHINE}},
    Row<requests::CardFlip>{open_card_flip, {FadedMenu::CARD_FLIP}},
    Row<requests::GlyvanePuzzle>{open_glyvane_puzzle, {FadedMenu::GLYVANE_PUZZLE}},
    Row<requests::GlyvanePrinter>{open_glyvane_printer, {FadedMenu::GLYVANE_PRINTER}},
    Row<requests::Surfing>{open_surfing},

    // Other players
    Row<requests::LinkRoom>{open_link_room},
    Row<requests::LinkRecord>{open_link_record, {FadedMenu::LINK_RECORD}},

    // The game itself
    Row<requests::Audio>{.answer = play},
    Row<requests::RivalName>{name_rival, {FadedMenu::RIVAL_NAMING, true}},
    Row<requests::QuickSave>{.answer = save},
    Row<requests::HallOfFame>{.answer = crown},
};

template <typename Request>
constexpr const Row<Request>& row_of(const Request& /*values*/) {
    return std::get<Row<Request>>(REQUESTS);
}

/// `values` is what `request` holds.
template <typename Request>
bool serve(WorldStage& stage, const RuntimeRequest& request, const Request& values) {
    const Row<Request>& row = row_of(values);
    if (row.answer) {
        return row.answer(stage, values);
    }
    const auto open = [&stage, &row, &values, keeper = request] {
        return !(row.page && row.page(stage, values)) && answer_as_usual(stage);
    };
    if (row.fade.menu == FadedMenu::NONE) {
        return open();
    }
    fade_to_menu(stage, row.fade.menu, open, row.fade.cleared);
    return false;
}

} // namespace

bool answer_request(WorldStage& stage) {
    const RuntimeRequest* waiting = pending_runtime_request(stage.world);
    if (!waiting) {
        return false;
    }
    const RuntimeRequest request = *waiting; // the script forgets it when it goes on
    return request.values.visit([&](const auto& values) { return serve(stage, request, values); });
}

void show_answer(WorldStage& stage, const PartyAnswer& answer) {
    if (answer.results.empty()) {
        stage.note("Nobody answers: " + answer.reason);
        go_on_with(stage, RuntimeAnswer::failure(answer.reason));
        return;
    }
    refresh_party(stage);
    show_script_results(stage, answer.results);
}

bool open_page_for(WorldStage& stage, const RuntimeRequest& request) {
    return request.values.visit([&stage](const auto& values) {
        const auto page = row_of(values).page;
        return page && page(stage, values);
    });
}

} // namespace tavrel
