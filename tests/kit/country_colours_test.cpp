#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/data/graphics/fades.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/palettes.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/world/map_data.h"
#include "game/rom/rom_registry.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

using namespace Gen2WorldPalette;

/// A fade turns everything into the first colour, or into the last one. Whatever had another there
/// would stand out at its end.
TEST(CountryColours, FadeIntoOne) {
    constexpr int TEXT_SLOT = 7, PEOPLE = 8;
    constexpr MapId TOWN{24, 4}, HOME{24, 6}, ROOM{24, 7};
    for (const std::string& edition : RomRegistry::ids_of_generation(RomRegistry::GEN2)) {
        const TestGame game(imported_cartridge(edition));
        for (const MapId id : {TOWN, HOME, ROOM}) {
            for (int hour = TIME_MORNING; hour <= TIME_NIGHT; ++hour) {
                SCOPED_TRACE(testing::Message()
                             << edition << ", map " << id.number << ", " << hour);
                const Gen2WorldMap* map = game->maps().world_map(id.group, id.number);
                ASSERT_TRUE(map);
                const Light light{.time_of_day = map_time_of_day(map->palette, hour, false)};
                const auto land = map_palettes(*game, *map, light);
                for (int slot = 0; slot < TEXT_SLOT; ++slot) {
                    const Palette& colours = land[static_cast<std::size_t>(slot)];
                    // The sea has one morning for itself and the day.
                    EXPECT_TRUE(colours[0] == land[0][0] || (slot == 3 && hour == TIME_MORNING));
                    EXPECT_EQ(colours[3], land[0][3]) << slot;
                }
                // Cartridges are known by the colours that the first person has in the morning.
                const int first = light.time_of_day == TIME_MORNING ? 1 : 0;
                for (int person = first; person < PEOPLE; ++person) {
                    EXPECT_EQ(overworld_sprite_colors(*game, *map, person, light)[0], land[0][0]);
                }
            }
        }
    }
}

} // namespace
} // namespace tavrel
