#pragma once

#include "cartridge_kit/gen2/screens/screen_art.h"
#include "cartridge_kit/gen2/texts/spoken_texts.h"

namespace tavrel {

/// What the titles say. Eight letters, since the last movie has so many colours for them.
inline constexpr std::string_view COUNTRY_NAME = "FENMOUTH";

// The parts of write_movies(), in the order in which they are seen.

/// Legal notice and studio screen. The notice comes again in the credits, in its own codes.
Bytes write_notice(Gen2Kit& kit, const ScreenArt& art, SpokenTexts& texts);
void write_studio(Gen2Kit& kit, const ScreenArt& art);

/// The opening movies: one of the first two editions, one of the third.
void write_coast_movie(Gen2Kit& kit, const ScreenArt& art);
void write_kelpie_movie(Gen2Kit& kit, const ScreenArt& art);

void write_title(Gen2Kit& kit, const ScreenArt& art);
void write_trade_movie(Gen2Kit& kit, const ScreenArt& art);
void write_credits(Gen2Kit& kit, const ScreenArt& art, SpokenTexts& texts, const Bytes& notice);

/// A movie's parts, each of which begins at a multiple of sixteen bytes from the first.
class MovieReel {
public:
    void add(ByteView bytes);
    void add_packed(ByteView bytes);
    void add_palettes(std::span<const std::array<int, 4>> palettes);

    KitBlock block;
};

/// The creature of the third edition as it runs, from 0 to 3: eight by six tiles, legs and all.
PixelBuffer running_kelpie(const ScreenArt& art, int step);

} // namespace tavrel
