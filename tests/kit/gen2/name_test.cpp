/*
 * Composes a cartridge with nothing but the names for each of three ids and passes its dump, with
 * the kit's layout, to the importer's checks of name input, mail, introduction and string buffers.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/import/importer/layout_checks.h"

namespace tavrel {
namespace {

TEST(Gen2KitNames, PassTheImportersChecks) {
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        Gen2Kit kit(id);
        write_names(kit);
        const ComposedCartridge cartridge = kit.compose();
        ASSERT_TRUE(cartridge.ok) << cartridge.message;
        const RomFile rom = RomFile::from_bytes(cartridge.dump, id);
        using namespace Gen2Import;
        for (const auto& check : {verify_name_input_chars, verify_mail, verify_intro_text,
                                  verify_string_buffer_pointers}) {
            // The layout is read after compose(), and a failed check does not keep the others from
            // running.
            const Result result = check(rom, kit.layout);
            EXPECT_TRUE(result.ok) << id << ": " << result.message;
        }
    }
}

} // namespace
} // namespace tavrel
