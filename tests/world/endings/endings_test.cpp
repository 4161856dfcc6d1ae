#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_menus.h"
#include "game/save/new_game.h"
#include "game/world/screen/scripts/endings.h"
#include "game/world/screen/world_building.h"
#include "game/world/screen/world_screen.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

/// A mod with two pages for the end.
struct ModWithCredits : ModHooks, ModMenus {
    ModMenus& menus() override { return *this; }
    std::vector<std::string> credits_page_ids() const override { return {"first", "gone", "last"}; }
    std::optional<Page> page(const std::string& id) const override {
        return id == "gone" ? std::nullopt : std::optional(Page{id, "THANKS"});
    }
    std::vector<PageRow> page_rows(const std::string& /*id*/) override {
        return {{"TO", "ALL", {}}};
    }
};

TEST(Endings, AChampionIsRememberedBeforeTheCreditsRoll) {
    TestServices with;
    ModWithCredits mod;
    const Services services{with.folders, with.log,      with.clock, with.random, with.deferred,
                            with.options, with.settings, with.rules, with.input,  with.sound,
                            mod};
    const TestGame game(imported_cartridge("quenloe"));
    const auto save =
        std::make_shared<Gen2SaveData>(*create_development_save(*game, 0, Gen2Rules()));
    BuiltWorld built = build_world(
        services, {std::shared_ptr<const GameData>(std::shared_ptr<void>(), &*game), save},
        {.map = {24, 4}, .cell = {8, 8}, .seed = 1});
    ASSERT_TRUE(built) << built.message;
    Gen2WorldScreen screen(std::move(built.stage));
    WorldStage& stage = screen.stage();
    stage.story_ends = true;
    stage.world.spawn_after_champion = Gen2WorldSnapshot::SPAWN_AFTER_SCALORN;
    finish_story(stage);
    EXPECT_TRUE(stage.overlays.is_open(HostSlot::HALL_OF_FAME));
    ASSERT_EQ(save->hall_of_fame.size(), 1u);
    EXPECT_EQ(save->hall_of_fame[0].win_count, 1);

    const auto play_until = [&](auto done) {
        for (int frame = 0; frame < 30000 && !done(); ++frame) {
            if (frame % 50 == 0) {
                screen.handle_button(Button::A);
            } else if (frame % 50 == 5) {
                screen.release_button(Button::A);
            }
            screen.advance_frame();
            with.deferred.run();
        }
    };
    play_until([&] { return stage.overlays.is_open(HostSlot::CREDITS); });
    ASSERT_TRUE(stage.overlays.is_open(HostSlot::CREDITS));
    ASSERT_TRUE(save->world);
    EXPECT_EQ(save->world->spawn_after_champion, Gen2WorldSnapshot::SPAWN_AFTER_SCALORN);
    play_until([&] { return !stage.overlays.is_open(HostSlot::CREDITS); });
    for (int page = 0; page < 2; ++page) {
        EXPECT_TRUE(stage.overlays.is_open(HostSlot::MOD_PAGE));
        EXPECT_TRUE(screen.handle_button(Button::B));
    }
    EXPECT_FALSE(stage.overlays.is_open(HostSlot::MOD_PAGE));
    EXPECT_EQ(stage.notes.back(), "The game would begin anew");
}

} // namespace
} // namespace tavrel
