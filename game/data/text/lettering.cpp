/*
 * Binds a table of function pointers and flags to a cartridge's words. Lettering::of picks the
 * table by generation and keeps a pointer into the data; the two constants hold no words and fall
 * back on the usual ones. Encoding and decoding then go through the table.
 */
#include "game/data/text/lettering.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/import/text/gen1_text.h"
#include "game/rom/rom_registry.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

// The font goes unused in encode, since Gen1Text::encode takes none.
constexpr LetteringHabits FIRST = {
    .encode = [](std::string_view text, Gen2Text::Font /*font*/,
                 const CartridgeWords& words) { return Gen1Text::encode(text, words); },
    .character = Gen1Text::character,
    .series_has_a_sign = false,
    .battle_texts_end_in_dots = true,
};

constexpr LetteringHabits SECOND = {
    .encode = Gen2Text::encode,
    .character =
        [](int code, const CartridgeWords& words) {
            return Gen2Text::character(code, Gen2Text::FONT_MAIN, words);
        },
    .series_has_a_sign = true,
    .battle_texts_end_in_dots = false,
};

} // namespace

// Constant initialization sets these up before any dynamic initializer runs.
constinit const Lettering Lettering::FIRST_GENERATION = {FIRST, nullptr};
constinit const Lettering Lettering::SECOND_GENERATION = {SECOND, nullptr};

Lettering Lettering::of(const GameData& data) {
    return {data.generation() == RomRegistry::GEN1 ? FIRST : SECOND, &data.words()};
}

std::string Lettering::series_in_short(int missing, Gen2Text::Font font) const {
    if (habits_->series_has_a_sign && font == Gen2Text::FONT_MAIN) {
        return "<VELL>";
    }
    // Of 7 letters with 2 missing, 5 are kept; at least one stays, however many are missing.
    const int letters = static_cast<int>(character_count(series()));
    return first_characters(series(), static_cast<std::size_t>(std::max(letters - missing, 1)));
}

} // namespace tavrel
