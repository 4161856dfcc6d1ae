/*
 * Builds small games from a few rows and reads them back through the typed data for creatures,
 * moves, items and types. The edition named to the builder decides which generation's rules apply:
 * tarsel follows the first, belvan the second and falvik the third. Mods patch the content of a
 * game that is already built, and the next read has to show the change. Rows that do not exist
 * come back as empty ones with the number 0 or an empty name, not as errors.
 */
#include <gtest/gtest.h>

#include "game/core/files/digest.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/type_data.h"
#include "game/import/codecs/vell_palette.h"
#include "game/rom/edition_facts.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

using Numbers = std::vector<int>;

// Expected colours pass through the same conversion as the stored ones, so the tests show which
// number was picked and not how it is unpacked.
Color color(int packed) {
    return VellPalette::from_packed(packed);
}

// This is what the second generation shows when a creature has no complete pair of colours of its
// own.
const Palette PLAIN = {WHITE, WHITE, BLACK, BLACK};

TEST(SpeciesData, ReadsRowsOfACreature) {
    TestGameBuilder builder("tarsel");
    // The level 5.0 is a real on purpose and must read as 5. Two moves share level 9, which sets
    // apart the two questions asked below.
    builder.species(
        2,
        {{"index", 9},
         {"starting_moves", List{33}},
         {"learnset", List{Record{{"level", 5.0}, {"move", 45}}, Record{{"level", 9}, {"move", 10}},
                           Record{{"level", 9}, {"move", 11}}}},
         {"evolutions", List{Record{{"method", 1}, {"parameter", 16}, {"target", 3}}}},
         {"dex", Record{{"category", "SEED"}, {"height", 7}, {"pages", List{"a", "b"}}}},
         {"front_tiles", List{5, 5}},
         {"front_bytes", 200}});
    const TestGame game = builder.build();
    // Starting moves come first, then the learnset up to and including the level, both moves of
    // level 9 among them.
    EXPECT_EQ(game->creatures().moves_at_level(2, 9), (Numbers{33, 45, 10, 11}));
    EXPECT_EQ(game->creatures().moves_learned_at(2, 9), (Numbers{10}))
        << "the first generation teaches one";
    // The third number was not given in the row and reads as 0.
    EXPECT_EQ(game->creatures().species(2).evolutions, (std::vector{Evolution{1, 16, 0, 3}}));
    EXPECT_EQ(game->creatures().species(2).dex->pages, (std::vector<std::string>{"a", "b"}));
    EXPECT_FALSE(game->creatures().species(1).dex);
    EXPECT_EQ(game->creatures().gen1_dex_of_index(9), 2);
    EXPECT_EQ(game->creatures().gen1_dex_of_index(0), 0) << "rows without an index are no match";
    // The 5 * 5 = 25 tiles cost 10375, the 200 bytes 6000, and 2000 is fixed. Of 18375 the whole
    // thousands are 18, and with 9 added the result is 27.
    EXPECT_EQ(game->creatures().gen1_pic_load_frames(2), (25 * 415 + 200 * 30 + 2000) / 1000 + 9);
    // A number of 0 is how callers recognise a species that does not exist.
    EXPECT_EQ(game->creatures().species(0).number, 0);
    // Without picture data the answer is 0, so not even the fixed 9 frames are counted.
    EXPECT_EQ(builder.build()->creatures().gen1_pic_load_frames(1), 0);
}

