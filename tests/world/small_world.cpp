#include "tests/world/small_world.h"

#include <stdexcept>

namespace tavrel {

namespace {

constexpr int TILESET = 1, GEN1_TILESET = 0;
constexpr int BLOCK_TILES = 16, BLOCK_CELLS = 4;

struct Letter {
    char letter;
    int code;      ///< of the second generation
    int tile = -1; ///< of the first
};
constexpr Letter LETTERS[] = {
    {'.', 0x00, 44}, {'#', 0x07, 1}, {'~', 0x29, 20}, {'w', 0x18, 82}, {'W', 0x14}, {'i', 0x23},
    {'v', 0xA3, 55}, {'>', 0xA0},    {'_', 0x70},     {'D', 0x71, 27}, {'P', 0x60}, {'C', 0x90, 24},
    {'T', 0x12, 61}, {'H', 0x15},    {'F', 0x33},     {'@', 0x24},     {']', 0xB0}, {'p', 0x93},
};

} // namespace

SmallWorld::SmallWorld(std::string_view edition)
    : gen1_(edition == "tarsel" || edition == "miravo" || edition == "ostrin"), builder_(edition) {
    block("####"); // block 0 is never drawn by the second generation
}

int SmallWorld::code_of(char letter) const {
    for (const Letter& row : LETTERS) {
        if (row.letter == letter && (!gen1_ || row.tile >= 0)) {
            return gen1_ ? row.tile : row.code;
        }
    }
    throw std::invalid_argument(std::string("no such cell: ") + letter);
}

int SmallWorld::block(std::string_view cells) {
    return blocks_.emplace(cells, static_cast<int>(blocks_.size())).first->second;
}

SmallWorld& SmallWorld::map(MapId id, const std::vector<std::string>& rows, const Record& fields) {
    List blocks, collision;
    for (std::size_t y = 0; y < rows.size(); ++y) {
        for (const char letter : rows[y]) {
            collision.push_back(code_of(letter));
        }
        for (std::size_t x = 0; y % 2 == 0 && x < rows[y].size(); x += 2) {
            const std::string cells = rows[y].substr(x, 2) + rows.at(y + 1).substr(x, 2);
            blocks.push_back(cells == "####" ? block("#### ") : block(cells));
        }
    }
    Record row{{"group", id.group},
               {"number", id.number},
               {"tileset", gen1_ ? GEN1_TILESET : TILESET},
               {"environment", 2},
               {"width_blocks", rows[0].size() / 2},
               {"height_blocks", rows.size() / 2},
               {"border_block", block("####!")},
               {"blocks", std::move(blocks)},
               {"collision", std::move(collision)}};
    for (const auto& [key, value] : fields) {
        row[key] = value;
    }
    builder_.map(row);
    return *this;
}

void SmallWorld::build() {
    std::vector<int> meta(blocks_.size() * BLOCK_TILES), collision(blocks_.size() * BLOCK_CELLS);
    for (const auto& [cells, number] : blocks_) {
        for (int cell = 0; cell < BLOCK_CELLS; ++cell) {
            const int code = code_of(cells[cell]);
            collision[number * BLOCK_CELLS + cell] = code;
            const int corner = number * BLOCK_TILES + cell / 2 * 8 + cell % 2 * 2;
            for (const int tile : {0, 1, 4, 5}) {
                meta[corner + tile] = gen1_ ? code : number;
            }
        }
    }
    const int number = gen1_ ? GEN1_TILESET : TILESET;
    builder_.section(RomCache::WORLD_TILESETS,
                     List{Record{{"number", number},
                                 {"block_count", blocks_.size()},
                                 {"meta", List(meta.begin(), meta.end())},
                                 {"collision", List(collision.begin(), collision.end())},
                                 {"passable_tiles", List{44, 82, 27}},
                                 {"counter_tiles", List{24}},
                                 {"grass_tile", 82},
                                 {"water", true}}});
    game_ = std::make_unique<TestGame>(builder_.build());
}

const GameData& SmallWorld::data() {
    if (!game_) {
        build();
    }
    return **game_;
}

void SmallWorld::open(MapId map, Cell cell, std::shared_ptr<Gen2WorldState> state,
                      WorldParts parts) {
    api_ = Gen2WorldAPI::open(data(), map, cell, std::move(state), std::move(parts));
    if (!api_) {
        throw std::invalid_argument("no such map");
    }
}

} // namespace tavrel
