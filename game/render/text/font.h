#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/handheld.h"
#include "game/core/picture.h"
#include "game/data/text/lettering.h"
#include "game/render/picture/tile_strip.h"

namespace tavrel {

class GameData;
class Log;

/// The cartridge's own letters and text-box frames, of either 8-bit generation.
///
/// Everything is drawn into buffers of shades, in cells of 8 x 8 pixels that replace what lay below
/// them; whatever leaves the buffer is cut off. Codes without a glyph draw nothing, the space
/// included. A font is made once for a screen and only looks at the game data, which must outlive
/// it.
class Gen2Font {
public:
    using Name = Gen2Text::Font;

    /// Null without game data or without usable letters. Texts that still carry a marker when they
    /// are drawn are reported to the log.
    static std::shared_ptr<const Gen2Font> from_data(const GameData* data, Log* log = nullptr);

    const Lettering& lettering() const { return lettering_; }
    int frame_count() const;

    void draw_code(int code, PixelBuffer& into, Point at, Name font = Gen2Text::FONT_MAIN) const;

    /// Draws a text of one line, fitted into `max_tiles` cells unless that is below 0. Returns how
    /// many cells it took. What the battle's font lacks is drawn with the main one.
    int draw_text(std::string_view text, PixelBuffer& into, Point at,
                  Name font = Gen2Text::FONT_MAIN, int max_tiles = -1) const;

    /// The codes of a text, one for each cell. Where it is too long, the name of the series is
    /// shortened first. A text that is cut ends in "…", except in the second generation's battle
    /// font.
    static Bytes fit(std::string_view text, int max_tiles, Name font = Gen2Text::FONT_MAIN,
                     const Lettering& lettering = Lettering::SECOND_GENERATION);
    Bytes encode(std::string_view text, Name font = Gen2Text::FONT_MAIN) const {
        return fit(text, -1, font, lettering_);
    }
    int cells_of(std::string_view text, Name font = Gen2Text::FONT_MAIN) const {
        return static_cast<int>(encode(text, font).size());
    }

    /// The lines of a text as the cartridge has cut it. Those that are too long for so many cells
    /// name the series in short. Most stand in a frame as wide as the screen.
    std::vector<std::string> lines(std::string_view text, int cells = 18,
                                   Name font = Gen2Text::FONT_MAIN) const;

    /// One piece of a frame by its code.
    void draw_frame_code(int frame, int code, PixelBuffer& into, Point at) const;

    /// A frame of at least 2 x 2 cells with an empty inside, or the frame alone.
    void draw_box(int frame, PixelBuffer& into, Point at, Size cells) const;
    void draw_border(int frame, PixelBuffer& into, Point at, Size cells) const;

    /// A level of three digits takes the place of the sign before it.
    static bool level_glyph_shown(int level) { return level < 100; }

private:
    /// Tiles for the codes from `first` to `last`.
    struct Codes {
        TileStrip strip;
        int strip_first = 0; ///< the code of the strip's first tile
        int first = 0, last = -1;
        bool contains(int code) const { return code >= first && code <= last; }
    };

    Gen2Font(const GameData& data, Log* log);

    void draw_missing(std::string_view text, PixelBuffer& into, Point at, int cells) const;

    Log* log_;
    Lettering lettering_;
    TileStrip letters_, frames_, phone_;
    int letters_first_;
    int frame_tiles_ = 0; ///< from one style to the next
    int frame_slot_ = 0, frame_first_ = 0;
    Codes extra_, battle_codes_;
};

} // namespace tavrel