TEST(SpeciesData, TakesWhatEachGenerationCallsByAnotherName) {
    // Held items, hatch cycles and effort arrive here under other keys than the fields they end up
    // in. The machines are bits, lowest first: 1 in byte 0 is machine 1, and 64 in byte 6 is bit
    // 6, so 6 * 8 + 6 + 1 = 55.
    const Record row{{"items", List{5, 6}},
                     {"egg_cycles", 40},
                     {"abilities", List{7, 8}},
                     {"ev_yield", Record{{"speed", 2}}},
                     {"no_flip", true},
                     {"pic_coordinates", Record{{"back", Record{{"width", 40}, {"y_offset", 9}}}}},
                     {"tmhm", List{1, 0, 0, 0, 0, 0, 64}}};
    const TestGame game =
        TestGameBuilder("falvik").section(RomCache::SPECIES, List{row, Record{}}).build();
    const Species& species = game->creatures().species(1);
    EXPECT_EQ(species.held_items, (std::array{5, 6}));
    EXPECT_EQ(species.hatch_cycles, 40);
    EXPECT_EQ(species.abilities[1], 8);
    EXPECT_EQ(species.effort[Stat::SPEED], 2);
    EXPECT_TRUE(species.no_flip);
    // The height was left out and reads as 0 without spoiling the width and the offset.
    EXPECT_EQ(species.back_place, (PicturePlace{{40, 0}, 9}));
    EXPECT_EQ(species.gender_ratio, Species::GENDERLESS) << "no ratio, no gender";
    EXPECT_EQ(species.egg_groups, (std::array{15, 15})) << "no groups, no eggs";
    EXPECT_TRUE(species.learns_machine(1));
    EXPECT_TRUE(species.learns_machine(55));
    EXPECT_FALSE(species.learns_machine(2));
    // Machines count from 1, so 0 must not reach for a bit in front of the first byte.
    EXPECT_FALSE(species.learns_machine(0));
    // An empty record holds a place in the list but is no species.
    EXPECT_EQ(game->creatures().species(2).number, 0);
}

TEST(SpeciesData, RowsFollowModsAndStayInPlace) {
    const TestGame game = TestGameBuilder().species(3, {{"catch_rate", 45}}).build();
    const CreatureData& creatures = game->creatures();
    // Callers may hold such a reference while mods change. The row is refreshed at the same
    // address, so the reference stays good but its contents do not stay the same.
    const Species& kept = creatures.species(3);
    ASSERT_TRUE(game.content().patch("species", "mod", 3, {{"catch_rate", 90}}));
    EXPECT_EQ(creatures.species(3).catch_rate, 90);
    EXPECT_EQ(&creatures.species(3), &kept);
    // The number lies far beyond the cartridge's rows. It exists only as long as its owner does,
    // and afterwards reads as an empty row.
    ASSERT_TRUE(game.content().define("species", "mod", 700, {{"name", "PUP"}}));
    EXPECT_EQ(creatures.species(700).name, "PUP");
    game.content().clear_owner("mod");
    EXPECT_EQ(creatures.species(3).catch_rate, 45);
    EXPECT_EQ(creatures.species(700).number, 0);
    EXPECT_EQ(creatures.species(-1).number, 0);
}

TEST(SpeciesData, LeavesOutWhatModsNameAndNobodyHas) {
    const TestGame game =
        TestGameBuilder().species(3, {{"name", "PUP"}}).move(33, {{"pp", 35}}).build();
    const auto taught = [](int move) { return Record{{"level", 5}, {"move", move}}; };
    const auto becomes = [](int target) { return Record{{"method", 1}, {"target", target}}; };
    // Move 0, move 333, species 300 and item 400 do not exist in this game, yet the patch is
    // accepted. They are left out when the row is read, and the negative stat is raised to 0.
    ASSERT_TRUE(game.content().patch("species", "mod", 3,
                                     {{"learnset", List{taught(0), taught(33), taught(333)}},
                                      {"evolutions", List{becomes(3), becomes(300)}},
                                      {"held_items", List{400, 0}},
                                      {"stats", {{"hp", -5}, {"speed", 2000000000}}}}));
    const Species& species = game->creatures().species(3);
    EXPECT_EQ(game->creatures().moves_learned_at(3, 5), Numbers{33});
    EXPECT_EQ(species.evolutions.size(), 1u);
    EXPECT_EQ(species.held_items[0], 0);
    EXPECT_EQ(species.stats[Stat::HP], 0);
    // Once the move exists, the same patch yields it as well. The check must therefore be made
    // again after each change of content and not once for good.
    ASSERT_TRUE(game.content().define("move", "mod", 333, {{"name", "PURR"}}));
    EXPECT_EQ(game->creatures().moves_learned_at(3, 5), (Numbers{33, 333}));
}

TEST(SpeciesData, KeepsOnlyWholeOrders) {
    // An order needs all 251 entries. One entry short, it is dropped whole and reads as empty
    // rather than being used in part.
    const List whole(251, Value(4)), cut(250, Value(4));
    const TestGame game = TestGameBuilder()
                              .section(RomCache::DEX_ORDERS, Record{{"new", cut}, {"alpha", whole}})
                              .build();
    EXPECT_TRUE(game->creatures().dex_order_new().empty());
    EXPECT_EQ(game->creatures().dex_order_alpha(), Numbers(251, 4));
}

