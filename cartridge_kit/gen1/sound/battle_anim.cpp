#include <algorithm>
#include <array>

#include "cartridge_kit/gen1/creatures/population.h"
#include "cartridge_kit/gen2/creatures/move_book.h"
#include "cartridge_kit/sketch/sketch_book.h"
#include "cartridge_kit/tile_book.h"
#include "game/core/handheld.h"

namespace tavrel {

namespace {

constexpr int SHEETS = 3, SLOTS = 19, SHEET_TILES = SLOTS * 4 + 3;

/// What animations show, four tiles each. A slot has the same tiles in every sheet, so that one set
/// of objects serves all. The game itself draws with a few tiles of its own, in the slots that are
/// left out here.
struct Thing {
    int sheet, slot;
    const char* sketch;
};
constexpr Thing THINGS[] = {
    {0, 2, "slash"},     {0, 3, "fist"},    {0, 5, "fangs"},     {0, 6, "stone"},
    {0, 7, "flame_1"},   {0, 8, "flame_2"}, {0, 9, "zap"},       {0, 10, "bubble"},
    {0, 11, "spark"},    {0, 12, "blob"},   {0, 13, "gust_1"},   {0, 14, "splash"},
    {0, 15, "leaf_1"},   {1, 2, "note_1"},  {1, 3, "heart"},     {1, 5, "sleepy"},
    {1, 6, "question"},  {1, 7, "flake"},   {1, 8, "sprout_1"},  {1, 9, "wisp"},
    {1, 10, "ring"},     {1, 11, "icicle"}, {1, 12, "pane"},     {1, 13, "shine_1"},
    {1, 14, "puff"},     {2, 2, "ball"},    {2, 3, "ball_left"}, {2, 5, "ball_right"},
    {2, 6, "ball_open"}, {2, 7, "puff"},    {2, 8, "shine_2"},
};

/// Single tiles that the game draws with: a drop and a round dot, a star in two halves, a leaf and
/// a petal.
struct Speck {
    int sheet, tile;
    const char* sketch;
    int column = 0, row = 0; ///< of the sketch's tiles
    int side = TILE;
};
constexpr Speck SPECKS[] = {{0, 6, "petal"}, // which also flies from cut grass
                            {0, 64, "drop"},
                            {0, 73, "seed"},
                            {1, 3, "star", 0, 0, 2 * TILE},
                            {1, 19, "star", 0, 1, 2 * TILE},
                            {1, 6, "petal"},
                            {1, 64, "petal"}};

/// Where things appear, as objects count: the first place, by which cartridges are known, four on
/// the foe, three about the user, a way from one to the other, three about whoever is traded, and
/// what follows.
enum Spot {
    KNOWN,
    FOE,
    FOE_LEFT,
    FOE_RIGHT,
    FOE_LOW,
    USER,
    USER_LEFT,
    USER_RIGHT,
    WAY,
    WAY_STEPS = 8,
    TRADED = WAY + WAY_STEPS,
    TRADED_LEFT,
    TRADED_RIGHT,
    BELOW_CABLE
};
constexpr int SPOTS = 177;

struct Cell {
    int y, x;
};
constexpr Cell PLACES[] = {{16, 104}, {44, 124}, {32, 112}, {40, 136},
                           {46, 110}, {72, 40},  {88, 24},  {88, 56}};
constexpr Cell TRADED_PLACES[] = {{72, 82}, {64, 72}, {56, 92}, {48, 82}};

KitBlock spots() {
    constexpr Cell FROM{80, 56}, TO{32, 120};
    KitBlock table;
    for (const auto& [y, x] : PLACES) {
        table.add({y, x});
    }
    for (int step = 0; step < WAY_STEPS; ++step) { // in a low arc
        const int part = WAY_STEPS - 1, lift = 2 * step * (part - step);
        table.add({FROM.y + (TO.y - FROM.y) * step / part - lift / 2,
                   FROM.x + (TO.x - FROM.x) * step / part});
    }
    for (const auto& [y, x] : TRADED_PLACES) {
        table.add({y, x});
    }
    while (table.size() < std::size_t{SPOTS} * 2) {
        table.add({PLACES[0].y, PLACES[0].x});
    }
    return table;
}

/// A slot's things move in four ways; each way has as many subanimations as there are slots.
enum Way { HIT, THROWN, AROUND, SHOWER, WAYS };
constexpr int WAY_SLOTS = 14, FIRST_SLOT = 2;

/// Some of its own that the ball needs, the later ones in a trade.
enum Special {
    TOSS = WAYS * WAY_SLOTS,
    SHAKE,
    POOF,
    TRADE_POOF,
    DROP,
    TRADE_SHAKE,
    TILT,
    SPECIALS_END
};
constexpr int SUBANIMS = 86, BLOCKS = 122;

/// The first move is known by its number: a fist that hits.
constexpr int subanim(int slot, Way way) {
    return way * WAY_SLOTS + slot - FIRST_SLOT;
}
static_assert(subanim(3, HIT) == 1);

struct Row {
    int slot, spot, mode;
};
constexpr int ALONE = 0, STAYS = 3, HOLDS = 4;
constexpr int AS_IT_IS = 0, BOTH_TURNED = 1, MOVED = 3; ///< when the foe acts

void add_subanim(KitBlock& list, int type, const std::vector<Row>& rows) {
    list.add(type << 5 | static_cast<int>(rows.size()));
    for (const auto& [slot, spot, mode] : rows) {
        list.add({slot, spot, mode});
    }
}

std::vector<Row> rows_of(int slot, Way way) {
    switch (way) {
        case HIT:
            return {{slot, FOE_LEFT, ALONE}, {slot, FOE_RIGHT, ALONE}, {slot, FOE, ALONE}};
        case THROWN: {
            std::vector<Row> rows;
            for (int step = 0; step < WAY_STEPS; ++step) {
                rows.push_back({slot, WAY + step, ALONE});
            }
            return rows;
        }
        case AROUND:
            return {{slot, USER, ALONE}, {slot, USER_LEFT, ALONE}, {slot, USER_RIGHT, ALONE}};
        default:
            return {{slot, FOE, STAYS}, {slot, FOE_LEFT, STAYS}, {slot, FOE_RIGHT, ALONE}};
    }
}

std::vector<Row> special_rows(int special) {
    constexpr int BALL = 2, LEFT = 3, RIGHT = 5, CLOUD = 7, LANDS = WAY + WAY_STEPS - 1;
    switch (special) {
        case TOSS:
            return rows_of(BALL, THROWN);
        case SHAKE: // four pictures, which the game repeats
            return {{LEFT, LANDS, HOLDS},
                    {BALL, LANDS, HOLDS},
                    {RIGHT, LANDS, HOLDS},
                    {BALL, LANDS, HOLDS}};
        case POOF:
            return {{CLOUD, FOE_LOW, ALONE}, {CLOUD, FOE_RIGHT, ALONE}, {CLOUD, FOE, ALONE}};
        case TRADE_POOF:
            return {
                {CLOUD, TRADED_LEFT, ALONE}, {CLOUD, TRADED_RIGHT, ALONE}, {CLOUD, TRADED, ALONE}};
        case DROP:
            return std::vector<Row>(7, {BALL, TRADED, ALONE});
        case TILT: // out of the cable, and down in two hops
            return {{BALL, BELOW_CABLE, ALONE}};
        default:
            return {{BALL, TRADED, ALONE}};
    }
}

/// The tables of blocks and subanimations, with what they lead to behind them.
void add_pictures(KitBlock& bank) {
    KitBlock blocks, block_data, subanims, subanim_data;
    for (int number = 0; number < BLOCKS; ++number) {
        const int slot = number < SLOTS ? number : 0;
        blocks.add_near("anims.block." + std::to_string(slot));
        if (slot == number) {
            block_data.mark("anims.block." + std::to_string(slot));
            block_data.add(4);
            for (int tile = 0; tile < 4; ++tile) {
                block_data.add({tile / 2 * TILE, tile % 2 * TILE, slot * 4 + tile, 0});
            }
        }
    }
    for (int number = 0; number < SUBANIMS; ++number) {
        const int own = number < SPECIALS_END ? number : 0;
        subanims.add_near("anims.sub." + std::to_string(own));
        if (own == number) {
            subanim_data.mark("anims.sub." + std::to_string(own));
            const bool special = number >= TOSS;
            add_subanim(subanim_data,
                        number == POOF ? MOVED
                        : special      ? AS_IT_IS
                                       : BOTH_TURNED,
                        special ? special_rows(number)
                                : rows_of(number % WAY_SLOTS + FIRST_SLOT,
                                          static_cast<Way>(number / WAY_SLOTS)));
        }
    }
    bank.mark("@frame_blocks");
    bank.add(blocks);
    bank.add(block_data);
    bank.mark("@subanims");
    bank.add(subanims);
    bank.add(subanim_data);
}

// What each move shows

/// By type: how an attack looks.
struct Look {
    int type, sheet, slot;
    Way way;
};
constexpr Look LOOKS[] = {
    {0, 0, 3, HIT},      {1, 0, 3, SHOWER},   {2, 0, 13, THROWN},  {3, 0, 12, THROWN},
    {4, 0, 6, SHOWER},   {5, 0, 6, THROWN},   {7, 0, 5, HIT},      {8, 1, 9, THROWN},
    {20, 0, 7, SHOWER},  {21, 0, 10, THROWN}, {22, 0, 15, THROWN}, {23, 0, 9, HIT},
    {24, 1, 10, THROWN}, {25, 1, 7, SHOWER},  {26, 0, 8, THROWN},
};

constexpr int END = 255, NO_SOUND = 255, SHAKE_SCREEN = 251, FLASH = 254;

/// Tileset and delay, sound, subanimation.
void show(KitBlock& script, int sheet, int sound, int number, int delay = 4) {
    script.add({sheet << 6 | delay, sound, number});
}

/// Who leaves the ground, and comes back to strike; who hides behind a doll, and who ducks.
struct Leap {
    int move, before, after;
};
constexpr int SHOW_USER = 221, SQUEEZE_AWAY = 238, PUT_UP_DOLL = 217, MAKE_SMALL = 234;
constexpr Leap LEAPS[] = {{19, SHOW_USER, 0},
                          {91, SHOW_USER, 0},
                          {100, 0, SQUEEZE_AWAY},
                          {107, 0, MAKE_SMALL},
                          {164, 0, PUT_UP_DOLL}};

void add_move(KitBlock& script, int number, const KitMove& move) {
    constexpr int STRONG = 80, FIRST = 1, FIRST_DELAY = 8, NOTES = 2;
    const int sound = number - 1;
    const auto* look = std::ranges::find(LOOKS, move.type, &Look::type);
    look = look == std::end(LOOKS) ? LOOKS : look;
    const auto* leap = std::ranges::find(LEAPS, number, &Leap::move);
    if (leap != std::end(LEAPS) && leap->before != 0) {
        script.add({leap->before, NO_SOUND});
    }
    if (number == FIRST) {
        show(script, 0, sound, subanim(3, HIT), FIRST_DELAY);
    } else if (move.power == 0) {
        const int slot = look->sheet == 1 ? look->slot : number % 5 == 0 ? 13 : NOTES;
        show(script, 1, sound, subanim(slot, AROUND), FIRST_DELAY);
    } else {
        show(script, look->sheet, sound, subanim(look->slot, look->way));
        if (move.power >= STRONG) {
            script.add({move.type >= 20 ? FLASH : SHAKE_SCREEN, NO_SOUND});
        }
    }
    if (leap != std::end(LEAPS) && leap->after != 0) {
        script.add({leap->after, NO_SOUND});
    }
    script.add(END);
}

/// Animations that are no moves, by their numbers.
void add_occasion(KitBlock& script, int number) {
    constexpr int SLEEPY = 5, QUESTION = 6, SHINE = 13, STONE = 6;
    constexpr int SHOW = 245, SHOW_FOE = 224, HIDE_FOE = 223, SINK = 246, STATUS = 228;
    switch (number) {
        case 166:
            script.add({SHOW_FOE, NO_SOUND});
            break;
        case 167:
            script.add({SHOW, NO_SOUND});
            break;
        case 169:
            script.add({STATUS, NO_SOUND});
            break;
        case 170:
            show(script, 2, NO_SOUND, DROP);
            break;
        case 171:
            show(script, 2, NO_SOUND, TRADE_SHAKE);
            break;
        case 172:
            show(script, 2, NO_SOUND, TILT);
            break;
        case 173:
            show(script, 2, NO_SOUND, TRADE_POOF);
            break;
        case 195:
            show(script, 2, NO_SOUND, POOF);
            break;
        case 174:
        case 175:
            show(script, 1, NO_SOUND, subanim(SHINE, AROUND));
            break;
        case 188:
        case 189:
            show(script, 1, NO_SOUND, subanim(SLEEPY, AROUND), 12);
            break;
        case 190:
        case 191:
            show(script, 1, NO_SOUND, subanim(QUESTION, AROUND), 12);
            break;
        case 192:
            script.add({SINK, NO_SOUND});
            break;
        case 193:
        case 197:
        case 198:
            show(script, 2, NO_SOUND, TOSS);
            break;
        case 194:
            show(script, 2, NO_SOUND, SHAKE, 8);
            break;
        case 196: // somebody strikes the ball away
            show(script, 0, NO_SOUND, subanim(3, HIT));
            break;
        case 186:
        case 199:
            script.add({SHAKE_SCREEN, NO_SOUND});
            break;
        case 200:
            script.add({HIDE_FOE, NO_SOUND});
            break;
        default:
            show(script, 0, NO_SOUND, subanim(STONE, THROWN));
    }
    script.add(END);
}

void add_scripts(Gen1Kit& kit, KitBlock& bank) {
    constexpr int MOVES = 165;
    const int count = kit.third() ? 202 : 203;
    const std::vector<KitMove> moves = read_first_moves(kit);
    KitBlock pointers, scripts;
    for (int number = 1; number <= count; ++number) {
        const std::string label = "anims.script." + std::to_string(number);
        pointers.add_near(label);
        scripts.mark(label);
        if (number <= MOVES) {
            add_move(scripts, number, moves[static_cast<std::size_t>(number) - 1]);
        } else {
            add_occasion(scripts, number);
        }
    }
    bank.mark("@attack_anims");
    bank.add(pointers);
    bank.add(scripts);

    // Effects have a routine each, which nobody runs.
    bank.mark("@special_effects");
    for (int effect = 216; effect < END; ++effect) {
        bank.add(effect);
        bank.add_word(0x4000);
    }
    bank.add(END);
}

/// What a move sounds like, by its type: numbers of bank 8 in first/sounds.txt.
struct TypeSounds {
    int type;
    int status, weak, strong;
};
constexpr TypeSounds TYPE_SOUNDS[] = {
    {0, 208, 186, 188},  // normal
    {1, 214, 186, 188},  // fighting
    {2, 196, 196, 224},  // flying
    {3, 216, 216, 206},  // poison
    {4, 202, 200, 200},  // ground
    {5, 200, 200, 188},  // rock
    {7, 202, 218, 204},  // bug
    {8, 212, 212, 212},  // ghost
    {20, 190, 190, 220}, // fire
    {21, 206, 206, 192}, // water
    {22, 202, 202, 204}, // grass
    {23, 194, 194, 222}, // electric
    {24, 198, 198, 212}, // psychic
    {25, 198, 196, 198}, // ice
    {26, 214, 214, 220}, // dragon
};

void add_sounds(Gen1Kit& kit, KitBlock& bank) {
    constexpr int STRONG = 60, PITCHES = 4, STEP = 16, TEMPO = 128;
    bank.mark("@move_sounds");
    for (int number = 0; const KitMove& move : read_first_moves(kit)) {
        const auto* const own = std::ranges::find(TYPE_SOUNDS, move.type, &TypeSounds::type);
        const TypeSounds& sounds = own == std::end(TYPE_SOUNDS) ? TYPE_SOUNDS[0] : *own;
        const int sound = move.power == 0       ? sounds.status
                          : move.power < STRONG ? sounds.weak
                                                : sounds.strong;
        bank.add({sound, number++ % PITCHES * STEP, TEMPO});
    }
}

/// Smoke and the like would not be seen on paper.
bool is_pale(const PixelBuffer& picture) {
    constexpr int PALE = 1;
    const auto pale = std::ranges::count(picture.pixels, PALE);
    return 3 * pale > 2 * (std::ssize(picture.pixels) - std::ranges::count(picture.pixels, 0));
}

PixelBuffer with_edge(const PixelBuffer& picture) {
    constexpr std::uint8_t INK = 3;
    constexpr Point SIDES[] = {{0, -1}, {0, 1}, {-1, 0}, {1, 0}};
    const auto is_clear = [&picture](int x, int y) { return picture.at(x, y) == 0; };
    PixelBuffer edged = picture;
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            if (!is_clear(x, y) && std::ranges::any_of(SIDES, [&](Point side) {
                    return is_clear(x + side.x, y + side.y);
                })) {
                edged.set(x, y, INK);
            }
        }
    }
    return edged;
}

