/*
 * Writes the tables about fights to a cartridge, runs an import over it and reads records back
 * through the game's own getters. imported() does this for one id with the checks and steps listed
 * here, and returns a game that rests on the import's cache. The tests then compare sample rows,
 * once for three ids, whose table sizes differ in places, and once for the battle tower.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/data/test_game.h"
#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/data/records/gen2_save_mon.h"
#include "game/import/importer/gen2_importer.h"
#include "game/import/importer/import_steps.h"
#include "game/import/importer/layout_checks.h"

namespace tavrel {
namespace {

using namespace Gen2Import;

// Checks and steps work on what the writers in imported() have laid down, so a new entry in either
// list calls for a writer of its tables there.
constexpr LayoutCheck CHECKS[] = {
    {"verify_move_names", verify_move_names},
    {"verify_move_data", verify_move_data},
    {"verify_item_names", verify_item_names},
    {"verify_item_metadata", verify_item_metadata},
    {"verify_world_trades", verify_world_trades},
    {"verify_type_names", verify_type_names},
    {"verify_matchups", verify_matchups},
    {"verify_trainers", verify_trainers},
    {"verify_trainer_parties", verify_trainer_parties},
    {"verify_trainer_attributes", verify_trainer_attributes},
    {"verify_trainer_dvs", verify_trainer_dvs},
    {"verify_trainer_encounter_music", verify_trainer_encounter_music},
    {"verify_battle_tower", verify_battle_tower},
    {"verify_descriptions", verify_descriptions},
};
constexpr ImportStep STEPS[] = {
    {"import_species", import_species},           {"import_moves", import_moves},
    {"import_tmhm_moves", import_tmhm_moves},     {"import_items", import_items},
    {"import_world_trades", import_world_trades}, {"import_types", import_types},
    {"import_matchups", import_matchups},         {"import_trainers", import_trainers},
    {"import_battle_tower", import_battle_tower},
};
constexpr ManifestSection SECTIONS[] = {{"atlases", nullptr}};

/// What the kit writes about fights, after a whole import.
TestGame imported(const char* id) {
    Gen2Kit kit(id);
    // The braces form an initializer_list, so all writers must have the same signature.
    for (const auto& write : {write_moves, write_items, write_types, write_species, write_trades,
                              write_trainers, write_battle_tower, write_pictures}) {
        write(kit);
    }
    const ComposedCartridge cartridge = kit.compose();
    EXPECT_TRUE(cartridge.ok) << cartridge.message;
    // The import and the returned game are given the same cache; that is how imported records
    // reach the getters without a file.
    const RomCache cache = RomCache::in_memory();
    const Record result =
        import_task(std::make_unique<ImportJob>(
                        RomFile::from_bytes(cartridge.dump, id),
                        std::make_shared<Gen2Layout::LayoutProfile>(kit.layout), cache),
                    {CHECKS, STEPS, SECTIONS})
            ->finish();
    EXPECT_TRUE(flag_of(result, "ok")) << id << ": " << text_of(result, "message");
    return TestGame(cache);
}

TEST(Gen2KitBattleTables, ReadBackAsTheyWereWritten) {
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        SCOPED_TRACE(id);
        // The third id has larger tables than the other two: 60 machine moves instead of 57, 7
        // trades instead of 6, and 67 trainer classes instead of 66.
        const bool third = std::string_view(id) == "quenloe";
        const TestGame game = imported(id);

        // Whole records are compared, so a missing or additional key fails as surely as a wrong
        // value.
        EXPECT_EQ(*game->move(52), Record({{"number", 52},
                                           {"name", "CINDERS"},
                                           {"description", "Some sparks from\nthe hearth."},
                                           {"effect", 4},
                                           {"power", 40},
                                           {"type", 20},
                                           {"accuracy", 255},
                                           {"pp", 25},
                                           {"effect_chance", 25}}));
        EXPECT_EQ(game->tmhm_move(51), 15);
        EXPECT_EQ(game->tmhm_moves().size(), third ? 60u : 57u);

        EXPECT_EQ(*game->item(14), Record({{"number", 14},
                                           {"name", "GRAND FEAST"},
                                           {"price", 3000},
                                           {"effect", 0},
                                           {"parameter", -1},
                                           {"permissions", 64},
                                           {"pocket", 1},
                                           {"field_menu", 5},
                                           {"battle_menu", 5},
                                           {"description", "All HP back, and\nno complaints."},
                                           {"status_mask", 255},
                                           {"heal_amount", 999}}));
        // An item that does not heal lacks the key altogether; a stored 0 would fail here.
        EXPECT_FALSE(has(*game->item(58), "heal_amount"));
        EXPECT_EQ(game->item_name(243), "HM01");

        EXPECT_EQ(game->world_trade_count(), third ? 7 : 6);
        EXPECT_EQ(game->world_trade(2), Record({{"trade_id", 2},
                                                {"dialog", 0},
                                                {"requested_species", 42},
                                                {"offered_species", 37},
                                                {"nickname", "TURNIP"},
                                                {"dvs", 0x9666},
                                                {"item", 174},
                                                {"ot_id", 31509},
                                                {"ot_name", "JASPER"},
                                                {"gender", 2}}));

        EXPECT_EQ(game->type_name(20), "FIRE");
        EXPECT_EQ(game->type_matchup(20, 22), 20);
        EXPECT_EQ(game->type_matchup(0, 8), 0);
        // The same pair as above: with the third argument set, a matchup of 0 comes back as 10.
        EXPECT_EQ(game->type_matchup(0, 8, true), 10);

        EXPECT_EQ(game->trainer_count(), third ? 67 : 66);
        EXPECT_EQ(game->trainer_name(24), "SAILOR");
        const auto baker = game->trainer_party(23);
        // The party is optional, and the lines below dereference it, so the test has to stop here
        // if there is none.
        ASSERT_TRUE(baker);
        EXPECT_EQ(baker->name, "EMIL");
        // Parties count from zero, so at(1) is the second member. This one brings its own moves,
        // 52 (the CINDERS checked above) and 33, with two slots empty; the one from class 24 has
        // no moves of its own.
        EXPECT_EQ(baker->party.at(1), (TrainerMon{7, 4, 0, 0, {52, 33, 0, 0}}));
        EXPECT_EQ(game->trainer_party(24, 1)->party.at(1), (TrainerMon{10, 24, 173, 0, {}}));
        // Item 14 is the GRAND FEAST whose record is compared above.
        EXPECT_EQ(game->trainer_attributes(16)->item1, 14);
        EXPECT_EQ(game->trainer_dvs(1), 0x9A77);
    }
}

TEST(Gen2KitBattleTables, GuestsOfTheTowerReadBack) {
    // The tower's writer runs for this id too, yet the imported game must report that it has no
    // tower.
    EXPECT_FALSE(imported("belvan")->has_battle_tower());

    const TestGame game = imported("quenloe");
    const Record& tower = game->battle_tower();
    // The list counts from zero, so this is the seventieth guest.
    EXPECT_EQ(value_at(list_of(tower, "trainers"), 69), Value({{"name", "TJARK"}, {"class", 23}}));
    EXPECT_EQ(list_of(tower, "class_genders").size(), 66u);
    EXPECT_EQ(list_of(tower, "level_rows").size(), 11u);
    const Record& wins = record_of(record_of(tower, "texts"), "win");
    // at() throws if there are fewer than 25 texts, which gtest reports as a failure of this test.
    EXPECT_EQ(as_text(list_of(wins, "male").at(24)), "The view is even\nbetter from here.");
    EXPECT_EQ(list_of(wins, "female").size(), 15u);
    EXPECT_EQ(text_of(record_of(tower, "menu_text"), "what_level"),
              "What level do you\nwant to challenge?");

    // The tower hands out a guest's raw bytes, and the reader for saved records decodes them, so
    // this also shows that the kit writes them in that form.
    const auto fox = Gen2MonBytes::read_nicknamed_mon(game->battle_tower_mon(9, 1));
    ASSERT_TRUE(fox);
    EXPECT_EQ(fox->species, 5);
    EXPECT_EQ(fox->nickname, "KILNFOX");
    EXPECT_EQ(fox->level, 100);
    EXPECT_EQ(fox->exp, 1000000);
    EXPECT_EQ(fox->pp, (std::array{15, 25, 30, 20}));
    // At level 100 the usual HP formula needs no division: (base + DV) * 2 + level + 10. Here 73 *
    // 2 + 110 gives 256, which does not fit into one byte and so tests both bytes of the field.
    EXPECT_EQ(fox->hp, (58 + 15) * 2 + 110);
}

} // namespace
} // namespace tavrel