TEST(SpeciesData, ColoursPicturesAsEachGenerationDoes) {
    const TestGame second =
        TestGameBuilder("belvan")
            .species(1, {{"palette", Record{{"normal", List{31, 992}}, {"shiny", List{5}}}}})
            .build();
    // Only the two middle colours are stored; white and black are put around them. The shiny list
    // has a single colour, and half a pair is not used.
    EXPECT_EQ(second->creatures().palette(1), (Palette{WHITE, color(31), color(992), BLACK}));
    EXPECT_EQ(second->creatures().palette(1, true), PLAIN) << "a mod may leave a colour out";
    EXPECT_EQ(second->creatures().palette(2), PLAIN);

    // These 32 colours are two forms of 16 each, so form 1 begins at colour 16. Form 2 would begin
    // behind the end and gives an empty palette, as does a negative form.
    List forms;
    for (int i = 0; i < 32; ++i) {
        forms.push_back(i);
    }
    const TestGame third =
        TestGameBuilder("falvik").species(1, {{"palette", Record{{"normal", forms}}}}).build();
    EXPECT_EQ(third->creatures().palette(1, false, 1).front(), color(16));
    EXPECT_EQ(third->creatures().palette(1, false, 1).size(), 16u);
    EXPECT_TRUE(third->creatures().palette(1, false, 2).empty());
    EXPECT_TRUE(third->creatures().palette(1, false, -1).empty());
}

TEST(SpeciesData, BorrowsShinyColoursFromTheSecondGeneration) {
    const Record row{{"name", "PUP"}, {"palette", Record{{"colors", List{1, 2, 3, 4}}}}};
    // No second-generation game is there to borrow from, so the shiny pair is derived from the
    // creature's own colours. The outer two colours stay as they are.
    const TestGame alone = TestGameBuilder("tarsel").species(1, row).build();
    const Palette own = alone->creatures().palette(1);
    const Palette turned = VellPalette::derived_shiny_pair(own);
    EXPECT_EQ(alone->creatures().palette(1, true), (Palette{own[0], turned[0], turned[1], own[3]}));

    const TemporaryFolder folder;
    const Folders folders = folder.folders();
    EditionFacts facts;
    // The same sum has to stand in the facts and in the cache's directory, because the directory
    // is found by edition and sum.
    const std::string sha1 = sha1_of(bytes_of("corrith"));
    facts.add("corrith", {{"sha1", sha1}});
    RomCache second(RomCache::directory_for(folders, "corrith", sha1));
    ASSERT_TRUE(second.prepare());
    // Both species of the lending game are shiny in the same colours but bear different names,
    // while both rows of the borrowing game are called PUP.
    const Record shiny{{"shiny", List{31, 992}}};
    ASSERT_TRUE(
        second.write_json(RomCache::SPECIES, List{Record{{"name", "PUP"}, {"palette", shiny}},
                                                  Record{{"name", "MOTE"}, {"palette", shiny}}}));
    // The manifest is written after the species and declares the cache complete and of the current
    // format.
    ASSERT_TRUE(second.write_json(
        RomCache::MANIFEST,
        Record{{"format_version", RomCache::FORMAT_VERSION}, {"complete", true}}));
    GameLibrary library(folders, facts);
    const auto first =
        library.open_cache(TestGameBuilder("tarsel").species(1, row).species(2, row).cache());
    // Number and name agree for species 1, so the two middle colours are borrowed and the outer
    // ones remain its own.
    EXPECT_EQ(first->creatures().palette(1, true),
              (Palette{own[0], color(31), color(992), own[3]}));
    // Species 2 is MOTE over there, so it falls back to the derived pair, the same as in the game
    // that stands alone.
    EXPECT_EQ(first->creatures().palette(2, true), alone->creatures().palette(1, true))
        << "the other has somebody else with that number";
}

