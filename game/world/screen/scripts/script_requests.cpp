#include "game/world/screen/scripts/script_requests.h"

#include <algorithm>
#include <string>
#include <string_view>

#include "game/data/game_data.h"
#include "game/save/save_store.h"
#include "game/world/hosts/party_requests.h"
#include "game/world/hosts/requests_host.h"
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
#include "game/world/screen/scripts/script_pages.h"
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

/// Requests that the world screen answers itself; true if the script has gone on. `request` ends
/// with the answer.
class OwnAnswers {
public:
    OwnAnswers(WorldStage& stage, const RuntimeRequest& request)
        : stage_(stage), request_(request) {}

    bool operator()(const requests::TrainerApproach& approach) const {
        start_trainer_approach(stage_, approach);
        return false;
    }
    bool operator()(const requests::Battle& battle) const { return fight(battle.setup); }
    bool operator()(const requests::CatchTutorial& lesson) const { return fight(lesson.setup); }
    bool operator()(const requests::Audio&) const {
        answer_sound_request(stage_, request_);
        return !stage_.sound_wait.waiting;
    }
    bool operator()(const requests::QuickSave&) const {
        const auto go_on = [&stage = stage_](bool saved) {
            return go_on_with(stage, RuntimeAnswer::of(saved ? 1 : 0));
        };
        if (ScriptHabits::of(stage_.data).saving_is_not_asked) {
            // Unless another window has saved meanwhile.
            const Result saved = save_world(stage_);
            if (saved.reason != Gen2SaveStore::CHANGED_ELSEWHERE) {
                return go_on(saved.ok);
            }
        }
        ask_to_save(stage_, go_on);
        return false;
    }
    bool operator()(const requests::HallOfFame&) const {
        return !crown_champion(stage_) && go_on_with(stage_, RuntimeAnswer());
    }
    bool operator()(const requests::MapRadio& radio) const {
        return !turn_house_radio_on(stage_, radio.station) &&
               go_on_with(stage_, RuntimeAnswer::of(0));
    }

    bool operator()(const requests::Mart& mart) const {
        return !open_shop(stage_, mart) && answer_as_usual();
    }
    bool operator()(const requests::Pc& pc) const {
        open_pc(stage_, pc);
        return false;
    }
    bool operator()(const requests::PartySelection&) const {
        return !choose_member(stage_) && answer_as_usual();
    }
    bool operator()(const requests::TownMap&) const {
        return !open_town_map(stage_, usual_answer()) && answer_as_usual();
    }
    bool operator()(const requests::VelldexEntry& entry) const {
        return !open_index_entry(stage_, entry.species, usual_answer()) && answer_as_usual();
    }

    bool operator()(const requests::Gift& gift) const {
        return !name_gift(stage_, gift) && answer_as_usual();
    }
    bool operator()(const requests::ContestMon&) const {
        return !name_contest_mon(stage_) && answer_as_usual();
    }
    bool operator()(const requests::RivalName& rival) const {
        return !name_rival(stage_, rival) && answer_as_usual();
    }

    bool operator()(const requests::Diploma& diploma) const {
        return !show_diploma(stage_, diploma.printing) && answer_as_usual();
    }

    bool operator()(const requests::Nickname& asked) const {
        return !name_member(stage_, asked) && answer_as_usual();
    }
    bool operator()(const requests::Printer& print) const {
        return !show_print(stage_, print) && answer_as_usual();
    }
    bool operator()(const requests::DayCareMon& asked) const {
        const HostWorld host = host_of(stage_);
        const DayCareMove moved = asked.withdraw ? gen1_day_care_withdraw(host)
                                                 : gen1_day_care_deposit(host, asked.party_index);
        if (moved.results.empty()) {
            stage_.note("The day care refuses: " + moved.reason);
            return go_on_with(stage_, RuntimeAnswer::failure(moved.reason));
        }
        refresh_party(stage_);
        show_script_results(stage_, moved.results);
        return true;
    }

    bool operator()(const requests::PartyPrint& photo) const {
        return !print_member(stage_, photo.slot) && answer_as_usual();
    }

    /// Those who change the save see to the rest.
    bool operator()(const auto&) const {
        return !open_script_page(stage_, request_) && !open_minigame(stage_, request_) &&
               answer_as_usual();
    }

private:
    /// For what only shows something.
    Then usual_answer() const {
        return [&stage = stage_, answer = form_of(request_).usual(request_)] {
            close_faded_menu(stage, [&stage, answer] { go_on_with(stage, answer); });
        };
    }

    bool answer_as_usual() const {
        stage_.faded_menu.clear(); // nothing has opened from which to come back
        const RuntimeAnswer usual = form_of(request_).usual(request_);
        PartyAnswer answer = complete_request(host_of(stage_), usual);
        if (answer.results.empty()) {
            stage_.note("Nobody answers: " + answer.reason);
            return go_on_with(stage_, RuntimeAnswer::failure(answer.reason));
        }
        refresh_party(stage_);
        if (answer.trade) {
            show_trade(stage_, *answer.trade, [&stage = stage_, results = answer.results] {
                show_script_results(stage, results);
            });
            return true;
        }
        show_script_results(stage_, answer.results);
        return true;
    }

    bool fight(const BattleSetup& setup) const {
        start_script_battle(stage_, setup);
        return !battle_under_way(stage_);
    }

    WorldStage& stage_;
    const RuntimeRequest& request_;
};

/// Before these pages the screen fades to white, or is held clear. Both names are those of
/// Gen2MenuTransition; without one the page opens at once.
struct PageFade {
    std::string_view request, menu, gen1_menu;
    bool cleared = false;
};
constexpr PageFade FADES[] = {
    {"town_map_requested", "town_map", "town_map"},
    {"velldex_entry_requested", "velldex_entry", "velldex_entry"},
    {"slot_machine_requested", "slot_machine", "slot_machine"},
    {"diploma_requested", "diploma", "diploma"},
    {"party_selection_requested", "party_select", "party", true},
    {"rival_name_requested", "rival_naming", "", true},
    {"gen1_nickname_requested", "", "name_rater_naming"},
    {"link_record_requested", "link_record", ""},
    {"move_tutor_requested", "move_tutor", ""},
    {"card_flip_requested", "card_flip", ""},
    {"glyvane_printer_requested", "glyvane_printer", ""},
    {"glyvane_puzzle_requested", "glyvane_puzzle", ""},
};

} // namespace

bool answer_request(WorldStage& stage) {
    const RuntimeRequest* waiting = pending_runtime_request(stage.world);
    if (!waiting) {
        return false;
    }
    const RuntimeRequest request = *waiting; // the script forgets it when it goes on
    const auto open = [&stage, request] {
        return request.values.visit(OwnAnswers(stage, request));
    };
    const auto* fade = std::ranges::find(FADES, request.kind(), &PageFade::request);
    const std::string_view menu = fade == std::end(FADES) ? ""
                                  : stage.world.gen1      ? fade->gen1_menu
                                                          : fade->menu;
    if (menu.empty()) {
        return open();
    }
    fade_to_menu(stage, std::string(menu), open, fade->cleared);
    return false;
}

} // namespace tavrel
