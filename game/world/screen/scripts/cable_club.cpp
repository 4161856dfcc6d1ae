/*
 * Stages what happens at the cable: trades, battles against the partner, the record and the result
 * of a battle. The link scenes share one overlay slot, and the callback given to
 * open_link_screen() decides what follows when the scene closes: a battle, the waiting script or
 * whatever the caller handed over. seek_link_partner() stores the partner in the world's link
 * transport, where fight_partner() looks for him, so it has to run before a battle can start.
 */
#include "game/world/screen/scripts/cable_club.h"

#include <algorithm>
#include <iterator>

#include "game/options/options.h"
#include "game/save/save_data.h"
#include "game/world/cutscenes/trade_screen.h"
#include "game/world/gen1/trainers.h"
#include "game/world/hosts/link_partner.h"
#include "game/world/hosts/trades.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/start/save_question.h"
#include "game/world/menus/talks/link_scene.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/battles/battle_end.h"
#include "game/world/screen/battles/fight_habits.h"
#include "game/world/screen/map/map_fades.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/scripts/creature_events.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"

namespace tavrel {

void show_trade(WorldStage& stage, const TradeScene& trade, Then after) {
    stage.text_box.visible = false;
    auto movie = open_trade_movie(stage.services, stage.data, trade);
    // Without a movie the trade goes straight on to its evolution, and `after` still follows.
    if (!movie) {
        show_trade_evolution(stage, trade, std::move(after));
        return;
    }
    auto& screen = stage.overlays.open(
        OverlaySlot::TRADE_ANIMATION,
        std::make_unique<TradeAnimationScreen>(stage.services.options, std::move(movie)));
    stage.overlays.listen(OverlaySlot::TRADE_ANIMATION, screen.closed,
                          [&stage, trade, after = std::move(after)] {
                              // Both are copied before the slot is closed, so that what follows no
                              // longer leans on the listener's captures.
                              const TradeScene done = trade;
                              const Then next = after;
                              stage.overlays.close(OverlaySlot::TRADE_ANIMATION);
                              stage.redraw = true;
                              show_trade_evolution(stage, done, next);
                          });
}

namespace {

/// Null if nothing can open.
LinkScene* open_link_screen(WorldStage& stage, Then closed) {
    auto page = Gen2LinkPage::from_data(stage.data, stage.services.options.textbox_frame);
    // One link scene at a time: a second request gets null while the slot is taken, just as when
    // the data has no page.
    if (!page || stage.overlays.is_open(OverlaySlot::LINK)) {
        return nullptr;
    }
    auto screen = std::make_unique<MenuScreen>(menu_world(stage));
    // Moving the unique_ptr below does not move the screen itself, so the scene can still be given
    // its task by the caller after the menu has opened.
    LinkScene& scene = open_link_scene(*screen, std::move(page));
    open_menu(stage, OverlaySlot::LINK, std::move(screen),
              [closed = std::move(closed)](const MenuExit&) { closed(); });
    return &scene;
}

void go_on_with_script(WorldStage& stage) {
    // The script is answered last, once the menu has faded, the party is up to date and the map's
    // music is back, because its results may show something new at once.
    close_faded_menu(stage, [&stage] {
        refresh_party(stage);
        play_map_music(stage);
        show_script_results(stage, complete_runtime_request(stage.world, RuntimeAnswer()));
    });
}

/// False if the partner has nobody who could fight. The script goes on when the battle is over.
bool fight_partner(WorldStage& stage) {
    const auto& partner = stage.world.state->link_transport.peer;
    if (!partner) {
        return false;
    }
    BattleWish wish{.kind = BattleWish::Kind::LINK};
    // Eggs cannot fight. A party of three with one egg brings two; a party of eggs alone leaves
    // the list empty, and no battle starts.
    std::ranges::copy_if(partner->party, std::back_inserter(wish.enemy_party),
                         [](const Gen2SaveMon& mon) { return !mon.is_egg; });
    if (wish.enemy_party.empty()) {
        return false;
    }
    FightOrder order{.wish = std::move(wish), .trainer_name = partner->name, .can_lose = true};
    const FightHabits& habits = FightHabits::of(stage.data);
    // The wish has been moved into the order by now, so the rest is set there.
    order.wish.trainer_class = habits.partner_class;
    order.wish.corvallo_cup = stage.world.state->link_session.gen1_corvallo_cup > 0;
    if (habits.partners_have_last_words) {
        order.win_text = trainer_text(stage.world, "defeated", partner->name);
        order.loss_text = trainer_text(stage.world, "lost", partner->name);
    }
    return start_battle(stage, std::move(order));
}

} // namespace

bool open_link_room(WorldStage& stage, const requests::LinkRoom& room) {
    const bool battle = room.link_mode == Gen2LinkSession::LINK_COLOSSEUM;
    LinkScene* scene = open_link_screen(stage, [&stage, battle] {
        // Once the scene closes, the battle begins. The script is continued here after a trade, or
        // if no battle could start; otherwise it has to wait for the battle's end.
        if (!battle || !fight_partner(stage)) {
            go_on_with_script(stage);
        }
    });
    if (!scene) {
        return false;
    }
    if (battle) {
        scene->announce_battle();
    } else {
        // The movie opens in a slot of its own, so the link scene stays open beneath it and learns
        // through `after` that the trade has been shown.
        scene->trade([&stage](const TradeScene& trade, Then after) {
            show_trade(stage, trade, std::move(after));
        });
    }
    return true;
}

bool open_link_record(WorldStage& stage, const requests::LinkRecord& /*asked*/) {
    LinkScene* scene = open_link_screen(stage, [&stage] { go_on_with_script(stage); });
    if (scene) {
        scene->show_record();
    }
    return scene != nullptr;
}

void show_link_result(WorldStage& stage, const FoughtBattle& fought, Then after) {
    // `after` is copied and not moved, because the other branch still needs it when no scene
    // opens.
    if (LinkScene* scene = open_link_screen(stage, after)) {
        // With an empty `own` and a save at hand, the saved party is shown instead. Without a save
        // `told` is true, so the null save is not read.
        const bool told = !fought.own.empty() || !stage.save(); // a mod that fights tells nothing
        scene->announce_result(told ? fought.own : stage.save()->party, fought.enemies,
                               fought.report.outcome);
    } else {
        after();
    }
}

void seek_link_partner(WorldStage& stage) {
    const Gen2SaveData* save = stage.save();
    // The slot marks the save for which the search was made; loading another slot makes it run
    // again.
    if (!save || !stage.game.store || stage.partner_sought_for == save->slot) {
        return;
    }
    // Noted before the search, so one that finds nobody is not repeated for the same slot.
    stage.partner_sought_for = save->slot;
    stage.world.state->link_transport = {
        .peer = find_link_partner(*stage.game.store, stage.data, save->slot)};
}

} // namespace tavrel
