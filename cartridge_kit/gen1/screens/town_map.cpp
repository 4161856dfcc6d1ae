/*
 * Builds the town map's data: tile graphics, run-length coded land, a table of map positions and
 * names, the order of visits and the flight records. The region is read first, since both the land
 * and the MapWriter take from it. The MapWriter's constructor looks up the places named in
 * first/town_map.txt and keeps them as visits and flights, which write() then lays out. Names
 * gather in one shared block while the position tables are built, so it is appended after them.
 */
#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/gen2/graphics/sheet_parts.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr const char* FILE_NAME = "first/town_map.txt";

/// The region's letters in the order of their tiles. Nobody draws the crosses.
constexpr std::string_view LETTERS = "~w.f^=|+xxxOx ";
constexpr char PAPER = ' ';
constexpr int COLUMNS = 20, ROWS = 18;

// A letter's tile is its index in LETTERS, so '~' is 0 and the blank is 13. An unknown letter also
// gives 0 and is drawn like '~' without complaint.
int tile_of(char letter) {
    const std::size_t tile = LETTERS.find(letter);
    return tile == LETTERS.npos ? 0 : static_cast<int>(tile);
}

/// A place by its column and row.
struct Spot {
    int column = 0, row = 0;
    std::string name;

    /// Markers stand two columns and one row further on.
    int cell() const { return (row - 1) << 4 | (column - 2); }
};

/// The region as all cartridges show it.
struct Region {
    std::string land;
    std::vector<Spot> places;
};
Region read_region(Gen1Kit& kit) {
    Region region;
    const std::vector<SourceLine> lines = kit.country("town_map.txt");
    for (const Statement& statement : statements_of(lines)) {
        if (statement.text != "region quessaly") {
            continue;
        }
        for (const Statement& part : statements_of(statement.below)) {
            for (const SourceLine& line : part.below) {
                const std::vector<std::string_view> words = words_of(line.text);
                if (part.text == "land") {
                    // Lines are joined without breaks, so each should be 20 letters long; only the
                    // total of 360 is checked below.
                    region.land += line.text;
                } else if (words.size() > 2) {
                    // The name runs from the third word to the end of the line, blanks included.
                    // The subtraction works because the words are views into line.text.
                    std::string name = line.text.substr(
                        static_cast<std::size_t>(words[2].data() - line.text.data()));
                    std::ranges::replace(name, '/', ' ');
                    region.places.push_back({number_word(words[0]), number_word(words[1]), name});
                }
            }
        }
    }
    if (region.land.size() != std::size_t{COLUMNS} * ROWS) {
        kit.complain("town_map.txt: The region quessaly has no whole map.");
    }
    return region;
}

/// Runs of up to 15 equal tiles, one a byte. The first row is paper, on which the game writes.
void write_land(Gen1Kit& kit, std::string land) {
    constexpr std::size_t LONGEST = 15;
    land.replace(0, COLUMNS, COLUMNS, PAPER);
    KitBlock runs;
    for (std::size_t at = 0; at < land.size();) {
        // A run may cross the end of a row, and a long one is split: the first row's blanks begin
        // with 13 << 4 | 15 = 0xDF. At the end of the map the search gives npos, which min turns
        // into the size.
        const std::size_t end = std::min(land.find_first_not_of(land[at], at), land.size());
        const std::size_t length = std::min(end - at, LONGEST);
        runs.add(tile_of(land[at]) << 4 | static_cast<int>(length));
        at += length;
    }
    // Zero can end the list because a run's length is at least 1.
    runs.add(0);
    kit.place("@town_map_rle", std::move(runs));
}

class MapWriter {
public:
    MapWriter(Gen1Kit& kit, const Region& region) : kit_(kit), region_(region) {
        const std::vector<SourceLine> lines = kit.country(FILE_NAME);
        for (const Statement& statement : statements_of(lines)) {
            read(statement);
        }
        if (places_.empty() || indoors_.empty()) {
            kit.complain("first/town_map.txt has no places.");
        }
    }

