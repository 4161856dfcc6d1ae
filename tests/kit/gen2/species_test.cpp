/*
 * Composes species together with moves and the town map, then runs the importer's checks of names,
 * stats, evolutions, egg moves, dex and map on the dump. The moves are there because learned moves
 * and egg moves refer to them by number. Each failure names the cartridge id.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/import/importer/import_steps.h"
#include "game/import/importer/layout_checks.h"

namespace tavrel {
namespace {

TEST(Gen2KitSpecies, PassTheImportersChecks) {
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        Gen2Kit kit(id);
        write_moves(kit);
        write_species(kit);
        write_town_map(kit);
        const ComposedCartridge cartridge = kit.compose();
        ASSERT_TRUE(cartridge.ok) << cartridge.message;
        const RomFile rom = RomFile::from_bytes(cartridge.dump, id);
        using namespace Gen2Import;
        for (const auto& check : {verify_species_names, verify_base_stats, verify_evos_attacks,
                                  verify_egg_moves, verify_velldex, verify_town_map}) {
            const Result result = check(rom, kit.layout);
            EXPECT_TRUE(result.ok) << id << ": " << result.message;
        }
    }
}

} // namespace
} // namespace tavrel
