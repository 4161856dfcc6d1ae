/*
 * Turns a game, saved or new, into a world stage that can be played. build_world() opens the world
 * first, from the snapshot in the save or else at the given start, and a refusal can come only
 * from there. The world then moves into a WorldStage, which is given its party, its random
 * numbers, its list of mods and its clock. enter_world() is a second step for the caller: it shows
 * the map and runs the entry scripts on a stage that is already complete.
 */
#include "game/world/screen/world_building.h"

#include <algorithm>
#include <utility>

#include "game/core/clock.h"
#include "game/core/mod_hooks.h"
#include "game/data/game_data.h"
#include "game/data/graphics/battle_anim_data.h"
#include "game/rom/rom_registry.h"
#include "game/save/new_game.h"
#include "game/save/save_data.h"
#include "game/world/gen1/companion/gen1_zumbrel.h"
#include "game/world/gen1/gen1_map_scripts.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/overworld/events/clock_and_schedule.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/overworld/people/script_objects.h"
#include "game/world/rules/creatures/creature_habits.h"
#include "game/world/rules/decorations.h"
#include "game/world/rules/pack/pack_habits.h"
#include "game/world/screen/map/map_fades.h"
#include "game/world/screen/map/map_view.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/script/script_result.h"
#include "game/world/state/world_spawn.h"

