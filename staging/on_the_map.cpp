/*
 * Shows what can happen on the map itself: effect animations, creatures drawn by mods, events,
 * texts, fades and a change of view. The functions act on the stage or the world directly, or ask
 * a mod to, and several let just enough frames pass to stop at a telling moment. Events go through
 * run_events_at, which hides how the two kinds of game find their scripts; script_event tries cell
 * after cell with it, and text_scroll falls back on script_event.
 */
#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/events/event_habits.h"
#include "game/world/overworld/events/event_selection.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/screen/map/map_fades.h"
#include "game/world/screen/map/map_windows.h"
#include "game/world/screen/map/walking.h"
#include "game/world/screen/mod_view.h"
#include "game/world/screen/player/field_use_habits.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_mods.h"
#include "game/world/script/deeds/presentations.h"
#include "game/world/script/script_result.h"
#include "staging/staged_game.h"
#include "staging/topics.h"

namespace tavrel::staging {
namespace {

constexpr int ZUMBREL = Gen2Layout::SPECIES_ZUMBREL, EMBRISK = 155;

// Effects

void cut(StagedGame& game) {
    Gen2WorldEffects& effects = game.stage().effects;
    const Player& player = game.world().player;
    // Scripted cuts are given no cell; the others are placed at the cell the player faces. In both
    // branches the two calls set the flag once each way, so the two variants play at the same
    // time.
    if (FieldUseHabits::of(game.data()).cut_is_scripted) {
        effects.start_gen1_cut(FACING_DOWN, false);
        effects.start_gen1_cut(FACING_UP, true);
    } else {
        const Cell faced = facing_cell(game.world());
        effects.start_cut(faced, false, player.facing, player.cell);
        effects.start_cut(faced, true, player.facing, player.cell);
        effects.start_jump_shadow(EffectSprite::PLAYER, player.facing, STEP_PASSES_HOP);
    }
    game.note("Debug cut animation preview");
}

void fly(StagedGame& game) {
    constexpr int FRAMES = 80;
    game.stage().sprites_hidden = true;
    game.stage().effects.start_fly(game.data().sprites().mon_menu_icon(EMBRISK), false);
    game.frames(FRAMES);
    game.note("Debug fly animation preview");
}

void heal_machine(StagedGame& game) {
    constexpr int IN_THE_LAB = 1, BALLS = 6;
    game.stage().effects.start_heal_machine(game.stage().data, IN_THE_LAB, BALLS);
    // Stops one frame short of the time for six balls: at 30 frames a ball, 179 would pass. The
    // machine is thus caught just before that time is up.
    game.frames(BALLS * HEAL_MACHINE_BALL_FRAMES - 1);
    game.note("Debug heal machine preview");
}

void all_others(StagedGame& game) {
    constexpr int SURPRISE = 0;
    Overworld& world = game.world();
    Gen2WorldEffects& effects = game.stage().effects;
    const Cell here = world.player.cell;
    effects.start_headbutt_tree(here + RIGHT);
    effects.start_boulder_dust(EffectSprite::PLAYER, FACING_DOWN, STEP_PASSES_BOULDER_PUSH);
    effects.start_grass_rustle(EffectSprite::PLAYER, STEP_PASSES_WALK - 1);
    world.player_object->set_emote(SURPRISE, true);

    // Squared distance is enough for comparing: an object 2 right and 1 down gives 5 and comes
    // before one 3 to the right with 9. Inactive objects get the largest int and so sort behind
    // the active ones.
    const auto away = [here](const Gen2WorldObject& object) {
        const Cell way = object.cell - here;
        return object.active ? way.x * way.x + way.y * way.y : std::numeric_limits<int>::max();
    };
    const auto nearest = std::ranges::min_element(world.objects, {}, away);
    if (nearest == world.objects.end() || !nearest->active) {
        game.note("No visible object for the emote");
        return;
    }
    nearest->set_emote(SURPRISE, true);
    game.note("Debug effect sprite preview");
}

void effect_sprites(StagedGame& game, const StagingWishes& with) {
    // A word that matches none of the three, such as the usual "effects", leads to all_others. The
    // conditional picks a function, which is then called once, and the redraw follows even if it
    // returned early.
    const std::string kind = with.word("kind");
    (kind == "cut"            ? cut
     : kind == "fly"          ? fly
     : kind == "heal_machine" ? heal_machine
                              : all_others)(game);
    game.stage().redraw = true;
}

void let_ship_leave(StagedGame& game, const StagingWishes&) {
    Overworld& world = game.world();
    // A hidden event is made up on the spot, at the player's cell and with a script of one step,
    // so the map needs no such event there. It runs through gen1_scripts, which is why the row is
    // meant for the first generation.
    const HiddenEvent departure{.cell = world.player.cell,
                                .row = {{"script", List{Record{{"op", "ss_caledra_leaves"}}}}}};
    show_script_results(game.stage(), world.gen1_scripts->run_hidden_event(world, departure));
}

// Whom mods put there

template <bool GLOWS, bool WALKS>
void visible_encounter(StagedGame& game, const StagingWishes&) {
    constexpr int SEEN = 2, STEP = 16;
    game.ask_mod("show_wild", {GLOWS, WALKS});
    // A walk gets 2 + 16 = 18 frames, so that a step can be seen, while standing creatures get 2.
    game.frames(WALKS ? SEEN + STEP : SEEN);
    game.note("Debug visible encounter preview");
}

void show_pet(StagedGame& game, double hop) {
    const int species = game.first_generation() ? ZUMBREL : EMBRISK;
    game.world().player.facing = FACING_UP;
    game.ask_mod("show_pet", {species, game.data().sprites().mon_menu_icon(species), hop});
    game.frames(2);
}

void pet_actor(StagedGame& game, const StagingWishes&) {
    constexpr double STANDS = -1;
    show_pet(game, STANDS);
    game.stage().services.mods.of<WorldMods>().interact(); // a press of A may belong to the map, as
                                                           // at the water
    game.frames(2);
    game.note("Debug pet actor preview");
}

void pet_actor_arc(StagedGame& game, const StagingWishes&) {
    constexpr double NEAR_THE_TOP = 0.4;
    show_pet(game, NEAR_THE_TOP);
    game.note("Debug actor arc preview");
}

// Scripts

ScriptResults run_events_at(StagedGame& game, Cell cell) {
    Overworld& world = game.world();
    if (EventHabits::of(game.data()).maps_run_themselves) { // they hear whom the player faces
        // The player is set below the cell and turned to it, as interact goes by what is faced. If
        // nothing comes of it the old player is put back, so that a failed try does not move
        // anybody; on success the player stays at the new place.
        const Player before = world.player;
        world.player.cell = cell + DOWN;
        world.player.facing = FACING_UP;
        ScriptResults results = interact(world);
        if (results.empty()) {
            world.player = before;
        }
        return results;
    }
    for (const EventPlace event : active_events_at(world, cell)) {
        if (auto request = request_for_event(world, event)) {
            enqueue_script(world, std::move(*request));
        }
    }
    return run_event_queue(world);
}

/// The first of the map's events that does something now.
void script_event(StagedGame& game, const StagingWishes&) {
    std::vector<Cell> cells;
    const MapEvents& events = game.world().map->events;
    const auto add = [&cells](const auto& rows) {
        for (const auto& row : rows) {
            cells.push_back(row.cell);
        }
    };
    // This order decides which event counts as the first: coord_events, then bg_events, then
    // objects. Their rows are reduced to cells so that one loop can serve the three lists.
    add(events.coord_events);
    add(events.bg_events);
    add(events.objects);
    for (const Cell cell : cells) {
        if (const ScriptResults results = run_events_at(game, cell); !results.empty()) {
            show_script_results(game.stage(), results);
            return;
        }
    }
    game.note("No active script at this map's event records");
}

/// Somebody's text, in the middle of its way up.
void text_scroll(StagedGame& game, const StagingWishes& with) {
    constexpr int PRESSES = 8, PATIENCE = 600;
    WorldStage& stage = game.stage();
    // A step up may bring the player next to somebody, and A then talks to them. The step has to
    // be over before the button is pressed.
    move_player(stage, UP);
    game.wait([&] { return !game.world().step.in_progress(); });
    game.press(Button::A);
    if (!script_busy(game.world())) {
        script_event(game, with); // nobody was there
    }
    const auto scrolls = [&] { return stage.text_box.is_scrolling(); };
    // Each round waits until the text scrolls or has been written out, for at most 600 frames, and
    // presses A unless it scrolls. The loop leaves the box in the middle of scrolling, or gives up
    // after 8 presses.
    for (int press = 0; press < PRESSES && !scrolls(); ++press) {
        game.wait(
            [&] { return scrolls() || (stage.text_box.visible && !stage.text_box.is_revealing()); },
            PATIENCE);
        if (!scrolls()) {
            game.journey.press(Button::A);
        }
    }
}

void script_fade(StagedGame& game, const StagingWishes& with) {
    // The qualified name reaches the lookup in tavrel; unqualified it would name this function
    // itself. A special without a fade gives null, and nothing starts.
    if (const FadeRoutine* fade = tavrel::script_fade(with.number("special"))) {
        start_script_fade(game.stage(), {fade->orders.begin(), fade->orders.end()},
                          fade->white_fill, fade->step_frames);
    }
}

/// The program's view gives way to the next one.
void view_cover(StagedGame& game, const StagingWishes&) {
    constexpr int FRAMES = 10;
    game.ask_mod("offer_view");
    game.journey.screen().frame({ScreenHost::WIDTH, ScreenHost::HEIGHT}); // else nobody looks
    cycle_view(game.stage());
    game.frames(FRAMES);
}

constexpr Situation ON_THE_MAP[] = {
    {"effect_sprites", "kind=effects", "short effects: cut, fly, heal_machine, or all others",
     effect_sprites, 0},
    {"ss_caledra_leaves", "", "the ship leaves its harbour (first generation)", let_ship_leave,
     500},
    {"visible_encounter", "", "wild creatures that stand on the map",
     visible_encounter<false, false>, 0},
    {"visible_encounter_glow", "", "the same, and they glow", visible_encounter<true, false>, 0},
    {"visible_encounter_walk", "", "the same, and they walk", visible_encounter<false, true>, 0},
    {"pet_actor", "", "a pet in front of the player, who strokes it", pet_actor, 0},
    {"pet_actor_arc", "", "the same pet hops", pet_actor_arc, 0},
    {"vellpic", "species=1", "a creature in a box over the map",
     [](StagedGame& game, const StagingWishes& with) {
         show_creature(game.stage(), with.number("species"));
     },
     0},
    {"text_scroll", "", "a text on its way up", text_scroll, 0},
    {"script_event", "", "the first of the map's events that does something", script_event},
    {"script_fade", "special=48", "one of the fades that scripts call", script_fade, 3},
    {"view_cover", "", "the picture closes for another view of the map", view_cover, 0},
};

} // namespace

std::span<const Situation> on_the_map() {
    return ON_THE_MAP;
}

} // namespace tavrel::staging
