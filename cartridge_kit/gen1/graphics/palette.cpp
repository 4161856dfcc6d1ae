#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen1/gen1_kit.h"
#include "game/import/codecs/vell_palette.h"

namespace tavrel {

void Gen1Topics::write_palettes(Gen1Kit& kit) {
    constexpr const char* FILE = "first/colours.txt";
    constexpr std::size_t COLOURS = 4;
    const std::size_t count = kit.third() ? 40 : 37, known = 22;
    /// Both editions' colours of the palette by which a cartridge is known.
    constexpr int FIRST[] = {32703, 17236, 11913, 2115}, THIRD[] = {32767, 12273, 6849, 3171};

    const auto& own = kit.third() ? THIRD : FIRST;
    /// In the first two its white has a tinge. What stands beside it in battles meets it half way.
    constexpr int PALE = 0x7FDF;
    constexpr std::size_t FIRST_BATTLE = 16, LAST_BATTLE = 33;
    const auto meets_known_white = [&kit](std::size_t palette) {
        return !kit.third() && palette >= FIRST_BATTLE && palette <= LAST_BATTLE;
    };

    KitBlock palettes;
    std::size_t next = 0;
    const std::vector<SourceLine> lines = kit.country(FILE);
    for (const Statement& statement : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(statement);
        if (words.size() != COLOURS + 1 || number_word(words[0]) != static_cast<int>(next)) {
            kit.complain(FILE, statement.line, "A palette has a number and four colours.");
            return;
        }
        for (std::size_t i = 0; i < COLOURS && next < count; ++i) {
            const int colour = VellPalette::to_packed(colour_word(words[i + 1]));
            palettes.add_word(next == known                       ? own[i]
                              : i == 0 && meets_known_white(next) ? PALE
                                                                  : colour);
        }
        ++next;
    }
    if (next < count) {
        kit.complain("first/colours.txt has too few palettes.");
    }
    if (kit.third()) {
        kit.place("@cvk_base_palettes", KitBlock(palettes));
    }
    kit.place("@super_palettes", std::move(palettes));
}

} // namespace tavrel
