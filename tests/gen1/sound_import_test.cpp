/*
 * Imports battle animations and audio separately for two editions and checks what the game can
 * then look up. Each test runs just its own step, so neither relies on the other's data.
 */
#include "game/data/graphics/battle_anim_data.h"
#include "game/data/world/sound_data.h"
#include "tests/gen1/kit_dump.h"

namespace tavrel::Gen1Import {
namespace {

TEST(Gen1SoundImport, AnimationsComeWithAllThatTheyLeadTo) {
    for (const char* id : {"tarsel", "ostrin"}) {
        SCOPED_TRACE(id);
        static constexpr ImportStep STEPS[] = {{"animations", import_battle_anims}};
        const TestGame game = KitDump::of(id).imported({{}, STEPS, manifest_sections()});
        const auto anims = game->animations().battle_anim_region("anims");
        // The region is optional and is dereferenced below, so the test must stop here if it is
        // absent.
        ASSERT_TRUE(anims);
        // The comparison needs a std::string, since two const char pointers would be compared by
        // address. The third edition has one animation fewer.
        EXPECT_EQ(anims->count, id == std::string("ostrin") ? 202 : 203);
        EXPECT_EQ(game->animations().battle_anim_special_effects().size(), 39u);
        EXPECT_EQ(game->animations().battle_anim_falling_deltas()[3], 2);
        EXPECT_EQ(game->animations().battle_anim_gfx_indices(2).size(), 79u * 64);
    }
}

TEST(Gen1SoundImport, BanksPlayTheCountrysSounds) {
    for (const char* id : {"tarsel", "ostrin"}) {
        SCOPED_TRACE(id);
        static constexpr ImportStep STEPS[] = {{"audio", import_audio}};
        const TestGame game = KitDump::of(id).imported({{}, STEPS, manifest_sections()});
        const SoundData& sounds = game->sounds();
        const KitDump& dump = KitDump::of(id);
        // Each pair is a bank and a sound's number in it. The last number comes from the layout
        // and is turned into an int, because a braced list in a for loop needs pairs of one type.
        for (const auto& [bank, song] :
             {std::pair(2, 186), std::pair(8, 240), std::pair(31, 195),
              std::pair(31, int{dump.layout->meet_evil_trainer_music})}) {
            EXPECT_TRUE(sounds.gen1_sound(bank, song)) << bank << ", " << song;
        }
        EXPECT_EQ(sounds.gen1_alternate_music("music_rival_start").pointers.size(), 3u);
        const Sound slow = sounds.gen1_alternate_music("music_cities1_tempo");
        // This entry carries a delay of 100 frames, a fade of 10 and a single pointer, unlike the
        // rival's music above, which has three pointers.
        EXPECT_EQ(slow.delay_frames, 100);
        EXPECT_EQ(slow.fade_frames, 10);
        EXPECT_EQ(slow.pointers.size(), 1u);
        EXPECT_EQ(sounds.gen1_vell_flute().channels.size(), 3u);
    }
}

} // namespace
} // namespace tavrel::Gen1Import
