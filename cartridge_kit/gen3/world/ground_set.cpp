/*
 * Gathers the tiles and grounds of one set and places them in the cartridge together. tile() and
 * number_of() give equal things the same number and fill the first gap, while set_tile() and set()
 * put something at a chosen number. Numbers count from first_, places in the vectors from 0.
 * write() comes last, since it lays out what has been gathered by then.
 */
#include "cartridge_kit/gen3/world/ground_set.h"

#include <algorithm>

#include "cartridge_kit/gen3/graphics/wide_graphics.h"
#include "game/core/text.h"

namespace tavrel {

GroundSet::GroundSet(Gen3Kit& kit, std::string name, int first, int room)
    : kit_(kit), name_(std::move(name)), first_(first), room_(room) {}

int GroundSet::tile(const PixelBuffer& picture) {
    const Bytes bytes = wide_tiles(picture);
    const auto [known, is_new] = tile_numbers_.try_emplace(bytes, 0);
    if (is_new) {
        std::size_t number = 0;
        // An empty entry is a gap that set_tile() left when it reached further ahead. With first_
        // at 512 and two places filled, the next number is 514.
        while (number < tiles_.size() && !tiles_[number].empty()) {
            ++number;
        }
        known->second = first_ + static_cast<int>(number);
        set_tile(known->second, picture);
    }
    return known->second;
}

void GroundSet::set_tile(int number, const PixelBuffer& picture) {
    // The number must not be below first_, or the unsigned place becomes huge. tile() does not
    // learn of pictures set here directly.
    const auto place = static_cast<std::size_t>(number - first_);
    tiles_.resize(std::max(tiles_.size(), place + 1));
    tiles_[place] = wide_tiles(picture);
}

int GroundSet::number_of(const Ground& ground) {
    const auto [known, is_new] = numbers_.try_emplace(ground, 0);
    if (is_new) {
        // Grounds have no empty state to go by, so taken_ tells which are set. If none is free,
        // this is the place behind the last, and set() makes room.
        const auto free = std::ranges::find(taken_, false);
        known->second = first_ + static_cast<int>(free - taken_.begin());
        set(known->second, ground);
    }
    return known->second;
}

void GroundSet::set(int number, const Ground& ground) {
    const auto place = static_cast<std::size_t>(number - first_);
    grounds_.resize(std::max(grounds_.size(), place + 1));
    // New places start as not taken.
    taken_.resize(grounds_.size());
    grounds_[place] = ground;
    taken_[place] = true;
}

void GroundSet::write(const Bytes& palettes, const std::string& motion) {
    constexpr std::size_t TILE_BYTES = 32;
    // The room is checked only here, and a set that is too large places nothing.
    if (std::ssize(tiles_) > room_ || std::ssize(grounds_) > room_) {
        kit_.complain(format_text("%s has %zu tiles and %zu grounds, and there is room for %d.",
                                  name_.c_str(), tiles_.size(), grounds_.size(), room_));
        return;
    }
    const bool is_other = kit_.is(Gen3Group::HAWE);
    Bytes tiles;
    for (const Bytes& tile : tiles_) {
        tiles.insert(tiles.end(), tile.begin(), tile.end());
        // A gap adds 32 zero bytes, a drawn tile none, so later tiles keep their numbers.
        tiles.resize(tiles.size() + TILE_BYTES - tile.size()); // nobody has drawn some
    }
    // How many grounds there are shows only in the distance of their habits from their tiles.
    KitBlock grounds, habits;
    for (const Ground& ground : grounds_) {
        for (const int entry : ground.tiles) {
            grounds.add_word(entry);
        }
        const int layers = ground.layers == OVERHEAD ? 0 : 1;
        if (is_other) {
            constexpr int GRASS = 1, WATER = 2;
            const int behaviour = ground.behaviour;
            const bool is_water =
                (behaviour >= 16 && behaviour <= 21) || (behaviour >= 80 && behaviour <= 83);
            const int terrain = behaviour == 2 || behaviour == 209 ? GRASS : is_water ? WATER : 0;
            // Behaviour 16 is water and gives 0x20000410 when the ground is not OVERHEAD; in the
            // short form below it gives 0x1010.
            habits.add_long(behaviour | terrain << 9 | layers << 29);
        } else {
            habits.add_word(ground.behaviour | layers << 12);
        }
    }
    const std::string label = "tileset." + name_;
    // Marked before the habits are added, so that the label points at the first one. Both must
    // stay in one block to keep their distance.
    grounds.mark(label + ".habits");
    grounds.add(habits);

    KitBlock header;
    header.add({1, first_ > 0 ? 1 : 0, 0, 0});
    header.add_pointer(kit_.label_of("tiles", wide_pack(tiles)));
    header.add_pointer(kit_.label_of("colours", palettes));
    header.add_pointer(label + ".grounds");
    const auto add_motion = [&] {
        if (motion.empty()) {
            header.add_long(0);
        } else {
            header.add_pointer(motion, 1); // as the processor jumps to short code
        }
    };
    // The two groups differ in order: here the motion comes before the habits, otherwise after
    // them.
    if (is_other) {
        add_motion();
    }
    header.add_pointer(label + ".habits");
    if (!is_other) {
        add_motion();
    }
    kit_.place(label + ".grounds", std::move(grounds));
    kit_.place(label, std::move(header));
}

} // namespace tavrel
