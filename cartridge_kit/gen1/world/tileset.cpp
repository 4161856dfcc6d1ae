/*
 * Turns the statements of first/tilesets.txt and of the annexes into the cartridge's tilesets.
 * read_rules() makes a TilesetRules of each block; a TilesetWriter then reads the scenery, numbers
 * the tiles, lays out the blocks of the maps and places all this under labels made from the
 * tileset's number. The records it answers with point at those labels and are joined in order of
 * number at the end. FirstLooks brings the caller each map's tileset, the block around it and its
 * computers.
 */
#include <algorithm>
#include <array>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/drawing.h"
#include "cartridge_kit/gen1/world/first_world.h"
#include "cartridge_kit/gen1/world/tile_numbers.h"
#include "cartridge_kit/land/tileset_plan.h"
#include "cartridge_kit/terminators.h"
#include "game/core/text.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/tilesets.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr const char* FILE_NAME = "first/tilesets.txt";
constexpr std::string_view ANNEX = "annex/"; ///< files that lie there

/// Things that one can read wherever they stand; each has a shared text.
constexpr std::string_view READABLE[] = {"books", "shelf", "map", "window", "tv", "radio"};

std::vector<int> read_numbers(std::span<const std::string_view> words) {
    std::vector<int> numbers;
    std::ranges::transform(words, std::back_inserter(numbers), number_word);
    return numbers;
}

// False means an unknown word or the wrong count of words after it, such as an odd one after
// "tiles". A second "maps", "ways" or "blocks" replaces the first, while "tiles" adds up and keeps
// the first number that a name was given.
bool read_rule(TilesetRules& rules, const std::vector<std::string_view>& words) {
    const auto rest = std::span(words).subspan(1);
    if (words[0] == "maps") {
        rules.maps.assign(rest.begin(), rest.end());
    } else if (words[0] == "ways") {
        rules.ways = read_numbers(rest);
    } else if (words[0] == "blocks") {
        rules.blocks = read_numbers(rest);
    } else if (words[0] == "tiles" && rest.size() % 2 == 0) {
        for (std::size_t i = 0; i < rest.size(); i += 2) {
            rules.tiles.emplace(rest[i], number_word(rest[i + 1]));
        }
    } else if (words[0] == "shades" && rest.size() > 1 && rest.back().size() == 4) {
        // The last word draws four pixels, and pixel n is what shade n turns into. The words
        // before it are the palettes that change so: three words after "shades" are two palettes
        // and one row.
        PixelBuffer shades(4, 1);
        if (!draw_row(shades, 0, 0, rest.back())) {
            return false;
        }
        for (const std::string_view name : rest.first(rest.size() - 1)) {
            const auto colours = std::ranges::find(land_colours(), name);
            if (colours == land_colours().end()) {
                return false;
            }
            // The key is the palette's place in land_colours(), which TileNumbers looks up by a
            // tile's colours.
            rules.shades[static_cast<int>(colours - land_colours().begin())] = shades.pixels;
        }
    } else {
        return false;
    }
    return true;
}

// One bad heading gives up all tilesets, whereas a bad rule below a heading is complained of and
// passed over.
std::vector<TilesetRules> read_rules(Gen1Kit& kit) {
    std::vector<TilesetRules> tilesets;
    std::vector<SourceLine> lines = kit.country(FILE_NAME);
    for (const std::string& annex : kit.annexes()) {
        std::ranges::move(kit.country(annex + "/tilesets.txt"), std::back_inserter(lines));
    }
    for (const Statement& block : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(block);
        TilesetRules& rules = tilesets.emplace_back();
        rules.line = block.line;
        // A heading needs at least three words: "tileset", the number and one file. With fewer,
        // the -1 makes the check below fail.
        rules.number = words.size() > 2 ? number_word(words[1]) : -1;
        if (words[0] != "tileset" || rules.number < 0 ||
            rules.number >= Gen1Layout::tileset_count(kit.id())) {
            kit.complain(FILE_NAME, block.line, "A tileset has a number and files.");
            return {};
        }
        for (const std::string_view file : std::span(words).subspan(2)) {
            // "annex/x" becomes the kit's annex, a slash and "x"; other names stay as they are.
            const bool lies_there = file.starts_with(ANNEX);
            rules.files.push_back((lies_there ? kit.annex + "/" : std::string()) +
                                  std::string(file.substr(lies_there ? ANNEX.size() : 0)));
        }
        for (const Statement& part : statements_of(block.below)) {
            if (!read_rule(rules, words_of(part))) {
                kit.complain(FILE_NAME, part.line, "A tileset has no such rule.");
            }
        }
    }
    return tilesets;
}

