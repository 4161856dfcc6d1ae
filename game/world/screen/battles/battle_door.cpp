/*
 * Leads from the map into a battle. start_battle stores the order in stage.fight, tidies the map
 * away and either starts a transition or opens the battle at once; advance_battle_transition opens
 * it when the transition has finished. open_battle then settles the wish, prepares the battle,
 * offers it to the mods and, if none takes it, puts it on the overlay with all that the battle
 * screen needs to know. Wild meetings and scripts differ only in how they fill the order.
 */
#include "game/world/screen/battles/battle_door.h"

#include <algorithm>

#include "game/battle/rules/battle_music.h"
#include "game/battle/screen/battle_screen.h"
#include "game/battle/screen/screen_habits.h"
#include "game/core/mod_hooks.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/field/companion.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/maps.h"
#include "game/growth/stored_mon.h"
#include "game/save/save_data.h"
#include "game/world/hosts/world_battle.h"
#include "game/world/overworld/encounters/bug_contest.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/people/companion.h"
#include "game/world/screen/battles/battle_end.h"
#include "game/world/screen/battles/defeat.h"
#include "game/world/screen/battles/fight_habits.h"
#include "game/world/screen/battles/world_battle_host.h"
#include "game/world/screen/map/map_fades.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/world_mods.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/runtime_request.h"
#include "game/world/script/script_request.h"
#include "game/world/state/engine_flags.h"

