/*
 * Plays the end of the story on a whole world screen and checks the order of what appears, from
 * the hall of fame through the credits and the mod's pages to the closing note, along with what
 * the save holds at those moments. LastDay builds the world from a cartridge, a mod and a
 * development save, and keeps the save in a shared pointer, so a test reads the very object that
 * the world writes. The end begins either with finish_story or with the results of a script handed
 * to the stage. After that play_until taps A until something shows, and the test closes the mod's
 * pages by hand.
 */
#include <gtest/gtest.h>

#include <stdexcept>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_menus.h"
#include "game/data/records/map_events.h"
#include "game/save/new_game.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/screen/scripts/endings.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_building.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_screen.h"
#include "game/world/script/script_result.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

/// A mod with two pages for the end.
struct ModWithCredits : ModHooks, ModMenus {
    // One object plays both parts: the world gets it as the mod's hooks and asks it here for the
    // menus.
    ModMenus& menus() override { return *this; }
    // The id "gone" is listed although page() has nothing for it. The tests close two pages and
    // not three, which shows that such an id is passed over.
    std::vector<std::string> credits_page_ids() const override { return {"first", "gone", "last"}; }
    std::optional<Page> page(const std::string& id) const override {
        return id == "gone" ? std::nullopt : std::optional(Page{id, "THANKS"});
    }
    std::vector<PageRow> page_rows(const std::string& /*id*/) override {
        return {{"TO", "ALL", {}}};
    }
};

/// Our country, just before the end.
struct LastDay {
    LastDay(std::string_view edition, MapId map) : game(imported_cartridge(edition)) {
        // The pointer to the game data has an empty owner, so it keeps nothing alive. The game
        // member must therefore outlive the screen.
        BuiltWorld built =
            build_world(with.with(mod),
                        {std::shared_ptr<const GameData>(std::shared_ptr<void>(), &*game), save},
                        {.map = map, .cell = {8, 8}, .seed = 1});
        if (!built) {
            // A constructor cannot use the ASSERT macros, which return from the function, so a
            // world that fails to build is reported by an exception.
            throw std::invalid_argument(built.message);
        }
        screen = std::make_unique<Gen2WorldScreen>(std::move(built.stage));
    }

    WorldStage& stage() const { return screen->stage(); }
    bool shows(OverlaySlot slot) const { return stage().overlays.is_open(slot); }

    // Asks the condition before each frame, so one that already holds costs no frame. A goes down
    // on frames 0, 50, 100 and up again on 5, 55, 105. After 30000 frames it gives up without a
    // word, so the caller has to check again what it waited for.
    void play_until(const std::function<bool()>& done) {
        for (int frame = 0; frame < 30000 && !done(); ++frame) {
            if (frame % 50 == 0) {
                screen->handle_button(Button::A);
            } else if (frame % 50 == 5) {
                screen->release_button(Button::A);
            }
            screen->advance_frame();
            with.deferred.run();
        }
    }

    // The order matters: the save is made from the game, and the screen, declared last, is
    // destroyed first, while the services, the mod and the game that it uses still exist.
    TestServices with;
    ModWithCredits mod;
    const TestGame game;
    std::shared_ptr<Gen2SaveData> save =
        std::make_shared<Gen2SaveData>(*create_development_save(*game, 0, Gen2Rules()));
    std::unique_ptr<Gen2WorldScreen> screen;
};

TEST(Endings, AChampionIsRememberedBeforeTheCreditsRoll) {
    LastDay day("quenloe", {24, 4});
    day.stage().story_ends = true;
    day.stage().world.spawn_after_champion = Gen2WorldSnapshot::SPAWN_AFTER_SCALORN;
    // The team is already in the save while the hall of fame is still showing; nothing has to be
    // watched to the end for that.
    finish_story(day.stage());
    EXPECT_TRUE(day.shows(OverlaySlot::HALL_OF_FAME));
    ASSERT_EQ(day.save->hall_of_fame.size(), 1u);
    EXPECT_EQ(day.save->hall_of_fame[0].win_count, 1);
    EXPECT_EQ(day.save->world->spawn_after_champion, Gen2WorldSnapshot::SPAWN_AFTER_SCALORN)
        << "who leaves now is one, too";

    day.play_until([&] { return day.shows(OverlaySlot::CREDITS); });
    // The wait may have ended at its frame limit, so the credits are checked again before the test
    // goes on.
    ASSERT_TRUE(day.shows(OverlaySlot::CREDITS));
    ASSERT_TRUE(day.save->world);
    EXPECT_EQ(day.save->world->spawn_after_champion, Gen2WorldSnapshot::SPAWN_AFTER_SCALORN);
    day.play_until([&] { return !day.shows(OverlaySlot::CREDITS); });
    for (int page = 0; page < 2; ++page) {
        EXPECT_TRUE(day.shows(OverlaySlot::MOD_PAGE));
        EXPECT_TRUE(day.screen->handle_button(Button::B));
    }
    EXPECT_FALSE(day.shows(OverlaySlot::MOD_PAGE));
    EXPECT_EQ(day.stage().notes.back(), "The game would begin anew");
}

