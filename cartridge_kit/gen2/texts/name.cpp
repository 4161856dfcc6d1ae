/*
 * Builds the data for name entry, mail and the opening speech and hands it to the kit under
 * labels. The entry point runs four writers in turn, which share the kit and pass nothing else to
 * one another. Keyboards and small pictures come from constants here, letter papers and speech
 * from text files. A faulty entry in those files is complained of and left out, and reading goes
 * on.
 */
#include "cartridge_kit/drawing.h"
#include "cartridge_kit/gen2/texts/spoken_texts.h"
#include "cartridge_kit/script/text_lines.h"
#include "cartridge_kit/tile_sheets.h"
#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/import/codecs/vell_tiles.h"
#include "game/import/text/gen2_text.h"

namespace tavrel {

namespace {

// The keyboards as they look on the screen, names before box names.
constexpr std::string_view NAME_KEYS[] = {
    "a b c d e f g h i", "j k l m n o p q r", "s t u v w x y z  ",
    "- ? ! / . ,      ", "UPPER  DEL   END ",

    "a b c d e f g h i", "j k l m n o p q r", "s t u v w x y z  ",
    "é ♂ ♀ - ? ! / . ,", "0 1 2 3 4 5 6 7 8", "UPPER  DEL   END ",

    "A B C D E F G H I", "J K L M N O P Q R", "S T U V W X Y Z  ",
    "- ? ! / . ,      ", "lower  DEL   END ",

    "A B C D E F G H I", "J K L M N O P Q R", "S T U V W X Y Z  ",
    "× ( ) : ; [ ] 9 &", "0 1 2 3 4 5 6 7 8", "lower  DEL   END ",
};

// Two pages of six rows, 19 characters a row. The spaces at the ends count: the rows are added one
// behind the other with no separator, so a shorter row would shift those after it.
constexpr std::string_view MAIL_KEYS[] = {
    "A B C D E F G H I J", "K L M N O P Q R S T", "U V W X Y Z   , ? !",
    "1 2 3 4 5 6 7 8 9 0", "é ♂ ♀ ¥ … × : ; ( )", "lower  DEL   END   ",

    "a b c d e f g h i j", "k l m n o p q r s t", "u v w x y z   . - /",
    "1 2 3 4 5 6 7 8 9 0", "é ♂ ♀ ¥ … × : ; ( )", "UPPER  DEL   END   ",
};

void write_name_keys(Gen2Kit& kit) {
    KitBlock block;
    block.add(VellTiles::encode_tiles(draw({
        "........", "...oo...", "..o  o..", ".o    o.", ".o    o.", "..o  o..", "...oo...",
        "........", // the border
    })));
    // Sixteen pixels wide, so this gives two tiles: the corner on the left, the upper edge on the
    // right.
    block.add(VellTiles::encode_tiles(draw({
        "oooooooooooooooo", "o               ", "o               ", "o               ",
        "o               ", "o               ", "o               ",
        "o               ", // the cursor: a corner and an edge
    })));
    // The label names the spot reached so far, so it has to follow the tiles above and precede the
    // first row.
    block.mark("@name_input_chars");
    for (const std::string_view row : NAME_KEYS) {
        block.add(Gen2Text::encode(row));
    }
    // Three tiles of one bit a pixel: an empty one, a line in the middle, a line below.
    block.add({0, 0, 0, 0, 0, 0, 0, 0});
    // 127 leaves the leftmost of eight pixels empty. Here rows 3 and 4 are inked, in the next tile
    // rows 6 and 7.
    block.add({0, 0, 0, 127, 127, 0, 0, 0});
    block.add({0, 0, 0, 0, 0, 0, 127, 127});
    kit.place("names.keyboard", std::move(block));
}

/// One bit for each pixel; names end with the place of their first tile.
void write_letter_papers(Gen2Kit& kit) {
    constexpr std::size_t TILES = 170;
    Bytes paper(TILES * TILE);
    for (const auto& [name, strip] : read_tile_sheets(kit, "letter_papers.txt")) {
        const std::size_t at = name.find('@');
        // Without an @ the place becomes 170, so a strip of even one tile fails the test below.
        // Three tiles at 167 just fit; at 168 they would end at 171 and are refused.
        const auto first = static_cast<std::size_t>(
            at == name.npos ? TILES : number_of_text(name.substr(at + 1), TILES));
        const auto count = static_cast<std::size_t>(strip.width / TILE);
        if (first + count > TILES) {
            kit.complain("letter_papers.txt: There is no room for " + name + ".");
            continue;
        }
        for (int x = 0; x < strip.width; ++x) {
            for (int y = 0; y < TILE; ++y) {
                // The leftmost pixel is the highest bit, and whatever is not 0 counts as ink.
                // Pixel x = 10 gives 0x80 >> 2, or 0x20, in the strip's second tile. Eight columns
                // share a byte, hence the |= below.
                const int ink = strip.at(x, y) != 0 ? 0x80 >> x % TILE : 0;
                paper[(first + static_cast<std::size_t>(x / TILE)) * TILE +
                      static_cast<std::size_t>(y)] |= static_cast<std::uint8_t>(ink);
            }
        }
    }
    kit.place("@mail.gfx", std::move(paper));
}

void write_mail(Gen2Kit& kit) {
    KitBlock keys;
    for (const std::string_view row : MAIL_KEYS) {
        keys.add(Gen2Text::encode(row));
    }
    kit.place("@mail.input_chars", std::move(keys));
    kit.place("@mail.items", Bytes{158, 181, 182, 183, 184, 185, 186, 187, 188, 189, 255});

    KitBlock palettes;
    // Ten groups of four words, each closing with 0x0000. The rows hold ten words and so cut
    // across the groups.
    palettes.add_words({
        0x2FF4, 0x1B0D, 0x0E06, 0x0000, 0x7E8F, 0x7DA8, 0x5C84, 0x0000, 0x7E38, 0x7D11,
        0x5C4B, 0x0000, 0x473F, 0x2A5F, 0x0D7C, 0x0000, 0x7F53, 0x7E8C, 0x5D46, 0x0000,
        0x727F, 0x515E, 0x3056, 0x0000, 0x5E33, 0x3D2C, 0x1C47, 0x0000, 0x7F47, 0x6E42,
        0x4561, 0x0000, 0x57F5, 0x2F2D, 0x1A26, 0x0000, 0x7F47, 0x725B, 0x4D72, 0x0000,
    });
    kit.place("@mail.palettes", std::move(palettes));

    write_letter_papers(kit);

    // The letter's first line begins on its lower right quarter.
    PixelBuffer envelope(16, 16);
    envelope.blit(draw({
                      " ############## ",
                      " ##..........## ",
                      " #.##......##.# ",
                      " #...##..##...# ",
                      " #.....##.....# ",
                      " #............# ",
                      " ############## ",
                  }),
                  0, 0);
    kit.place("@mail.icon", VellTiles::encode_tiles(envelope));
}

void write_string_buffers(Gen2Kit& kit) {
    // Five buffers of 19 bytes in work memory, listed in the order 3, 4, 5, 2, 1, then two others.
    constexpr int FIRST = FIRST_STRING_BUFFER, SIZE = STRING_BUFFER_SIZE;
    KitBlock pointers;
    // With 19 bytes a buffer this gives 0xD0B2, 0xD0C5, 0xD0D8, 0xD09F, 0xD08C, then 0xD0FE and
    // 0xD111. The slot between, 0xD0EB, is passed over.
    pointers.add_words({FIRST + 2 * SIZE, FIRST + 3 * SIZE, FIRST + 4 * SIZE, FIRST + SIZE, FIRST,
                        FIRST + 6 * SIZE, FIRST + 7 * SIZE});
    kit.place("@string_buffer_pointers", std::move(pointers));
}

/// The beginning of a line as far as each letter is one byte in the cartridge too.
std::string_view plain_start(std::string_view line) {
    constexpr std::string_view PLAIN = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz ,.!?";
    // A line that is plain throughout stays whole, since substr accepts npos; "Hi! It's me" gives
    // "Hi! It". The result is a view into the argument, which must outlive it.
    return line.substr(0, line.find_first_not_of(PLAIN));
}

void write_speech(Gen2Kit& kit) {
    const std::vector<SourceLine> lines = kit.country("speech.txt");
    for (const Statement& statement : statements_of(lines)) {
        const std::string name(words_of(statement).back());
        const DisplayLines speech = display_lines(statement.below);
        // Refusing an empty text here is what allows front() below.
        if (!speech.ok || statement.below.empty()) {
            kit.complain("speech.txt", speech.line, speech.message);
            continue;
        }
        if (name == "gender" && !kit.third()) {
            continue; // the first two editions know one player only
        }
        std::string_view opening = statement.below.front().text;
        // The word has to go first: its < is not in PLAIN, so plain_start would return nothing for
        // such a line.
        if (constexpr std::string_view PLAYER = "<PLAYER>"; opening.starts_with(PLAYER)) {
            opening.remove_prefix(PLAYER.size());
        }
        kit.expect_text("intro_text." + name, plain_start(opening));
        kit.place("@intro_text." + name, kit.text(speech.text));
    }
}

} // namespace

void write_names(Gen2Kit& kit) {
    write_name_keys(kit);
    write_mail(kit);
    write_string_buffers(kit);
    write_speech(kit);
}

} // namespace tavrel