/// One tileset with the blocks of its maps.
class TilesetWriter {
public:
    // The writer keeps a reference to the rules and pointers into the country, so both must
    // outlive it.
    TilesetWriter(Gen1Kit& kit, const FirstCountry& country, const TilesetRules& rules)
        : kit_(kit),
          rules_(rules),
          scenery_(kit),
          label_("land." + std::to_string(rules.number)),
          blocks_(Gen1Layout::tileset_blocks(kit.id())[static_cast<std::size_t>(rules.number)]) {
        for (const std::string& file : rules.files) {
            scenery_.read(file);
        }
        for (const std::string& name : rules.maps) {
            const FirstMap* map = country.find(name);
            if (!map) {
                kit.complain(FILE_NAME, rules.line, "There is no map " + name + ".");
                continue;
            }
            // Its colours would be those of the place before, and others on the way back.
            if (Gen1Layout::is_outside_tileset(rules.number) &&
                map->map.number >= Gen1Layout::FIRST_INDOOR_MAP) {
                kit.complain(FILE_NAME, rules.line, name + " has the number of a room.");
            }
            // This is also reached after the complaint about a room, so such a map is still built
            // with this tileset.
            maps_.push_back(&map->map);
        }
    }

    /// Answers with the twelve bytes by which the cartridge knows the tileset.
    KitBlock write(FirstLooks& looks) {
        TileNumbers numbers(kit_, scenery_, rules_);
        const std::vector<Scenery::Pinned> fixed = fixed_blocks();
        // All that can be shown has to be in before choose(): the lands, what lies outside them,
        // and the fixed blocks, which may hold tiles that no map shows.
        for (const KitMap* map : maps_) {
            numbers.add(map->land, scenery_);
            numbers.add(map->outside(), scenery_);
        }
        for (const Scenery::Pinned& block : fixed) {
            numbers.add(block.land, scenery_);
        }
        numbers.choose();

        // The plan learns tile numbers through this callback, so it can be used only once they are
        // chosen. The callback holds numbers by reference, and both end with write().
        TilesetPlan plan(
            kit_, scenery_, blocks_,
            [&](const LandCell& cell, int quarter) { return numbers.of(cell, quarter); }, fixed);
        for (const KitMap* map : maps_) {
            kit_.place("maps." + map->name + ".blocks", plan.blocks_of(map->land, map->name),
                       Place::in_bank_of("scripts." + map->file));
            // The first block stands for all that lies outside the map; if there is none, block 0
            // does.
            const Bytes outside = plan.blocks_of(map->outside(), "beyond " + map->name);
            looks[map->name] = {rules_.number, outside.empty() ? 0 : outside[0],
                                computers_on(*map)};
        }
        place(numbers, plan);
        for (const std::string_view thing : READABLE) {
            for (const int tile : numbers.saying(thing)) {
                // An entry is the tileset, the tile and the text. A thing without a shared text of
                // its own gets text 1.
                readables_.add(
                    {rules_.number, tile, kit_.names.find("shared text", thing).value_or(1)});
            }
        }
        return record(numbers);
    }

    /// What can be read wherever it stands: the tile, and the number of the shared text.
    const KitBlock& readables() const { return readables_; }

private:
    /// Where no sign says what happens.
    std::vector<Point> computers_on(const KitMap& map) const {
        std::vector<Point> cells;
        for (int y = 0; y < map.land.height(); ++y) {
            for (int x = 0; x < map.land.width(); ++x) {
                const auto says = [&](const KitMap::Sign& sign) {
                    return sign.x == x && sign.y == y;
                };
                if (scenery_.cell(map.land, x, y).walk == walk_code("pc") &&
                    std::ranges::none_of(map.signs, says)) {
                    cells.push_back({x, y});
                }
            }
        }
        return cells;
    }

