/*
 * Runs parts of the import on composed cartridges and then asks the finished game for opening,
 * credits, trade, minigame, link and printer data. KitDump::of picks the edition by its id,
 * imported runs the listed steps, and the resulting TestGame answers the queries. The checks
 * mostly count entries, so a table that is cut short or read too far shows up as a wrong size.
 */
#include "game/data/reading.h"
#include "game/data/screens/cinema_data.h"
#include "game/data/screens/link_data.h"
#include "game/data/screens/minigame_data.h"
#include "game/data/screens/town_map_data.h"
#include "tests/gen1/kit_dump.h"

namespace tavrel::Gen1Import {
namespace {

TEST(Gen1ScreenImport, PiecesOfMoviesAreWhole) {
    for (const char* id : {"tarsel", "miravo"}) {
        SCOPED_TRACE(id);
        // The trade tilemaps have a step of their own beside the tiles. Both stand here because
        // the checks below read the opening as well as a trade tilemap.
        static constexpr ImportStep STEPS[] = {{"tiles", import_tiles},
                                               {"trades", import_trade_tilemaps}};
        const TestGame game = KitDump::of(id).imported({{}, STEPS, manifest_sections()});
        const Record& opening = game->cinema().opening();
        EXPECT_EQ(list_of(opening, "small_star_waves").size(), 4u);
        EXPECT_EQ(list_of(opening, "kessaran_anims").size(), 7u);
        EXPECT_EQ(list_of(opening, "title_mons").size(), 16u);
        EXPECT_EQ(list_of(record_of(opening, "blocks"), "battle").size(), 5u);
        // A battle entry is expected among the blocks but not among the palettes, so the two
        // records need not have the same keys.
        EXPECT_FALSE(has(record_of(opening, "palettes"), "battle"));
        EXPECT_EQ(game->cinema().credits_copyright_rows().size(), 3u);
        EXPECT_EQ(game->cinema().credits_mons().size(), 8u);
        EXPECT_EQ(game->cinema().credits_string_column(0), 2);
        EXPECT_EQ(game->cinema().gen1_trade_info_lines().size(), 4u);
        EXPECT_EQ(game->cinema().trade_anim_tilemap("link_cable").size(), 36u);
        EXPECT_EQ(game->minigames().slots_reel(2).size(), 36u);
        EXPECT_EQ(game->minigames().slots_text("yeah"), "Yeah!");
    }
}

TEST(Gen1ScreenImport, TheThirdEditionHasABeachAndAPrinter) {
    static constexpr ImportStep STEPS[] = {{"tiles", import_tiles}};
    const TestGame game = KitDump::of("ostrin").imported({{}, STEPS, manifest_sections()});
    const Record& surfing = game->minigames().surfing();
    EXPECT_EQ(list_of(surfing, "wave_functions").size(), 124u);
    // Records count from 0, so this is the 108th of the 124. Looking at one inside the list also
    // catches rows that are misread while their number stays right.
    EXPECT_EQ(text_of(record_at(list_of(surfing, "wave_functions"), 107), "kind"), "advance");
    EXPECT_EQ(list_of(record_of(surfing, "tilemaps"), "title").size(), 72u);
    const Record& opening = game->cinema().opening();
    EXPECT_EQ(list_of(record_of(opening, "ostrin"), "oam_sets").size(), 20u);
    EXPECT_TRUE(has(record_of(opening, "attributes"), "surfing_title"));
    EXPECT_EQ(game->link().printer_status_string("printing"), "Printing...");
}

} // namespace
} // namespace tavrel::Gen1Import
