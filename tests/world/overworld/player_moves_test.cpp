/*
 * Checks what becomes of a press of a direction: a turn, a walk, a hop, a swim, a warp or a
 * refusal with its reason. The tests set the ground, the facing and the way of moving, press once
 * and read the MoveResult along with the player's cell and step. The cell changes as soon as a
 * move is accepted, while the step runs on, and a press in the meantime is refused, which is why
 * finish_step stands between presses. Forced moves, such as those of whirlpools and waiting
 * ledges, come from advance_forced_movement without a press.
 */
#include "game/world/overworld/player/player_moves.h"

#include <gtest/gtest.h>

#include "game/data/records/gen2_world_map.h"
#include "game/gen1/layout/script/memory.h"
#include "game/world/overworld/maps/map_reload.h"
#include "game/world/overworld/maps/warps.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_snapshot.h"
#include "test_game/test_maps.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

using Kind = MoveResult::Kind;
constexpr MapId GEN1_HERE{0, 40};

// One warp at the given cell, whose record names no more than the map group of its target.
Record with_warp_at(Cell cell) {
    return {{"events",
             Record{{"warps", List{Record{{"x", cell.x}, {"y", cell.y}, {"map_group", 1}}}}}}};
}

// Runs the passes until none is left to do. With no step under way it returns after the first
// call.
void finish_step(Overworld& world) {
    while (advance_player_step_pass(world)) {
    }
}

// A standing player spends 4 passes on a turn before he walks, but one who has just finished a
// step changes direction without it. Standing still has to be noted explicitly to bring the turn
// back.
TEST(PlayerMoves, TurnTheStandingPlayerFirst) {
    SmallWorld country;
    country.map(HERE, std::vector<std::string>(4, "....")).open(HERE, {2, 2});
    EXPECT_EQ(player_input_move(*country, LEFT).kind, Kind::TURN);
    EXPECT_EQ(country->player.cell, (Cell{2, 2}));
    EXPECT_EQ(country->step.remaining, 4);
    EXPECT_EQ(player_input_move(*country, LEFT).reason, "step_in_progress");
    finish_step(*country);
    EXPECT_EQ(player_input_move(*country, LEFT).kind, Kind::MOVE);
    EXPECT_EQ(country->player.cell, (Cell{1, 2}));
    finish_step(*country);
    EXPECT_EQ(player_input_move(*country, UP).kind, Kind::MOVE)
        << "on the way nobody stops to turn";
    finish_step(*country);
    note_standing_still(*country);
    EXPECT_EQ(player_input_move(*country, DOWN).kind, Kind::TURN);
    // The turn from the line before is still under way, so this also shows that the direction is
    // checked ahead of the step.
    EXPECT_EQ(player_input_move(*country, {1, 1}).reason, "invalid_direction");
}

// Each case starts on {0, 0}, already facing the way that is pressed, so that no turn comes before
// the move.
TEST(PlayerMoves, DoWhatTheGroundAsks) {
    struct Case {
        const char* what;
        std::vector<std::string> rows;
        Cell press;
        MovementMode mode;
        Kind kind;
        const char* reason; ///< "" for a move that is made
        Cell to;
        int passes;
    };
    constexpr auto WALK = MovementMode::WALK, SURF = MovementMode::SURF, BIKE = MovementMode::BIKE;
    // The passes are the length of the whole step: 8 for a walk, 4 on the bike, 16 for a hop over
    // two cells. A refused move starts no step and leaves 0. The ledge needs a cell to land on, so
    // with two rows the hop to {0, 2} is blocked. Out of the door the player goes down although
    // right is pressed and the cell below is a wall, and the whirlpool keeps him on his cell for
    // 16 passes.
    const Case cases[] = {
        {"a walk", {"..", ".."}, RIGHT, WALK, Kind::MOVE, "", {1, 0}, 8},
        {"a ride", {"..", ".."}, RIGHT, BIKE, Kind::MOVE, "", {1, 0}, 4},
        {"a wall", {".#", ".."}, RIGHT, WALK, Kind::MOVE, "blocked", {0, 0}, 0},
        {"the edge", {"..", ".."}, UP, WALK, Kind::MOVE, "map_edge", {0, 0}, 0},
        {"a walled side", {"].", ".."}, RIGHT, WALK, Kind::MOVE, "blocked", {0, 0}, 0},
        {"off the ice", {"i.", ".."}, RIGHT, BIKE, Kind::MOVE, "", {1, 0}, 4},
        {"a ledge", {"v.", "#.", "..", ".."}, DOWN, WALK, Kind::LEDGE_HOP, "", {0, 2}, 16},
        {"a ledge at the edge", {"v.", "#."}, DOWN, WALK, Kind::MOVE, "blocked", {0, 0}, 0},
        {"onto the water", {".~", ".."}, RIGHT, WALK, Kind::MOVE, "blocked", {0, 0}, 0},
        {"over the water", {"~~", ".."}, RIGHT, SURF, Kind::WATER_MOVE, "", {1, 0}, 8},
        {"ashore", {"~.", ".."}, RIGHT, SURF, Kind::EXIT_WATER, "", {1, 0}, 8},
        {"a surfer on land", {"..", ".."}, RIGHT, SURF, Kind::MOVE, "blocked", {0, 0}, 0},
        {"out of a door", {"D.", "#."}, RIGHT, WALK, Kind::FORCED_MOVE, "", {0, 1}, 8},
        {"a whirlpool", {"@.", ".."}, RIGHT, SURF, Kind::FORCED_TURN, "", {0, 0}, 16},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        SmallWorld country;
        country.map(HERE, c.rows).open(HERE, {0, 0});
        country->player.mode = c.mode;
        country->player.facing = facing_of(c.press);
        const MoveResult result = player_input_move(*country, c.press);
        EXPECT_EQ(result.kind, c.kind);
        EXPECT_EQ(result.reason, c.reason);
        EXPECT_EQ(result.ok, result.reason.empty());
        // Holds for the cases here; a carpet without a warp and a waiting ledge, both tested
        // below, refuse without a bump.
        EXPECT_EQ(result.bump, !result.ok);
        EXPECT_EQ(country->player.cell, c.to);
        EXPECT_EQ(country->step.total, c.passes);
        // The mode changes with the press itself, not at the end of the step.
        if (c.kind == Kind::EXIT_WATER) {
            EXPECT_EQ(country->player.mode, MovementMode::WALK);
        }
    }
}