    /// Of several blocks with one number the last counts.
    std::vector<Scenery::Pinned> fixed_blocks() const {
        std::vector<Scenery::Pinned> blocks;
        for (const int number : rules_.blocks) {
            const auto& all = scenery_.pinned();
            const auto block = std::find_if(all.rbegin(), all.rend(), [&](const auto& pinned) {
                return pinned.number == number;
            });
            if (block == all.rend()) {
                kit_.complain(FILE_NAME, rules_.line, "No file has such a block.");
                continue;
            }
            blocks.push_back(*block);
        }
        return blocks;
    }

    /// Tiles, and right behind them the blocks.
    void place(const TileNumbers& numbers, const TilesetPlan& plan) {
        KitBlock land(VellTiles::encode_tiles(numbers.strip()));
        land.mark(label_ + ".blocks");
        // Taken while only the tiles are in, so it comes to the tiles plus as many blocks as the
        // edition has room for. Once the plan's blocks were in, they would be counted twice.
        // fill_to() then makes up for those the plan did not need.
        const std::size_t size =
            land.size() + static_cast<std::size_t>(blocks_) * Gen1Layout::TILESET_BLOCK_TILES;
        for (const TilesetPlan::Block& block : plan.blocks()) {
            land.add(ByteView(block.tiles));
        }
        land.fill_to(size);
        kit_.place(label_, std::move(land));

        KitBlock passable;
        // These two words are enough: TileNumbers has already counted grass, mats and ledges as
        // floor, and caves and stairs as doors.
        for (const char* walk : {"floor", "door"}) {
            for (const int tile : numbers.saying(walk)) {
                passable.add(tile);
            }
        }
        passable.add(END_OF_LIST);
        kit_.place(label_ + ".walk", std::move(passable),
                   Place::in_bank(kit_.layout.tileset_collision_bank));
    }

    // The game reads these fields by their place, so their order must stay: bank, then the
    // addresses of blocks, tiles and walk list, then counters, grass and what moves.
    KitBlock record(const TileNumbers& numbers) const {
        constexpr int STILL = 0, WATER = 1, WATER_AND_FLOWERS = 2;
        KitBlock record;
        record.add_bank(label_);
        record.add_address(label_ + ".blocks");
        record.add_address(label_);
        record.add_address(label_ + ".walk");
        std::vector<int> counters = numbers.saying("counter");
        // Fills the places left over with the end mark, and drops counters for which there is no
        // place.
        counters.resize(Gen1Layout::TILESET_COUNTER_TILES, END_OF_LIST);
        for (const int tile : counters) {
            record.add(tile);
        }
        record.add(numbers.grass());
        // The flower is asked for first, because its value stands for water as well; a tileset
        // with both must not end up with water alone.
        record.add(rules_.tiles.contains("flower") ? WATER_AND_FLOWERS
                   : rules_.tiles.contains("sea")  ? WATER
                                                   : STILL);
        return record;
    }

    Gen1Kit& kit_;
    const TilesetRules& rules_;
    Scenery scenery_;
    const std::string label_;
    const int blocks_;
    std::vector<const KitMap*> maps_;
    KitBlock readables_;
};

} // namespace

FirstLooks write_first_tilesets(Gen1Kit& kit, const FirstCountry& country) {
    FirstLooks looks;
    std::map<int, KitBlock> records;
    KitBlock water, readables;
    // The list of rules lives until the loop ends, as each writer's reference to them requires.
    for (const TilesetRules& rules : read_rules(kit)) {
        TilesetWriter writer(kit, country, rules);
        records[rules.number] = writer.write(looks);
        if (rules.tiles.contains("sea")) {
            water.add(rules.number);
        }
        readables.add(writer.readables());
    }
    // Each list needs its end mark just once, behind the entries of all tilesets.
    water.add(END_OF_LIST);
    readables.add(END_OF_LIST);
    kit.place("@water_tilesets", std::move(water));
    kit.place("@bookshelf_tiles", std::move(readables));

    KitBlock all;
    for (int number = 0; number < Gen1Layout::tileset_count(kit.id()); ++number) {
        const auto own = records.find(number); // those that nobody uses look like the first
        // Tileset 0 must have rules for this, since its record fills every gap in the table.
        all.add(own == records.end() ? records[0] : own->second);
    }
    kit.place("@tilesets", std::move(all));
    return looks;
}

} // namespace tavrel
