/*
 * Steps an animation object through its frameset and turns the current picture into sprites.
 * place_sprites settles position and flips, mirroring them where needed on the enemy's turn, and
 * then asks next_picture for the picture. That call also advances the object's frame and timer, so
 * placing an object twice in one frame would run it too fast.
 */
#include "game/battle/animation/anim_object.h"

#include <algorithm>

#include "game/battle/animation/anim_objects.h"

namespace tavrel {

namespace {

// What stands in framesets besides pictures.
constexpr int REMOVE = 252, SHOW_NOTHING = 253, START_AGAIN = 254, STAY = 255;
constexpr int HELD_FRAMES = 0x3F, FLIPS = 0xC0;
// Bounds the search, since a frameset of nothing but jumps would never reach a picture.
constexpr int MAX_STEPS = 64;

constexpr int FLIPS_AND_DEPTH = AnimSprite::BEHIND | AnimSprite::Y_FLIP | AnimSprite::X_FLIP;

constexpr int MIRROR_X = 180;
constexpr int LOWERED = 255, LOWERED_BY = 40; ///< in place of a line to mirror around
constexpr int RAISED_MOVES[] = {134, 135, 208}, RAISED_BY = 8;

/// Where a sprite of a set stands. A flipped set is mirrored around the object.
std::uint8_t placed(int within, int origin, int offset, bool flipped) {
    // A sprite is 8 pixels wide, so one that covers 0 to 7 covers -8 to -1 when mirrored.
    return static_cast<std::uint8_t>((flipped ? -(within + 8) : within) + origin + offset);
}

} // namespace

int AnimObject::next_picture(const BattleAnimTables& tables) {
    const auto flips = [&] {
        // The second byte of a frame holds the time in its low six bits and the flips in the top
        // two; the shift brings these to where sprite attributes have them.
        return static_cast<std::uint8_t>((tables.frame_byte(frameset, frame * 2 + 1) & FLIPS) >> 1);
    };
    // A duration of 3 shows the picture four times: once when it is loaded and three times here.
    if (duration != 0) {
        --duration;
        flips_ = flips();
        return tables.frame_byte(frameset, frame * 2);
    }
    for (int step = 0; step < MAX_STEPS; ++step) {
        ++frame;
        const int picture = tables.frame_byte(frameset, frame * 2);
        if (picture == START_AGAIN) {
            // The increment at the top of the loop wraps this to 0.
            frame = 255;
        } else if (picture == STAY) {
            // Two back and one forward: from frame 5 the loop returns to frame 4 and loads it
            // again.
            frame = static_cast<std::uint8_t>(frame - 2);
        } else {
            duration =
                static_cast<std::uint8_t>(tables.frame_byte(frameset, frame * 2 + 1) & HELD_FRAMES);
            flips_ = flips();
            return picture;
        }
    }
    return SHOW_NOTHING;
}

void AnimObject::place_sprites(const BattleAnimTables& tables, const AnimScene& scene,
                               std::vector<AnimSprite>& sprites) {
    // On the player's turn only the depth flag counts; the object's own flips are for the enemy's
    // turn.
    int shown_flags = flags & AnimSprite::BEHIND;
    std::uint8_t at_x = x, at_y = y, aside = x_offset;
    if (scene.enemy_turn) {
        shown_flags = flags;
        if ((flags & MIRRORED) != 0) {
            at_x = static_cast<std::uint8_t>(MIRROR_X - x);
            // With a line to mirror around, y is reflected in it; otherwise the object just moves
            // 40 pixels down.
            at_y = static_cast<std::uint8_t>(y_fix == LOWERED ? LOWERED_BY + y : y_fix - y);
            if (y_fix != LOWERED &&
                std::ranges::find(RAISED_MOVES, scene.animation) != std::end(RAISED_MOVES)) {
                at_y = static_cast<std::uint8_t>(at_y - RAISED_BY);
            }
            aside = static_cast<std::uint8_t>(-x_offset);
        }
    }
    const int picture = next_picture(tables);
    if (picture == REMOVE) {
        retire();
    }
    if (picture == REMOVE || picture == SHOW_NOTHING) {
        return;
    }
    // Exclusive or lets two flips cancel out, so a flipped frame of a flipped object appears
    // upright.
    const int turned = (flips_ ^ shown_flags) & FLIPS_AND_DEPTH;
    const BattleAnimTables::OamSet set = tables.oam_set(picture);
    // An incomplete entry at the end of a set is left out.
    for (std::size_t i = 0; i + 4 <= set.sprites.size(); i += 4) {
        const ByteView sprite = set.sprites.subspan(i, 4);
        sprites.push_back(
            {placed(sprite[0], at_y, y_offset, (turned & AnimSprite::Y_FLIP) != 0),
             placed(sprite[1], at_x, aside, (turned & AnimSprite::X_FLIP) != 0),
             static_cast<std::uint8_t>(tile + set.first_tile + AnimTiles::FIRST_TILE + sprite[2]),
             static_cast<std::uint8_t>(((sprite[3] ^ turned) & FLIPS_AND_DEPTH) |
                                       (sprite[3] & AnimSprite::SECOND_SHADES) |
                                       (palette & 0x0F))});
    }
}

} // namespace tavrel
