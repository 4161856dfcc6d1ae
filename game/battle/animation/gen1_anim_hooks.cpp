/*
 * Decides what follows a block of sprites in a first-generation battle animation, such as a flash,
 * a shake, a sound or a repeat of blocks. after_block() chooses by the animation's number and
 * returns steps, which the player queues and works off before it draws the next block. Nothing is
 * changed directly except the shake count, which belongs to the caller. The counter runs down with
 * the blocks and is 1 after the last one.
 */
#include <algorithm>

#include "game/battle/animation/gen1_anim_steps.h"
#include "game/gen1/layout/battle_animation.h"

namespace tavrel::Gen1AnimEffects {

namespace {

using Sprites = std::vector<AnimSprite>;

// Moves, which are animations too.
constexpr int TAIL_WHIP = 39, GROWL = Gen1Layout::CRY_MOVES[0], BLIZZARD = 59, HYPER_BEAM = 63,
              THUNDERBOLT = 85;
constexpr int SELFDESTRUCT = 120, EXPLOSION = 153, ROCK_SLIDE = 157;
// These flash after every block, whatever the counter says.
constexpr int FLASHING_MOVES[] = {5, 12, 25, 29, 50, 61, 115, 147};

constexpr int LAST_FLASHING_BALL = 2;
constexpr int TRADE_MACHINE = 152, SWAP = 174; // sounds

/// The ball of the trade machine, moved down.
Sprites moved_ball(const Sprites& sprites, int down) {
    // Takes four sprites at most, so a step that shows the result drops whatever else was on the
    // screen.
    Sprites ball(sprites.begin(),
                 sprites.begin() + std::min<std::ptrdiff_t>(4, std::ssize(sprites)));
    for (AnimSprite& sprite : ball) {
        sprite.y += down;
    }
    return ball;
}

Gen1AnimSteps rock_slide(const Gen1AnimMoment& moment, int counter) {
    // Counters 8 to 11 shake the screen sideways and then up and down, 15 frames for each block.
    // The -1 becomes the scroll byte 255 when the step is applied.
    if (counter >= 8 && counter < 12) {
        return {{.frames = 4, .scx = -1},
                {.frames = 1, .scx = -1},
                {.frames = 4, .scx = 0},
                {.frames = 3, .scy = -1},
                {.frames = 3, .scy = 0}};
    }
    return counter == 1 ? dark_flash(moment) : Gen1AnimSteps();
}

Gen1AnimSteps ball_shake(int counter, int& shakes) {
    constexpr int BLOCKS = 4;
    if (counter == BLOCKS) {
        return {{.frames = 40}};
    }
    // The count is lowered at the last block alone, as && skips it otherwise. With 3 shakes the
    // last four blocks play three times in all; with 1 or 0 they play once.
    if (counter == 1 && --shakes > 0) {
        return {{.rewound_blocks = BLOCKS}};
    }
    return {};
}

Gen1AnimSteps trade_shake(const Gen1AnimMoment& moment) {
    Gen1AnimSteps steps;
    Sprites ball = moment.sprites;
    // Each move starts from where the one before left the ball, so it ends 32 higher.
    for (const int down : {-12, -12, -8}) {
        ball = moved_ball(ball, down);
        steps.push_back({.frames = 3, .sprites = ball});
    }
    steps.push_back({.frames = 1});
    // An empty list clears the sprites, whereas a step without a list leaves them.
    steps.push_back({.sprites = Sprites(), .sfx = TRADE_MACHINE});
    return steps;
}

Gen1AnimSteps trade_jump(const Gen1AnimMoment& moment) {
    static constexpr int MOVES[] = {11, 12, -12, -7, 7, 12, -8, 8};
    Gen1AnimSteps steps;
    Sprites ball = moment.sprites;
    int scroll = moment.scene.background.scx;
    for (const int* down = MOVES; down != std::end(MOVES); ++down) {
        // The end is tested first so that down[1] is not read past the array. The sound comes with
        // the moves 11, 7 and 8, which stand before a 12 or at the end.
        const bool lands = down + 1 == std::end(MOVES) || down[1] == 12;
        ball = moved_ball(ball, *down);
        steps.push_back({.frames = 5, .sprites = ball, .sfx = lands ? SWAP : 0});
        // The eight moves scroll the screen by 64 in all. The sum may fall below 0, as applying
        // the step keeps the low byte.
        steps.push_back({.scx = scroll -= 8});
    }
    steps.push_back({.frames = 3, .clears_screen = true});
    return steps;
}

} // namespace

Gen1AnimSteps after_block(const Gen1AnimMoment& moment, int counter, int& shakes) {
    const auto flash_if = [&](bool flashes) {
        return flashes ? dark_flash(moment) : Gen1AnimSteps();
    };
    const int animation = moment.scene.animation;
    switch (animation) {
        case HYPER_BEAM:
            return flash_if(counter % 4 == 0);
        case THUNDERBOLT:
            return flash_if(counter % 8 == 0);
        case TAIL_WHIP:
            return {{.frames = 20, .ends_subanim = true}};
        case GROWL:
            // Copies the first four sprites behind themselves until the last block, which clears
            // the screen of them. The player spares this move its usual clearing after a block, or
            // there would be nothing to copy.
            return counter > 1 ? Gen1AnimSteps{{.copied_sprites = 4}}
                               : Gen1AnimSteps{{.frames = 1}, {.sprites = Sprites()}};
        case BLIZZARD:
            // Flashes at 13, 9, 5 and 1, so the last block flashes too.
            return flash_if(counter <= 13 && counter % 4 == 1);
        case SELFDESTRUCT:
        case EXPLOSION:
            return counter == 1 ? Gen1AnimSteps{{.visible = false}} : flash_if(counter % 4 == 0);
        case ROCK_SLIDE:
            return rock_slide(moment, counter);
        case Gen1Layout::ANIM_ID_TOSS:
        case Gen1Layout::ANIM_ID_GREATTOSS:
        case Gen1Layout::ANIM_ID_ULTRATOSS:
            // Toggles the same bits after each block, so every second block restores the palette.
            return moment.scene.item <= LAST_FLASHING_BALL
                       ? Gen1AnimSteps{{.obp0 = moment.scene.background.obp0 ^ 0x3C}}
                       : Gen1AnimSteps();
        case Gen1Layout::ANIM_ID_SHAKE:
            return ball_shake(counter, shakes);
        case Gen1Layout::ANIM_ID_TRADE_DROP:
            return counter == 6 ? Gen1AnimSteps{{.hides_picture = true}} : Gen1AnimSteps();
        case Gen1Layout::ANIM_ID_TRADE_SHAKE:
            return counter == 1 ? trade_shake(moment) : Gen1AnimSteps();
        case Gen1Layout::ANIM_ID_TRADE_TILT:
            return trade_jump(moment);
        default:
            return flash_if(std::ranges::find(FLASHING_MOVES, animation) !=
                            std::end(FLASHING_MOVES));
    }
}

} // namespace tavrel::Gen1AnimEffects
