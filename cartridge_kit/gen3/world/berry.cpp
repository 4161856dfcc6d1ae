#include "cartridge_kit/gen3/gen3_kit.h"
#include "cartridge_kit/gen3/graphics/plants.h"
#include "cartridge_kit/gen3/graphics/sprite_parts.h"

namespace tavrel {

/// What grows on trees, and how fast: all berries look alike, but some take their time.
void Gen3Topics::write_berries(Gen3Kit& kit) {
    constexpr int BERRIES = 43, STAGES = 5, PICTURE_BYTES = 8, THINGS = 5;
    constexpr std::size_t ROW_BYTES = 28;
    KitBlock table;
    for (int berry = 0; berry < BERRIES; ++berry) {
        KitBlock row;
        kit.add_name(row, "BERRY", 7);
        row.fill_to(10);
        row.add({3 + berry % 4, 2});
        row.fill_to(20);
        row.add(1 + berry % 12);
        row.fill_to(ROW_BYTES);
        table.add(row);
    }
    kit.place_table("berries", std::move(table));
    if (!kit.has_table("berry_graphics")) {
        return;
    }
    // Programs ask each of these tables for one berry more than it has, and so read the beginning
    // of the next one: pictures, colours, looks lie behind each other.
    const int tree = kit.names.find("sprite", "berry_tree").value_or(0);
    const std::string looks = kit.label_of("berry", Bytes(STAGES, static_cast<std::uint8_t>(tree)));
    const std::string colours = kit.label_of("berry", Bytes(PICTURE_BYTES, THINGS));
    const std::string pictures =
        picture_table(kit, plant_pictures(WidePictures(kit, "wide/things.txt")));
    KitBlock all_looks, all_colours, all_pictures;
    for (int berry = 0; berry < BERRIES; ++berry) {
        all_looks.add_pointer(looks);
        all_colours.add_pointer(colours);
        all_pictures.add_pointer(pictures);
    }
    all_looks.add_pointer(looks);
    kit.place_table("berry_graphics", std::move(all_looks));
    kit.place_table("berry_palettes", std::move(all_colours));
    kit.place_table("berry_pics", std::move(all_pictures));
}

} // namespace tavrel
