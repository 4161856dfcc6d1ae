/*
 * Answers counts from the layout profile and derives places from it: icon tables by stepping back
 * from the icons, landmark names by following an address read from the ROM.
 */
#include "game/gen2/layout/world/world_offsets.h"

#include <numeric>

#include "game/gen2/layout/creatures/creatures.h"

namespace tavrel::Gen2Layout {
namespace {

int count_at(const std::vector<int>& counts, int index) {
    return fits(index, 1, counts.size()) ? counts[static_cast<std::size_t>(index)] : 0;
}

} // namespace

int map_count(const LayoutProfile& layout) {
    return std::accumulate(layout.map_group_counts.begin(), layout.map_group_counts.end(), 0);
}

int map_group_count(const LayoutProfile& layout, int group) {
    // Group 1 reads entry 0; group 0 becomes index -1, which count_at answers with 0.
    return count_at(layout.map_group_counts, group - 1);
}

int tileset_block_count(const LayoutProfile& layout, int number) {
    return count_at(layout.tileset_block_counts, number);
}

std::vector<NamedAsset> animation_assets(const LayoutProfile& layout) {
    const LayoutProfile::WorldAnimationAssets& assets = layout.world_animation_assets;
    std::vector<NamedAsset> present = {
        {"water", assets.water},         {"flower", assets.flower}, {"fountain", assets.fountain},
        {"forest", assets.forest},       {"lava", assets.lava},     {"tower", assets.tower},
        {"whirlpool", assets.whirlpool},
    };
    // A negative offset marks an asset the edition lacks; erasing keeps the others in their listed
    // order.
    std::erase_if(present, [](const NamedAsset& named) { return named.asset.offset < 0; });
    return present;
}

int icon_pointers_offset(const LayoutProfile& layout) {
    // The 39 pointers of 2 bytes end where the icons begin, so they start 78 bytes earlier.
    return record_offset(layout.overworld_icons, -ICON_POINTER_COUNT, ICON_POINTER_SIZE);
}

int mon_menu_icons_offset(const LayoutProfile& layout) {
    return record_offset(icon_pointers_offset(layout), -SPECIES_COUNT, 1);
}

int landmark_name_offset(const RomFile& rom, const LayoutProfile& layout, int index) {
    const int record = landmark_offset(layout, index);
    // The address in bytes 2 and 3 carries no bank, so the record's own applies; the bounds check
    // must precede that read.
    return rom.in_bounds(record, LANDMARK_RECORD_SIZE)
               ? RomFile::linear(RomFile::bank_of(record), rom.u16le(record + 2))
               : ABSENT;
}

} // namespace tavrel::Gen2Layout
