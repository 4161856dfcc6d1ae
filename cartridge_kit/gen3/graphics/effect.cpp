/*
 * Draws the small moving pictures of the overworld and stores them as templates, along with
 * feeling icons, leaves, entrances, banners, spots and three palettes. Most functions answer a
 * KitEffectSprite: a palette tag, the sequences, and the pictures that the sequences name by
 * index. effect_template turns one into a block. write_templates places those from effects under
 * labels and fills a table with pointers, whose order is the effect's number; the other writers
 * put their blocks straight into tables. Picture counts, sequence steps and colour indices must
 * agree, as nothing here checks them.
 */
#include <functional>

#include "cartridge_kit/drawing.h"
#include "cartridge_kit/gen3/graphics/brush.h"
#include "cartridge_kit/gen3/graphics/people.h"
#include "cartridge_kit/gen3/graphics/sprite_parts.h"
#include "cartridge_kit/gen3/graphics/wide_colours.h"
#include "cartridge_kit/gen3/graphics/wide_pictures.h"

namespace tavrel {

namespace {

// Tags by which a template names its palette. The palettes for GENERAL, GRASS and ASH go into
// tables of their own in write_effects.
constexpr int NO_TAG = 0xFFFF, GENERAL = 4100, GRASS = 4101, ASH = 4109;
// These three palettes are stored beside their templates, by add_palette, under the same tag.
constexpr int CUT_GRASS = 4096, CAVE = 4099, THICKET = 4104;

using Pictures = std::vector<PixelBuffer>;

/// As many pictures as an effect has, each drawn by its number.
Pictures draw_each(int count, Size size, const std::function<void(PixelBuffer&, int)>& draw) {
    Pictures pictures;
    for (int i = 0; i < count; ++i) {
        // The reference holds until the next picture is added, as the vector may then move them;
        // draw must not keep it.
        draw(pictures.emplace_back(size.width, size.height), i);
    }
    return pictures;
}

/// One picture after another, once.
SpriteSequence in_turn(int count, int frames, int first = 0) {
    SpriteSequence sequence{{}, false};
    for (int i = 0; i < count; ++i) {
        sequence.steps.push_back({first + i, frames});
    }
    return sequence;
}

// Colours of the palettes, by what they show.
enum General { WHITE_FOAM = 1, PALE, WATER, DEPTH, DUST, SAND, EARTH, GENERAL_LINE };
enum Ashes { ASH_WHITE = 1, ASH_LIGHT, ASH_GREY, ASH_DARK };
// Counts on from 8, so RIBBON is 12. These are the colours for sprites with NO_TAG; the same index
// means something else under another tag.
enum Player { LINE = 1, BLUE = 8, DARK_BLUE, SHOES, CLOTH, RIBBON };

KitEffectSprite ripple() {
    return {GRASS, {in_turn(5, 8)}, draw_each(5, {16, 16}, [](PixelBuffer& picture, int i) {
                // An index into the grass palette; in the general one, 6 is SAND.
                constexpr int SPRAY = 6;
                Brush{picture}.ring(8, 9, 3 + i, 2 + i * 0.6, SPRAY);
            })};
}

KitEffectSprite dust(int count, Size size, int sequences = 1) {
    // The same sequence several times over, for a template that needs more than one entry.
    std::vector<SpriteSequence> all(static_cast<std::size_t>(sequences), in_turn(count, 6));
    return {GENERAL, std::move(all), draw_each(count, size, [size](PixelBuffer& picture, int i) {
                const double ground = size.height - 3;
                for (const int side : {-1, 1}) {
                    // Two clouds drift apart from the middle of a 16-wide picture, rising and
                    // shrinking. Over three pictures the half-width goes from 3.2 to 1.8. From a
                    // fifth picture on, the inner disc's size would be below zero, and since
                    // distance squares it, the disc would grow again.
                    const double x = 8 + side * (2.5 + 1.6 * i);
                    Brush{picture}.disc(x, ground - i * 0.5, 3.2 - i * 0.7, 2.6 - i * 0.6, EARTH);
                    Brush{picture}.disc(x - 0.3, ground - 0.5 - i * 0.5, 2.5 - i * 0.7, 2 - i * 0.6,
                                        DUST);
                }
            })};
}

KitEffectSprite splash(int count, Size size, int sequences = 1) {
    std::vector<SpriteSequence> all(static_cast<std::size_t>(sequences), in_turn(count, 5));
    return {GENERAL, std::move(all), draw_each(count, size, [size](PixelBuffer& picture, int i) {
                const double ground = size.height - 2.5;
                Brush{picture}.ring(8, ground, 4 + i, 2.4, PALE);
                for (const int side : {-1, 1}) {
                    // The drops fly outward and rise with i % 3: 2, 3, then 4 above the ground,
                    // and back to 2 in a fourth picture. The white one sits a pixel higher and
                    // nearer the middle, as a glint.
                    Brush{picture}.disc(8 + side * (3 + i), ground - 2 - i % 3, 1.4, 1.4, WATER);
                    Brush{picture}.disc(8 + side * (2 + i), ground - 3 - i % 3, 0.9, 0.9,
                                        WHITE_FOAM);
                }
            })};
}

/// Marks in the sand, upright and lying; feet turn for the other two ways.
KitEffectSprite footprints(int colour) {
    // One step each, so nothing moves; the sequence picks the way. The flags after the frames
    // mirror a picture sideways and upside down. In order: upright, upright turned over, upright,
    // lying, lying mirrored.
    const std::vector<SpriteSequence> ways = {{{{0, 1}}, false},
                                              {{{0, 1, false, true}}, false},
                                              {{{0, 1}}, false},
                                              {{{1, 1}}, false},
                                              {{{1, 1, true}}, false}};
    return {GENERAL, ways, draw_each(2, {16, 16}, [colour](PixelBuffer& picture, int lying) {
                for (const int foot : {-1, 1}) {
                    // One foot is ahead of the other: upright, they are at (5.5, 6) and (10.5,
                    // 10). Lying swaps both the coordinates and the half-sizes.
                    const double aside = 8 + foot * 2.5, ahead = 8 + foot * 2.0;
                    Brush{picture}.disc(lying ? ahead : aside, lying ? aside : ahead,
                                        lying ? 2.2 : 1.5, lying ? 1.5 : 2.2, colour);
                }
            })};
}

/// Wheels: upright, lying, and two bends.
KitEffectSprite tracks() {
    const SpriteStep upright = {0, 1}, lying = {1, 1};
    std::vector<SpriteSequence> ways;
    // Nine sequences from four pictures: each bend also serves mirrored, for the curve to the
    // other side.
    for (const SpriteStep step :
         {upright, upright, upright, lying, lying, SpriteStep{2, 1}, SpriteStep{2, 1, true},
          SpriteStep{3, 1}, SpriteStep{3, 1, true}}) {
        ways.push_back({{step}, false});
    }
    return {GENERAL, ways, draw_each(4, {16, 16}, [](PixelBuffer& picture, int way) {
                for (int i = 0; i < 16; i += 2) {
                    if (way < 2) {
                        // With the next line this makes a zigzag tread two pixels wide, in columns
                        // 7 and 8 upright or rows 12 and 13 lying. i goes up by two because each
                        // round sets two pixels.
                        picture.set(way == 0 ? 7 : i, way == 0 ? i : 12, SAND);
                        picture.set(way == 0 ? 8 : i + 1, way == 0 ? i + 1 : 13, SAND);
                    }
                }
                if (way >= 2) {
                    // The ring's centre is a corner on the left edge, so just a quarter of it
                    // falls inside. Its line lies between 8 and 9 from the centre, so it reaches
                    // the edge in column 8, where the upright tread runs.
                    const double corner = way == 2 ? 16 : 0;
                    Brush{picture}.ring(0, corner, 9, 9, SAND);
                }
            })};
}

KitEffectSprite spray(int tag, int colour, int light, int count, Size size) {
    return {tag, {in_turn(count, 6)}, draw_each(count, size, [=](PixelBuffer& picture, int i) {
                for (int drop = 0; drop < 5; ++drop) {
                    // Each picture moves a drop 3 to the right and 2 up, and the remainders wrap
                    // it around within columns 1 to 14. In a picture 16 high, drop 4 of picture 5
                    // has x = 35 % 14 + 1 = 8 and y = 14 - 22 % 13 = 5. The height must be above
                    // 3, or the second remainder has no valid divisor.
                    const int x = (drop * 5 + i * 3) % 14 + 1;
                    const int y = size.height - 2 - (drop * 3 + i * 2) % (size.height - 3);
                    Brush{picture}.disc(x, y, 1.6, 1.6, drop % 2 ? colour : light);
                }
            })};
}

/// Blades that lean one way, then the other; the first picture is the grass at rest.
KitEffectSprite grass(const WidePictures& drawn, int count, Size size,
                      std::vector<SpriteStep> steps) {
    const PixelBuffer& still = drawn.at("grass");
    return {GRASS,
            {{std::move(steps), false}},
            draw_each(count, size, [&](PixelBuffer& picture, int i) {
                constexpr int LEANS[] = {0, 1, 0, -1, 0, 1};
                // A picture lower than the drawing shows its bottom rows, so size must not be
                // higher than the drawing.
                const int from = still.height - size.height;
                for (int y = from; y < still.height; ++y) {
                    // Rows are copied one by one so that the upper ones can shift while those from
                    // 12 down, the roots, stand still. Picture 1 leans right, picture 3 left.
                    const int lean = y < 12 ? LEANS[i % 6] : 0;
                    picture.blit(still, {0, y, still.width, 1}, lean, y - from);
                }
            })};
}

KitEffectSprite bubbles() {
    return {GENERAL, {in_turn(8, 6)}, draw_each(8, {16, 32}, [](PixelBuffer& picture, int i) {
                for (int bubble = 0; bubble < 3; ++bubble) {
                    // Three bubbles in a slanting line, 5 rows apart, climb 3 rows a picture and
                    // sway one column on odd pictures.
                    const double y = 28 - i * 3 - bubble * 5, x = 5 + bubble * 3 + i % 2;
                    Brush{picture}.ring(x, y, 2.2, 2.2, PALE);
                    picture.set(static_cast<int>(x) - 1, static_cast<int>(y) - 1, WHITE_FOAM);
                }
            })};
}

KitEffectSprite puff() {
    return {ASH, {in_turn(5, 6)}, draw_each(5, {16, 16}, [](PixelBuffer& picture, int i) {
                for (const int side : {-1, 1}) {
                    draw_ball(picture, 8 + side * (1.5 + i), 11 - i, 5 - i * 0.7, 4 - i * 0.6,
                              {ASH_WHITE, ASH_LIGHT, ASH_GREY, ASH_DARK});
                }
            })};
}

/// Four ways to look, from pictures that look down, up and left; each may have `moods` of its own.
std::vector<SpriteSequence> four_ways(int moods, int frames) {
    std::vector<SpriteSequence> ways;
    for (int way = 0; way < 4; ++way) {
        std::vector<SpriteStep> steps;
        for (int mood = 0; mood < moods; ++mood) {
            // Pictures are grouped by view, the moods of a view side by side. The fourth way takes
            // the left view again and mirrors it: with two moods, its steps are pictures 4 and 5.
            // The caller has to supply 3 * moods pictures in this order.
            steps.push_back({std::min(way, 2) * moods + mood, frames, way == 3});
        }
        ways.push_back({steps});
    }
    return ways;
}

/// A patient back to sit on.
KitEffectSprite surf_blob(const Gen3Kit& kit) {
    const int moods = kit.is(Gen3Group::HAWE) ? 2 : 1;
    return {NO_TAG, four_ways(moods, 48),
            draw_each(3 * moods, {32, 32}, [moods](PixelBuffer& picture, int i) {
                const int way = i / moods;
                // The second mood sits one pixel lower, so the creature bobs; with a single mood
                // this stays 0.
                const double dip = i % moods;
                draw_ball(picture, 16, 23 + dip, 13, 8.5, {CLOTH, BLUE, DARK_BLUE, LINE});
                if (way == 0) { // it has eyes, and a tail that follows
                    Brush{picture}.disc(11, 25 + dip, 1.3, 1.8, LINE);
                    Brush{picture}.disc(21, 25 + dip, 1.3, 1.8, LINE);
                } else if (way == 1) {
                    draw_ball(picture, 16, 28 + dip, 3.5, 3, {CLOTH, BLUE, DARK_BLUE, LINE});
                } else {
                    Brush{picture}.disc(6.5, 22 + dip, 1.3, 1.8, LINE);
                    draw_ball(picture, 28, 20 + dip, 3, 3, {CLOTH, BLUE, DARK_BLUE, LINE});
                }
            })};
}

KitEffectSprite bird(Gen3Kit& kit, const WidePictures& drawn) {
    const PixelBuffer& small = drawn.at("bird");
    if (!kit.is(Gen3Group::HAWE)) {
        return {NO_TAG, {{{{0, 1}}, false}}, {small}};
    }
    constexpr int PICTURES = 5, SIDE = 64;
    std::vector<SpriteSequence> sequences;
    for (int i = 0; i < PICTURES; ++i) {
        sequences.push_back({{{i, 1}}, false});
    }
    // Alone, then with either player, on the way out and on the way in.
    std::vector<WidePerson> riders = read_people(kit, WidePictures(kit, "wide/people.txt"));
    // What remains must be the two players, in the order in which the sequences expect them.
    std::erase_if(riders, [](const WidePerson& person) { return person.colours != "player"; });
    return {NO_TAG, sequences, draw_each(PICTURES, {SIDE, SIDE}, [&](PixelBuffer& picture, int i) {
                for (int y = 0; y < SIDE; ++y) {
                    for (int x = 0; x < SIDE; ++x) {
                        picture.set(x, y, small.at(x / 2, (y + i) / 2));
                    }
                }
                if (i > 0) {
                    constexpr int LEFT = 2, SEAT = 28, BACK = 42;
                    // Pictures 1 and 2 carry the first player, 3 and 4 the second; at() throws if
                    // there are fewer.
                    const PixelBuffer& rider = riders.at((i - 1) / 2).pictures[LEFT];
                    PixelBuffer seated(rider.width, SEAT);
                    seated.blit(rider, {0, 0, rider.width, SEAT}, 0, 0);
                    // The rider's upper 28 rows start at row 14 and so end just above row 42, on
                    // the bird's back; the legs are left out.
                    lay_over(picture, seated, (SIDE - rider.width) / 2, BACK - SEAT);
                }
            })};
}

/// What opens: a crack, leaves that part.
KitEffectSprite opening(int tag, int sequences) {
    std::vector<SpriteSequence> all(static_cast<std::size_t>(sequences), in_turn(5, 8));
    return {tag, std::move(all), draw_each(5, {16, 16}, [](PixelBuffer& picture, int i) {
                for (int leaf = 0; leaf < 6; ++leaf) {
                    // Even leaves go left and odd ones right, from 1 pixel off the middle in the
                    // first picture to 6.2 in the last, shrinking as they sink.
                    const double way = (leaf % 2 ? 1 : -1) * (1 + i * 1.3);
                    draw_ball(picture, 8 + way, 3 + leaf * 2 + i * 0.5, 3 - i * 0.3, 2.4 - i * 0.3,
                              {1, 2, 3, 4});
                }
            })};
}

/// By their numbers among the templates; what nobody asks for is the dust.
std::map<int, KitEffectSprite> effects(Gen3Kit& kit, const WidePictures& drawn) {
    constexpr Size FULL = {16, 16}, FLAT = {16, 8};
    // Both lists close with picture 0, so the grass comes to rest as it was drawn.
    const std::vector<SpriteStep> rustle = {{1, 6}, {2, 6}, {3, 6}, {4, 6}, {0, 6}};
    const std::vector<SpriteStep> deep = {{1, 3}, {2, 3}, {0, 4}, {3, 4}, {0, 4}, {3, 4}, {0, 4}};
    std::map<int, KitEffectSprite> all = {
        {4, grass(drawn, 5, FULL, rustle)},
        {5, ripple()},
        {7, surf_blob(kit)},
        {9, dust(3, FLAT)},
        {10, grass(drawn, 4, FLAT, {{0, 4}, {1, 4}, {2, 4}, {3, 4}})},
        {11, footprints(SAND)},
        {12, splash(4, FULL)},
        {13, splash(2, FLAT, 2)},
        {14, splash(3, FLAT)},
        {15, grass(drawn, 4, FULL, deep)},
        {16, grass(drawn, 6, FULL, {{1, 4}, {2, 4}, {3, 4}, {4, 4}, {5, 4}, {0, 4}})},
        {23, footprints(EARTH)},
        {26, bird(kit, drawn)},
        {27, tracks()},
        {29, dust(3, FLAT)},
        {30, grass(drawn, 2, FULL, {{0, 4}, {1, 4}})},
        {31, spray(GRASS, 6, 5, 1, FULL)},
        {32, puff()},
        {34, bubbles()},
    };
    if (!kit.is(Gen3Group::HAWE)) {
        // In the Hawe group 22 stays out of the map, and write_templates points it to the dust.
        all[22] = spray(NO_TAG, RIBBON, CLOTH, 6, FULL);
    }
    return all;
}

/// The first four, a small one to a large one.
void add_shadows(Gen3Kit& kit, KitBlock& table) {
    // The order gives them the numbers 0 to 3. Labels go by width, so two shadows of equal width
    // would clash.
    for (const Size size : {Size{8, 8}, Size{16, 8}, Size{32, 8}, Size{64, 32}}) {
        PixelBuffer shadow(size.width, size.height);
        Brush{shadow}.disc(size.width / 2.0, size.height / 2.0, size.width / 2.0 - 0.5,
                           size.height / 2.0 - 1, LINE);
        const std::string label = "effect.shadow." + std::to_string(size.width);
        kit.place(label, effect_template(kit, {NO_TAG, {in_turn(1, 1)}, {shadow}}));
        table.add_pointer(label);
    }
}

void write_templates(Gen3Kit& kit, const WidePictures& drawn) {
    constexpr int TEMPLATES = 36, DUST_CLOUD = 9;
    KitBlock table;
    add_shadows(kit, table);
    const std::map<int, KitEffectSprite> all = effects(kit, drawn);
    for (const auto& [number, effect] : all) {
        kit.place("effect." + std::to_string(number), effect_template(kit, effect));
    }
    // Starts at 4, after the shadows, so that a pointer's place is the effect's number. Gaps get
    // the label of effect 9, which therefore has to stay in the map. An effect numbered 36 or more
    // would be placed, but get no pointer.
    for (int number = 4; number < TEMPLATES; ++number) {
        table.add_pointer("effect." + std::to_string(all.contains(number) ? number : DUST_CLOUD));
    }
    kit.place_table("shadow_templates", std::move(table));
}

/// What people feel: in Hadrune and Wenthal it grows out of their heads.
void write_icons(Gen3Kit& kit, const WidePictures& drawn) {
    constexpr int SHOWN = 60;
    KitBlock block;
    if (kit.is(Gen3Group::HAWE)) {
        KitEffectSprite icons{NO_TAG, {}, {}};
        for (const char* feeling : {"alarm", "joy", "no", "smile", "doubt"}) {
            const int first = static_cast<int>(icons.pictures.size());
            const PixelBuffer& icon = drawn.at(feeling);
            // The icon rises in three pictures: its top rows are drawn 8, then 4, then 0 rows
            // further down, and what would pass the bottom is left out. The last picture stays for
            // 60 frames, the others for 2.
            for (const int hidden : {8, 4, 0}) {
                PixelBuffer& part = icons.pictures.emplace_back(icon.width, icon.height);
                part.blit(icon, {0, 0, icon.width, icon.height - hidden}, 0, hidden);
            }
            icons.sequences.push_back({{{first, 2}, {first + 1, 2}, {first + 2, SHOWN}}, false});
        }
        block = effect_template(kit, icons);
    } else {
        const SpriteSequence first{{{0, SHOWN}}, false}, second{{{1, SHOWN}}, false};
        block =
            effect_template(kit, {NO_TAG, {first, second}, {drawn.at("alarm"), drawn.at("doubt")}});
        // A second template right behind the first, in the same table. It has one picture, so both
        // of its sequences show that one.
        block.add(effect_template(kit, {NO_TAG, {first, first}, {drawn.at("joy")}}));
    }
    kit.place_table("icon_template", std::move(block));
}

void add_palette(Gen3Kit& kit, KitBlock& block, const Bytes& colours, int tag) {
    // An entry is a pointer and two words, 8 bytes in all; PALETTE_BYTES in write_leaves has to
    // match.
    block.add_pointer(kit.label_of("colours", colours));
    block.add_words({tag, 0});
}

void write_leaves(Gen3Kit& kit, const WideColours& colours) {
    constexpr int PALETTE_BYTES = 8;
    PixelBuffer blade(8, 8);
    Brush{blade}.disc(3, 5, 2.5, 1.4, 2);
    Brush{blade}.disc(5, 3, 2.5, 1.4, 1);
    KitBlock block;
    add_palette(kit, block, colours.bytes("leaves"), CUT_GRASS);
    block.add(effect_template(kit, {CUT_GRASS, {in_turn(1, 30)}, {blade}}));
    // The palette entry lies ahead of the table's place, so the template itself begins exactly
    // there.
    kit.place_table("cut_grass_template", std::move(block), PALETTE_BYTES);
}

void write_entrances(Gen3Kit& kit, const WideColours& colours) {
    // Some editions lack this table, and place_table would complain about it.
    if (!kit.has_table("secret_power_templates")) {
        return;
    }
    KitBlock block = effect_template(kit, opening(CAVE, 1));
    // The three templates and then the two palettes form one block, so their order fixes where
    // each lies. The thicket comes twice, with four sequences and with one.
    block.add(effect_template(kit, opening(THICKET, 4)));
    block.add(effect_template(kit, opening(THICKET, 1)));
    add_palette(kit, block, colours.bytes("cave"), CAVE);
    add_palette(kit, block, colours.bytes("thicket"), THICKET);
    kit.place_table("secret_power_templates", std::move(block));
}

/// The banner on which a creature shows itself: streaks that fly past, ten rows of tiles high.
void write_banners(Gen3Kit& kit) {
    constexpr int ROWS = 10, COLUMNS = 32;
    WidePalette colours;
    colours.fill(BLACK);
    colours[1] = {0.16F, 0.2F, 0.45F};
    colours[2] = {0.35F, 0.5F, 0.85F};
    colours[3] = {0.85F, 0.93F, 1};
    for (const auto& [name, tiles] :
         {std::pair("field_move_streaks", 16), std::pair("field_move_streaks_indoors", 4)}) {
        PixelBuffer strip(tiles * 8, 8);
        for (int x = 8; x < strip.width; ++x) { // the first tile stays empty
            for (int y = 0; y < strip.height; ++y) {
                // In each tile two of the eight rows, 4 apart, carry a streak of colours 3 and 2;
                // the rest is colour 1. In tile 1 these are rows 1 and 5: at x = 11, y = 1 the sum
                // is 27, its remainder 1, and the pixel is bright.
                const int tile = x / 8, streak = (x * (tile % 3 + 1) + y * 5) % 13;
                strip.set(x, y, y % 4 == tile % 4 ? (streak < 6 ? 3 : 2) : 1);
            }
        }
        KitBlock block(wide_tiles(strip));
        block.add(wide_colours(colours));
        for (int i = 0; i < ROWS * COLUMNS; ++i) {
            // The remainder plus 1 never names the empty tile 0. Each row starts 5 tiles further
            // on, so that neighbouring rows differ: row 1 begins with tile 6 of 16, or with tile 3
            // of 4.
            block.add_word(1 + (i % COLUMNS + i / COLUMNS * 5) % (tiles - 1));
        }
        kit.place_table(name, std::move(block));
    }
}

/// Four spots that each of its kind wears elsewhere.
void write_spots(Gen3Kit& kit) {
    constexpr int ROWS = 16;
    constexpr Point CORNERS[] = {{16, 7}, {40, 8}, {22, 25}, {34, 26}};
    KitBlock block;
    for (const Point corner : CORNERS) {
        block.add({corner.x, corner.y});
        for (int y = 0; y < ROWS; ++y) {
            const int width = y < 3 || y > 8 ? 4 : 8;
            // Each word is a row of bits, centred in the lowest 8. The division binds tighter than
            // the shift: width 4 gives 15 << 2 = 60, width 8 gives 255 << 0. Rows 0 to 2 and 9 to
            // 11 are narrow, 3 to 8 wide, and 12 to 15 empty, which makes a round spot 12 rows
            // high.
            block.add_word(y > 11 ? 0 : ((1 << width) - 1) << (8 - width) / 2);
        }
        block.add_word(0);
    }
    kit.place_table("wobrelle_spots", std::move(block));
}

} // namespace

void Gen3Topics::write_effects(Gen3Kit& kit) {
    const WidePictures drawn(kit, "wide/effects.txt");
    const WideColours colours(kit);
    write_templates(kit, drawn);
    write_icons(kit, drawn);
    write_leaves(kit, colours);
    write_entrances(kit, colours);
    write_banners(kit);
    write_spots(kit);
    kit.place_table("general_palette", colours.bytes("general"));
    kit.place_table("grass_palette", colours.bytes("grass"));
    kit.place_table("ash_palette", colours.bytes("ash"));
}

} // namespace tavrel