// The whirlpool turns him for its passes and then throws him back to the left, against his facing.
// That cell is land, so he may not go on surfing there.
TEST(PlayerMoves, WhoIsCarriedAshoreStandsThereOnFoot) {
    SmallWorld country;
    country.map(HERE, {".@~~", "...."}).open(HERE, {1, 0});
    country->player.mode = MovementMode::SURF;
    country->player.facing = FACING_RIGHT;
    EXPECT_EQ(advance_forced_movement(*country).kind, Kind::FORCED_TURN);
    finish_step(*country);
    EXPECT_EQ(country->player.cell, (Cell{0, 0}));
    EXPECT_EQ(country->player.mode, MovementMode::WALK);
    EXPECT_TRUE(country->step.song_due) << "his song returns";
}

// Loading brings the map's own blocks back, and with them a whirlpool that he had crossed. He
// would be caught in it again, so the block beneath him is replaced by calm water.
TEST(PlayerMoves, AWhirlpoolThatComesBackIsCalmUnderThePlayer) {
    constexpr int WHIRLPOOL = 7, CALM = 54;
    SmallWorld country;
    // The four characters are the cells of one block, so the map below is two whirlpool blocks
    // side by side, and {1, 1} lies in the first.
    add_block(country.cartridge(), "@@@@", TestMap::USUAL_TILESET, WHIRLPOOL);
    add_block(country.cartridge(), "~~~~", TestMap::USUAL_TILESET, CALM);
    country.map(HERE, {"@@@@", "@@@@"}).open(HERE, {1, 1});
    country->player.mode = MovementMode::SURF;
    // Taken before the reload, so the opened snapshot has to calm the water on its own.
    const Gen2WorldSnapshot saved = country.api().snapshot();
    reload_current_map(*country);
    const auto again = Gen2WorldAPI::open_snapshot(country.data(), saved);
    for (Overworld* world : {&*country, &again->world()}) {
        EXPECT_TRUE(advance_forced_movement(*world).none());
        EXPECT_EQ(world->changes.blocks, (ChangedBlocks{{{0, 0}, CALM}})) << "that block alone";
    }
}

// On ice the direction of the slide replaces the one that is held, and the buttons are refused.
// The slide lasts until something stops it.
TEST(PlayerMoves, SlideOverIceWhateverIsHeld) {
    SmallWorld country;
    country.map(HERE, {".iii", "...#"}).open(HERE, {0, 0});
    country->player.facing = FACING_RIGHT;
    EXPECT_FALSE(standing_on_ice(*country));
    for (int cell = 1; cell <= 3; ++cell) {
        EXPECT_TRUE(player_input_move(*country, effective_input_direction(*country, RIGHT)).ok);
        finish_step(*country);
        EXPECT_EQ(effective_input_direction(*country, DOWN), RIGHT);
        EXPECT_TRUE(player_buttons_refused(*country));
    }
    // On {3, 0} the edge stops him. From then on the held direction counts again, even though he
    // still stands on ice.
    EXPECT_EQ(player_input_move(*country, RIGHT).reason, "map_edge");
    EXPECT_EQ(effective_input_direction(*country, DOWN), DOWN) << "the slide is over";
}