    void write() {
        constexpr int OUTDOORS = 37;
        constexpr std::size_t VISITS = 47;
        const Spot nowhere{2, 1, "THE SEA"};
        KitBlock outdoors, indoors;
        for (int map = 0; map < OUTDOORS; ++map) {
            // The first line for a map wins; a map without one gets cell 0 and the name THE SEA.
            const auto place = std::ranges::find(places_, map, &Visit::map);
            add_entry(outdoors, place == places_.end() ? nowhere : place->spot);
        }
        for (const Visit& last : indoors_) {
            // The number stored is one past the map in the line, so 40 becomes 41.
            indoors.add(last.map + 1);
            add_entry(indoors, last.spot);
        }
        outdoors.mark("@internal_map_entries");
        outdoors.add(indoors);
        outdoors.add(names_);
        kit_.place("@external_map_entries", std::move(outdoors));

        Bytes order;
        for (std::size_t i = 0; i < VISITS; ++i) {
            // Fewer than 47 places start over: with 40, the last seven entries repeat the first
            // seven.
            order.push_back(static_cast<std::uint8_t>(places_[i % places_.size()].map));
        }
        kit_.place("@town_map_order", std::move(order));
        write_flights();
    }

private:
    struct Visit {
        int map;
        Spot spot;
    };
    struct Flight {
        int map, row, column;
    };

    void read(const Statement& statement) {
        const std::vector<std::string_view> words = words_of(statement);
        const bool town = words[0] == "town";
        // A town line has five words, the others three; a wrong count gives -1, which skips the
        // lookup and ends in the complaint.
        const int map = words.size() == (town ? 5U : 3U) ? number_word(words[1]) : -1;
        const auto spot = map < 0
                              ? region_.places.end()
                              : std::ranges::find(region_.places, name_word(words[2]), &Spot::name);
        if (spot == region_.places.end()) {
            kit_.complain(FILE_NAME, statement.line, "A line has a map and a place of the region.");
            return;
        }
        (words[0] == "to" ? indoors_ : places_).push_back({map, *spot});
        if (town) {
            flights_.push_back({map, number_word(words[3]), number_word(words[4])});
        }
    }

    /// The cell, and the address of the name; equal names are stored once.
    void add_entry(KitBlock& table, const Spot& spot) {
        const std::string label = "town_map.name." + spot.name;
        table.add(spot.cell());
        table.add_near(label);
        if (!names_.labels.contains(label)) {
            names_.mark(label);
            names_.add(kit_.string(spot.name));
        }
    }

    /// Thirteen towns can be flown to, each by a record with the cell.
    void write_flights() {
        constexpr std::size_t FLIGHTS = 13;
        KitBlock table, records;
        for (std::size_t i = 0; i < FLIGHTS; ++i) {
            // With 11 towns, records 11 and 12 repeat the first two under labels of their own;
            // towns beyond 13 are left out.
            const Flight& flight = flights_[i % flights_.size()];
            const std::string label = "town_map.flight." + std::to_string(i);
            table.add({flight.map, 0});
            table.add_near(label);
            records.mark(label);
            records.add({0, 0, flight.row, flight.column, flight.row % 2, flight.column % 2});
        }
        table.add(records);
        kit_.place("@fly_warps", std::move(table));
    }

    Gen1Kit& kit_;
    const Region& region_;
    std::vector<Visit> places_, indoors_;
    std::vector<Flight> flights_;
    KitBlock names_;
};

} // namespace

void Gen1Topics::write_town_map(Gen1Kit& kit) {
    const TileSheets sheets = read_tile_sheets(kit, "first/tiles.txt");
    kit.place("@world_map_tiles", VellTiles::encode_tiles(tile_strip(kit, sheets, "region")));
    const Region region = read_region(kit);
    write_land(kit, region.land);
    MapWriter(kit, region).write();
}

} // namespace tavrel
