/*
 * Stages a field move in two steps, offering it in the party and then using it. offer_move sets up
 * the surroundings, writes the move into the first member and opens the party at it. use_move
 * builds on that with one more press of A, or with that press alone when a message is already on
 * the screen. The rows of the table reach both through lambdas or through templates.
 */
#include "game/world/rules/field/field_moves.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/field_rules.h"
#include "game/world/overworld/field/field_habits.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/rules/field/collision.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"
#include "staging/staged_game.h"
#include "staging/steps.h"
#include "staging/topics.h"

namespace tavrel::staging {

using namespace Gen2WorldFieldMove;

// A negative result of badge_for_move sets no flag at all, so a move without a badge leaves the
// state as it was. That test belongs to the second branch; the first generation reads its badge
// from a layout table.
void give_badge_for(StagedGame& game, int move) {
    const Overworld& world = game.world();
    if (game.first_generation()) {
        game.state().set_engine_flag(gen1_badge_flag(
            Gen1Layout::value_for(Gen1Layout::FIELD_MOVE_BADGES, move, Gen1Layout::CRAGGENBADGE)));
    } else if (const int badge = badge_for_move(move); badge >= 0) {
        game.state().set_engine_flag(badge_flag(badge, world.quenloe));
    }
}

namespace {

/// Towards the first water that the player could step onto; to the right if there is none.
void face_water(StagedGame& game) {
    Overworld& world = game.world();
    const Cell here = world.player.cell;
    // The facing is written before each test, so RIGHT has to stay last: it is what remains when
    // no direction returns early.
    for (const Cell direction : {DOWN, UP, LEFT, RIGHT}) {
        world.player.facing = facing_of(direction);
        if (collision_permission_at(world, here + direction) == Gen2WorldCollision::WATER_TILE &&
            !step_blocked_from(world, here, direction)) {
            return;
        }
    }
}

// Mode, sprite and facing change, but the player stays on the same cell. The sprite depends on the
// first member's species, so a party must exist, which offer_move has checked before it comes
// here.
void stand_before_waterfall(StagedGame& game) {
    Player& player = game.world().player;
    player.mode = MovementMode::SURF;
    player.sprite = game.world().field.surf_sprite_with(game.member(0).species);
    player.facing = FACING_UP;
}

/// The party, with what its first member can do on the map.
void offer_move(StagedGame& game, int move) {
    if (!game.has_party("Field move preview needs a party")) {
        return;
    }
    if (move == MOVE_SURF) {
        face_water(game);
    } else if (move == MOVE_WATERFALL) {
        stand_before_waterfall(game);
    }
    Gen2SaveMon& user = game.member(0);
    // The move overwrites the first slot, with the PP of its own record, and the party is
    // refreshed afterwards so that the menu opens on the new data.
    user.moves[0] = move;
    user.pp[0] = game.data().moves().move(move).pp;
    refresh_party(game.stage());
    give_badge_for(game, move);
    return_to_party(game.stage(), 0);
    game.press(Button::A);
}

void use_move(StagedGame& game, int move) {
    // A shown message is taken to mean that the move is already under way, so staging the same row
    // again just presses A and teaches nothing anew.
    if (!game.stage().message.shown) {
        offer_move(game, move);
        if (!is_field_move(move, &game.data())) {
            return; // the party offers something else in its place
        }
    }
    game.press(Button::A);
}

template <int MOVE>
void offer(StagedGame& game, const StagingWishes&) {
    offer_move(game, MOVE);
}
template <int MOVE>
void use(StagedGame& game, const StagingWishes&) {
    use_move(game, MOVE);
}

constexpr Situation FIELD_MOVES[] = {
    {"field_move_row", "move=15", "the party offers a move that helps on the map",
     [](StagedGame& game, const StagingWishes& with) { offer_move(game, with.number("move")); }},
    {"field_move_row_use", "move=15", "the same move is used",
     [](StagedGame& game, const StagingWishes& with) { use_move(game, with.number("move")); }, 60,
     true},
    {"field_move", "", "the party offers CUT", offer<MOVE_CUT>},
    {"field_move_use", "", "CUT is used", use<MOVE_CUT>, 60, true},
    {"surf", "", "the party offers SURF at the water", offer<MOVE_SURF>},
    {"surf_use", "", "SURF is used", use<MOVE_SURF>, 60, true},
    {"whirlpool", "", "the party offers WHIRLPOOL", offer<MOVE_WHIRLPOOL>},
    {"whirlpool_use", "", "WHIRLPOOL is used", use<MOVE_WHIRLPOOL>, 60, true},
    {"strength", "", "the party offers STRENGTH", offer<MOVE_STRENGTH>},
    {"strength_use", "", "STRENGTH is used", use<MOVE_STRENGTH>, 60, true},
    {"waterfall", "", "the party offers WATERFALL on the water", offer<MOVE_WATERFALL>},
    {"waterfall_use", "", "WATERFALL is used", use<MOVE_WATERFALL>, 60, true},
    {"flash", "", "the party offers FLASH", offer<MOVE_FLASH>},
    {"flash_use", "", "FLASH is used", use<MOVE_FLASH>, 60, true},
};

} // namespace

std::span<const Situation> field_moves() {
    return FIELD_MOVES;
}

} // namespace tavrel::staging
