#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/picture.h"
#include "game/growth/battle_mon.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;

/// What a page of the hall of fame tells, in either generation's manner.
struct FamePage {
    enum class Kind { BLANK, SAVING, MON, PLAYER };
    Kind kind = Kind::BLANK;

    std::string name; ///< the player's, or a creature's nickname
    int id = 0;       ///< the player's, or that of a creature's first owner

    // A creature
    int species = 0, level = 0;
    std::string species_name;
    Gender gender = Gender::NONE;
    int glyvane_form = 0; ///< its letter, from 1
    bool shiny = false;
    std::vector<std::string> types; ///< first generation
    bool famed = false;             ///< first generation: under the words of fame
    int win_count = -1;             ///< of a team that was stored; -1: it has won just now

    // The player
    bool female = false;
    int hours = 0, minutes = 0, money = 0;
    bool says = false; ///< there is a text below
};

/// Draws boxes, texts and numbers in shades. The screen lays the picture beside them.
class HallOfFamePage {
public:
    /// Null without a usable font.
    static std::unique_ptr<HallOfFamePage> from_data(const GameData& data, int frame_style);

    PixelBuffer draw(const FamePage& page) const;

    /// Where the picture's box of 7 x 7 tiles stands.
    Point picture_corner(FamePage::Kind kind) const;

private:
    struct Looks; ///< of a generation
    static const Looks FIRST_GENERATION, SECOND_GENERATION;

    HallOfFamePage(std::shared_ptr<const Gen2Font> font, const Looks& looks, int frame_style)
        : font_(std::move(font)), looks_(looks), frame_style_(frame_style) {}

    std::shared_ptr<const Gen2Font> font_;
    const Looks& looks_;
    int frame_style_;
};

} // namespace tavrel
