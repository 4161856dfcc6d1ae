/*
 * Reads texts straight from a composed cartridge with its edition's layout, without importing a
 * game. The rom and the layout come from the same KitDump, so addresses and bytes belong together.
 */
#include "game/data/screens/text_data.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/gen1_special_data.h"
#include "tests/gen1/kit_dump.h"

namespace tavrel::Gen1Import {
namespace {

TEST(Gen1TextImport, EveryTextOfTheCountryIsRead) {
    for (const char* id : {"tarsel", "ostrin"}) {
        SCOPED_TRACE(id);
        const KitDump& dump = KitDump::of(id);
        const RomFile rom = dump.rom();
        // Accepts a text directly under its name or one record further down, and reports the path
        // to an empty one, such as special.name.inner. Deeper records are not expected.
        const auto expect_full = [&](const Value& runs, const char* what) {
            for (const auto& [name, text] : as_record(runs)) {
                if (text.is_object()) {
                    for (const auto& [inner, words] : text.get_object()) {
                        EXPECT_FALSE(as_text(words).empty()) << what << '.' << name << '.' << inner;
                    }
                } else {
                    EXPECT_FALSE(as_text(text).empty()) << what << '.' << name;
                }
            }
        };
        expect_full(read_special_text(rom, *dump.layout), "special");
        expect_full(read_mart_text(rom, *dump.layout), "mart");
        expect_full(read_day_care_text(rom, *dump.layout), "day_care");
        EXPECT_EQ(as_list(read_vending(rom, *dump.layout)).size(), 3u);
        EXPECT_EQ(as_list(read_prizes(rom, *dump.layout)).size(), 3u);
    }
}

} // namespace
} // namespace tavrel::Gen1Import
