#pragma once

#include <array>
#include <memory>
#include <vector>

#include "game/core/picture.h"
#include "game/render/picture/tile_strip.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;

/// How the companion of the third first-generation edition answers: a box in the middle of the
/// screen, in which a script of the cartridge moves a little picture of it.
///
///     while (picture->running()) { picture->advance_frame(pressed); ... }
class CompanionPicture {
public:
    static constexpr Point CELL{6, 5}; ///< of the box on the screen
    static constexpr int BOX = 7;      ///< cells on each side, the frame included

    /// Null without such pictures. An unknown script stands for the first. Without four colours the
    /// picture is black and white.
    static std::unique_ptr<CompanionPicture> from_data(const GameData& data, int script,
                                                       const Palette& colors, int frame_style);

    /// `pressed`: A or B went down since the last frame. That ends the picture, but only in one
    /// frame out of three.
    void advance_frame(bool pressed);

    bool running() const { return phase_ != Phase::DONE; }
    bool box_shown() const;
    bool seen() const; ///< a piece of the picture has been there, not only its box
    Picture picture() const;

private:
    struct Command;
    struct Tables;
    enum class Phase { OPEN, RUN, CLOSE, GONE, DONE };

    struct Object {
        int id = 0;
        int frameset = 0, tile = 0;
        Point cell;
        int frame = 0, timer = 0;
    };
    /// A sheet and the number under which its first tile was loaded.
    struct Loaded {
        int set = 0, first = 0;
        TileStrip sheet;
    };

    CompanionPicture(const GameData& data, std::shared_ptr<const Gen2Font> font,
                     std::shared_ptr<const Tables> tables, int script, Palette colors,
                     int frame_style);

    void next_phase();
    void flash();
    void run_script();
    void load(int set);
    void animate(Object& object);
    void place(int tilemap, const Object& object);

    const GameData& data_;
    std::shared_ptr<const Gen2Font> font_;
    std::shared_ptr<const Tables> tables_;
    Palette colors_;
    int frame_style_;

    const std::vector<Command>& script_;
    std::size_t row_ = 0;
    int delay_ = 0; ///< passes without a command
    int timer_;     ///< loops until it ends by itself
    std::vector<Object> objects_;
    std::vector<Loaded> loaded_;
    int loaded_tiles_ = 0;
    std::array<int, BOX * BOX> cells_; ///< tile numbers, -1 for none

    Phase phase_ = Phase::OPEN;
    int wait_; ///< frames until something happens again
    int step_ = 0;
    bool script_ran_ = false;      ///< in this loop
    std::vector<Point> lightning_; ///< frames and palette of each flash that is still to come
    bool lit_ = false;
};

} // namespace tavrel
