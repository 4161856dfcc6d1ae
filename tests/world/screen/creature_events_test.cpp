/*
 * Plays an evolution, the move it teaches and a hatching over a small map, and checks what is left
 * in the save. Keeper builds the data and a save with one creature; the tests share that save with
 * the world, so changes made by the scenes can be read from it afterwards. Overlays are played by
 * pressing buttons until they close.
 */
#include "game/world/screen/scripts/creature_events.h"

#include <gtest/gtest.h>

#include "game/world/screen/world_stage.h"
#include "tests/world/screen/played_world.h"

namespace tavrel {
namespace {

constexpr MapId FIELD{1, 1};

/// Somebody in a field with one creature.
struct Keeper : SmallWorld {
    Keeper() {
        map(FIELD, {"....", "....", "....", "...."});
        cartridge()
            .species(1, {{"name", "PUP"}})
            .species(2, {{"name", "HOUND"}, {"learnset", List{Record{{"level", 16}, {"move", 7}}}}})
            .move(7, {{"name", "HOWL"}, {"pp", 20}});
        save->game_id = data().id();
        save->rom_sha1 = data().sha1();
        save->slot = 0;
        save->player_name = "ANNA";
        save->party = {{.species = 1, .level = 16, .hp = 5, .nickname = "PUP"}};
        save->party[0].exp = 4096;
    }
    // Made before the constructor's body runs, which already fills it in.
    std::shared_ptr<Gen2SaveData> save = std::make_shared<Gen2SaveData>();
};

/// Presses a button in every frame until nothing lies over the map; the frames.
int play(PlayedWorld& game, OverlaySlot slot, Button button) {
    int frame = 0;
    // A press counts as two frames. The limit of 5000 ends the loop if the overlay stays open.
    for (; game.stage().overlays.is_open(slot) && frame < 5000; frame += 2) {
        game.press(button);
    }
    return frame;
}

TEST(CreatureEvents, AnEvolutionIsKeptUnlessItWasStopped) {
    for (const bool stopped : {false, true}) {
        Keeper keeper;
        PlayedWorld game(keeper, FIELD, {1, 1}, keeper.save);
        bool went_on = false, told = false;
        show_evolutions(game.stage(),
                        {{.old_species = 1, .new_species = 2, .evolving_name = "PUP"}},
                        [&] { went_on = true; });
        EXPECT_FALSE(went_on);
        for (int frame = 0; frame < 3000 && !went_on; ++frame) {
            game.press(stopped && frame % 2 == 0 ? Button::B : Button::A);
            // The overlay has closed again by the end, so it has to be noticed while it is up.
            told |= game.stage().overlays.is_open(OverlaySlot::LEVEL_MOVES);
        }
        EXPECT_TRUE(went_on);
        EXPECT_EQ(told, !stopped);
        EXPECT_EQ(keeper.save->party[0].moves[0], stopped ? 0 : 7);
        EXPECT_EQ(keeper.save->party[0].species, stopped ? 1 : 2);
        EXPECT_FALSE(game.stage().overlays.map_covered());
    }
}

TEST(CreatureEvents, AMoveIsLearnedEvenIfTheSaveWouldBeRefused) {
    Keeper keeper;
    keeper.cartridge().move(8, {{"name", "BITE"}, {"pp", 20}});
    // The first move slot is taken, so HOWL has to go into the second. The 30 PP exceed the 20 of
    // move 8, and learning must not depend on the save being valid.
    keeper.save->party[0].moves[0] = 8;
    keeper.save->party[0].pp[0] = 30; // more than there can be
    PlayedWorld game(keeper, FIELD, {1, 1}, keeper.save);
    show_evolutions(game.stage(), {{.old_species = 1, .new_species = 2, .evolving_name = "PUP"}},
                    [] {});
    play(game, OverlaySlot::EVOLUTION, Button::A);
    EXPECT_EQ(keeper.save->party[0].moves[1], 7);
}

TEST(CreatureEvents, AHatchedCreatureGetsItsName) {
    Keeper keeper;
    PlayedWorld game(keeper, FIELD, {1, 1}, keeper.save);
    show_hatching(game.stage(), {{.party_index = 0, .species = 1, .nickname = "PUP"}});
    // B is pressed throughout, yet the scene has to last over 500 frames: hurrying must not cut it
    // short.
    EXPECT_GT(play(game, OverlaySlot::HATCH, Button::B), 500);
    EXPECT_EQ(keeper.save->party[0].nickname, "PUP");
    game.frames(60);
    EXPECT_FALSE(game.stage().transition.active());
}

} // namespace
} // namespace tavrel
