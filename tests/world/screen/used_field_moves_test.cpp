/*
 * Plays field moves and fishing on a map four cells wide and checks what is said, which overlay is
 * open and when the effect sets in. The player starts at (1, 0) facing right, so the water at (2,
 * 0) lies before him. use() sets a party of one and starts a move; game.read() then goes through
 * the text, and the tests look at the world before and after it, because a move takes effect after
 * its text and not with the call.
 */
#include "game/world/screen/player/used_field_moves.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/world/overworld/encounters/encounter_state.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/rules/encounters/fishing.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"
#include "tests/world/screen/played_world.h"

namespace tavrel {
namespace {

using namespace Gen2WorldFieldMove;
using testing::Contains;
using testing::HasSubstr;

constexpr MapId SHORE{1, 1};

class OnTheShore : public testing::Test {
protected:
    OnTheShore() : game(country.map(SHORE, {"..~~", "..H~", "....", "...."}), SHORE, {1, 0}) {
        game.world().player.facing = FACING_RIGHT;
    }

    void use(int move) {
        PartySummary party; // without a save it is forgotten with every text
        party.members = {{.species = 158, .name = "PIP", .moves = {MOVE_SURF, MOVE_HEADBUTT}}};
        set_party_summary(game.world(), party);
        use_field_move(game.stage(), move, 0);
    }

    // Has to be declared before game: members are initialised in this order, and game is built
    // from country.map().
    SmallWorld country;
    PlayedWorld game;
};

TEST_F(OnTheShore, AMoveWorksOnceItsTextHasBeenRead) {
    use(MOVE_SURF);
    EXPECT_THAT(game.read(), Contains(HasSubstr("BADGE")));
    EXPECT_EQ(game.world().player.mode, MovementMode::WALK);

    // The same move was refused above for want of this badge. Which flag stands for it depends on
    // the edition, so badge_flag() is given quenloe.
    game.world().state->set_engine_flag(badge_flag(BADGE_MURKEN, game.world().quenloe));
    use(MOVE_SURF);
    EXPECT_EQ(game.world().player.mode, MovementMode::WALK) << "the text stands";
    EXPECT_THAT(game.read(), Contains(HasSubstr("PIP used")));
    EXPECT_EQ(game.world().player.mode, MovementMode::SURF);
    game.frames(40);
    EXPECT_EQ(game.world().player.cell, (Cell{2, 0}));
}

TEST_F(OnTheShore, ARefusedMoveLeadsBackToTheParty) {
    auto save = std::make_shared<Gen2SaveData>();
    save->party = {{.species = 158, .level = 5, .hp = 9, .nickname = "PIP"},
                   {.species = 158, .level = 5, .hp = 9, .nickname = "POP"}};
    // Here the party comes from the save. No badge is set, so Surf is refused, and the reason
    // appears within the party overlay while the stage's own message stays hidden.
    PlayedWorld saved(country, SHORE, {1, 0}, save);
    const WorldOverlays& overlays = saved.stage().overlays;
    use_field_move(saved.stage(), MOVE_SURF, 1);
    EXPECT_TRUE(overlays.is_open(OverlaySlot::PARTY));
    EXPECT_FALSE(saved.stage().message.shown);
    saved.frames(200); // the reason is printed
    saved.press(Button::A);
    saved.press(Button::B);
    EXPECT_FALSE(overlays.is_open(OverlaySlot::PARTY));
    EXPECT_TRUE(overlays.is_open(OverlaySlot::START_MENU));
}

TEST_F(OnTheShore, ATreeShakesBeforeItTellsThatItIsEmpty) {
    // Still facing right, he now has the H at (2, 1) before him.
    game.world().player.cell = {1, 1};
    game.world().player.id = 7; // every trainer has trees of his own
    use(MOVE_HEADBUTT);
    EXPECT_THAT(game.read(), Contains(HasSubstr("HEADBUTT")));
    // What follows the text waits in the tail, so frames must pass before the result can be read.
    EXPECT_FALSE(game.stage().tail.empty());
    game.frames(80);
    EXPECT_THAT(game.read(), Contains(HasSubstr("Nothing")));
}

TEST_F(OnTheShore, WhoHangsOnTheLineWantsToFight) {
    Gen2WorldFishing& fishing = *game.world().encounters.fishing;
    // An empty request means that no fish has bitten: there is a text, but no battle after it.
    fishing.begin({});
    game.press(Button::A);
    EXPECT_THAT(game.read(), Contains(HasSubstr("nibble")));
    EXPECT_FALSE(battle_under_way(game.stage()));

    EncounterRequest fish;
    fish.species = 129;
    fish.level = 5;
    fishing.begin(fish);
    game.press(Button::A);
    EXPECT_THAT(game.read(), Contains(HasSubstr("bite")));
    EXPECT_TRUE(battle_under_way(game.stage()));
}

} // namespace
} // namespace tavrel
