/*
 * Stands between the overworld and the walking companion. Once a pass the player's step is boiled
 * down to a CompanionView, which drives either a running movement script or the companion's own
 * decisions. Party and battle events go the other way, as kinds of happiness, moods and counted
 * steps, with slots compared to the companion's own. The last functions read the companion back as
 * covered cells and as a sprite to draw. World functions do nothing, or answer with an empty
 * result, while world.companion is null.
 */
#include "game/world/overworld/people/companion.h"

#include <algorithm>
#include <cmath>

#include "game/core/random.h"
#include "game/data/game_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/overworld/view.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

constexpr int FACING_STRIDE = 4; ///< how the first generation counts facings
constexpr int CARELESS_LEVEL_GAP = 30;
constexpr int THUNDER_MOVES[] = {85, 87};

} // namespace

CompanionView companion_view(const Overworld& world, bool font_loaded) {
    const PlayerStep& step = world.step;
    const MovementMode mode = world.player.mode;
    CompanionView view;
    view.cell = reached_cell(world);
    view.facing = player_drawn_facing(world) * FACING_STRIDE;
    // Times four leaves the two low bits of the facing clear for the walking frame: facing 2 and
    // frame 3 give 8 | 3 = 11.
    view.player_image = view.facing | player_walk_frame(world);
    view.riding = mode != MovementMode::WALK;
    view.biking = mode == MovementMode::BIKE;
    view.font_loaded = font_loaded;
    view.spinning = is_spinning(step.kind);
    if (step.in_progress()) {
        const int spent = step.total - step.remaining;
        const bool second_half = step.jumping && step.remaining * 2 <= step.total;
        // Goes back from the cell reached to the one being left. A hop spans two cells, so from
        // its middle on only half is taken off: with 16 passes in all, 9 remaining give the
        // starting cell and 8 the cell between.
        view.cell -=
            second_half ? Cell{step.direction.x / 2, step.direction.y / 2} : step.direction;
        view.ledge = step.jumping;
        // Before the first pass has gone by, walk_counter stays 0, which tells the companion that
        // nothing has moved yet.
        if (spent > 0) {
            // Multiplied before dividing, as spent / total alone would be 0 in whole numbers until
            // the step ends.
            const int pixels = spent * CELL_PIXELS / step.total;
            view.walk_counter = step.remaining;
            view.step_pixels = {step.direction.x * pixels, step.direction.y * pixels};
        }
    }
    return view;
}

bool advance_companion_pass(Overworld& world, Random* random, bool font_loaded) {
    if (!world.companion || !random) {
        return false;
    }
    const CompanionView view = companion_view(world, font_loaded);
    // A script has precedence: the companion decides nothing in such a pass, no random number is
    // handed over, and the pass always counts as a visible change.
    if (world.companion->movement_running()) {
        world.companion->advance_movement(view);
        return true;
    }
    return world.companion->advance(view, *random);
}

void please_companion(Overworld& world, int kind, int slot) {
    if (world.companion) {
        // Events of other members are passed on too, with the flag false; the companion sorts out
        // what they mean to it. Without a party its slot is -1, so only negative slots count as
        // its own.
        world.companion->modify_happiness(kind, slot < 0 || slot == companion_slot(world));
    }
}

void companion_learned(Gen1Companion& companion, int move) {
    if (std::ranges::find(THUNDER_MOVES, move) != std::end(THUNDER_MOVES)) {
        companion.set_mood("thunder");
    }
}

void tell_companion(Overworld& world, const CompanionBattleLog& log) {
    for (const int slot : log.grew) {
        please_companion(world, JOY_LEVEL_UP, slot);
    }
    for (const auto& faint : log.faints) {
        // A foe at level 50 against a member at 20 is a gap of 30 and counts as careless; at level
        // 49 it is an ordinary faint.
        const bool careless = faint.foe_level - faint.level >= CARELESS_LEVEL_GAP;
        please_companion(world, careless ? JOY_CARELESS_TRAINER : JOY_FAINTED, faint.slot);
    }
    for (const int slot : log.x_items) {
        please_companion(world, JOY_X_ITEM, slot);
    }
    for (const auto& [slot, move] : log.learned) {
        // companion_learned() takes no slot, so the moves of other members have to be dropped
        // here.
        if (world.companion && slot == companion_slot(world)) {
            companion_learned(*world.companion, move);
        }
    }
}

