/*
 * Builds a cartridge for each of three games from the kit's test data and runs the importer's own
 * checks for encounters and services over the finished dump.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "cartridge_kit/data/test_game.h"
#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/import/importer/gen2_importer.h"
#include "game/import/importer/import_steps.h"
#include "game/import/importer/layout_checks.h"

namespace tavrel::Gen2Import {
namespace {

TEST(Scratch, Try) {
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        Gen2Kit kit(id);
    
    
    
    
    
        // The tables all go into the one kit, and compose() comes after the last of them so that
        // the dump holds them all.
        for (const auto& write : {write_moves, write_items, write_species, write_trainers,
                                  write_town_map, write_places, write_encounters, write_world_services,
                                  write_telephone}) {
            write(kit);
        }
        ComposedCartridge cartridge = kit.compose();
        EXPECT_TRUE(cartridge.ok) << cartridge.message;
        // The dump is moved into the RomFile, so cartridge.dump is not to be used after this.
        const RomFile rom = RomFile::from_bytes(std::move(cartridge.dump), id);
        for (const auto& check : {verify_encounters, verify_services}) {
            const Result result = check(rom, kit.layout);
            EXPECT_TRUE(result.ok) << id << ": " << result.message;
        }
    }
}

} // namespace
} // namespace tavrel::Gen2Import
