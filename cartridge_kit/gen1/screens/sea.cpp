#include "cartridge_kit/gen1/screens/sea.h"

#include <algorithm>
#include <array>

#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/layout/surfing.h"

namespace tavrel {

namespace {

using namespace Gen1Layout;

constexpr int FLAT = 116; ///< the line of calm water, as objects count
constexpr int BOTTOM_ROW = 13, HORIZON_ROW = 6, ROWS = 16;

using Column = std::array<int, ROWS>;

/// Water from the horizon down, and a wave up to a row, with the tile that is its surface.
Column column(int surface_row, int surface) {
    Column tiles{};
    for (int row = HORIZON_ROW; row < ROWS; ++row) {
        const bool below = row > surface_row && row <= BOTTOM_ROW + 1;
        tiles[static_cast<std::size_t>(row)] = row == surface_row ? surface
                                               : below            ? Sea::BODY
                                                                  : Sea::WATER;
    }
    return tiles;
}
const Column CALM = column(ROWS, Sea::WATER);

/// Two columns of tiles and the lines of water at their left edges.
struct Slice {
    int left = FLAT, right = FLAT;
    std::array<Column, 2> columns = {CALM, CALM};
};

/// A wave that rises by so many slices: a slope, a crest with a flat top, and a slope down.
std::vector<Slice> wave(int height) {
    constexpr int TILE_LINES = 8;
    const auto top = [](int row) { return row * TILE_LINES; };
    const auto bottom = [](int row) { return row * TILE_LINES + TILE_LINES - 1; };
    std::vector<Slice> slices;
    int row = BOTTOM_ROW;
    for (; height > 0; --height, row -= 2) {
        slices.push_back({bottom(row),
                          bottom(row - 1),
                          {column(row, Sea::RISING), column(row - 1, Sea::RISING)}});
    }
    slices.push_back({bottom(row), top(row), {column(row, Sea::CREST), column(row, Sea::FACE)}});
    for (; row <= BOTTOM_ROW; row += 2) {
        slices.push_back(
            {top(row), top(row + 1), {column(row, Sea::FALLING), column(row + 1, Sea::FALLING)}});
    }
    return slices;
}

/// Blocks of two by two tiles, and the patterns of eight blocks that slices are made of.
class Patterns {
public:
    int number_of(const Slice& slice) {
        Bytes pattern;
        for (std::size_t row = 0; row < ROWS; row += 2) {
            const auto& [left, right] = slice.columns;
            Bytes block;
            for (const int tile : {left[row], right[row], left[row + 1], right[row + 1]}) {
                block.push_back(static_cast<std::uint8_t>(tile));
            }
            pattern.push_back(static_cast<std::uint8_t>(place_of(blocks, block)));
        }
        return place_of(patterns, pattern);
    }

    std::vector<Bytes> blocks, patterns;

private:
    static int place_of(std::vector<Bytes>& known, const Bytes& wanted) {
        const auto found = std::ranges::find(known, wanted);
        const auto place = static_cast<int>(found - known.begin());
        if (found == known.end()) {
            known.push_back(wanted);
        }
        return place;
    }
};

void add_rows(KitBlock& bank, const char* place, std::vector<Bytes> rows, std::size_t count) {
    bank.mark(place);
    rows.resize(count, rows.front());
    for (const Bytes& row : rows) {
        bank.add(row);
    }
}

} // namespace

KitBlock Sea::tables() {
    constexpr int BIG_WAVE = 106, WAY_BACK = 114; // the game asks for these by their numbers
    /// Which waves follow one another, for each that chance can choose.
    const std::vector<int> choices[SURFING_WAVE_STARTS] = {{1},    {2}, {1, 1}, {3},
                                                           {1, 2}, {2}, {3, 1}, {1}};
    Patterns patterns;
    patterns.number_of({}); // calm water is the first
    KitBlock bank, routines, starts;
    std::vector<std::string> labels(SURFING_WAVE_FUNCTIONS, "@surfing_choose_wave");
    const auto add_slice = [&](int number, const Slice& slice, int last, const char* next) {
        const std::string label = "sea.slice." + std::to_string(number);
        labels.at(static_cast<std::size_t>(number)) = label;
        routines.mark(label);
        routines.add({SCRIPT_LD_BC, slice.right, slice.left, SCRIPT_LD_DE});
        routines.add_near("@surfing_wave_patterns",
                          patterns.number_of(slice) * SURFING_WAVE_PATTERN_SIZE);
        routines.add(last);
        if (next) {
            routines.add_near(next);
        }
    };
    const auto add_waves = [&](int number, const std::vector<int>& heights) {
        std::vector<Slice> slices;
        for (const int height : heights) {
            const std::vector<Slice> more = wave(height);
            slices.insert(slices.end(), more.begin(), more.end());
        }
        for (const Slice& slice : slices) {
            const bool ends = &slice == &slices.back();
            add_slice(number++, slice, SCRIPT_JP,
                      ends ? "@surfing_reset_wave" : "@surfing_advance_wave");
        }
        return number;
    };
    starts.mark("@surfing_wave_starts");
    for (int number = 1; const std::vector<int>& heights : choices) {
        starts.add(number);
        number = add_waves(number, heights);
    }
    add_waves(BIG_WAVE, {3});
    add_slice(WAY_BACK, {}, SCRIPT_RET, nullptr);

    bank.mark("@surfing_wave_functions");
    for (const std::string& label : labels) {
        bank.add_near(label);
    }
    for (const char* routine :
         {"@surfing_choose_wave", "@surfing_advance_wave", "@surfing_reset_wave"}) {
        bank.mark(routine);
        bank.add(SCRIPT_RET);
    }
    bank.add(routines);
    bank.add(starts);
    add_rows(bank, "@surfing_metatiles", patterns.blocks, SURFING_METATILES);
    add_rows(bank, "@surfing_wave_patterns", patterns.patterns, SURFING_WAVE_PATTERNS);
    return bank;
}

} // namespace tavrel
