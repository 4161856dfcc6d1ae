/*
 * Shares out the 96 tile numbers of one tileset among the pictures that its maps show. The
 * constructor folds equal pictures into one and notes which have fixed numbers; add() enters pairs
 * of walk and picture in numbers_ with -1; choose() fills in the numbers and notes in taken_ which
 * picture each of them draws. The questions of(), saying(), grass() and strip() read the result
 * and have their answers only after choose(). A land added later would keep -1 for its new tiles,
 * and of() would answer 0 for them.
 */
#include "cartridge_kit/gen1/world/tile_numbers.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/gen1/layout/field_effects.h"

namespace tavrel {

namespace {

/// Numbers that some tileset takes for doors, mats, ledges, water or things that can be cut.
constexpr int SPOKEN_FOR[] = {1,  4,  5,  11, 13, 15, 18, 19, 20, 21, 23, 24, 26, 27, 28, 29,
                              30, 32, 34, 36, 39, 44, 46, 50, 51, 52, 54, 55, 56, 57, 58, 59,
                              61, 67, 72, 74, 75, 78, 80, 82, 83, 84, 85, 88, 90, 92, 94};

/// One leaves a map by walking down towards one of these.
constexpr int WAYS_DOWN[] = {23, 24, 18};

/// Ways of walking that this generation does not tell apart.
struct Alike {
    std::string_view walk, as;
};
constexpr Alike ALIKE[] = {{"grass", "floor"},   {"mat_down", "floor"},  {"mat_left", "floor"},
                           {"mat_up", "floor"},  {"mat_right", "floor"}, {"hop_down", "floor"},
                           {"headbutt", "wall"}, {"cave", "door"},       {"stairs", "door"}};

// Grass thus counts as floor, and caves and stairs as doors. A code without an entry stays as it
// is, so "cut" and "counter" keep their own meaning.
int plain_walk(int code) {
    for (const Alike& alike : ALIKE) {
        if (code == walk_code(alike.walk)) {
            return walk_code(alike.as);
        }
    }
    return code;
}

} // namespace

TileNumbers::TileNumbers(Gen1Kit& kit, const Scenery& scenery, const TilesetRules& rules)
    : rules_(rules), taken_(COUNT, -1) {
    for (const LandTile& tile : scenery.tiles()) {
        PixelBuffer picture = tile.picture;
        if (const auto shades = rules.shades.find(tile.colours); shades != rules.shades.end()) {
            for (std::uint8_t& pixel : picture.pixels) {
                // This comes before the search below, so tiles that look alike only after the
                // change still share one picture.
                pixel = shades->second[pixel];
            }
        }
        const auto known = std::ranges::find(pictures_, picture);
        // If nothing was found, known is the end, and the difference is the index that push_back()
        // is about to give the picture. It has to be taken first, since push_back() may invalidate
        // known.
        picture_of_.push_back(static_cast<int>(known - pictures_.begin()));
        if (known == pictures_.end()) {
            pictures_.push_back(std::move(picture));
        }
    }
    for (const auto& [name, number] : rules.tiles) {
        const int tile = scenery.tile_named(name);
        if (tile < 0) {
            kit.complain("first/tilesets.txt", rules.line, "There is no tile " + name + ".");
            continue;
        }
        // The number belongs to the picture, not the name: if two names show the same picture, the
        // later one in the map's order wins.
        fixed_[picture_of_[static_cast<std::size_t>(tile)]] = number;
    }
}

// One picture as floor, as wall and in another quarter makes three keys. The two that speak need
// numbers of their own, while the silent one can share.
TileNumbers::Tile TileNumbers::tile_of(const LandCell& cell, int quarter) const {
    return {quarter == LOWER_LEFT ? plain_walk(cell.walk) : SAYS_NOTHING,
            picture_of_[static_cast<std::size_t>(cell.tiles[static_cast<std::size_t>(quarter)])]};
}

void TileNumbers::add(const Land& land, const Scenery& scenery) {
    for (int y = 0; y < land.height(); ++y) {
        for (int x = 0; x < land.width(); ++x) {
            const LandCell cell = scenery.cell(land, x, y);
            for (int quarter = 0; quarter < 4; ++quarter) {
                if (cell.walk == walk_code("cut")) { // which the game shows falling apart
                    const auto place = static_cast<std::size_t>(quarter);
                    // The game draws the falling tree with numbers of its own, so they override
                    // whatever the rules fixed for these pictures.
                    fixed_[picture_of_[static_cast<std::size_t>(cell.tiles[place])]] =
                        Gen1Layout::CUT_TREE_TILES[place];
                }
                numbers_.try_emplace(tile_of(cell, quarter), -1);
            }
            // This asks for the cell's own walk, since tile_of() has already turned grass into
            // floor. The last such cell decides.
            if (cell.walk == walk_code("grass")) {
                grass_tile_ = tile_of(cell, LOWER_LEFT + 1);
            }
        }
    }
}

/// Those go first that have least choice, those last that say nothing.
void TileNumbers::choose() {
    // Each round tries only tiles still without a number, so one that got none is asked again in
    // any later round that suits it.
    const auto choose_if = [&](auto&& chooses) {
        for (auto& [tile, number] : numbers_) {
            if (number < 0 && chooses(tile)) {
                number = number_for(tile);
                if (number >= 0) {
                    taken_[static_cast<std::size_t>(number)] = tile.picture;
                }
            }
        }
    };
    const auto speaks = [](const Tile& tile) { return tile.walk != SAYS_NOTHING; };
    // If a floor and a wall show the same fixed picture, the floor gets the fixed number and the
    // wall has to look for another.
    choose_if([&](const Tile& tile) {
        return speaks(tile) && tile.walk != walk_code("wall") && fixed_.contains(tile.picture);
    });
    choose_if([&](const Tile& tile) { return speaks(tile) && fixed_.contains(tile.picture); });
    choose_if([&](const Tile& tile) { return fixed_.contains(tile.picture); });
    choose_if(speaks);
    // Silent tiles wait for those that speak, because number_for() lets them share a number that
    // already draws their picture.
    choose_if([](const Tile&) { return true; });
    for (auto& [tile, number] : numbers_) {
        number = number < 0 ? nearest(tile) : number;
    }
}

/// Whoever came too late looks like something else that says the same.
int TileNumbers::nearest(const Tile& tile) const {
    const PixelBuffer& wanted = pictures_[static_cast<std::size_t>(tile.picture)];
    // One more than a tile has pixels, so even a picture that differs everywhere can be chosen. On
    // a tie the first one stays.
    int best = 0, least = TILE * TILE + 1;
    for (const auto& [other, number] : numbers_) {
        if (number < 0 || (tile.walk != SAYS_NOTHING && tile.walk != other.walk)) {
            continue;
        }
        const Bytes& pixels = pictures_[static_cast<std::size_t>(other.picture)].pixels;
        int difference = 0;
        for (std::size_t i = 0; i < pixels.size(); ++i) {
            difference += pixels[i] != wanted.pixels[i];
        }
        if (difference < least) {
            least = difference;
            best = number;
        }
    }
    return best;
}

/// -1 if there is none left.
int TileNumbers::number_for(const Tile& tile) {
    const auto is_free = [&](int number) { return taken_[static_cast<std::size_t>(number)] < 0; };
    if (const auto same = std::ranges::find(taken_, tile.picture);
        tile.walk == SAYS_NOTHING && same != taken_.end()) {
        return static_cast<int>(same - taken_.begin());
    }
    if (const auto fixed = fixed_.find(tile.picture);
        fixed != fixed_.end() && is_free(fixed->second)) {
        return fixed->second;
    }
    // Doors without a fixed number use up the listed ways in order. With two ways, a third such
    // picture gets -1 and is left to nearest(), which looks only among tiles of the same walk.
    if (tile.walk == walk_code("door")) {
        return next_way_ < rules_.ways.size() ? rules_.ways[next_way_++] : -1;
    }
    if (tile.walk == walk_code("beyond")) {
        const auto* const way = std::ranges::find_if(WAYS_DOWN, is_free);
        return way == std::end(WAYS_DOWN) ? -1 : *way;
    }
    // Silent tiles may use up numbers with a meaning, because the game asks only the lower left
    // quarter how one walks. Tiles that speak go on to the search below, which leaves those
    // numbers out.
    if (tile.walk == SAYS_NOTHING) {
        const auto* const spare = std::ranges::find_if(SPOKEN_FOR, is_free);
        if (spare != std::end(SPOKEN_FOR)) {
            return *spare;
        }
    }
    for (int number = 0; number < COUNT; ++number) {
        if (is_free(number) && !std::ranges::count(SPOKEN_FOR, number)) {
            return number;
        }
    }
    return -1;
}

int TileNumbers::of(const LandCell& cell, int quarter) const {
    const auto number = numbers_.find(tile_of(cell, quarter));
    return number == numbers_.end() ? 0 : std::max(number->second, 0);
}

// grass_tile_ starts as {-1, -1}, a key that add() never makes because pictures count from 0; so a
// tileset without grass answers 255.
int TileNumbers::grass() const {
    constexpr int NONE = 255;
    const auto number = numbers_.find(grass_tile_);
    return number == numbers_.end() ? NONE : number->second;
}

// The word must be one that plain_walk() leaves alone: "grass" finds nothing, while "floor" finds
// the grass too. A number can come twice if nearest() gave it to several tiles.
std::vector<int> TileNumbers::saying(std::string_view walk) const {
    std::vector<int> tiles;
    for (const auto& [tile, number] : numbers_) {
        if (tile.walk == walk_code(walk)) {
            tiles.push_back(number);
        }
    }
    return tiles;
}

PixelBuffer TileNumbers::strip() const {
    PixelBuffer strip(COUNT * TILE, TILE);
    for (int number = 0; number < COUNT; ++number) {
        if (const int picture = taken_[static_cast<std::size_t>(number)]; picture >= 0) {
            strip.blit(pictures_[static_cast<std::size_t>(picture)], number * TILE, 0);
        }
    }
    return strip;
}

} // namespace tavrel
