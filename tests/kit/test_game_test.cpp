/*
 * Builds small games with TestGameBuilder, reads them back through the game's own data classes and
 * compares what comes out with what went in. The helpers write into the builder, and build then
 * gives the game that is asked, so whatever a test wants to find there must be added before that
 * call. The addresses that add_scripts returns link the two sides: the game is asked for texts,
 * menus and scripts at those places.
 */
#include "test_game/test_game.h"

#include <gmock/gmock.h>

#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/world/encounter_data.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/map_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen2/script/world_script.h"
#include "game/import/text/gen2_text_stream.h"
#include "test_game/test_encounters.h"
#include "test_game/test_maps.h"
#include "test_game/test_scripts.h"
#include "test_game/test_sounds.h"

namespace tavrel {
namespace {

TEST(TestGame, DrawsMapsInEveryGeneration) {
    for (const char* edition : {"belvan", "quenloe", "tarsel"}) {
        SCOPED_TRACE(edition);
        const bool gen1 = std::string_view(edition) == "tarsel";
        TestGameBuilder cartridge(edition);
        const int tileset = gen1 ? 0 : 1;
        // A block is two cells wide and two high, and its pattern is given row after row. The
        // right half of the town below, "~~" over "~~", is thus the pattern "~~~~", which is why
        // block (1, 0) is expected to be 7.
        EXPECT_EQ(add_block(cartridge, "~~~~", TestMap::USUAL_TILESET, 7), 7);
        TestMap town({1, 1}, {"..~~", ".w~~"}), route({1, 2}, {"####....", "####...."});
        town.events.objects = {{.cell = {2, 0}, .sprite = 4, .script = 0x4000}};
        town.events.warps = {{.cell = {1, 1}, .destination = 2, .map = {1, 2}}};
        // One call makes both connections, for the route is later found to have its own way back.
        // It comes before both maps are added, so that what is written already holds them.
        town.join(UP, route, -4);
        add_map(cartridge, town);
        add_map(cartridge, route);

        const TestGame game = cartridge.build();
        const Gen2WorldMap* map = game->maps().world_map(1, 1);
        ASSERT_NE(map, nullptr);
        EXPECT_EQ(map->block_at(1, 0), 7);
        const Gen2WorldTileset* ground = game->tilesets().world_tileset(tileset);
        ASSERT_NE(ground, nullptr);
        // Cell (1, 1) is the w in the town's second row, the same cell as the warp. The next line
        // reaches its value by another way, through block (0, 0) and the tileset, and both ways
        // must agree in each generation.
        EXPECT_EQ(map->collision_at(1, 1), gen1 ? 82 : 0x18);
        EXPECT_EQ(ground->collision_index(map->block_at(0, 0), 1, 1), map->collision_at(1, 1));
        EXPECT_EQ(ground->collision_index(map->border_block, 0, 0), gen1 ? 1 : 7);
        EXPECT_EQ(map->events.objects.at(0).sprite, 4);
        EXPECT_EQ(map->events.objects.at(0).event_flag, 0);
        EXPECT_EQ(map->events.bank, SCRIPT_BANK);
        EXPECT_EQ(map->events.warps.at(0).map, route.id());

        // One cell up from (0, 0) lies the fifth cell of the route's last row, and the way back.
        const MapConnection& up = map->connections.at(0);
        EXPECT_EQ(up.direction, UP);
        // The shift of -4 puts the route's left edge four cells left of the town's, so x 0 in the
        // town is x 4 on the route, and y 1 is the last of the route's two rows. Going down undoes
        // it: 4 - 4 = 0.
        EXPECT_EQ((Cell{0 + up.x_offset, up.y_offset}), (Cell{4, 1}));
        const MapConnection& down = game->maps().world_map(1, 2)->connections.at(0);
        EXPECT_EQ((Cell{4 + down.x_offset, down.y_offset}), (Cell{0, 0}));
    }
}

TEST(TestGame, FillsABankWithScripts) {
    for (const char* edition : {"belvan", "quenloe"}) {
        SCOPED_TRACE(edition);
        TestGameBuilder cartridge(edition);
        // The result maps names to addresses in SCRIPT_BANK. Some names are made from a block's
        // name and a part of it: the words of tale are found at "tale.text" and what follows the
        // fight with finn at "finn.after", though the source spells neither.
        const auto at = add_scripts(cartridge, R"(
            events
                beaten

            script clerk
                say
                    What shall it be?
                choose drinks
                end

            menu drinks
                WATER
                JUICE

            text tale elsewhere
                Long ago...

            trainer finn 23 1 beaten
                before
                    Have at you!
                beaten
                    Ouch!
        )");
        add_standard_script(cartridge, 3, at.at("clerk"));
        // The trainer is read back from the builder, before the game exists. Group 23 stands in
        // finn's own line, while 100 is the number given to beaten, the first name under events.
        const TrainerEvent finn = trainer_event(cartridge, at.at("finn"));
        EXPECT_EQ(finn.group, 23);
        EXPECT_EQ(finn.event_flag, 100);
        EXPECT_EQ(finn.after_script, at.at("finn.after"));

        const TestGame game = cartridge.build();
        EXPECT_EQ(game->maps().world_text_string(SCRIPT_BANK, at.at("tale.text")).text,
                  "Long ago...");
        EXPECT_EQ(game->maps().world_text_string(SCRIPT_BANK, finn.seen_text.address).text,
                  "Have at you!");
        const auto drinks = game->facilities().script_menu(SCRIPT_BANK, at.at("drinks"));
        ASSERT_TRUE(drinks);
        EXPECT_THAT(drinks->options, testing::ElementsAre("WATER", "JUICE"));
        // The clerk can be reached by number 3 as well as by address. Equal addresses and equal
        // sizes show that both ways read the same script.
        const auto standard = game->maps().world_standard_script(3);
        ASSERT_TRUE(standard);
        EXPECT_EQ(standard->address, at.at("clerk"));
        EXPECT_EQ(standard->data.size(),
                  game->maps().world_script(SCRIPT_BANK, at.at("clerk")).size());
    }
}

TEST(TestGame, ChangesOurCountry) {
    TestGameBuilder cartridge = TestGameBuilder::on_country("quenloe");
    cartridge.species(25, {{"growth_rate", 5}}).script(5, 0x4000, {1, 2, 3});
    add_map(cartridge, TestMap({24, 4}, {"..", ".."}));
    add_grass(cartridge, {24, 4}, {{3, 16}, {4, 19}});
    // The second game is the country without these changes. It is the yardstick for what must stay
    // as it was, such as the species' name and the number of maps.
    const TestGame game = cartridge.build(), country(TestGameBuilder::on_country().cache());

    const Species &species = game->creatures().species(25),
                  &before = country->creatures().species(25);
    EXPECT_EQ(species.growth_rate, 5);
    EXPECT_EQ(species.name, before.name);
    EXPECT_EQ(game->creatures().species_count(), 251);
    // Adding a map leaves the count alone, because {24, 4} takes the place of a map that the
    // country already has. The width of one block comes from the two cells of the new rows.
    EXPECT_EQ(game->maps().map_count(), country->maps().map_count());
    EXPECT_EQ(game->maps().world_map(24, 4)->width_blocks, 1);
    EXPECT_EQ(game->maps().world_script(5, 0x4000).size(), 3u);
    EXPECT_GT(game->maps().world_script_keys().size(), 100u);
    EXPECT_FALSE(game->texts().special_text("bank_of_mom", "store_money").empty());
    const WildTable& grass = game->encounters().wild_table(WildMethod::GRASS, {24, 4});
    // Two entries were given for the grass, yet index 6 is filled and holds the second of them:
    // the list is spread over more slots than it has entries.
    EXPECT_EQ(grass.slots_at(2).at(6), (WildMon{4, 19}));
}

TEST(TestGame, PlaysSilentSoundsAndRefusesFieldsThatNobodyReads) {
    TestGameBuilder cartridge("tarsel");
    add_sounds(cartridge);
    const TestGame game = cartridge.build();
    EXPECT_TRUE(game->sounds().music(1) && game->sounds().effect(1) && game->sounds().cry(25));
    // An unknown field name throws instead of being dropped. Otherwise a slip of the pen in a test
    // would change nothing and go unnoticed.
    EXPECT_THROW(cartridge.move(1, {{"powr", 40}}), std::invalid_argument);
}

} // namespace
} // namespace tavrel
