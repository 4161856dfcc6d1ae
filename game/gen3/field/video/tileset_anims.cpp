/*
 * Keeps a frame counter for each of two tilesets and turns them into lists of replacements. step()
 * moves both counters and tests the rows of their animations; a row that is due picks a frame from
 * its table. The secondary clock may take its length and its counter from the primary one, which
 * therefore has to be set first.
 */
#include "game/gen3/field/video/tileset_anims.h"

#include <algorithm>

namespace tavrel {

Gen3TilesetAnims::Gen3TilesetAnims(const Gen3TilesetAnim& primary, const Gen3TilesetAnim& secondary)
    : primary_{&primary, std::max(primary.length, 0)} {
    restart_secondary(secondary);
}

void Gen3TilesetAnims::restart_secondary(const Gen3TilesetAnim& secondary) {
    secondary_ = {&secondary, secondary.length < 0 ? primary_.length : secondary.length,
                  secondary.sync ? primary_.counter : 0};
}

std::vector<Gen3TilesetAnims::Copy> Gen3TilesetAnims::step() {
    std::vector<Copy> copies;
    tick(primary_, copies);
    tick(secondary_, copies);
    return copies;
}

void Gen3TilesetAnims::tick(Clock& clock, std::vector<Copy>& copies) {
    // Counts before it looks: after a start at 0 a length of 2 or more gives 1 first, and 0 comes
    // when the length is reached. Shorter ones stay at 0.
    clock.counter = clock.counter + 1 < clock.length ? clock.counter + 1 : 0;
    for (const Gen3TilesetAnim::Row& row : clock.animation->rows) {
        if (clock.counter % row.every != row.at || row.table.empty()) {
            continue;
        }
        // Before the first frame of a table the index wraps, and so chooses other rows.
        const int index = (clock.counter / row.div - row.sub) & 0xFFFF;
        // With a counter of 0 and a sub of 1 the index is 65535, which only a row with a higher
        // `below` lets through.
        if (index < row.from || index >= row.below) {
            continue;
        }
        const auto place = static_cast<std::size_t>(index + row.add) % row.table.size();
        const auto frame = clock.animation->frames.find(row.table[place]);
        if (frame != clock.animation->frames.end()) {
            const auto bytes = static_cast<std::size_t>(std::max(row.bytes, 0));
            copies.push_back({frame->second.first(std::min(bytes, frame->second.size())), row.tile,
                              row.palette});
        }
    }
}

} // namespace tavrel
