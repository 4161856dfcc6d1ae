/*
 * Builds the credits as one block of palettes, border and creature tiles, a script and its
 * strings, and places the closing picture separately. The script mixes commands with string
 * numbers, each followed by the row it goes to. Texts are taken in the order in which the script
 * asks for them, so screens.txt must have the heading first, then the sixteen people, then the
 * last string. The third edition has other string numbers, more palettes and two people to a
 * screen.
 */
#include "cartridge_kit/drawing.h"
#include "cartridge_kit/gen2/screens/movie_parts.h"
#include "cartridge_kit/script/text_encoder.h"
#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

// Commands share their bytes with string numbers, which therefore must stay below 249. The largest
// in use is 102.
enum Command {
    THE_END = 249,
    PAUSE = 250,
    MUSIC = 251,
    CLEAR = 252,
    SCENE = 253,
    SHOW = 254,
    END = 255,
};

constexpr int SCENES = 4, FRAMES = 4;

/// A creature goes with each part, in four pictures of which the third is the first again. The
/// first two editions store that one once, except for the last creature.
constexpr const char* COMPANIONS[SCENES] = {"HEDGELING", "PUDDLEPUP", "FIZZCAT", "LULLAMB"};

Bytes companions(const ScreenArt& art, bool all) {
    Bytes tiles;
    for (int scene = 0; scene < SCENES; ++scene) {
        for (int frame = 0; frame < FRAMES; ++frame) {
            // Frames 0 to 3 show pictures 0, 1, 0 and 2. With all of them there are 16 pictures,
            // otherwise 13.
            const int move = frame % 2 == 0 ? 0 : frame / 2 + 1;
            if (frame != 2 || all || scene == SCENES - 1) {
                const Bytes picture =
                    VellTiles::encode_tiles(art.picture(COMPANIONS[scene], {32, 32}, move));
                tiles.insert(tiles.end(), picture.begin(), picture.end());
            }
        }
    }
    return tiles;
}

std::string centred(const std::string& text) {
    constexpr int WIDTH = 20;
    std::vector<std::string> rows = split_text(text, '\n');
    for (std::string& row : rows) {
        // A row of 5 gets 7 spaces. One wider than the screen gets none, instead of a negative
        // count.
        row.insert(0, static_cast<std::size_t>(std::max(0, WIDTH - text_width(row)) / 2), ' ');
    }
    return join_texts(rows, "\n");
}

/// The script, then the table of all strings, then the strings. Those that nobody has written are
/// one and the same.
KitBlock make_roll(Gen2Kit& kit, SpokenTexts& texts, const Bytes& notice) {
    const int count = kit.third() ? 103 : 76, heading = kit.third() ? 72 : 51,
              notice_number = kit.third() ? 98 : 71;
    constexpr int PEOPLE = 16, PEOPLE_IN_SCENE = PEOPLE / SCENES, FIRST_ROW = 0, SECOND_ROW = 1,
                  THIRD_ROW = 2;
    std::map<int, Bytes> strings;
    // Takes the next text, stores it under the number and hands the number on to the script. Calls
    // in another order would mix up the texts.
    const auto next = [&](int number) {
        strings[number] = kit.rows(centred(texts.take("credits", 1)[0].text));
        return number;
    };

    KitBlock roll;
    roll.mark("@credits.script");
    roll.add({CLEAR, PAUSE, 4, MUSIC, next(heading), SECOND_ROW, SHOW, 10});
    for (int person = 0; person < PEOPLE; ++person) {
        // People 0, 4, 8 and 12 each open a scene. Four is even, so a scene never parts the two
        // who share a screen.
        if (person % PEOPLE_IN_SCENE == 0) {
            roll.add({SCENE, person / PEOPLE_IN_SCENE});
        }
        if (!kit.third()) { // a fourth row would touch the lower border
            roll.add({next(person), SECOND_ROW, SHOW, 7});
        } else if (person % 2 == 0) {
            // No SHOW yet: the next person joins this one on the screen.
            roll.add({next(person), FIRST_ROW});
        } else {
            roll.add({next(person), THIRD_ROW, SHOW, 12});
        }
    }
    roll.add({next(count - 1), SECOND_ROW, SHOW, 12, notice_number, FIRST_ROW, SHOW, 16, THE_END,
              SHOW, 20, END});
    // The notice comes already encoded and isn't taken from the credits' texts.
    strings[notice_number] = notice;
    // -1 can't be a string number, so it is free for the filler.
    strings[-1] = kit.string("...");

    roll.mark("@credits.strings");
    const auto label = [](int number) { return "credits." + std::to_string(number); };
    for (int number = 0; number < count; ++number) {
        // The table needs an entry for each number, used or not, since it is read by position.
        roll.add_near(label(strings.count(number) ? number : -1));
    }
    for (const auto& [number, string] : strings) {
        roll.mark(label(number));
        roll.add(string);
    }
    return roll;
}

} // namespace

void write_credits(Gen2Kit& kit, const ScreenArt& art, SpokenTexts& texts, const Bytes& notice) {
    constexpr int DARK = 0x1CE7, BANK = 112, THIRD_BANK = 66;
    constexpr int SKIES[SCENES][2] = {
        {0x57F4, 0x1E6A}, {0x7F5A, 0x5E29}, {0x37DF, 0x1ABA}, {0x7EFB, 0x5DF3}};
    KitBlock block;
    block.mark("@credits.palettes");
    for (const auto& [light, middle] : SKIES) {
        // The third edition has more for its frame and its texts.
        for (int i = 0; i < (kit.third() ? 3 : 1); ++i) {
            // Only the first palette of a scene ends in DARK, the others end in black.
            block.add_words({0x7FFF, light, middle, i == 0 ? DARK : 0});
        }
    }
    block.mark("@credits.gfx");
    block.add(VellTiles::encode_tiles(art.tiles("credits_border")));
    block.add(companions(art, kit.third()));
    block.add(make_roll(kit, texts, notice));
    kit.place("credits", std::move(block), Place::in_bank(kit.third() ? THIRD_BANK : BANK));

    PixelBuffer end(8 * TILE, 2 * TILE);
    draw_letters(end, 3, 0, "ADIEU", 3, 3);
    kit.place("@credits.the_end", VellTiles::encode_tiles(end));
}

} // namespace tavrel
