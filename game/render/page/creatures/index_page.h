#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/render/page/cells/cell_map.h"
#include "game/render/page/creatures/index_view.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;

/// The creature index of the second generation. It shows what it is told: which species are listed
/// and where the cursor stands is its owner's business. A cursor of -1 is hidden.
class Gen2IndexPage {
public:
    /// Null where the cartridge lacks the pieces.
    static std::unique_ptr<Gen2IndexPage> from_data(const GameData& data, int frame_style);

    /// The creature whose picture is shown: a question mark for species 0. Letter forms count from
    /// 0.
    struct Portrait {
        int species = 0, letter_form = -1;
    };

    struct Listing {
        std::vector<IndexRow> rows;
        Portrait portrait;
        int cursor = -1;
        int seen = 0, caught = 0;
        bool numbered = false;     ///< without a scroll bar, but with numbers
        int position = 0, end = 0; ///< of the scroll bar
    };
    ScreenFrame listing(const Listing& listing) const;

    struct Results {
        std::vector<IndexRow> rows;
        Portrait portrait;
        int cursor = -1;
        int found = 0;
        std::string types;
    };
    ScreenFrame results(const Results& results) const;

    struct Entry : IndexEntry {
        int letter_form = -1;
        bool menu = true;
        int cursor = -1; ///< PAGE, AREA, CRY, PRNT
    };
    ScreenFrame entry(const Entry& entry) const;

    ScreenFrame options(std::span<const std::string> modes, int cursor,
                        std::string_view text) const;

    struct Search {
        std::string types[2]; ///< empty for any
        int cursor = -1;
        std::string message; ///< over the lower two choices
        int creature = 0;    ///< a frame of the one that searches, from 0 to 4
    };
    ScreenFrame search(const Search& search) const;

    /// The letter forms that were caught, from 1, in a ring around the chosen one's picture.
    ScreenFrame letters(std::span<const int> forms, int cursor, std::string_view word) const;

    /// While the printer is looked for.
    Picture printing(std::string_view status) const;

private:
    struct CursorFrame;

    Gen2IndexPage(const GameData& data, std::shared_ptr<const Gen2Font> font, int frame_style);

    void text(CellMap& map, Point cell, std::string_view text) const;
    void title(CellMap& map, std::string_view label) const;
    void message(CellMap& map, std::string_view text) const;
    void portrait_box(CellMap& map) const;
    void list(CellMap& map, std::span<const IndexRow> rows, bool numbered) const;

    PixelBuffer draw(const CellMap& map, const CodeTiles& own = {}) const;
    PixelBuffer draw_with_window(const CellMap& map, const CellMap& window, int window_x) const;
    void draw_cursor(PixelBuffer& into, const CursorFrame& frame, int row) const;
    SharedPicture portrait(const Portrait& of, const Palette& palette) const;
    ScreenFrame screen(const PixelBuffer& page, SharedPicture portrait = nullptr,
                       Point portrait_at = {}, const PixelBuffer& sprites = {}) const;

    const GameData& data_;
    std::shared_ptr<const Gen2Font> font_;
    int frame_style_;
    TileStrip sheet_, footprints_, sprites_, letters_;
    Palette colors_, sprite_colors_, portrait_colors_;
    SharedPicture unseen_;
};

} // namespace tavrel
