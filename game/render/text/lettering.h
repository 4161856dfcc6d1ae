#pragma once

#include <string_view>

#include "game/import/text/gen2_text.h"

namespace tavrel {

class GameData;

/// How the cartridges of a generation write: what becomes of a text on its way to the screen.
struct Lettering {
    static const Lettering& of(const GameData& data);
    static const Lettering FIRST_GENERATION, SECOND_GENERATION;

    /// One code for each cell.
    Bytes (*encode)(std::string_view text, Gen2Text::Font font);
    int cells_of(std::string_view text) const {
        return static_cast<int>(encode(text, Gen2Text::FONT_MAIN).size());
    }

    std::string_view (*character)(int code); ///< or the word that a code stands for
    std::u32string_view series_in_short;     ///< where its name does not fit a line
    bool battle_texts_end_in_dots;           ///< when they are cut, as all others do
};

} // namespace tavrel