namespace tavrel {
namespace {

// Returns null when the world could not be opened; build_world() turns that into a message. A game
// without a save gets no run rules.
std::unique_ptr<Gen2WorldAPI> open_world(const Services& services, const PlayedGame& game,
                                         const WorldStart& start) {
    WorldParts parts{.rules = game.save ? game.save->run_rules : nullptr, .mods = &services.mods};
    if (game.data->generation() == RomRegistry::GEN1) {
        parts.gen1_scripts = std::make_unique<Gen1MapScripts>();
    }
    if (game.data->id() == RomRegistry::OSTRIN) {
        parts.companion = std::make_unique<Gen1Zumbrel>();
    }
    // A save that has no world yet goes on to the fresh start below, but still with its own run
    // rules.
    if (game.save && game.save->world) {
        auto api = Gen2WorldAPI::open_snapshot(*game.data, *game.save->world, std::move(parts));
        if (api) {
            Gen2WorldState& state = *api->world().state;
            // The gifts are kept in the save beside the snapshot, so they are put into the state
            // once it is open. The flags of the decorations follow from that list and are set
            // again from it.
            state.mystery_gift = game.save->mystery_gift;
            state.mystery_gift.restore();
            for (const int decoration : state.mystery_gift.decorations_received) {
                Gen2WorldDecoration::set_owned_by_flag(*game.data, state, decoration);
            }
        }
        return api;
    }
    auto state = std::make_shared<Gen2WorldState>();
    Gen2WorldSpawn::apply_initial_decorations(*state);
    if (!game.save) {
        // Whoever only tries the world out can fish and catch.
        const int rod = Gen2WorldPack::PackHabits::of(*game.data).rods.front();
        const int ball = CreatureHabits::of(*game.data).balls.front();
        state->change([rod, ball](WorldValues& values) {
            // Both items are set before either result is looked at. Were the two calls joined
            // directly by ||, a true from the first would skip the second.
            const bool fishes = values.items.set(rod, 1);
            return values.items.set(ball, 1) || fishes;
        });
    }
    auto api =
        Gen2WorldAPI::open(*game.data, start.map, start.cell, std::move(state), std::move(parts));
    if (api) {
        // Only a fresh world turns the way the start says; a snapshot has been returned before
        // this.
        api->world().player.facing = start.facing;
    }
    return api;
}

/// The run's own seed, else that of its world, else a new one. The save keeps it.
std::int64_t seed_of(WorldStage& stage, const WorldStart& start) {
    Gen2SaveData* save = stage.save();
    std::int64_t seed = save ? save->run_seed : 0;
    // Zero stands for no seed, and the first that is not zero wins. With 0 in the save, 7 in the
    // world and 9 in the start, the first round takes 7 and the second leaves it.
    for (const std::int64_t other : {std::int64_t{stage.world.random.seed}, start.seed}) {
        seed = seed != 0 ? seed : other;
    }
    // A draw may itself be 0, which would read as no seed the next time, so it is repeated.
    while (seed == 0) {
        seed = stage.services.random.draw();
    }
    if (save) {
        save->run_seed = seed;
    }
    return seed;
}

/// A run remembers the mods with which it began.
void note_mods(WorldStage& stage) {
    Gen2SaveData* save = stage.save();
    if (!save || !save->run_mods.empty()) {
        return;
    }
    save->run_mods = mods_in_use(stage.services.mods);
}

/// One save always goes on alike, and the next one otherwise: how far the game has come counts with
/// the run's seed. What the radio says is no part of that.
void give_chance(WorldStage& stage, std::int64_t seed) {
    constexpr std::uint64_t SPREAD = 0x9E3779B97F4A7C15; // neighbours begin far from each other
    // Unsigned sums wrap round where signed ones would be undefined. Seed 5 at frame 0 starts the
    // three streams at 5, 6 and 7; at frame 1 each begins SPREAD further on.
    const std::uint64_t begin = static_cast<std::uint64_t>(seed) +
                                static_cast<std::uint64_t>(stage.world.frame_number) * SPREAD;
    stage.encounter_random.reseed(begin);
    stage.object_random.reseed(begin + 1);
    stage.breed_random.reseed(begin + 2);
    // Drawn anew at each start, so the radio does not repeat itself with the save.
    stage.radio_random.reseed(stage.services.random.draw());
    // Encounters and scripts share one stream, so a draw by either changes what the other gets
    // next. The pointers lead into the stage, which therefore has to stay at one address.
    stage.world.random = {.seed = static_cast<int>(seed),
                          .schedule = &stage.encounter_random,
                          .script = &stage.encounter_random,
                          .radio = &stage.radio_random};
}

/// A saved game has slept, and its clock catches up.
void set_clock(WorldStage& stage, const WorldStart& start) {
    WorldTime time = stage.world.time;
    if (const Gen2SaveData* save = stage.save(); save && save->world) {
        const auto reading = Gen2WorldClock::catch_up(*save->world, stage.clock_read);
        time = reading.time;
        // If the saved time is caught up to the minute with 25 seconds over, the last reading is
        // moved back by 25, and the next difference contains them.
        stage.clock_read -= reading.second; // the first frame adds what is left over
    }
    // Comes after the catching up, so a given clock wins over the saved time as well.
    if (start.clock) {
        time = *start.clock;
        time.cur_day = -1; // counts on to that weekday
        stage.clock.pinned = true;
    }
    // The stage's clock is set from the world's time, and the objects' hour from the stage's
    // clock, so these calls must keep their order.
    set_world_clock(stage.world, time);
    stage.clock.set(stage.world.time);
    stage.world.minute_began = stage.clock_read;
    set_object_time(stage.world, stage.clock.time().hour, stage.clock.time_of_day());
}

/// Who wanders about is where the map has him, not where he was when the game was saved. Whoever
/// would stand where the player does stays away until the map is entered again.
void make_room_for_player(Overworld& world) {
    for (const Gen2WorldObject& object : world.objects) {
        if (object.active && object.occupies(world.player.cell)) {
            delete_object(world, object.index);
        }
    }
}

} // namespace

// The opened world must not be null. `data` and `world` refer to what `game` and `api` hold, so
// those two have to be declared before them in the class: members are initialised in that order,
// not in the order of this list.
WorldStage::WorldStage(const Services& with, PlayedGame played,
                       std::unique_ptr<Gen2WorldAPI> opened)
    : services(with),
      game(std::move(played)),
      data(*game.data),
      api(std::move(opened)),
      world(api->world()),
      clock_read(services.clock.unix_seconds()),
      effects(Wave(data.animations().battle_anim_sine())),
      text_box(services, data),
      transition(data.id()),
      overlays(services.deferred) {
    world.wait.sound = &services.sound;
    world.log = &services.log;
    trace_map(world, *world.map, world.player.cell);
    text_box.visible = false;
}

void WorldStage::note(std::string text) {
    // The twenty-first note pushes out the oldest.
    constexpr std::size_t KEPT = 20;
    notes.push_back(std::move(text));
    if (notes.size() > KEPT) {
        notes.pop_front();
    }
}

BuiltWorld build_world(const Services& services, PlayedGame game, const WorldStart& start) {
    auto api = open_world(services, game, start);
    if (!api) {
        return {game.save && game.save->world
                    ? Result::refusal("The saved map or player position is not valid for this "
                                      "cartridge.")
                    : Result::refusal("The map on which the game begins is missing.")};
    }
    // Must be read before the next line moves the game into the stage.
    const bool goes_on = game.save && game.save->world;
    BuiltWorld built{{}, std::make_unique<WorldStage>(services, std::move(game), std::move(api))};
    WorldStage& stage = *built.stage;
    refresh_party(stage);
    // The seed is looked up before give_chance() overwrites the one that the world brought along.
    give_chance(stage, seed_of(stage, start));
    note_mods(stage);
    if (goes_on) {
        // Draws from the encounter stream, so it has to follow the reseeding in give_chance().
        jump_roaming(stage.world, &stage.encounter_random);
    }
    set_clock(stage, start);
    // The listeners hold a reference to the stage. It lies on the heap, so returning `built` moves
    // only the pointer and the reference stays good.
    stage.transition.changed.listen([&stage] { show_fade(stage); });
    stage.text_box.prompt_answered.listen([&stage](int effect) { play_effect(stage, effect); });
    return built;
}

void enter_world(WorldStage& stage) {
    show_current_map(stage);
    play_map_music(stage);
    show_script_results(stage, dispatch_map_entry(stage.world));
    // Comes last, so that it judges the objects as the entry scripts have left them.
    make_room_for_player(stage.world);
}

} // namespace tavrel
