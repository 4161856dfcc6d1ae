/*
 * Stages battles and fishing: a function puts a StagedGame into the state it needs and then starts
 * the battle or casts the line through the game's own calls. The catching scenes share one chain:
 * meet_somebody() starts an encounter, read_until() passes frames and reads text until the menu
 * opens, and throw_ball() follows; two of them then wait for the overlay they are about. The table
 * at the end ties the functions to their names and wishes.
 */
#include "game/battle/rules/battle.h"
#include "game/battle/screen/battle_screen.h"
#include "game/battle/screen/screen_habits.h"
#include "game/data/cartridge_habits.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/rom/rom_registry.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/view.h"
#include "game/world/rules/field/collision.h"
#include "game/world/rules/pack/pack_actions.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/battles/wild_meetings.h"
#include "game/world/screen/map/fishing_line.h"
#include "game/world/screen/world_mods.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"
#include "staging/staged_game.h"
#include "staging/steps.h"
#include "staging/topics.h"

namespace tavrel::staging {
namespace {

constexpr int PATIENCE = 1200; ///< frames

void battle_request(StagedGame& game, const StagingWishes& with) {
    start_battle(game.stage(), {.wish = {.battle_type = with.number("battle_type"),
                                         .species = with.number("species"),
                                         .level = with.number("level")}});
}

/// The player walks into one of those that stand on the map.
void meet_visible_encounter(StagedGame& game, const StagingWishes& with) {
    Cell cell{with.number("x"), with.number("y")};
    // A negative x, as in the table, means that no cell was wished for. The mod is then told to
    // show its creatures, gets two frames for it and is asked for a cell. A coordinate missing
    // from its answer becomes -1, which the bounds check below turns down.
    if (cell.x < 0) {
        game.ask_mod("show_wild", {false, false});
        game.frames(2);
        const Value nearest = game.ask_mod("wild_cell");
        const List& place = as_list(nearest);
        cell = {as_small_int(value_at(place, 0), -1), as_small_int(value_at(place, 1), -1)};
    }
    const Cell before = game.world().player.cell;
    if (!game.stage().services.mods.of<WorldMods>().shows_wild_creatures() ||
        !cell_in_bounds(game.world(), cell)) {
        return;
    }
    // The meeting is given the stage and no cell, so the player has to stand there before the
    // call. If nothing comes of it, the player goes back.
    game.world().player.cell = cell;
    if (!meet_wild_on_step(game.stage())) {
        game.world().player.cell = before;
    }
}

/// Somebody shows how to catch a creature.
void catch_tutorial(StagedGame& game, const StagingWishes& with) {
    BattleSetup lesson{.kind = BattleSetup::Kind::WILD,
                       .mirelk = 19,
                       .level = 5,
                       .battle_type = BattleType::TUTORIAL,
                       .tutorial = true};
    if (ScreenHabits::of(game.data()).several_people_teach) {
        const int teacher = with.flag("zumbrel") ? Gen1Layout::BATTLE_TYPE_ZUMBREL
                                                 : Gen1Layout::BATTLE_TYPE_OLD_MAN;
        constexpr int OLD_MANS = 13, OSTRINS = 19, ZUMBREL = Gen2Layout::SPECIES_ZUMBREL;
        const bool third = game.data().id() == RomRegistry::OSTRIN;
        lesson.gen1_type = teacher;
        // Without the zumbrel wish the value is 19 for OSTRIN and 13 for the others. With it,
        // OSTRIN gets ZUMBREL and the others 0, which means that they have no such lesson, so no
        // battle starts.
        lesson.mirelk = !with.flag("zumbrel") ? (third ? OSTRINS : OLD_MANS) : third ? ZUMBREL : 0;
        if (lesson.mirelk == 0) {
            return;
        }
    }
    start_script_battle(game.stage(), lesson);
}

// Whoever lives where the player stands

bool meet_somebody(StagedGame& game, const char* otherwise) {
    const auto met =
        encounter_request(game.world(), game.stage().encounter_random, {.forced = true});
    if (!met) {
        game.note(otherwise);
    }
    // Having found somebody is not enough: the result is true if meet_wild() accepts the encounter
    // too.
    return met && meet_wild(game.stage(), *met);
}

// Null while the slot has no screen, which the conditions given to read_until() test for. The cast
// holds as long as the BATTLE slot hosts nothing but a Gen2BattleScreen.
const Gen2BattleScreen* battle(StagedGame& game) {
    return static_cast<const Gen2BattleScreen*>(game.stage().overlays.host(OverlaySlot::BATTLE));
}

/// Reads on until something happens; false if the battle ends before.
template <typename Happened>
bool read_until(StagedGame& game, const Happened& happened) {
    constexpr int READING = 8;
    // The condition is tested ahead of the battle's end, so an event that comes together with the
    // end still counts. After 1200 rounds the loop gives up and one last test decides.
    for (int frame = 0; frame < PATIENCE && !happened(); ++frame) {
        if (!battle_under_way(game.stage())) {
            return false;
        }
        // Rounds 0, 8, 16 and so on press A if the battle waits for it. The others let one frame
        // pass, which gives the screen time to move on between two presses.
        const bool reads = frame % READING == 0 && battle(game) && battle(game)->waits();
        reads ? game.journey.press(Button::A) : game.frames(1);
    }
    return happened();
}

/// Throws a ball that never misses.
bool throw_at_somebody(StagedGame& game) {
    constexpr int MASTER_BALL = 1;
    // The ball has to be in the pack before the battle begins, and the menu has to be open before
    // it can be thrown.
    game.own(MASTER_BALL);
    if (!meet_somebody(game, "No wild encounter for capture preview") ||
        !read_until(game, [&] { return battle(game) && battle(game)->menu_open(); })) {
        return false;
    }
    // read_until() has just returned true, which it does here only with a screen in place, so
    // battle() needs no test.
    const int type = battle(game)->battle().battle_type;
    if (type != BattleType::SAFARI && type != BattleType::CONTEST) { // they have balls of their own
        throw_ball(game.journey);
    }
    return true;
}

void capture(StagedGame& game, const StagingWishes&) {
    throw_at_somebody(game);
}

void catch_until(StagedGame& game, OverlaySlot opens, const char* told) {
    // The note is made once the overlay is really open. If the battle ends or the patience runs
    // out before that, it is left out.
    if (throw_at_somebody(game) &&
        read_until(game, [&] { return game.stage().overlays.is_open(opens); })) {
        game.note(told);
    }
}

void catch_nickname(StagedGame& game, const StagingWishes&) {
    catch_until(game, OverlaySlot::NICKNAME, "Nickname");
}

void catch_dex(StagedGame& game, const StagingWishes&) {
    // Given ahead of the throw, so that the flag is already in force when the catch is made.
    give_flag(game, ENGINE_VELLDEX);
    catch_until(game, OverlaySlot::VELLDEX, "New dex entry");
}

void wild_encounter(StagedGame& game, const StagingWishes&) {
    meet_somebody(game, "No normal encounter table for this map and terrain");
}

// Fishing

/// Where fish live, on the first shore of the map.
void go_to_shore(StagedGame& game) {
    Overworld& world = game.world();
    const Cell size = map_size_cells(world);
    // The search goes row by row from y 0, and in a row from x 0. The first land cell with water
    // next to it wins, and the player is turned to that water. On a map without such a cell the
    // player stays in place.
    for (int y = 0; y < size.y; ++y) {
        for (int x = 0; x < size.x; ++x) {
            const Cell here{x, y};
            if (collision_permission_at(world, here) != Gen2WorldCollision::LAND_TILE) {
                continue;
            }
            for (const Cell direction : {DOWN, UP, LEFT, RIGHT}) {
                if (collision_permission_at(world, here + direction) ==
                    Gen2WorldCollision::WATER_TILE) {
                    world.player.cell = here;
                    world.player.facing = facing_of(direction);
                    return;
                }
            }
        }
    }
}

bool cast(StagedGame& game) {
    Overworld& world = game.world();
    // A map without a fish group leaves the player in place, unless simple rods fish anywhere. The
    // line is cast in either case.
    if (CartridgeHabits::of(game.data()).simple_rods_fish_anywhere || world.map->fish_group > 0) {
        go_to_shore(game);
    }
    game.own(Gen2WorldPack::item_for_rod(game.data(), Gen2WorldPack::Rod::OLD));
    return cast_line(game.stage(), game.stage().chosen_rod, true);
}

void fishing(StagedGame& game, const StagingWishes&) {
    cast(game);
}

void fishing_battle(StagedGame& game, const StagingWishes&) {
    if (cast(game)) {
        // A message that is shown gets an A. It is looked at again after the press, so the wait
        // ends when the battle is under way or when no message is left, and a cast without a bite
        // does not hang.
        game.wait([&] {
            if (game.stage().message.shown) {
                game.journey.press(Button::A);
            }
            return battle_under_way(game.stage()) || !game.stage().message.shown;
        });
    }
}

// The second text of a row holds the wishes under the keys that its function asks for, such as
// species, level and battle_type for battle_request(). If a key changes in one place, the other
// has to follow.
constexpr Situation BATTLES[] = {
    {"battle_request", "species=16 level=5 battle_type=0", "a battle against a wild creature",
     battle_request, 360},
    {"meet_visible_encounter", "x=-1 y=-1", "the player walks into a creature on the map",
     meet_visible_encounter, 360},
    {"catch_tutorial", "zumbrel=0", "somebody shows how to catch a creature", catch_tutorial, 400},
    {"capture", "", "a ball that never misses is thrown", capture},
    {"catch_nickname", "", "whether the catch shall have a nickname", catch_nickname},
    {"catch_dex", "", "the index has a new entry", catch_dex},
    {"wild_encounter", "", "whoever lives where the player stands", wild_encounter, 360},
    {"fishing", "", "the line is out", fishing, 10},
    {"fishing_battle", "", "the fish that hung on it", fishing_battle, 360},
};

} // namespace

// The span views an array of static storage, so it stays valid for the whole run.
std::span<const Situation> battles() {
    return BATTLES;
}

} // namespace tavrel::staging