namespace tavrel {
namespace {

// Reads the wish in stage.fight.order, so the order must be stored first. Without a piece of music
// the map's own is stopped, so that it doesn't play on into the battle.
void play_battle_music(const WorldStage& stage) {
    const BattleWish& wish = stage.fight.order.wish;
    Sound music = stage.data.sounds().music(
        battle_music(wish, landmark_backup(stage.world), stage.clock.time_of_day(), stage.data));
    if (music) {
        music.kind = SoundKind::BATTLE_MUSIC;
        stage.services.sound.play(music);
    } else {
        stage.services.sound.stop_all();
    }
}

/// Who shows how to catch; empty in other battles.
std::string tutor_of(const BattleWish& wish) {
    const auto type =
        std::ranges::find(Gen1Layout::BATTLE_TYPES, wish.gen1_type, &Gen1Layout::BattleType::raw);
    return type == Gen1Layout::BATTLE_TYPES.end() ? "" : std::string(type->tutor);
}

/// The world that the battle interrupts, for mods that draw it behind.
Record world_context(const WorldStage& stage, const Battle& battle) {
    const Overworld& world = stage.world;
    // Turns changed cells into rows of x, y and code, in the map's sorted order.
    const auto cells = [](const std::map<Cell, int>& changed) {
        List rows;
        for (const auto& [cell, code] : changed) {
            rows.push_back(List{cell.x, cell.y, code});
        }
        return rows;
    };
    // A negative number means that the game has no such event; met_tobrix is then false.
    const int owner = FightHabits::of(world.data).storage_owner_event;
    return {{"map_id", List{world.map->id().group, world.map->id().number}},
            {"tileset", world.map->tileset},
            {"player_cell", List{world.player.cell.x, world.player.cell.y}},
            {"player_facing", world.player.facing},
            {"time_of_day", map_time_of_day(world)},
            {"landmark", landmark_backup(world)},
            {"changed_blocks", cells(world.changes.blocks)},
            {"written_tiles", cells(world.changes.screen_tiles)},
            {"exp_all", battle.exp_all_in_bag},
            {"met_tobrix", owner >= 0 && world.state->is_event_flag_active(owner)}};
}

/// In the tower every wild creature is a ghost to whoever lacks the scope; with it one still is.
BattleOrder::Ghost ghost_of(const WorldStage& stage, const BattleWish& wish) {
    using namespace Gen1Layout;
    const int map = stage.world.map->number;
    // Both end floors belong to the tower. Trainers there are fought as usual.
    if (!FightHabits::of(stage.data).tower_has_ghosts || wish.kind != BattleWish::Kind::WILD ||
        map < MIRELK_TOWER_1F || map > MIRELK_TOWER_7F) {
        return BattleOrder::Ghost::NONE;
    }
    if (stage.world.state->item_quantity(ITEM_ORVEX_SCOPE) <= 0) {
        return BattleOrder::Ghost::HIDDEN;
    }
    return wish.species == RESTLESS_SOUL ? BattleOrder::Ghost::UNVEILED : BattleOrder::Ghost::NONE;
}

BattleOrder battle_order(const WorldStage& stage, std::unique_ptr<Battle> battle) {
    const FightOrder& order = stage.fight.order;
    const Gen2WorldState& state = *stage.world.state;
    // The battle is moved in first, so everything below has to reach it through made.battle.
    BattleOrder made{.battle = std::move(battle)};
    // Without a save the player's name and the eggs keep their defaults.
    if (stage.save()) {
        add_player(made, *stage.save(), stage.data);
    }
    made.player_is_girl = stage.world.player.female;
    made.trainer_name = order.trainer_name;
    made.trainer_index = order.wish.trainer_index;
    // What was caught and seen is copied before the battle opens, so the screen can tell how
    // things stood at its start.
    made.caught_before = state.has_caught_species(order.wish.species);
    for (const BattleMon& enemy : made.battle->party(Side::ENEMY).mons()) {
        if (state.has_seen_species(enemy.species)) {
            made.seen_before.insert(enemy.species);
        }
    }
    made.method = order.wish.method;
    made.map = order.wish.map;
    made.world_context = world_context(stage, *made.battle);
    made.ghost = ghost_of(stage, order.wish);
    made.tutorial = order.wish.tutorial;
    made.win_text = order.win_text;
    made.loss_text = order.loss_text;
    made.defeated_text = order.defeated_text;
    made.can_lose = order.can_lose;
    const ScreenHabits& habits = ScreenHabits::of(stage.data);
    if (habits.several_people_teach) {
        made.tutor = tutor_of(order.wish);
    }
    if (habits.defeat_is_told_here) {
        made.blackout_text = defeat_text(stage, made.battle->losses_last, "blacked_out");
        // In this one map a defeat doesn't black the player out.
        made.blacks_out = stage.world.map->number != Gen1Layout::HOLLICKS_LAB;
    }
    made.leads_gym = stage.world.first.gym_leader;
    made.has_index = state.is_engine_flag_active(engine_flag(ENGINE_VELLDEX, stage.world.quenloe));
    return made;
}

/// In a run with one catch for each area the first wild creature is that area's chance.
void claim_area(WorldStage& stage) {
    const BattleWish& wish = stage.fight.order.wish;
    int& open_area = stage.world.encounters.brennock_area_open;
    // Closed first, so that a battle which doesn't count leaves no area open from an earlier one.
    open_area = -1;
    // Lessons, hidden ghosts, roaming creatures and the contest don't use up an area's chance.
    const bool counts = wish.kind == BattleWish::Kind::WILD && !wish.tutorial && !wish.gen1_ghost &&
                        wish.battle_type != BattleType::ROAMING &&
                        wish.battle_type != BattleType::CONTEST;
    const int area = landmark_backup(stage.world);
    // The claim comes last because it acts on the save: the tests before it keep battles that
    // don't count, and other kinds of run, from using up an area.
    if (counts && stage.save() && is_brennock(stage) &&
        stage.save()->brennock.claim_area(area, wish.species)) {
        open_area = area;
        keep_party_with_script(stage, "area's only chance");
        // While a script is busy the same claim is also made in the written game, so that it holds
        // there too.
        if (script_busy(stage.world)) {
            change_written_game(stage, "area's only chance", [&](Gen2SaveData& written) {
                return written.brennock.claim_area(area, wish.species);
            });
        }
    }
}

/// Whom the player has phoned may begin a fight, over which the gear would lie.
void leave_gear(WorldStage& stage) {
    if (stage.overlays.is_open(OverlaySlot::VELLGEAR)) {
        stage.overlays.close(OverlaySlot::VELLGEAR);
        stage.faded_menu = FadedMenu::NONE; // the battle leads back to the map
        show_fade(stage);
    }
}

void open_battle(WorldStage& stage) {
    BattleWish& wish = stage.fight.order.wish;
    if (FightHabits::of(stage.data).reserves_have_own_battles && !wish.against_trainer() &&
        Gen1Layout::is_safari_battle_map(stage.world.map->number)) {
        // Set before the battle is prepared, since prepare_battle works from the wish. It replaces
        // whatever type a battle without a trainer had.
        wish.battle_type = BattleType::SAFARI;
    }
    // claim_area reads this flag later: a ghost that stays hidden costs no area.
    wish.gen1_ghost = ghost_of(stage, wish) == BattleOrder::Ghost::HIDDEN;
    companion_battle_opened(stage.world, wish.kind == BattleWish::Kind::TRAINER);
    // A single draw from the encounters' generator seeds the fight's own, so how much the fight
    // draws doesn't shift later encounters.
    stage.fight.random.reseed(stage.encounter_random.draw());

    PreparedBattle prepared = prepare_battle(
        host_of(*stage.api, stage.save(), stage.game.store, stage.fight.random), wish);
    if (!prepared) {
        // A battle that can't be prepared still goes through end_battle, with the reason copied
        // into an otherwise empty report. The cast picks out the Result part of the report,
        // leaving its other fields alone.
        FoughtBattle none;
        static_cast<Result&>(none.report) = prepared;
        end_battle(stage, std::move(none));
        return;
    }
    // wish refers to the stored order, so this updates what the music, claim_area and battle_order
    // read below.
    wish = prepared.wish;
    play_battle_music(stage);
    // A mod that takes the battle gets it before its contents are moved away. No area is claimed
    // here then, and no battle screen opens.
    if (stage.services.mods.of<WorldMods>().take_battle(prepared)) {
        return;
    }
    claim_area(stage);
    stage.overlays.open(
        OverlaySlot::BATTLE,
        std::make_unique<WorldBattle>(stage, battle_order(stage, std::move(prepared.battle))));
}

} // namespace

// Eggs are listed apart with their place in the whole party: egg, creature, egg gives places 0 and
// 2. The count therefore goes on for other members too.
void add_player(BattleOrder& order, const Gen2SaveData& save, const GameData& data) {
    order.player_name = save.player_name;
    int place = 0;
    for (const Gen2SaveMon& mon : save.party) {
        if (mon.is_egg) {
            order.eggs.push_back({place, display_name(mon, data)});
        }
        ++place;
    }
}

// The transition counts as well: during it no overlay is open yet, but the order is already in
// use.
bool battle_under_way(const WorldStage& stage) {
    return stage.fight.transition || stage.overlays.is_open(OverlaySlot::BATTLE) ||
           stage.overlays.is_open(OverlaySlot::TAKEOVER);
}

bool start_battle(WorldStage& stage, FightOrder order) {
    // Refused before anything is stored, so the order of the running battle stays whole.
    if (battle_under_way(stage)) {
        return false;
    }
    stage.fight.order = std::move(order);
    BattleWish& wish = stage.fight.order.wish;
    // Only a normal battle is changed, so a type chosen on purpose, such as a roaming creature's,
    // is kept.
    if (!wish.against_trainer() && wish.battle_type == BattleType::NORMAL &&
        bug_contest_active(stage.world)) {
        wish.battle_type = BattleType::CONTEST; // a mod's, too: no other balls are at hand
    }
    hide_place_sign(stage);
    clear_map_windows(stage);
    leave_gear(stage);
    play_battle_music(stage);
    const FightHabits& habits = FightHabits::of(stage.data);
    // Link battles, and lessons where the game's habits say so, skip the transition. Otherwise the
    // battle waits for advance_battle_transition.
    if (wish.kind == BattleWish::Kind::LINK || (wish.tutorial && habits.lessons_begin_at_once)) {
        open_battle(stage);
    } else {
        stage.fight.transition.emplace(habits.map_gives_way(stage));
        stage.redraw = true;
    }
    return true;
}

// True as soon as the way into the battle begins, even if a transition is still to run.
bool meet_wild(WorldStage& stage, const EncounterRequest& encounter) {
    return start_battle(stage, {.wish = wish_of(encounter)});
}

void start_script_battle(WorldStage& stage, const BattleSetup& setup) {
    const RuntimeRequest* request = pending_runtime_request(stage.world);
    FightOrder order{.wish = wish_of(setup)};
    // The opponent is the object whose script asked for the battle. A request without a source
    // leaves the order's default.
    if (request && request->source) {
        order.opponent = request->source->object_index;
    }
    order.trainer_name = setup.trainer_name;
    order.win_text = setup.win_line;
    order.loss_text = setup.loss_line;
    order.defeated_text = setup.defeated_line;
    order.can_lose = setup.can_lose;
    start_battle(stage, std::move(order));
}

void advance_battle_transition(WorldStage& stage) {
    if (!stage.fight.transition) {
        return;
    }
    stage.fight.transition->advance_frame();
    stage.redraw = true;
    if (stage.fight.transition->finished()) {
        // Removed before the battle opens: a transition left in place would keep battle_under_way
        // true and open the battle again in the next frame.
        stage.fight.transition.reset();
        open_battle(stage);
    }
}

} // namespace tavrel
