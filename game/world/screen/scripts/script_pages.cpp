/*
 * Opens the page or talk that belongs to a script's request, chosen by the type of the values the
 * request holds. `Pages` is the visitor: its overloads name what to open, and its helpers `talk`
 * and `choose` do the opening for most of them. Pages that bring back an answer share it with a
 * callback, which completes the request once the page is done and shows what the script did next.
 * The result is false if a kind has no page or its page cannot open, so that the caller can answer
 * in another way.
 */
#include "game/world/screen/scripts/script_pages.h"

#include "game/world/cutscenes/magnet_train.h"
#include "game/world/hosts/requests_host.h"
#include "game/world/menus/gen1/counters.h"
#include "game/world/menus/talks/choice_pages.h"
#include "game/world/menus/talks/script_talk.h"
#include "game/world/menus/talks/service_talks.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/scripts/cable_club.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {

namespace {

// Lives only for the one visit, so callbacks that run later capture the stage itself and not this
// object.
class Pages {
public:
    explicit Pages(WorldStage& stage) : stage_(stage) {}

    bool operator()(const requests::NameRater&) const { return talk(talk_with_name_rater); }
    bool operator()(const requests::FarellePrize&) const { return talk(talk_at_prize_counter); }
    bool operator()(const requests::MoveDeleter&) const { return talk(talk_with_move_deleter); }
    bool operator()(const requests::MoveTutor& tutor) const {
        return talk([&](MenuScreen& menu) { talk_with_move_tutor(menu, tutor.move); });
    }
    bool operator()(const requests::DayCare& day_care) const {
        return talk([&](MenuScreen& menu) { talk_at_day_care(menu, day_care.role); });
    }
    bool operator()(const requests::Elevator& lift) const { return choose(open_elevator, lift); }
    bool operator()(const requests::MomBankDial& dial) const {
        return choose(open_bank_dial, dial);
    }
    bool operator()(const requests::NutrelleSelection& nuts) const {
        return choose(open_nutrelles, nuts);
    }
    bool operator()(const requests::PhoneCall& call) const { return choose(open_phone_call, call); }
    bool operator()(const requests::Vending& machine) const {
        open_service(stage_, open_vending(menu_world(stage_), machine));
        return true;
    }
    bool operator()(const requests::Prize& counter) const {
        open_service(stage_, open_prizes(menu_world(stage_), counter));
        return true;
    }
    bool operator()(const requests::ScriptMenu& menu) const {
        return choose(open_script_menu, menu);
    }
    bool operator()(const requests::ScriptList& list) const {
        return choose(open_script_list, list);
    }
    bool operator()(const requests::MagnetTrain& ride) const {
        // The train gets a slot of its own and brings no choice back, so the request is completed
        // with an empty answer when the ride closes.
        auto opened = Gen2MagnetTrainScreen::open(stage_.services, stage_.data, ride.to_mercadon,
                                                  {.tileset = stage_.world.tileset,
                                                   .time_of_day = stage_.world.object_time_of_day,
                                                   .female = stage_.world.player.female});
        if (!opened) {
            return false;
        }
        auto& screen = stage_.overlays.open(HostSlot::MAGNET_TRAIN, std::move(opened));
        stage_.overlays.listen(HostSlot::MAGNET_TRAIN, screen.closed, [&stage = stage_] {
            stage.overlays.close(HostSlot::MAGNET_TRAIN);
            stage.redraw = true;
            show_script_results(stage, complete_runtime_request(stage.world, RuntimeAnswer()));
        });
        return true;
    }
    bool operator()(const requests::LinkRoom& room) const { return open_link_room(stage_, room); }
    bool operator()(const requests::LinkRecord&) const { return open_link_record(stage_); }
    // The overloads above are no templates and win for their own types; every other kind of
    // request ends here.
    bool operator()(const auto&) const { return false; }

private:
    // A talk needs a save with at least one creature in the party. The reference is taken before
    // ownership moves to the stage, and the talk begins once its menu is open.
    bool talk(const std::function<void(MenuScreen&)>& begin) const {
        if (!stage_.save() || stage_.save()->party.empty()) {
            return false;
        }
        auto opened = open_talk(menu_world(stage_));
        MenuScreen& menu = *opened;
        open_service(stage_, std::move(opened));
        begin(menu);
        return true;
    }

    // A function type, not a pointer: the opener may return null, and gets the request and the
    // answer it has to fill in.
    template <typename Request>
    using ChoicePage = std::unique_ptr<MenuScreen>(const MenuWorld&, const Request&, SharedAnswer);

    template <typename Request>
    bool choose(ChoicePage<Request>* open, const Request& request) const {
        // Shared because the page writes it and the callback reads it later. What the page leaves
        // alone keeps the values of a fresh `RuntimeAnswer`.
        const auto answer = std::make_shared<RuntimeAnswer>();
        auto page = open(menu_world(stage_), request, answer);
        if (!page) {
            return false;
        }
        open_service(stage_, std::move(page), [&stage = stage_, answer] {
            const PartyAnswer done = complete_request(host_of(stage), *answer);
            // Comes before the results are shown, as completing the request may have changed the
            // party.
            refresh_party(stage);
            show_script_results(stage, done.results);
        });
        return true;
    }

    WorldStage& stage_;
};

} // namespace

bool open_script_page(WorldStage& stage, const RuntimeRequest& request) {
    return request.values.visit(Pages(stage));
}

} // namespace tavrel
