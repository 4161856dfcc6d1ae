/*
 * Puts palettes into the kit as blocks of colour words under fixed labels. The two large tables
 * are first filled with a default and then overwritten where a palette is known, so a palette is
 * found by its position alone. write_palettes() places the creatures' table, then the shared one,
 * then the small palettes of single screens. Colours come as ready words, as digits through
 * colour(), or as Color through VellPalette. The third edition gets two palettes more and one
 * label fewer.
 */
#include "cartridge_kit/creatures.h"
#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/import/codecs/vell_palette.h"

namespace tavrel {

namespace {

/// A colour as cartridges store it, from the digits that painters use.
constexpr int colour(int digits) {
    // Each channel keeps its upper five bits, with red lowest and blue highest: 0xF8E0B0 gives 31,
    // 28 and 22, which make 31 + (28 << 5) + (22 << 10) = 0x5B9F.
    return (digits >> 19 & 31) | (digits >> 11 & 31) << 5 | (digits >> 3 & 31) << 10;
}

struct SharedPalette {
    // Used unchecked as an index into the full table, so it must lie from 0 to 79.
    int number;
    std::array<int, 4> words;
};

/// Palettes that several screens share, by number. The others are grey.
constexpr int SHARED_PALETTES = 80, STUDIO_OBJECTS = 77;
constexpr SharedPalette SHARED[] = {
    {16, {0x7FFF, colour(0xF8E0B0), colour(0xB87840), 0}},                // moves
    {26, {0x7FFF, colour(0xA8A8A8), colour(0x505050), 0}},                // a fainted party
    {27, {0x7FFF, colour(0xF8E8A8), colour(0xC89838), colour(0x302048)}}, // diploma
    {28, {0x7FFF, colour(0x90D0F0), colour(0x3060B0), 0}},                // trades
    {56, {colour(0xD0F0F8), colour(0xA8D890), colour(0x58A050), colour(0x204830)}}, // meadow
    {57, {0x7FFF, colour(0xF8B080), colour(0xB04838), 0}},
    {58, {0x7FFF, colour(0xA8D870), colour(0x487838), 0}},
    {60, {0x7FFF, colour(0xF8D068), colour(0xB06030), 0}},
    {76, {0x7FFF, colour(0xE8D8B0), colour(0x907048), colour(0x302818)}}, // puzzle
    {STUDIO_OBJECTS, {0x7FFF, 0x7FFF, 0x03D9, 0x03D9}},
};

void write_creature_colours(Gen2Kit& kit) {
    constexpr std::size_t ENTRIES = 256, EGG = 253;
    // Numbers without a creature keep the plain creature's colours, so every value of a byte finds
    // an entry.
    std::vector<std::array<Color, 4>> entries(ENTRIES, plain_creature().colours);
    for (const Creature& creature : read_creatures(kit)) {
        entries[static_cast<std::size_t>(creature.number)] = creature.colours;
    }
    // Set after the creatures, so that none of them can replace it. With four words to an entry,
    // the egg starts at word 253 * 4 = 1012.
    entries[EGG] = {Color{0.95F, 0.85F, 0.6F}, Color{0.6F, 0.65F, 0.4F}, Color{0.7F, 0.85F, 0.95F},
                    Color{0.45F, 0.5F, 0.7F}};
    KitBlock block;
    for (const auto& colours : entries) {
        for (const Color& each : colours) {
            block.add_word(VellPalette::to_packed(each));
        }
    }
    kit.place("@palettes", std::move(block));
}

void write_shared_palettes(Gen2Kit& kit) {
    std::vector<std::array<int, 4>> palettes(SHARED_PALETTES,
                                             {0x7FFF, colour(0xC0C0C0), colour(0x686868), 0});
    for (const auto& [number, words] : SHARED) {
        palettes[static_cast<std::size_t>(number)] = words;
    }
    KitBlock block;
    block.mark("@predef_pals");
    if (!kit.third()) {
        // A second label for the same start, as no word has been added since the first.
        block.mark("@bc_intro.predef_pals");
    }
    for (int number = 0; const auto& palette : palettes) {
        // The label has to come before the palette's first word, here word 77 * 4 = 308. The count
        // goes up whether or not the number matches.
        if (number++ == STUDIO_OBJECTS) {
            block.mark("@kestrune_presents.object_palette");
        }
        for (const int word : palette) {
            block.add_word(word);
        }
    }
    kit.place("palettes.shared", std::move(block));
}

} // namespace

void write_palettes(Gen2Kit& kit) {
    write_creature_colours(kit);
    write_shared_palettes(kit);

    // Each name gets a block of its own, so a change in the length of one palette does not shift
    // another within its block.
    const auto place = [&kit](const char* name, std::initializer_list<int> words) {
        KitBlock block;
        block.add_words(words);
        kit.place(name, std::move(block));
    };
    // Bars: full, half, low, and experience.
    place("@bar_palettes", {0x3F5E, 0x02E0, 0x3F5E, 0x02BF, 0x3F5E, 0x001F, 0x3F5E, 0x7E24});
    // Three pages, then the paper of each.
    place("@stats_screen_palettes", {0x7FFF, 0x7E7F, 0x7DFF, 0, 0x7FFF, 0x3BF5, 0x03F1, 0, 0x7FFF,
                                     0x7FF1, 0x7FF1, 0, 0x7E7F, 0x3BF5, 0x7FF1});
    // Grey, yellow, red, green, blue and brown.
    place("@battle_object_palettes",
          {0x7FFF, 0x6739, 0x35AD, 0, 0x7FFF, 0x1FFF, 0x061F, 0, 0x7FFF, 0x627F, 0x195E, 0,
           0x7FFF, 0x072C, 0x01C5, 0, 0x7FFF, 0x7D88, 0x7C81, 0, 0x7FFF, 0x1E58, 0x0DF4, 0});
    place("@battle_transition.palette", {0x7FFF, colour(0xF8C878), colour(0xB05838), 0});
    place("@battle_transition.dark_palette",
          {colour(0x7078A8), colour(0x505890), colour(0x283060), 0});
    place("@trainer_card.badge_palette", {0x7FFF, colour(0xF8D878), colour(0xA86838), 0});
    place("@velldex.interface_palette",
          {0x7FFF, colour(0xC8E0A8), colour(0x68A070), colour(0x203848)});
    place("@velldex.question_mark_palette",
          {0x7FFF, colour(0xC8E0A8), colour(0x68A070), colour(0x203848)});
    place("@velldex.cursor_palette", {0x7FFF, colour(0xF8D060), colour(0xE06838), 0});
    if (kit.third()) {
        place("@gender_screen.palette", {0x7FFF, 0x7FC9, 0x7D61, 0});
        place("@text_bg_palette.offset", {0x7FFF, 0x7268, 0x40A5, 0});
    }
}

} // namespace tavrel
