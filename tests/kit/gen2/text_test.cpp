/*
 * Writes the spoken and menu texts for each of three ids and has the importer check them by topic,
 * from menus and marts to battles. The checks find the texts through the kit's layout, so they
 * test the recorded places as well as the words. One failing topic does not hide the others.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/import/importer/import_steps.h"
#include "game/import/importer/layout_checks.h"

namespace tavrel {
namespace {

TEST(Gen2KitTexts, PassTheImportersChecks) {
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        Gen2Kit kit(id);
        write_texts(kit);
        const ComposedCartridge cartridge = kit.compose();
        ASSERT_TRUE(cartridge.ok) << cartridge.message;
        const RomFile rom = RomFile::from_bytes(cartridge.dump, id);
        using namespace Gen2Import;
        for (const auto& check :
             {verify_menu_text, verify_mart_text, verify_name_rater_text, verify_move_deleter_text,
              verify_day_care_text, verify_special_text, verify_battle_text}) {
            const Result result = check(rom, kit.layout);
            EXPECT_TRUE(result.ok) << id << ": " << result.message;
        }
    }
}

} // namespace
} // namespace tavrel
