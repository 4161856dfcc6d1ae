/*
 * Builds effects out of sprites: balls that spiral or shoot up, falling leaves and petals, and a
 * screen of droplets. Each one loads its tileset first, then works out the flight in advance and
 * stores the full list of sprites in a step for each stage. Sprite positions are bytes and wrap at
 * 256, which some of the paths rely on. sprite_effect() picks the effect by number, and the two
 * palette functions choose colours by position.
 */
#include <algorithm>

#include "game/battle/animation/gen1_anim_steps.h"
#include "game/core/handheld.h"
#include "game/gen1/layout/battle_animation.h"

namespace tavrel::Gen1AnimEffects {

namespace {

using Sprites = std::vector<AnimSprite>;

// The same number can be a different picture in another tileset: 113 is used with tileset 0 in
// droplets() and with tileset 1 in fall().
constexpr int BALL = 122, DROPLET = 113, LEAF = 55; // tiles

AnimSprite sprite(int y, int x, int tile, int attributes) {
    return {static_cast<std::uint8_t>(y), static_cast<std::uint8_t>(x),
            static_cast<std::uint8_t>(tile), static_cast<std::uint8_t>(attributes)};
}

Gen1AnimSteps spiral_inward(const Gen1AnimMoment& moment) {
    static constexpr TileCell POINTS[] = {
        {40, 56}, {24, 64}, {16, 80}, {24, 96}, {40, 104}, {56, 96}, {64, 80},
        {56, 64}, {40, 64}, {30, 70}, {24, 80}, {30, 91},  {40, 96}, {50, 91},
        {56, 80}, {50, 70}, {40, 72}, {32, 80}, {40, 88},  {48, 80}, {40, 80}};
    constexpr int LAST = std::size(POINTS) - 1;
    const bool player = moment.scene.user() == Side::PLAYER;
    Gen1AnimSteps steps{{.tileset = 0}};
    // Three neighbouring points are shown at a time, moving on by one, so the balls follow each
    // other. Near the end the index is held at LAST: the final step has points 19, 20 and 20, and
    // lasts 1 frame instead of 5.
    for (int first = 0; first < LAST; ++first) {
        Sprites balls;
        for (int ball = first; ball < first + 3; ++ball) {
            const TileCell& point = POINTS[std::min(ball, LAST)];
            const std::uint8_t x = static_cast<std::uint8_t>(point.x + (player ? 0 : 80));
            balls.push_back(sprite(point.y - (player ? 0 : 40), x, BALL, side_palette(moment, x)));
        }
        steps.push_back({.frames = first == LAST - 1 ? 1 : 5, .sprites = std::move(balls)});
    }
    // An empty list clears the sprites, whereas a step without a list would leave them as they
    // are.
    steps.push_back({.sprites = Sprites()});
    for (Gen1AnimStep& flash : dark_flash(moment)) {
        steps.push_back(std::move(flash));
    }
    return steps;
}

/// Balls shoot up one behind the other and vanish at the top.
void add_pillar(Gen1AnimSteps& steps, const Gen1AnimMoment& moment, int balls, TileCell base) {
    constexpr int RISE = 4;
    Sprites pillar;
    for (int ball = 1; ball <= balls; ++ball) {
        const std::uint8_t y = static_cast<std::uint8_t>(base.y + TILE * ball);
        pillar.push_back(sprite(y, base.x, BALL, quarter_palette(moment, base.x, y)));
    }
    const std::uint8_t top = static_cast<std::uint8_t>(base.y + TILE);
    steps.push_back({.frames = 1, .sprites = pillar});
    // A y of 0 marks a ball that is gone, and the loop runs until that holds for all of them.
    while (std::ranges::any_of(pillar, [](const AnimSprite& ball) { return ball.y != 0; })) {
        for (AnimSprite& ball : pillar) {
            // A ball vanishes only when it stands exactly at the top, so the distance between
            // balls must be a multiple of RISE. With 8-pixel tiles and a base of 80, the second
            // ball goes 96, 92, 88, 0.
            ball.y = ball.y == top || ball.y == 0 ? 0 : static_cast<std::uint8_t>(ball.y - RISE);
        }
        steps.push_back({.frames = 1, .sprites = pillar});
    }
}

Gen1AnimSteps shoot_balls(const Gen1AnimMoment& moment, bool many) {
    static constexpr int PLAYER_X[] = {16, 64, 40, 24, 56, 48};
    static constexpr int ENEMY_X[] = {96, 144, 120, 104, 136, 128};
    const bool player = moment.scene.user() == Side::PLAYER;
    Gen1AnimSteps steps{{.tileset = 0}};
    if (many) {
        // Both lists need the same length, or the choice between them would no longer be an array
        // to loop over.
        for (const int x : player ? PLAYER_X : ENEMY_X) {
            add_pillar(steps, moment, 4, {x, player ? 80 : 40});
        }
    } else {
        add_pillar(steps, moment, 5, player ? TileCell{40, 48} : TileCell{128, 0});
    }
    steps.push_back({.frames = 1});
    steps.push_back({.sprites = Sprites()});
    return steps;
}

/// Leaves and petals sway as they fall. A movement byte counts through a list of distances and
/// turns its top bit, the direction, over at the end.
Gen1AnimSteps fall(const Gen1AnimMoment& moment, int count, int tile) {
    static constexpr int COLUMNS[] = {56,  64,  80,  96, 112, 136, 144, 86,  103, 74,
                                      119, 132, 152, 50, 34,  92,  108, 125, 142, 153};
    static constexpr std::uint8_t MOVEMENTS[] = {0, 132, 6, 129, 2, 136, 1, 131, 5, 137,
                                                 9, 128, 7, 135, 3, 130, 4, 133, 8, 134};
    constexpr int LEFT = 0x80, LOWEST = 112, PARKED = 160, END = 104;
    Sprites falling;
    std::vector<std::uint8_t> movements;
    // Both lists hold 20 entries, which is the highest count allowed. The first object starts at 0
    // and the next ones at 16, 24, 32, so the first is the highest and the last to come down.
    for (int i = 0; i < count; ++i) {
        falling.push_back(sprite(i == 0 ? 0 : 8 * (i + 1), COLUMNS[i], tile, 0));
        movements.push_back(MOVEMENTS[i]);
    }
    Gen1AnimSteps steps{{.tileset = 1}};
    // The first object falls 2 pixels a step and reaches 104 after 52 steps, or 156 frames. END
    // must be even and below LOWEST, otherwise the loop would never stop.
    while (falling.front().y != END) {
        for (std::size_t i = 0; i < falling.size(); ++i) {
            AnimSprite& object = falling[i];
            std::uint8_t& movement = movements[i];
            ++movement;
            if ((movement & ~LEFT) == Gen1Layout::FALLING_DELTA_TABLE) {
                // Clears the count and keeps only the direction bit, turned over.
                movement = (movement & LEFT) ^ LEFT;
            }
            const int aside = moment.tables.falling_delta(movement & ~LEFT);
            const bool left = (movement & LEFT) != 0;
            // A parked object stays parked, because 160 + 2 isn't below 112 either.
            object.y = object.y + 2 < LOWEST ? object.y + 2 : PARKED;
            object.x += left ? -aside : aside;
            // The flip follows the direction, and the colour is taken from the new position. The
            // mask turns palette 4 into 0.
            object.attributes =
                (left ? AnimSprite::X_FLIP : 0) | (quarter_palette(moment, object.x, object.y) & 3);
        }
        steps.push_back({.frames = 3, .sprites = falling});
    }
    return steps;
}

Gen1AnimSteps droplets(const Gen1AnimMoment& moment) {
    constexpr int PASSES = 32, STEP = 27, EDGE = 144, BACK = 168, ROW = 16, BOTTOM = 112;
    Gen1AnimSteps steps{{.tileset = 0}};
    std::uint8_t x = static_cast<std::uint8_t>(-16);
    // x is not reset between grids, so the pattern wanders; the rows start in turn at 16 and 24.
    for (int grid = 0; grid < 2 * PASSES; ++grid) {
        Sprites drops;
        for (int y = grid % 2 == 0 ? 16 : 24; y < BOTTOM;) {
            x += STEP;
            drops.push_back(sprite(y, x, DROPLET, quarter_palette(moment, x, y) & 3));
            if (x >= EDGE) {
                // Goes below zero and wraps: 146 becomes 234, and the next step of 27 lands on 5
                // in the row below.
                x -= BACK;
                y += ROW;
            }
        }
        steps.push_back({.frames = 1, .sprites = std::move(drops)});
        // Each grid is shown for one frame and blanked for one, so the droplets flicker for 128
        // frames.
        steps.push_back({.frames = 1, .sprites = Sprites()});
    }
    return steps;
}

} // namespace

// A sprite's x is 8 more than its screen column, so 88 is the middle of the 160 columns.
int side_palette(const Gen1AnimMoment& moment, int x) {
    return !moment.tables.has_colors ? 0 : x >= 88 ? 3 : 2;
}

// With colours, the left half has 1 above and 2 below, the right half 3 and 4: x 100, y 60 gives 1
// + 1 + 2 = 4. Callers that need two bits mask it.
int quarter_palette(const Gen1AnimMoment& moment, int x, int y) {
    return !moment.tables.has_colors ? 0 : 1 + (y >= 40 ? 1 : 0) + (x >= 88 ? 2 : 0);
}

Gen1AnimSteps sprite_effect(const Gen1AnimMoment& moment, int effect) {
    switch (effect) {
        case 226:
            return spiral_inward(moment);
        case 230:
            return fall(moment, 20, DROPLET);
        case 231:
            return fall(moment, 3, LEAF);
        case 236:
            return shoot_balls(moment, true);
        case 237:
            return shoot_balls(moment, false);
        case 250:
            return droplets(moment);
        default:
            return {};
    }
}

} // namespace tavrel::Gen1AnimEffects
