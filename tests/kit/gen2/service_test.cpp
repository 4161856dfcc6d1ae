/*
 * Checks the tables behind the services, such as the PC, the pack and the decorations, on a
 * cartridge composed for each id. Moves, items and species are written along with them, so that
 * the services share a cartridge with the records they may refer to. Each check receives the same
 * dump and layout and reports its own message.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/import/importer/import_steps.h"
#include "game/import/importer/layout_checks.h"

namespace tavrel {
namespace {

TEST(Gen2KitServices, PassTheImportersChecks) {
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        Gen2Kit kit(id);
        write_moves(kit);
        write_items(kit);
        write_species(kit);
        write_services(kit);
        const ComposedCartridge cartridge = kit.compose();
        ASSERT_TRUE(cartridge.ok) << cartridge.message;
        const RomFile rom = RomFile::from_bytes(cartridge.dump, id);
        using namespace Gen2Import;
        for (const auto& check :
             {verify_hollick_ratings, verify_vellcenter_pc, verify_decorations, verify_mom_phone,
              verify_glyvane_words, verify_glyvane_walls, verify_odd_eggs, verify_pack, verify_pc}) {
            const Result result = check(rom, kit.layout);
            EXPECT_TRUE(result.ok) << id << ": " << result.message;
        }
    }
}

} // namespace
} // namespace tavrel
