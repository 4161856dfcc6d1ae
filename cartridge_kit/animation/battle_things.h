#pragma once

#include <array>
#include <map>
#include <string>

#include "cartridge_kit/gen2/country_file.h"
#include "cartridge_kit/sketch/sketch_book.h"

namespace tavrel {

/// What battle animations show: sheets of pictures, the frames that these make, and the objects
/// that fly about with them. country/battle/things.txt explains how they are told.
///
/// Scripts find a sheet under "gfx" and an object under "obj" among the kit's names.
class BattleThings {
public:
    explicit BattleThings(Gen2Kit& kit);

    void write();

private:
    struct Picture {
        int sheet = 0, first_tile = 0, set = 0;
    };

    void read_sheet(const Statement& sheet, const SketchBook& sketches);
    void read_frames(const Statement& frames);
    void read_object(const Statement& object);
    void add_battler_rows();

    /// A set of sprites, row by row or column by column, that are shown round or below a point.
    int add_set(int first_tile, int columns, int rows, int left, int top, bool by_columns = false);
    int add_frameset(const Statement* told, Bytes stream, int number);

    Gen2Kit& kit_;
    CountryFile file_;
    std::array<Bytes, 42> sheets_;
    std::map<std::string, Picture, std::less<>> pictures_;
    std::map<std::string, std::pair<int, int>, std::less<>> frames_; ///< frameset and sheet
    std::map<int, Bytes> framesets_, objects_;
    KitBlock sets_, sprites_;
    int set_count_ = 0;
};

} // namespace tavrel
