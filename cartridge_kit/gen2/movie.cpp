/*
 * Runs the notice, studio and title writers on one ScreenArt, then closes the texts.
 */
#include "cartridge_kit/gen2/movie_parts.h"

namespace tavrel {

void write_movies(Gen2Kit& kit) {
    const ScreenArt art(kit);
    SpokenTexts texts(kit, "screens.txt");
    write_notice(kit, art, texts);
    write_studio(kit, art);
    write_title(kit, art);
    texts.close();
}

} // namespace tavrel
