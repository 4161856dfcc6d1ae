/*
 * Turns the country's list of colours into the palette tables of the cartridge. Reading checks the
 * list and brings it to a fixed length, so that writing can go through it by number without
 * looking at its size.
 */
#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen1/graphics/first_colours.h"
#include "game/import/codecs/vell_palette.h"

namespace tavrel {

std::vector<FirstPalette> read_first_colours(Gen1Kit& kit) {
    constexpr const char* FILE = "first/colours.txt";
    constexpr std::size_t PALETTES = 40, COLOURS = 4;
    std::vector<FirstPalette> palettes;
    const std::vector<SourceLine> lines = kit.country(FILE);
    for (const Statement& statement : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(statement);
        // The number must be the count of palettes read so far, so a 3 straight after a 1 ends the
        // reading. Words after the four colours name creatures.
        if (words.size() <= COLOURS || number_word(words[0]) != std::ssize(palettes)) {
            kit.complain(FILE, statement.line, "A palette has a number and four colours.");
            break;
        }
        FirstPalette& palette = palettes.emplace_back();
        for (std::size_t i = 0; i < COLOURS; ++i) {
            palette.colours.push_back(colour_word(words[i + 1]));
        }
        palette.creatures.assign(words.begin() + COLOURS + 1, words.end());
    }
    if (palettes.size() != PALETTES) {
        kit.complain("first/colours.txt must have 40 palettes.");
    }
    // Callers may use numbers 0 to 39 even after a complaint: missing palettes become monochrome
    // and surplus ones are dropped.
    palettes.resize(PALETTES, {VellPalette::monochrome(), {}});
    return palettes;
}

void Gen1Topics::write_palettes(Gen1Kit& kit) {
    const std::size_t count = kit.third() ? 40 : 37, known = 22;
    /// Both editions' colours of the palette by which a cartridge is known.
    constexpr int FIRST[] = {32703, 17236, 11913, 2115}, THIRD[] = {32767, 12273, 6849, 3171};

    KitBlock palettes;
    const std::vector<FirstPalette> all = read_first_colours(kit);
    for (std::size_t number = 0; number < count; ++number) {
        for (std::size_t i = 0; i < all[number].colours.size(); ++i) {
            // Palette 22 takes its fixed words whatever the file says, since the cartridge is
            // recognised by them.
            palettes.add_word(number == known ? (kit.third() ? THIRD : FIRST)[i]
                                              : VellPalette::to_packed(all[number].colours[i]));
        }
    }
    if (kit.third()) {
        // This has to be a copy, because the block is moved away just below.
        kit.place("@cvk_base_palettes", KitBlock(palettes));
    }
    kit.place("@super_palettes", std::move(palettes));
}

} // namespace tavrel
