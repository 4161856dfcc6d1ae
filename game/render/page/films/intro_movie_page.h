#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>

#include "game/render/page/films/figure.h"

namespace tavrel {

class GameData;

/// The opening movie of the third second-generation edition at a moment, as the handheld's video
/// memory holds it.
struct IntroMovieView {
    /// Names of the sheets that are loaded.
    struct Sheets {
        std::string_view low;  ///< of the background
        int low_first = 0;     ///< its tile that is loaded first
        std::string_view high; ///< for the tiles from 128 on
        std::string_view objects, second_bank, high_objects;
    } sheets;

    /// Tiles that have been replaced.
    struct Overlay {
        int first = 0, count = 0;
        std::string_view sheet;
    } overlay;

    ByteView map, looks; ///< 32 x 32 tile numbers, and how each is shown
    ByteView screen_map; ///< 20 x 18 numbers in their place, if not empty

    int scroll_x = 0, scroll_y = 0;
    ByteView line_scrolls; ///< `scroll_x` of each line, where they differ

    std::span<const std::uint16_t> colours; ///< of eight palettes, then of eight for objects
    std::span<const PlacedFigure> figures;
};

/// Draws that movie: letters in the dark, a legendary beast that runs, and the edition's name.
class Gen2IntroMoviePage {
public:
    /// What its actors look like, by number.
    static std::span<const Figure> figures();

    /// Null without the movie's graphics.
    static std::unique_ptr<Gen2IntroMoviePage> from_data(const GameData& data);

    Picture picture(const IntroMovieView& movie);

private:
    explicit Gen2IntroMoviePage(const GameData& data) : data_(data) {}

    TileStrip sheet(std::string_view name);

    const GameData& data_;
    std::map<std::string, TileStrip, std::less<>> sheets_; ///< that have been shown
};

} // namespace tavrel
