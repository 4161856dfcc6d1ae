/*
 * Puts pictures, sheets and palettes on one cartridge per id and lets the importer's graphics
 * checks judge the result. All three writers must run before compose(), because the checks look at
 * the finished dump through the kit's layout. A failed composition ends the test, while failed
 * checks are reported one by one.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/import/importer/import_steps.h"
#include "game/import/importer/layout_checks.h"

namespace tavrel {
namespace {

using namespace Gen2Import;

TEST(Gen2KitPictures, PassTheImportersChecks) {
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        Gen2Kit kit(id);
        write_pictures(kit);
        write_sheets(kit);
        write_palettes(kit);
        const ComposedCartridge cartridge = kit.compose();
        ASSERT_TRUE(cartridge.ok) << cartridge.message;
        const RomFile rom = RomFile::from_bytes(cartridge.dump, id);
        for (const auto& check :
             {verify_shrink_pics, verify_font, verify_frames, verify_battle_graphics,
              verify_palettes, verify_gender_screen, verify_text_bg_palette}) {
            const Result result = check(rom, kit.layout);
            EXPECT_TRUE(result.ok) << id << ": " << result.message;
        }
    }
}

} // namespace
} // namespace tavrel