TEST(ItemData, ReckonsPpAndMachines) {
    // The round brackets around the happiness changes matter: they make a list of one row, where
    // braces would make a list of the number 1 and that row.
    const TestGame game = TestGameBuilder()
                              .move(1, {{"pp", 40}})
                              .move(2, {{"pp", 5}})
                              .move(3, {{"pp", 3}})
                              .section(RomCache::TMHM_MOVES, List{9, 1, 9})
                              .section(RomCache::HAPPINESS_CHANGES, List(1, List{5, 3, -2}))
                              .build();
    // Each step adds a fifth of the base, but at most 7: 40 + 3 * 7 = 61, not 64. A fifth of 5 is
    // 1, giving 8, and a fifth of 3 is cut to 0. Steps count from 0 to 3, so 5 acts like 3 and -1
    // like 0.
    EXPECT_EQ(game->moves().move_max_pp(1, 3), 61);
    EXPECT_EQ(game->moves().move_max_pp(1, 5), 61);
    EXPECT_EQ(game->moves().move_max_pp(2, 3), 8);
    EXPECT_EQ(game->moves().move_max_pp(3, 3), 3);
    EXPECT_EQ(game->moves().move_max_pp(2, -1), 5);
    // Machines are numbered from 1, and a number past the end gives 0. Move 9 is in machines 1 and
    // 3, and the search by move finds the first.
    EXPECT_EQ(game->moves().tmhm_move(3), 9);
    EXPECT_EQ(game->moves().tmhm_move(4), 0);
    EXPECT_EQ(game->moves().tmhm_number_for_move(9), 1);
    EXPECT_EQ(game->moves().tmhm_number_for_move(0), 0);
    // The rows of changes count from 1 as well, so 0 is no row.
    EXPECT_EQ(game->creatures().happiness_changes(1), (Numbers{5, 3, -2}));
    EXPECT_TRUE(game->creatures().happiness_changes(0).empty());
}

TEST(ItemData, TurnsTheEventBallIntoAKeyItem) {
    const TestGame game =
        TestGameBuilder().item(115, {{"name", "BALL"}, {"price", 150}, {"status_mask", 1}}).build();
    ASSERT_TRUE(game.content().patch("item", "mod", 115, {{"price", 9}}));
    EXPECT_EQ(game->items().item(115).price, 9);
    // The event goes over the mod's patch too: the price of 9 gives way to 0. Fields it does not
    // touch, such as the status mask, remain.
    game->items().set_bc_ball_event(true);
    const SharedRecord ball = game->items().item_record(115);
    EXPECT_EQ(game->items().item(115).name, "BC BALL");
    EXPECT_EQ(text_of(*ball, "name"), "BC BALL");
    // The fallback of -1 tells a price that is stored as 0 from one that is missing.
    EXPECT_EQ(int_of(*ball, "price", -1), 0);
    EXPECT_EQ(int_of(*ball, "pocket"), 2);
    EXPECT_EQ(int_of(*ball, "status_mask"), 1);
}

// The pair 1 and 9 stands in the chart twice, first with 5 and later with 20. The pair 2 and 7
// carries the mark for foresight, 2 and 6 does not. Each test gets its own fixture object and so
// its own game, which keeps a patch from reaching the next test.
class Matchups : public testing::Test {
protected:
    // Type 1 meets type 9 before type 8 in the chart.
    const TestGame game = TestGameBuilder()
                              .matchup(1, 9, 5)
                              .matchup(1, 8, 5)
                              .matchup(2, 7, 0, true)
                              .matchup(1, 9, 20)
                              .matchup(2, 6, 0)
                              .build();
};

TEST_F(Matchups, FollowTheChartsOrder) {
    // The chart's order counts, not that of the slots, and the second 8 is dropped. Type 3 has no
    // entry: the matched types leave it out, while the ordered ones put it at the end.
    const int slots[] = {8, 9, 8, 3};
    EXPECT_EQ(game->types().matched_defending_types(1, slots), (TypeNumbers{9, 8}))
        << "first place kept";
    EXPECT_EQ(game->types().ordered_defending_types(1, slots), (TypeNumbers{9, 8, 3}));
    EXPECT_EQ(game->types().type_matchup(1, 9), 20) << "the later value wins";
    // The first match is type 9, whose place is early but whose value is the later 20. The last
    // match is type 8 with 5.
    EXPECT_EQ(game->types().first_matchup(1, slots), 20);
    EXPECT_EQ(game->types().last_matched_multiplier(1, slots), 5);
    const int unmatched[] = {3};
    // Nothing found is -1 here, but the last matched multiplier falls back to the neutral 10, so
    // the two cannot be tested alike.
    EXPECT_EQ(game->types().first_matchup(1, unmatched), -1);
    EXPECT_EQ(game->types().last_matched_multiplier(1, unmatched), 10);
}

