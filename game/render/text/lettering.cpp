/*
 * Holds one table for each generation's way of writing and picks between them by the game data.
 */
#include "game/render/text/lettering.h"

#include "game/data/game_data.h"
#include "game/import/text/gen1_text.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

// This encoder knows no fonts, so the one asked for is dropped to fit the shared signature.
constinit const Lettering Lettering::FIRST_GENERATION = {
    .encode = [](std::string_view text, Gen2Text::Font) { return Gen1Text::encode(text); },
    .character = Gen1Text::character,
    .series_in_short = U"VELL",
    .battle_texts_end_in_dots = true,
};

constinit const Lettering Lettering::SECOND_GENERATION = {
    .encode = Gen2Text::encode,
    .character = [](int code) { return Gen2Text::character(code); },
    .series_in_short = U"<VELL>",
    .battle_texts_end_in_dots = false,
};

const Lettering& Lettering::of(const GameData& data) {
    // Whatever is not the first generation gets the second's table.
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace tavrel
