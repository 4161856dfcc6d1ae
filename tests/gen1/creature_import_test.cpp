/*
 * Imports only the creature topics of the kit's cartridges into a cache in memory and reads the
 * result back through the game's own accessors. The expected values show both what stands in the
 * dump and what rules add for an edition. The last test goes round the import: it builds a dump of
 * two banks by hand and gives it straight to the reader of evolutions and lessons.
 */
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/gen1/importer/creatures/creature_reader.h"
#include "tests/gen1/kit_dump.h"

namespace tavrel::Gen1Import {
namespace {

// Runs the eight steps with just the first of the manifest's sections behind them and returns the
// game that the cache then holds. The array is static, so it outlives the plan. A failed import is
// reported by imported() but does not stop the test.
TestGame imported_creatures(const char* id) {
    static constexpr ImportStep STEPS[] = {
        {"species", import_species},   {"moves", import_moves},   {"types", import_types},
        {"matchups", import_matchups}, {"items", import_items},   {"machines", import_tmhm_moves},
        {"trainers", import_trainers}, {"pictures", import_pics},
    };
    return KitDump::of(id).imported({{}, STEPS, manifest_sections().first(1)});
}

TEST(Gen1CreatureImport, ReadsWhoLivesInTheCountry) {
    for (const char* id : {"tarsel", "ostrin"}) {
        SCOPED_TRACE(id);
        const TestGame game = imported_creatures(id);
        const Species& first = game->creatures().species(1);
        EXPECT_EQ(first.name, "HEDGELING");
        // The index is the cartridge's own numbering and differs from the species number 1 used
        // for the lookup.
        EXPECT_EQ(first.index, 153);
        ASSERT_EQ(first.evolutions.size(), 1u);
        EXPECT_EQ(first.evolutions[0].target, 2);
        EXPECT_GT(first.front_bytes, 50);
        // The entry is optional, so the test has to stop here if there is none, before it is
        // dereferenced.
        ASSERT_TRUE(first.dex);
        EXPECT_EQ(first.dex->height, 204);
        EXPECT_EQ(first.dex->pages.size(), 2u);
        EXPECT_EQ(game->creatures().species(151).name, "ALMANACK") << "its stats may lie apart";
        EXPECT_EQ(game->moves().move(33).name, "BUMP");
        EXPECT_EQ(game->types().type_matchup(21, 20), 20);
        EXPECT_TRUE(game->pictures().species_pic(1));
        EXPECT_TRUE(game->pictures().player_backpic("player"));
    }
}

TEST(Gen1CreatureImport, ItemsAreCompletedByRules) {
    const TestGame game = imported_creatures("tarsel");
    struct Case {
        int item;
        const char* name;
        int price, permissions, field_menu, battle_menu;
    };
    // The machines stand behind the other items: HM01 is 196 and TM01 is 201, which makes TM50 201
    // + 49 = 250. A number without a name, such as 98, still has a row with values.
    const Case cases[] = {
        {1, "CROWN BALL", 0, 64, 0, 6},
        {6, "BICYCLE", 0, 192, 6, 0},
        {20, "HEDGE TEA", 300, 64, 5, 5},
        {29, "BALL OF YARN", 550, 64, 6, 0},
        {30, "SMOKED FISH", 350, 64, 4, 0},
        {97, "B4F", 0, 64, 4, 0},
        {98, "", 0, 64, 4, 0},
        {196, "HM01", 0, 192, 5, 0},
        {201, "TM01", 3000, 64, 5, 0},
        {250, "TM50", 3000, 64, 5, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.item);
        const Item& item = game->items().item(c.item);
        EXPECT_EQ(item.name, c.name);
        EXPECT_EQ(item.price, c.price);
        EXPECT_EQ(item.permissions, c.permissions);
        EXPECT_EQ(item.field_menu, c.field_menu);
        EXPECT_EQ(item.battle_menu, c.battle_menu);
    }
    // The count equals the number of the last machine, TM50.
    EXPECT_EQ(game->items().item_count(), 250);
}

TEST(Gen1CreatureImport, PartiesKnowTheirSpecialMoves) {
    const TestGame first = imported_creatures("tarsel");
    const TrainerClass& pupil = first->trainers().trainer_class(1);
    EXPECT_EQ(pupil.attributes.base_reward, 15);
    EXPECT_EQ(pupil.attributes.ai_routine, "generic");
    // The parties are indexed below, so fewer than three must end the test.
    ASSERT_EQ(pupil.parties.size(), 3u);
    EXPECT_EQ(pupil.parties[0].party[1].species, 23);
    EXPECT_TRUE(pupil.parties[0].special_moves.empty()) << "one level for all";
    EXPECT_EQ(pupil.parties[1].special_moves.size(), 8u);

    const TrainerClass &rival = first->trainers().trainer_class(43),
                       &champion = first->trainers().trainer_class(47);
    EXPECT_EQ(rival.encounter_music, 0);
    ASSERT_EQ(rival.parties[0].special_moves.size(), 10u);
    // The tenth special move depends on the starter and holds one entry for each of three.
    EXPECT_EQ(rival.parties[0].special_moves[9].by_starter.size(), 3u);
    EXPECT_EQ(champion.parties[0].special_moves.back().member, 5);

    // The third edition has special moves for other classes: none for class 43, a single one for
    // class 34.
    const TestGame third = imported_creatures("ostrin");
    EXPECT_TRUE(third->trainers().trainer_class(43).parties[0].special_moves.empty());
    const auto& moves = third->trainers().trainer_class(34).parties[0].special_moves;
    ASSERT_EQ(moves.size(), 1u);
    EXPECT_EQ(moves[0].move, 88);
}

TEST(Gen1CreatureImport, GrowthEndsWhereItsBytesSay) {
    struct Case {
        const char* what;
        Bytes bytes;
        std::size_t evolutions, lessons;
    };
    // In the second case 2, 10, 1, 5 is a row of four bytes and 3, 1, 5 one of three; 0 ends the
    // evolutions, 7, 45 is a lesson and the last 0 ends the lessons. In the third, 9 is no method,
    // so 9, 45 is read as a lesson at once. The endless one has to stop after 43 rows, though 200
    // bytes would hold 66 rows of three.
    const Case cases[] = {
        {"nothing", {0, 0}, 0, 0},
        {"an item's row is longer", {2, 10, 1, 5, 3, 1, 5, 0, 7, 45, 0}, 2, 1},
        {"another method is a lesson already", {9, 45, 12, 33, 0}, 0, 2},
        {"no end", Bytes(200, 1), 43, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        LayoutProfile layout;
        // The pointer table opens bank 1, and the call below asks for its first row.
        layout.evos_moves = RomFile::BANK_SIZE;
        layout.evos_moves_bank = 1;
        Bytes dump(static_cast<std::size_t>(RomFile::BANK_SIZE) * 2);
        // The pointer's low byte is 2 and its high byte stays 0, which leads to the third byte of
        // bank 1, right behind the pointer. The case's bytes are copied to that place.
        dump[RomFile::BANK_SIZE] = 2;
        std::ranges::copy(c.bytes, dump.begin() + RomFile::BANK_SIZE + 2);
        const EvosMoves growth = read_evos_moves(RomFile::from_bytes(std::move(dump)), layout, 1);
        EXPECT_EQ(growth.evolutions.size(), c.evolutions);
        EXPECT_EQ(growth.learnset.size(), c.lessons);
    }
}

} // namespace
} // namespace tavrel::Gen1Import