TEST_F(Matchups, MultiplyAndCut) {
    ASSERT_TRUE(game.content().patch("matchup", "mod", Gen2ContentOverlay::matchup_number(1, 9),
                                     {{"multiplier", 5}}));
    const int halved_twice[] = {8, 9};
    // Multipliers are tenths and are cut after each step: 10 * 5 / 10 = 5, then 5 * 5 / 10 = 2.
    EXPECT_EQ(game->types().type_effectiveness(1, halved_twice), 2);
    EXPECT_EQ(game->types().first_matchup(1, halved_twice), 20) << "trainers go by the chart alone";
    const int same_twice[] = {8, 8};
    // A type named twice counts once, otherwise this would be 2 as well.
    EXPECT_EQ(game->types().type_effectiveness(1, same_twice), 5);
    EXPECT_EQ(game->types().type_effectiveness(1, {}), 10);
}

TEST_F(Matchups, YieldToForesightWhereTheChartSaysSo) {
    EXPECT_EQ(game->types().type_matchup(2, 7), 0);
    // Foresight lifts a marked entry to the neutral 10 and leaves the unmarked pair below at 0.
    EXPECT_EQ(game->types().type_matchup(2, 7, true), 10);
    EXPECT_EQ(game->types().type_matchup(2, 6, true), 0);
    // A patch can bring the mark along, so this pair gives 5 without foresight and 10 with it.
    ASSERT_TRUE(game.content().patch("matchup", "mod", Gen2ContentOverlay::matchup_number(2, 6),
                                     {{"multiplier", 5}, {"negated_by_foresight", true}}));
    ASSERT_TRUE(game.content().patch("matchup", "mod", Gen2ContentOverlay::matchup_number(4, 4),
                                     {{"multiplier", 20}}));
    EXPECT_EQ(game->types().type_matchup(2, 6), 5);
    EXPECT_EQ(game->types().type_matchup(2, 6, true), 10);
    const int type[] = {4};
    EXPECT_EQ(game->types().type_matchup(4, 4), 20) << "also for a pair that the chart leaves out";
    // Matching goes through the chart's entries alone, so a pair known only from a patch has a
    // multiplier but no place in the order.
    EXPECT_TRUE(game->types().matched_defending_types(4, type).empty());
    game.content().reset();
    EXPECT_EQ(game->types().type_matchup(4, 4), 10);
}

TEST(TypeData, FindsTypesByTheirNumber) {
    // The rows stand side by side but are numbered 0 and 20, so finding them by position would go
    // wrong. The count is the highest number plus one, 21, and the gaps read as types without a
    // name.
    const TestGame game = TestGameBuilder("tarsel")
                              .section(RomCache::TYPES, List{Record{{"number", 0}, {"name", "A"}},
                                                             Record{{"number", 20}, {"name", "B"}}})
                              .build();
    EXPECT_EQ(game->types().type(0).name, "A");
    EXPECT_EQ(game->types().type(20).name, "B");
    EXPECT_EQ(game->types().type(1).name, "");
    EXPECT_EQ(game->types().type_count(), 21) << "who goes through them finds the last one, too";
    // Without a word from a mod the number decides: below 20 is physical, even for 19, which has
    // no row here. Type 256 becomes physical only once a mod defines it so.
    EXPECT_TRUE(game->types().type_is_physical(19));
    EXPECT_FALSE(game->types().type_is_physical(20));
    EXPECT_FALSE(game->types().type_is_physical(256));
    ASSERT_TRUE(game.content().define("type", "mod", 256, {{"name", "C"}, {"physical", true}}));
    EXPECT_TRUE(game->types().type_is_physical(256));
    EXPECT_EQ(game->types().type(256).name, "C");
    EXPECT_EQ(game->types().mod_type_numbers(), (Numbers{256}));
}

} // namespace
} // namespace tavrel
