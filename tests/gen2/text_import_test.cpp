/*
 * Imports composed kit dumps and compares what the finished game returns with known values.
 * CHECKS, STEPS and SECTIONS list the layout checks, import steps and manifest sections that
 * imported() hands to KitDump together with the kit writers. The first test decodes the kit's own
 * text files a second time and holds them against the imported runs, for three ids. The second
 * looks up single rows, records and tile counts for two of them. In both tests quenloe differs
 * from the rest and has expected values of its own.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/gen2/texts/spoken_texts.h"
#include "game/data/game_tables.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/household_data.h"
#include "game/data/screens/text_data.h"
#include "game/import/text/gen2_text_stream.h"
#include "tests/gen2/kit_dump.h"

namespace tavrel::Gen2Import {
namespace {

#define CHECK(name) \
    { #name, name }
// The key is pasted onto read_, so SECTION(pack) becomes {"pack", read_pack}. A key without a
// function of that exact name does not compile.
#define SECTION(key) \
    { #key, read_##key }

constexpr LayoutCheck CHECKS[] = {
    CHECK(verify_name_input_chars),
    CHECK(verify_mail),
    CHECK(verify_intro_text),
    CHECK(verify_string_buffer_pointers),
    CHECK(verify_menu_text),
    CHECK(verify_mart_text),
    CHECK(verify_name_rater_text),
    CHECK(verify_move_deleter_text),
    CHECK(verify_day_care_text),
    CHECK(verify_special_text),
    CHECK(verify_battle_text),
    CHECK(verify_hollick_ratings),
    CHECK(verify_vellcenter_pc),
    CHECK(verify_decorations),
    CHECK(verify_mom_phone),
    CHECK(verify_glyvane_words),
    CHECK(verify_glyvane_walls),
    CHECK(verify_odd_eggs),
    CHECK(verify_map_entry_sign),
    CHECK(verify_phone_icon),
    CHECK(verify_pack),
    CHECK(verify_pc),
};
constexpr ImportStep STEPS[] = {
    {"import_velldex_sheets", import_velldex_sheets},
    {"import_pc_sheets", import_pc_sheets},
    {"import_name_input_chars", import_name_input_chars},
    {"import_text_buffers", import_text_buffers},
    {"import_intro_text", import_intro_text},
};
// tiles is entered by hand with a null pointer because SECTION would ask for a read_tiles
// function.
constexpr ManifestSection SECTIONS[] = {
    SECTION(mail_palettes),     SECTION(mail_items),       SECTION(named_items),
    SECTION(menu_text),         SECTION(mart_text),        SECTION(name_rater_text),
    SECTION(move_deleter_text), SECTION(day_care_text),    SECTION(special_text),
    SECTION(battle_text),       SECTION(special_text_ram), SECTION(pack),
    SECTION(hollick_ratings),   SECTION(vellcenter_pc),    SECTION(decorations),
    SECTION(mom_phone),         SECTION(glyvane_words),    SECTION(glyvane_walls),
    SECTION(odd_eggs),          {"tiles", nullptr},
};

/// What is said and what stands about in the kit's country.
TestGame imported(const char* id) {
    // The writers put the kit's data into the dump; the checks, steps and sections then work on
    // the result.
    return KitDump(id, {write_moves, write_items, write_species, write_names, write_sheets,
                        write_texts, write_services, write_home})
        .imported({CHECKS, STEPS, SECTIONS});
}

TEST(TextImport, EveryoneSaysWhatTheFilesSay) {
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        SCOPED_TRACE(id);
        const bool third = std::string_view(id) == "quenloe";
        const TestGame game = imported(id);
        Gen2Kit kit(id);
        SpokenTexts services(kit, "services.txt"), battle(kit, "battle.txt");
        std::size_t compared = 0;
        // The loop runs over what the game holds, not over what the files hold, so a run missing
        // from the game would simply not be visited. The total after the loop catches that.
        for (const std::string& run : game->texts().text_runs()) {
            // These two runs are not looked up in services.txt or battle.txt. Some menu texts are
            // compared by hand further down.
            if (run == "intro" || run == "menu") {
                continue;
            }
            std::string section = run;
            // Run names have underscores where the section headings in the files have spaces, so
            // name_rater is looked up as "name rater".
            std::ranges::replace(section, '_', ' ');
            SpokenTexts& file = run == "battle" ? battle : services;
            for (const SpokenText& text :
                 file.take(section, game->texts().text_names(run).size())) {
                // The expected side goes through kit.text() and the stream decoder, so both sides
                // carry the same control marks and can be compared as strings.
                EXPECT_EQ(game->texts().text(run, text.name),
                          Gen2TextStream::decode(kit.text(text.text)).text)
                    << run << " " << text.name;
                ++compared;
            }
        }
        // Guards against a loop that compares too little and still passes. The totals are 374 for
        // quenloe and 341 for the other two.
        EXPECT_EQ(compared, third ? 193u + 84 + 97 : 189u + 84 + 68);

        EXPECT_EQ(game->texts().menu_description("pack"), "All you\ncarry");
        EXPECT_EQ(game->texts().menu_text("escape_rope"), "<PLAYER> climbs out\nalong a rope.");
        // A text that an id does not have reads back as an empty string.
        EXPECT_EQ(game->texts().menu_text("coin_case"), third ? "Coins inside:\n<NUM_D10C>" : "");
        // The second address is where the record holder's name is read from. It moves between the
        // ids, and the same number must come back from special_text_ram() below.
        EXPECT_EQ(game->texts().special_text("flundrel", "record"),
                  third ? "The longest so far\nis <RAM_D08C>.\uE000<RAM_DFEA> caught\nit, and "
                          "tells\uE001everybody."
                        : "The longest so far\nis <RAM_D08C>.\uE000<RAM_DD35> caught\nit, and "
                          "tells\uE001everybody.");
        EXPECT_EQ(game->texts().special_text_ram("flundrel_record_holder"),
                  third ? 0xDFEA : 0xDD35);
        // Buffer 4 is the address that the record text above shows as <RAM_D08C>.
        EXPECT_EQ(game->texts().string_buffer_addresses().at(4), 0xD08C);
        EXPECT_EQ(game->texts().name_input_chars(4).size(), 6u);
        EXPECT_EQ(game->household().mail_items().front(), 158);
        EXPECT_EQ(record_of(game->tables().manifest(), "named_items"),
                  (Record{{"exp_share", 57}, {"no_evolution", 112}}));
    }
}

TEST(ServiceImport, HomesReadBackAsTheyWereWritten) {
    for (const char* id : {"belvan", "quenloe"}) {
        SCOPED_TRACE(id);
        const bool third = std::string_view(id) == "quenloe";
        const TestGame game = imported(id);

        EXPECT_EQ(game->household().vellcenter_pc_row("players_pc"), "<PLAYER>'s PC");
        EXPECT_EQ(game->household().vellcenter_pc_row("turn_off", true), "TURN OFF");
        EXPECT_EQ(game->household().vellcenter_pc_lists(),
                  (std::vector<std::vector<int>>{{1, 0, 4}, {1, 0, 2, 4}, {1, 0, 2, 3, 4}}));
        // Passing true picks a different set of lists, whose first one has five rows instead of
        // three.
        EXPECT_EQ(game->household().vellcenter_pc_lists(true).at(0), (std::vector{0, 1, 2, 3, 5}));
        EXPECT_EQ(game->household().vellcenter_pc_text("deposited"),
                  "You put in\n<RAM_D08C> ×<NUM_D10C>.");

        EXPECT_EQ(game->household().hollick_pc_text("ask"), "Shall I look at\nyour VELLDEX?");
        EXPECT_EQ(
            as_record(game->household().hollick_ratings().at(4)),
            Record({{"threshold", 64}, {"sfx", 0}, {"text", "Good! Do you ever\ngo fishing?"}}));

        // The bed and the picture of a new game, and the trophies, which the game knows by number
        EXPECT_EQ(game->household().decoration(2),
                  Record({{"type", 2}, {"name", 2}, {"action", 1}, {"flag", 676}, {"sprite", 27}}));
        // The parts are joined with nothing between them, so the space in the middle has to come
        // from one of the parts.
        EXPECT_EQ(
            game->household().decoration_name_part(2) + game->household().decoration_name_part(13),
            "FEATHER BED");
        EXPECT_EQ(int_of(game->household().decoration(16), "flag"), 687);
        EXPECT_EQ(
            game->household().decoration(16),
            Record({{"type", 1}, {"name", 18}, {"action", 7}, {"flag", 687}, {"sprite", 31}}));
        // Follows the whole chain from flag 43 to a decoration id, from there to its record, and
        // from the record's name number to the words.
        EXPECT_EQ(game->household().decoration_name_part(static_cast<int>(int_of(
                      game->household().decoration(game->household().decoration_id_for_flag(43)),
                      "name"))),
                  "GOLD TROPHY");

        EXPECT_EQ(game->household().mom_item(0, 3),
                  Record({{"trigger", 10000}, {"cost", 1800}, {"kind", 2}, {"item", 33}}));
        EXPECT_EQ(game->household().mom_item(1, 0),
                  Record({{"trigger", 0}, {"cost", 600}, {"kind", 1}, {"item", 17}}));
        // Only the distance is fixed: the script for true begins 13 bytes behind the one for
        // false.
        EXPECT_EQ(int_of(game->household().mom_phone_script(true), "address"),
                  int_of(game->household().mom_phone_script(false), "address") + 13);

        // Word 1 begins with A and word 26 with Z, so an index that is off by one fails here.
        EXPECT_EQ(game->household().glyvane_word(1), "ANCHOR");
        EXPECT_EQ(game->household().glyvane_word(26), "ZIGZAG");
        EXPECT_EQ(game->household().glyvane_wall_word(2), third ? "WATER" : "");
        EXPECT_EQ(game->household().odd_eggs().size(), third ? 14u : 0u);
        // Runs only when an egg comes back, as the list is empty outside quenloe.
        if (const auto egg = game->household().odd_egg_mon(1)) {
            EXPECT_EQ(egg->species, 10);
            EXPECT_EQ(egg->level, 5);
            // The two bytes differ, so reading them in the wrong order would give 0xAA2A.
            EXPECT_EQ(egg->dvs, 0x2AAA);
            EXPECT_EQ(egg->happiness, 20);
            EXPECT_EQ(egg->nickname, "EGG");
        }
        EXPECT_EQ(game->texts().pack_pocket_name(3).size(), 15u);
        // One entry for each pixel, 64 for a tile of 8 by 8, so 58 tiles make 3712.
        EXPECT_EQ(game->pictures().tile_indices("velldex").size(), 58u * 64);
        EXPECT_EQ(game->pictures().tile_indices("pc_mail").size(), 4u * 64);
    }
}

} // namespace
} // namespace tavrel::Gen2Import
