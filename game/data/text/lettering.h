#pragma once

#include <string>
#include <string_view>

#include "game/import/text/gen2_text.h"

namespace tavrel {

class GameData;

/// In what the cartridges of the generations write differently.
struct LetteringHabits {
    Bytes (*encode)(std::string_view text, Gen2Text::Font font, const CartridgeWords& words);
    std::string_view (*character)(int code, const CartridgeWords& words);
    bool series_has_a_sign;        ///< "<VELL>", of two cells
    bool battle_texts_end_in_dots; ///< when they are cut, as all others do
};

/// How a cartridge writes: what becomes of a text on its way to the screen.
class Lettering {
public:
    /// It looks at the data, which must live on.
    static Lettering of(const GameData& data);

    /// With the words that we know.
    static const Lettering FIRST_GENERATION, SECOND_GENERATION;

    /// One code for each cell.
    Bytes encode(std::string_view text, Gen2Text::Font font = Gen2Text::FONT_MAIN) const {
        return habits_->encode(text, font, words());
    }
    int cells_of(std::string_view text) const { return static_cast<int>(encode(text).size()); }

    /// Or the word that a code stands for.
    std::string_view character(int code) const { return habits_->character(code, words()); }

    /// The name of the series, and how it is written where so many cells are missing for it: with a
    /// sign of its own, which the battle's font lacks, or else without its last letters.
    const std::string& series() const { return words().series; }
    std::string series_in_short(int missing, Gen2Text::Font font) const;

    const LetteringHabits& habits() const { return *habits_; }

private:
    constexpr Lettering(const LetteringHabits& habits, const CartridgeWords* words)
        : habits_(&habits), words_(words) {}
    const CartridgeWords& words() const { return words_ ? *words_ : CartridgeWords::usual(); }

    const LetteringHabits* habits_;
    const CartridgeWords* words_;
};

} // namespace tavrel