void add_sheets(Gen1Kit& kit, KitBlock& bank) {
    const SketchBook things(kit, "battle/things.sketch.txt");
    std::vector<TileBook> sheets(SHEETS, TileBook(SHEET_TILES));
    const auto draw = [&](const char* name, int side) {
        const Sketch* sketch = things.find(name);
        if (!sketch) {
            kit.complain("Nobody has drawn " + std::string(name) + ".");
        }
        PixelBuffer picture = sketch ? sketch->front(side) : PixelBuffer(side, side);
        // Animations have ink and paper only: what has an outline is white inside.
        constexpr int OUTLINE = 10;
        const bool outlined = std::ranges::count(picture.pixels, 3) > OUTLINE;
        for (std::uint8_t& shade : picture.pixels) {
            shade = shade == 2 && outlined ? 1 : shade;
        }
        return is_pale(picture) ? with_edge(picture) : picture;
    };
    for (const auto& [sheet, slot, name] : THINGS) {
        sheets[static_cast<std::size_t>(sheet)].put(slot * 4, draw(name, 2 * TILE));
    }
    for (const auto& [sheet, tile, name, column, row, side] : SPECKS) {
        sheets[static_cast<std::size_t>(sheet)].put(
            tile, cut(draw(name, side), {column * TILE, row * TILE, TILE, TILE}));
    }
    KitBlock table, tiles;
    for (int number = 0; const TileBook& sheet : sheets) {
        const std::string label = "anims.sheet." + std::to_string(number++);
        table.add(SHEET_TILES);
        table.add_near(label);
        table.add(0);
        tiles.mark(label);
        tiles.add(sheet.bytes());
    }
    bank.mark("@anim_tilesets");
    bank.add(table);
    bank.add(tiles);
}

} // namespace

void Gen1Topics::write_battle_anims(Gen1Kit& kit) {
    constexpr int BANK = 30, DELTAS = 128;
    KitBlock bank;
    add_sounds(kit, bank);
    add_scripts(kit, bank);
    add_pictures(bank);
    bank.mark("@base_coords");
    bank.add(spots());
    bank.mark("@falling_deltas"); // falling leaves sway ever further, then turn
    for (int i = 0; i < DELTAS; ++i) {
        constexpr int SWAY[] = {0, 1, 1, 2, 2, 2, 1, 1, 0};
        bank.add(SWAY[i % 9]);
    }
    add_sheets(kit, bank);
    kit.place("anims", std::move(bank), Place::in_bank(BANK));
}

} // namespace tavrel