// A carpet warps when the player presses towards the edge while facing it; neither standing on it
// nor facing up will do.
TEST(PlayerMoves, LeaveByACarpetWithoutABump) {
    SmallWorld country;
    country.map(HERE, {"..", "._"}, with_warp_at({1, 1})).map({1, 2}, {"..", "._"});
    country.open(HERE, {1, 1});
    EXPECT_FALSE(warp_pending(*country, {1, 1})) << "standing there is not enough";
    country->player.facing = FACING_UP;
    EXPECT_FALSE(edge_warp_ready(*country, DOWN));
    EXPECT_EQ(player_input_move(*country, DOWN).kind, Kind::TURN);
    finish_step(*country);
    EXPECT_EQ(player_input_move(*country, DOWN).kind, Kind::EDGE_WARP);

    // The same ground without a warp: the press is refused, yet silently.
    country.open({1, 2}, {1, 1});
    const MoveResult refused = player_input_move(*country, DOWN);
    EXPECT_EQ(refused.reason, "map_edge");
    EXPECT_FALSE(refused.bump);
}

// Under "tarsel" a turn takes no passes, so the next press can follow at once, and the ledge is
// the cell ahead rather than the one stood on.
TEST(PlayerMoves, Gen1TurnsBeforeItWalksAndHopsAPassLater) {
    SmallWorld country("tarsel");
    country.map(GEN1_HERE, {"....", ".v..", "....", "...."}).open(GEN1_HERE, {1, 0});
    EXPECT_EQ(player_input_move(*country, RIGHT).kind, Kind::TURN);
    EXPECT_FALSE(country->step.in_progress());
    EXPECT_EQ(player_input_move(*country, LEFT).kind, Kind::MOVE) << "turned once already";
    finish_step(*country);
    EXPECT_EQ(player_input_move(*country, UP).reason, "map_edge");
    EXPECT_EQ(country->player.facing, FACING_UP) << "who walks on looks at what is in the way";
    EXPECT_EQ(player_input_move(*country, LEFT).reason, "map_edge");
    note_standing_still(*country);
    // He already faces left, so even after standing still there is nothing to turn and the press
    // goes straight to the edge.
    EXPECT_EQ(player_input_move(*country, LEFT).reason, "map_edge");

    country->player.cell = {1, 0};
    // The press merely notes the ledge and leaves him where he is. The hop from {1, 0} over {1, 1}
    // to {1, 2} comes with the next forced movement, and once made it is not repeated.
    const MoveResult waits = move_result(*country, DOWN);
    EXPECT_TRUE(waits.reason == "ledge" && waits.ledge && !waits.bump);
    EXPECT_EQ(country->player.cell, (Cell{1, 0}));
    const MoveResult hop = advance_forced_movement(*country);
    EXPECT_TRUE(hop.kind == Kind::LEDGE_HOP && hop.sound_played);
    EXPECT_EQ(country->player.cell, (Cell{1, 2}));
    EXPECT_TRUE(advance_forced_movement(*country).none());

    finish_step(*country);
    country->player.cell = {1, 0};
    // Unlike move_result, this does not leave the hop to a later call.
    EXPECT_EQ(move_action(*country, DOWN).kind, Kind::LEDGE_HOP) << "all at once";
}

// The boulder moves one cell and the player stays behind it, so he has to step up before he can
// push again.
TEST(Boulders, ArePushedWithStrength) {
    const Record objects{
        {"events", Record{{"objects", List{Record{{"x", 1}, {"y", 0}, {"movement", 25}}}}}}};
    for (const char* edition : {"quenloe", "tarsel"}) {
        SCOPED_TRACE(edition);
        const bool gen1 = edition == std::string_view("tarsel");
        const MapId map = gen1 ? GEN1_HERE : HERE;
        SmallWorld country(edition);
        country.map(map, {"...#", "...."}, objects).open(map, {0, 0});
        country->player.facing = FACING_RIGHT;
        // This really attempts the move: a call that returns true has already shifted the boulder.
        const auto push = [&] { return move_result(*country, RIGHT).boulder.has_value(); };
        EXPECT_FALSE(push()) << "nobody can without strength";

        country->state->set_engine_flag(gen1 ? Gen1Layout::status_flag_1(0)
                                             : int{ENGINE_STRENGTH_ACTIVE});
        if (gen1) {
            EXPECT_FALSE(push()) << "the first try only leans against it";
        }
        EXPECT_TRUE(push());
        EXPECT_EQ(country->objects[0].cell, (Cell{2, 0}));
        EXPECT_EQ(country->player.cell, (Cell{0, 0}));
        EXPECT_EQ(country->objects[0].step_remaining, 16);

        // The boulder's step is worked off first, so that the refusal below is due to the wall at
        // {3, 0} and not to its movement.
        while (country->objects[0].tick_step()) {
        }
        country->player.cell = {1, 0};
        // Asked twice because the first try under "tarsel" may be just the leaning; the second
        // runs since the first returned false.
        EXPECT_FALSE(push() || push()) << "a wall is behind it";
    }
}

} // namespace
} // namespace tavrel
