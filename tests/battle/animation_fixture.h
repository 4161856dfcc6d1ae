/*
 * Builds a small set of animation tables in memory, laid out as on a cartridge, and plays programs
 * against them. The constructor fills the byte tables once for each test; play then wraps a
 * program in a script table of its own and creates a player from it. Pointers inside the tables
 * count from one made-up address, at which each region begins, so a table's size decides where its
 * entries point.
 */
#pragma once

#include <gtest/gtest.h>

#include "game/battle/animation/gen2_anim_player.h"

namespace tavrel {

/// Tables of 80 objects, one for each routine, and of framesets and pictures that tell their
/// number: frameset N shows picture N, a single sprite with tile N (and the top bit, if any, lost).
/// Scripts are what the test writes.
struct AnimFixture : testing::Test {
    static constexpr int ADDRESS = 0x4000, FRAMESETS = 185;

    AnimFixture() {
        // Half a sine wave in 32 steps, scaled to 256: step 8 is 256 * 0.707 = 181. The peak of
        // 256 does not fit into a byte, so the values are stored as words.
        static constexpr int SINE[] = {0,   25,  50,  74,  98,  121, 142, 162, 181, 198, 213,
                                       226, 237, 245, 251, 255, 256, 255, 251, 245, 237, 226,
                                       213, 198, 181, 162, 142, 121, 98,  74,  50,  25};
        for (const int word : SINE) {
            add_word(sine_, word);
        }
        for (int object = 0; object < 188; ++object) {
            // Objects from 80 on fall back to routine 0, since there are no more routines. The
            // palette repeats after 8.
            for (const int byte : {1, 144, 1, object < 80 ? object : 0, object % 8, 1}) {
                objects_.push_back(static_cast<std::uint8_t>(byte));
            }
        }
        for (int set = 0; set < FRAMESETS; ++set) {
            // The pointers come first, 2 bytes each, then 4 bytes for each frameset: number 2 is
            // at 0x4000 + 370 + 8 = 0x417A. Changing the length of an entry means changing this
            // sum.
            add_word(framesets_, ADDRESS + 2 * FRAMESETS + 4 * set);
        }
        for (int set = 0; set < FRAMESETS; ++set) {
            framesets_.insert(framesets_.end(), {static_cast<std::uint8_t>(set), 0, 255, 0});
        }
        for (int set = 0; set < 216; ++set) {
            oam_sets_.insert(oam_sets_.end(), {0, 1});
            add_word(oam_sets_, ADDRESS + 4 * 216 + 4 * set);
        }
        for (int set = 0; set < 216; ++set) {
            oam_sets_.insert(oam_sets_.end(), {0, 0, static_cast<std::uint8_t>(set), 0});
        }
        tables.objects = region(objects_, 188);
        tables.framesets = region(framesets_, FRAMESETS);
        tables.oam_sets = region(oam_sets_, 216);
        tables.gfx = {{}, {60, 0, 0, true}, {30, 0, 0, true}};
        tables.wave = Wave(sine_);
        tables.third_edition = true;
    }

    /// Plays a program as animation 0.
    std::unique_ptr<Gen2BattleAnimPlayer> play(Bytes program,
                                               Gen2BattleAnimPlayer::Call call = {}) {
        script_ = {};
        add_word(script_, ADDRESS + 2);
        script_.insert(script_.end(), program.begin(), program.end());
        tables.scripts = region(script_, 1);
        const int animation = call.animation;
        // The table holds a single script, so the player must be created with animation 0. The
        // number asked for is put into the scene afterwards, where routines that depend on it find
        // it.
        call.animation = 0;
        auto player = Gen2BattleAnimPlayer::create(tables, call);
        player->scene.animation = animation;
        player->scene.background.map = BattleTileMap::with_battlers(false);
        return player;
    }

    BattleAnimTables tables;

private:
    static void add_word(Bytes& bytes, int word) {
        bytes.push_back(static_cast<std::uint8_t>(word));
        bytes.push_back(static_cast<std::uint8_t>(word >> 8));
    }
    static BattleAnimRegion region(const Bytes& bytes, int count) {
        return {0, ADDRESS, count, bytes, ADDRESS};
    }

    Bytes sine_, objects_, framesets_, oam_sets_, script_;
};

// Does not tell whether the animation ended on the way; a test that needs to know calls
// advance_frame itself.
inline void advance(BattleAnimPlayer& player, int frames) {
    for (int frame = 0; frame < frames; ++frame) {
        player.advance_frame();
    }
}

} // namespace tavrel
