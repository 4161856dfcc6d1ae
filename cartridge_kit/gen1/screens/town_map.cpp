#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/gen2/graphics/sheet_parts.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr const char* FILE_NAME = "first/town_map.txt";

/// The region's letters in the order of their tiles.
constexpr std::string_view LETTERS = "~w.f^=|+";
constexpr char TOWN = 'O';
constexpr int TOWN_TILE = 11, COLUMNS = 20, ROWS = 18;

int tile_of(char letter) {
    const std::size_t tile = LETTERS.find(letter);
    return letter == TOWN ? TOWN_TILE : tile == LETTERS.npos ? 0 : static_cast<int>(tile);
}

/// Runs of up to 15 equal tiles, one a byte.
void write_region(Gen1Kit& kit) {
    constexpr const char* SHARED = "town_map.txt";
    std::string land;
    const std::vector<SourceLine> lines = kit.country(SHARED);
    for (const Statement& region : statements_of(lines)) {
        for (const Statement& part : statements_of(region.below)) {
            for (const SourceLine& row : part.below) {
                land += region.text == "region quessaly" && part.text == "land" ? row.text : "";
            }
        }
    }
    if (land.size() != std::size_t{COLUMNS} * ROWS) {
        kit.complain("town_map.txt: The region quessaly has no whole map.");
    }
    constexpr std::size_t LONGEST = 15;
    KitBlock runs;
    for (std::size_t at = 0; at < land.size();) {
        const std::size_t end = std::min(land.find_first_not_of(land[at], at), land.size());
        const std::size_t length = std::min(end - at, LONGEST);
        runs.add(tile_of(land[at]) << 4 | static_cast<int>(length));
        at += length;
    }
    runs.add(0);
    kit.place("@town_map_rle", std::move(runs));
}

struct Spot {
    int map = 0, column = 0, row = 0;
    std::string name;

    /// Markers stand two columns and one row further on.
    int cell() const { return (row - 1) << 4 | (column - 2); }
};

class MapWriter {
public:
    explicit MapWriter(Gen1Kit& kit) : kit_(kit) {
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
        const Spot nowhere{0, 2, 1, "THE SEA"};
        KitBlock outdoors, indoors;
        for (int map = 0; map < OUTDOORS; ++map) {
            const auto place = std::ranges::find(places_, map, &Spot::map);
            add_entry(outdoors, place == places_.end() ? nowhere : *place);
        }
        for (const Spot& spot : indoors_) {
            indoors.add(spot.map + 1);
            add_entry(indoors, spot);
        }
        outdoors.mark("@internal_map_entries");
        outdoors.add(indoors);
        outdoors.add(names_);
        kit_.place("@external_map_entries", std::move(outdoors));

        Bytes order;
        for (std::size_t i = 0; i < VISITS; ++i) {
            order.push_back(static_cast<std::uint8_t>(places_[i % places_.size()].map));
        }
        kit_.place("@town_map_order", std::move(order));
        write_flights();
    }

private:
    void read(const Statement& statement) {
        const std::vector<std::string_view> words = words_of(statement);
        const bool town = words[0] == "town";
        if (words.size() != (town ? 7U : 5U) || number_word(words[1]) < 0) {
            kit_.complain(FILE_NAME, statement.line, "A place has a map, a column, a row, a name.");
            return;
        }
        Spot spot{number_word(words[1]), number_word(words[2]), number_word(words[3]),
                  name_word(words[4])};
        (words[0] == "to" ? indoors_ : places_).push_back(spot);
        if (town) {
            flights_.push_back({spot.map, number_word(words[6]), number_word(words[5]), {}});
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
            const Spot& flight = flights_[i % flights_.size()];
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
    std::vector<Spot> places_, indoors_, flights_;
    KitBlock names_;
};

} // namespace

void Gen1Topics::write_town_map(Gen1Kit& kit) {
    const TileSheets sheets = read_tile_sheets(kit, "first/tiles.txt");
    kit.place("@world_map_tiles", VellTiles::encode_tiles(tile_strip(kit, sheets, "region")));
    write_region(kit);
    MapWriter(kit).write();
}

} // namespace tavrel