TEST(Endings, WhoWinsAgainMayShortenTheCredits) {
    std::vector<int> frames;
    // Two runs that differ only in the hall of fame: with 0 victories assign leaves it empty, with
    // 1 it holds a single earlier team.
    for (const std::size_t victories : {0, 1}) {
        LastDay day("quenloe", {24, 4});
        HallOfFameTeam before;
        before.win_count = 1;
        day.save->hall_of_fame.assign(victories, before);
        day.stage().story_ends = true;
        day.stage().world.spawn_after_champion = Gen2WorldSnapshot::SPAWN_AFTER_SCALORN;
        finish_story(day.stage());
        day.play_until([&] { return day.shows(OverlaySlot::CREDITS); });
        day.screen->handle_button(Button::B);
        frames.push_back(0);
        // The comma counts a frame each time the condition is asked and then gives the real
        // answer. Both runs count alike, so the test compares the two lengths and needs to know
        // neither.
        day.play_until([&] { return ++frames.back(), !day.shows(OverlaySlot::CREDITS); });
    }
    EXPECT_LT(frames[1], frames[0]);
}

TEST(Endings, InTheFirstGenerationTheScriptWaitsForThem) {
    LastDay day("tarsel", {0, 0});
    // Two steps in one script: the second must wait until everything that the first has opened is
    // closed again.
    const HiddenEvent end{
        .cell = {},
        .row = {{"script", List{Record{{"op", "hall_of_fame"}}, Record{{"op", "reset_game"}}}}}};
    Overworld& world = day.stage().world;
    show_script_results(day.stage(), world.gen1_scripts->run_hidden_event(world, end));
    EXPECT_TRUE(day.shows(OverlaySlot::HALL_OF_FAME));
    EXPECT_EQ(day.save->hall_of_fame.size(), 1u);
    // The note stands for the reset. Both waits also stop on it, so a reset that comes too early
    // fails at once at the next check. An empty list is ruled out first because back() needs an
    // element.
    const auto over = [&] {
        return !day.stage().notes.empty() &&
               day.stage().notes.back() == "The game would begin anew";
    };
    day.play_until([&] { return day.shows(OverlaySlot::CREDITS) || over(); });
    EXPECT_FALSE(over());
    day.play_until([&] { return day.shows(OverlaySlot::MOD_PAGE) || over(); });
    EXPECT_FALSE(over());
    day.screen->handle_button(Button::B);
    day.screen->handle_button(Button::B);
    EXPECT_TRUE(over());
    EXPECT_EQ(day.save->world->spawn_after_champion, Gen2WorldSnapshot::SPAWN_AFTER_SCALORN)
        << "the next game begins at home";
}

TEST(Endings, WhoPlaysOnBehindThemGoesOnWhereHeSaves) {
    LastDay day("tarsel", {0, 0});
    // The same event without the reset. The spawn point for a champion is still in the save after
    // the first mod page has closed; once the second is closed too, saving the world writes
    // SPAWN_AFTER_NONE.
    const HiddenEvent end{.cell = {}, .row = {{"script", List{Record{{"op", "hall_of_fame"}}}}}};
    Overworld& world = day.stage().world;
    show_script_results(day.stage(), world.gen1_scripts->run_hidden_event(world, end));
    day.play_until([&] { return day.shows(OverlaySlot::MOD_PAGE); });
    day.screen->handle_button(Button::B);
    EXPECT_EQ(day.save->world->spawn_after_champion, Gen2WorldSnapshot::SPAWN_AFTER_SCALORN);
    day.screen->handle_button(Button::B);
    ASSERT_TRUE(save_world(day.stage()));
    EXPECT_EQ(day.save->world->spawn_after_champion, Gen2WorldSnapshot::SPAWN_AFTER_NONE);
}

} // namespace
} // namespace tavrel