void companion_battle_opened(Overworld& world, bool trainer) {
    if (trainer && world.first.gym_leader) {
        please_companion(world, JOY_GYM_LEADER);
    }
}

void companion_battle_ended(Overworld& world, bool starter_alive) {
    if (world.companion && starter_alive) {
        world.companion->raise_mood_after_battle();
    }
}

void companion_step(Overworld& world, Random& random) {
    // The number is drawn only when the step counts, so games without a companion, and skipped
    // steps, leave the random sequence as it was.
    if (world.companion && !gen1_step_effects_skipped(world)) {
        world.companion->count_step((random.draw() & 1U) != 0);
    }
}

bool gen1_step_effects_skipped(const Overworld& world) {
    // False without a companion, so the effects of steps go on as usual in other games.
    return world.companion &&
           (world.first.companion_script_active || world.state->link_session.gen1_link_connected);
}

int companion_slot(const Overworld& world) {
    return world.party ? world.party->companion.slot : -1;
}

int sleeping_companion_slot(const Overworld& world) {
    return !world.companion || world.companion->following() ? -1 : companion_slot(world);
}

bool companion_out(const Overworld& world) {
    return world.companion && world.companion->following() && world.companion->visible();
}

std::vector<Cell> companion_cells(const Overworld& world) {
    std::vector<Cell> cells;
    if (!companion_out(world)) {
        return cells;
    }
    const Point pixel = world.companion->pixel();
    const auto cell_of = [](int x, int y) {
        // Rounds down, also left of and above the map's origin: pixel -1 belongs to cell -1, where
        // a whole-number division would give 0.
        return Cell{static_cast<int>(std::floor(static_cast<double>(x) / CELL_PIXELS)),
                    static_cast<int>(std::floor(static_cast<double>(y) / CELL_PIXELS))};
    };
    constexpr int LAST = CELL_PIXELS - 1;
    // Its own cell and those under two opposite corners of its picture. Standing squarely on its
    // cell it yields one entry; between two cells, both are taken, so nobody appears in its way.
    for (const Cell cell : {world.companion->cell(), cell_of(pixel.x, pixel.y),
                            cell_of(pixel.x + LAST, pixel.y + LAST)}) {
        if (std::find(cells.begin(), cells.end(), cell) == cells.end()) {
            cells.push_back(cell);
        }
    }
    return cells;
}

std::optional<CompanionSprite> companion_sprite(const Overworld& world) {
    const Gen1Companion* companion = world.companion.get();
    // Out of sight it is still returned while an emote shows, with `hidden` set.
    if (!companion || (!companion->visible() && companion->emote() < 0)) {
        return {};
    }
    const auto sprite =
        world.data.sprites().overworld_sprite(Gen2WorldSprite::SPRITE_ZUMBREL_FOLLOWER);
    if (!sprite) {
        return {};
    }
    const Point pixel = companion->pixel();
    // Held as a double so that the sum with pixel.y below divides into fractions of a cell.
    const double height = companion->height();
    return CompanionSprite{
        .sprite = *sprite,
        .hidden = !companion->visible(),
        .position = {static_cast<double>(pixel.x) / CELL_PIXELS, (pixel.y + height) / CELL_PIXELS},
        .facing = companion->facing(),
        .frame = companion->frame(),
        .grass = companion->in_grass() ? std::optional(companion->grass_cell()) : std::nullopt,
        .emote = companion->emote(),
        .height = height,
        .shadow = companion->shadow()};
}

} // namespace tavrel
