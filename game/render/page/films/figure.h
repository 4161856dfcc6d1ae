#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "game/render/page/cells/cell_map.h"

namespace tavrel {

/// How a tile of a figure is shown.
struct ObjectLook {
    int palette = 0;
    bool behind = false; ///< the background covers it
    bool operator==(const ObjectLook&) const = default;
};

/// A tile of a figure, from the figure's place.
struct FigurePart {
    Point at;
    int tile = 0; ///< from the figure's first
    TileFlips flips{};
    ObjectLook look{};
};

/// What an actor of a movie looks like at a moment: tiles, in the order in which the handheld draws
/// them. Each movie has a numbered list of them.
class Figure {
public:
    static constexpr int SHEET_COLUMNS = 16;

    explicit Figure(int first_tile) : first_tile_(first_tile) {}

    Figure& add(FigurePart part);

    /// A part of a sheet that is so many tiles wide, with its upper left at a point and a tile.
    /// Each # stands for a tile that is there.
    Figure& add(Point corner, std::span<const std::string_view> rows, int tile = 0,
                int sheet_columns = SHEET_COLUMNS, ObjectLook look = {});

    /// All tiles of a rectangle.
    Figure& add(Point corner, Size tiles, int tile = 0, int sheet_columns = SHEET_COLUMNS,
                ObjectLook look = {});

    /// The upper left quarter, turned round for the three others.
    Figure& add_mirrored(Size tiles, std::span<const int> quarter, ObjectLook look = {});

    int first_tile() const { return first_tile_; }
    std::span<const FigurePart> parts() const { return parts_; }
    int size() const { return static_cast<int>(parts_.size()); } ///< in the handheld's objects

private:
    int first_tile_;
    std::vector<FigurePart> parts_;
};

/// A figure of a movie at its place.
struct PlacedFigure {
    int figure = 0; ///< its number
    Point at;       ///< as the handheld counts: (8, 16) is the picture's corner
    TileFlips flips{};
    int tile = 0;             ///< where its tiles have been loaded
    bool second_bank = false; ///< of the video memory
    bool operator==(const PlacedFigure&) const = default;
};

/// One of the handheld's objects: a tile with its corner on the picture.
struct ScreenObject {
    Point at;
    int tile = 0;
    TileFlips flips{};
    ObjectLook look{};
    bool second_bank = false;
    bool operator==(const ScreenObject&) const = default;
};

/// The objects that show the figures, the first in front. Those that the handheld has no room for
/// are left out.
std::vector<ScreenObject> objects_of(std::span<const PlacedFigure> placed,
                                     std::span<const Figure> figures);

} // namespace tavrel
