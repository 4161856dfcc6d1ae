#include "game/data/graphics/battle_anim_data.h"
#include "tests/gen1/kit_dump.h"

namespace tavrel::Gen1Import {
namespace {

TEST(Gen1SoundImport, AnimationsComeWithAllThatTheyLeadTo) {
    for (const char* id : {"tarsel", "ostrin"}) {
        SCOPED_TRACE(id);
        static constexpr ImportStep STEPS[] = {{"animations", import_battle_anims}};
        const TestGame game = KitDump::of(id).imported({{}, STEPS, manifest_sections()});
        const auto anims = game->animations().battle_anim_region("anims");
        ASSERT_TRUE(anims);
        EXPECT_EQ(anims->count, id == std::string("ostrin") ? 202 : 203);
        EXPECT_EQ(game->animations().battle_anim_special_effects().size(), 39u);
        EXPECT_EQ(game->animations().battle_anim_falling_deltas()[3], 2);
        EXPECT_EQ(game->animations().battle_anim_gfx_indices(2).size(), 79u * 64);
    }
}

} // namespace
} // namespace tavrel::Gen1Import
