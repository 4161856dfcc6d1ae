#include "game/gen1/layout/field/companion.h"
#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/gen2/screens/screen_art.h"
#include "game/core/handheld.h"
#include "game/import/codecs/vell_tiles.h"

/// Who walks behind the player on the third edition: what it feels, how it sounds and how it looks.
namespace tavrel {

namespace {

using namespace Gen1Layout;

constexpr const char* COMPANION = "BROLLYFROG";
constexpr int NONE = 255, END = 255;

/// A reaction: a cry, a bubble and a picture.
struct Feeling {
    int clip, bubble, picture;
};
enum { GLAD, CHEERFUL, CALM, PUZZLED, SAD, CROSS, SLEEPY };
constexpr Feeling FEELINGS[] = {{0, 4, 0}, {0, 2, 0}, {1, NONE, 1}, {1, 1, 1},
                                {2, 3, 2}, {2, 0, 2}, {NONE, 6, 3}};

/// By the game's own numbers.
constexpr int EMOTIONS[ZUMBREL_EMOTIONS] = {
    CALM,     GLAD, CHEERFUL, CALM,    PUZZLED,  SAD,     CROSS,   CALM, CHEERFUL,
    PUZZLED,  GLAD, SLEEPY,   SAD,     SAD,      CROSS,   PUZZLED, CALM, GLAD,
    CHEERFUL, GLAD, SAD,      PUZZLED, SAD,      GLAD,    SAD,     GLAD, SLEEPY,
    GLAD,     SAD,  CHEERFUL, PUZZLED, CHEERFUL, PUZZLED, CALM};

/// How glad it is at last depends on its mood, which chooses a column, and on how it has been
/// treated, which chooses a row.
constexpr int MOODS[][2] = {{39, 0}, {127, 1}, {128, 2}, {210, 3}, {255, 4}};
constexpr int TREATMENT[][6] = {{50, 6, 5, 5, 4, 3},  {100, 5, 4, 3, 3, 2}, {130, 5, 4, 3, 2, 2},
                                {160, 4, 3, 7, 8, 1}, {200, 4, 3, 8, 2, 1}, {255, 3, 8, 2, 1, 10}};

/// A croak: the lowest voice that one bit can have, in so many bursts.
KitBlock croak(int bursts, int pitch) {
    constexpr int BURST = 90, PAUSE = 40;
    KitBlock clip;
    clip.add_word(bursts * (BURST + PAUSE));
    for (int byte = 0; byte < bursts * (BURST + PAUSE); ++byte) {
        const bool sounds = byte % (BURST + PAUSE) < BURST;
        clip.add(sounds && byte / pitch % 2 == 0 ? 0xFF : 0);
    }
    return clip;
}

void place_voice(Gen1Kit& kit) {
    constexpr int VOICES = 3;
    constexpr struct { int bursts, pitch; } CROAKS[VOICES] = {{3, 4}, {2, 6}, {4, 8}};
    KitBlock table;
    for (int clip = 0; clip < ZUMBREL_CRIES; ++clip) {
        table.add_far("companion.voice." + std::to_string(clip % VOICES));
    }
    kit.place("@zumbrel_cries", std::move(table));
    for (int voice = 0; voice < VOICES; ++voice) {
        kit.place("companion.voice." + std::to_string(voice),
                  croak(CROAKS[voice].bursts, CROAKS[voice].pitch));
    }
}

/// Pictures of five by five tiles: it stands, waves, or shuts its eyes.
constexpr int SIDE = 5, LOOKS = 3;

void place_pictures(Gen1Kit& kit) {
    const ScreenArt art(kit);
    KitBlock headers;
    for (int sheet = 0; sheet < ZUMPIC_GFX; ++sheet) {
        headers.add(ZUMPIC_PIC_TILES);
        headers.add_far("companion.look." + std::to_string(sheet % LOOKS));
    }
    kit.place("@zumpic_gfx_headers", std::move(headers));
    for (int look = 0; look < LOOKS; ++look) {
        kit.place(
            "companion.look." + std::to_string(look),
            VellTiles::encode_tiles(art.picture(COMPANION, {SIDE * TILE, SIDE * TILE}, look)));
    }
}

/// What happens in the picture: tile maps, how they take turns, and a script for each way to feel.
void add_picture_scripts(KitBlock& bank) {
    enum Command { LOAD = 2, OBJECT = 3, JUMP = 9, RUN = 13 };
    constexpr int FIRST_TILE = 128, WAYS = 4;
    /// Pairs of a map, from 1, and passes.
    constexpr int TURNS[WAYS][4] = {{1, 4, 2, 4}, {1, 24, 3, 3}, {1, 40, 3, 12}, {3, 60, 3, 60}};
    const auto add_table = [&bank](const char* place, const char* topic, int count, int known) {
        bank.mark(place);
        for (int i = 0; i < count; ++i) {
            bank.add_near(std::string("companion.") + topic + std::to_string(i % known));
        }
    };
    add_table("@zumpic_scripts", "script.", ZUMPIC_SCRIPTS, WAYS);
    add_table("@zumpic_framesets", "turns.", ZUMPIC_FRAMESETS, WAYS);
    add_table("@zumpic_tilemaps", "map.", ZUMPIC_TILEMAPS, LOOKS + 1);
    for (int way = 0; way < WAYS; ++way) {
        const std::string script = "companion.script." + std::to_string(way);
        bank.mark(script);
        bank.add({LOAD, 0, LOAD, 1, LOAD, 2, OBJECT, way, 0, FIRST_TILE, 0, 0});
        bank.mark(script + ".goes_on");
        bank.add({RUN, JUMP});
        bank.add_near(script + ".goes_on");
        bank.mark("companion.turns." + std::to_string(way));
        bank.add({TURNS[way][0], TURNS[way][1], TURNS[way][2], TURNS[way][3], ZUMPIC_FRAMESET_END});
    }
    bank.mark("companion.map.0");
    bank.add(ZUMPIC_TILE_KEEP);
    for (int look = 0; look < LOOKS; ++look) {
        bank.mark("companion.map." + std::to_string(look + 1));
        bank.add({SIDE, SIDE});
        for (int tile = 0; tile < ZUMPIC_PIC_TILES; ++tile) {
            bank.add(look * ZUMPIC_PIC_TILES + tile);
        }
    }
}

void add_feelings(KitBlock& bank) {
    enum Command { CRY = 2, BUBBLE = 3, PICTURE = 5 };
    bank.mark("@zumbrel_emotion_table");
    for (const int feeling : EMOTIONS) {
        bank.add_near("companion.feeling." + std::to_string(feeling));
    }
    for (int feeling = 0; const auto& [clip, bubble, picture] : FEELINGS) {
        bank.mark("companion.feeling." + std::to_string(feeling++));
        bank.add({CRY, clip});
        if (bubble != NONE) {
            bank.add({BUBBLE, bubble});
        }
        bank.add({PICTURE, picture, END});
    }
    bank.mark("@zumbrel_mood_table");
    for (const auto& mood : MOODS) {
        bank.add({mood[0], mood[1]});
    }
    bank.mark("@zumbrel_happiness_table");
    for (const auto& row : TREATMENT) {
        for (const int value : row) {
            bank.add(value);
        }
    }
}

} // namespace

void Gen1Topics::write_companion(Gen1Kit& kit) {
    if (!kit.third()) {
        return;
    }
    place_voice(kit);
    place_pictures(kit);
    KitBlock bank;
    add_feelings(bank);
    add_picture_scripts(bank);
    kit.place("companion", std::move(bank), Place::in_bank(ZUMBREL_BANK));

    // Lightning: frames, then how the picture looks.
    kit.place("@zumpic_thunderbolt", Bytes{2, 192, 2, 228, 2, 192, 2, 228, END});
    // How it comes to the counter, from below the player, from the left and from the right.
    enum Step { READY = 0, LOOK_UP = 54, GO_UP = 38, GO_LEFT = 39, DONE = 63 };
    kit.place("@zumbrel_nurse_movements", Bytes{READY, LOOK_UP, GO_LEFT, GO_UP, GO_UP, DONE, //
                                                READY, LOOK_UP, GO_UP, DONE,                 //
                                                READY, LOOK_UP, GO_UP, DONE});
}

} // namespace tavrel
