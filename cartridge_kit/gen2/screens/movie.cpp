/*
 * Writes the movie screens in the order in which they are seen, keeping the notice's codes from
 * the first step for the credits at the end.
 */
#include "cartridge_kit/gen2/screens/movie_parts.h"

namespace tavrel {

void write_movies(Gen2Kit& kit) {
    const ScreenArt art(kit);
    SpokenTexts texts(kit, "screens.txt");
    const Bytes notice = write_notice(kit, art, texts);
    write_studio(kit, art);
    if (kit.third()) {
        write_kelpie_movie(kit, art);
    } else {
        write_coast_movie(kit, art);
    }
    write_title(kit, art);
    write_trade_movie(kit, art);
    write_credits(kit, art, texts, notice);
    texts.close();
}

} // namespace tavrel
