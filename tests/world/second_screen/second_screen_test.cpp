/*
 * Drives the SecondScreen with a development save and an opened world, and judges it by its tabs
 * and by the flattened picture of its frame. set_world() gives the screen its sources, touch()
 * picks a page and refresh() lets time pass and takes up changes in the state. The tests cover
 * which tabs exist and stay selected, whether the pages move at the same pace at different refresh
 * rates, and whether a change in the save, battle, state or options alters the page that shows it.
 */
#include <gtest/gtest.h>

#include <functional>
#include <span>

#include "game/save/new_game.h"
#include "game/save/save_data.h"
#include "game/world/hosts/save_summary.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/overworld/world_api.h"
#include "game/world/second_screen/second_screen.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

using Page = SecondTab::Page;

TEST(SecondScreen, ShowsWhatTheStartMenuOffers) {
    const TestGame country = TestGameBuilder::on_country("quenloe").build();
    TestServices services;
    auto save = create_development_save(*country, 0, *services.options.rules);
    const auto api = Gen2WorldAPI::open(*country, {24, 3}, {4, 4});
    ASSERT_TRUE(save && api);
    Gen2WorldState& state = *api->world().state;

    // Without a window the screen still draws its frame, which is all this test reads. It stays
    // idle until it is given a world.
    SecondScreen screen(services.services, nullptr);
    EXPECT_TRUE(screen.idle());
    screen.set_world(&*country, api.get(), &*save);
    const auto pages = [&] {
        std::vector<Page> pages;
        for (const SecondTab& tab : screen.tabs()) {
            pages.push_back(tab.page);
        }
        return pages;
    };
    EXPECT_EQ(pages(), (std::vector{Page::PACK, Page::PLAYER}));

    // A touch returns true only if it changes the page. With two tabs this point lies on the right
    // one; a second touch there changes nothing, and one higher up misses the tabs.
    EXPECT_TRUE(screen.touch({200, 160}));
    EXPECT_FALSE(screen.touch({200, 160})) << "it is there already";
    EXPECT_FALSE(screen.touch({20, 100})) << "a page takes no touch";
    EXPECT_EQ(screen.selected(), Page::PLAYER);

    for (const int flag : {ENGINE_VELLDEX, ENGINE_VELLGEAR}) {
        state.set_engine_flag(flag);
    }
    // The tabs follow the new flags after a refresh. The player's page moves from second to fourth
    // place and must stay selected, so the selection is kept by page and not by position.
    screen.refresh(FrameClock::FRAME_SECONDS);
    EXPECT_EQ(pages(), (std::vector{Page::VELLDEX, Page::PACK, Page::VELLGEAR, Page::PLAYER}));
    EXPECT_EQ(screen.selected(), Page::PLAYER);

    // Every page has a picture of its own.
    std::vector<Picture> seen;
    for (int tab = 0; tab < 4; ++tab) {
        // The four tabs share a width of 206. Whole-number division gives their left edges as 0,
        // 51, 103 and 154, and one more lands just inside each.
        screen.touch({tab * 206 / 4 + 1.0, 150});
        screen.refresh(FrameClock::FRAME_SECONDS);
        seen.push_back(flatten(screen.frame()));
        // The newest picture is already in the list, so a count of 1 means that it equals none of
        // the earlier ones.
        EXPECT_EQ(std::ranges::count(seen, seen.back()), 1) << tab;
    }
    // The line below the first and the last tab leaves the frame alone.
    for (const int x : {5, 200}) {
        EXPECT_EQ(seen.front().at(x, 170), seen[1].at(x, 170));
        EXPECT_EQ(seen.back().at(x, 170), seen[1].at(x, 170));
    }
    screen.set_world(nullptr, nullptr, nullptr);
    EXPECT_TRUE(screen.idle());
}

TEST(SecondScreen, ItsPagesMoveAsFastOnAnyDisplay) {
    const TestGame country = TestGameBuilder::on_country("quenloe").build();
    TestServices services;
    auto save = create_development_save(*country, 0, *services.options.rules);
    const auto api = Gen2WorldAPI::open(*country, {24, 3}, {4, 4});
    set_party_summary(api->world(), summary_of(*country, *save));
    // Keeps the last frame shown in a variable outside, because the screen takes ownership of its
    // window and the test can't reach into it afterwards. That variable must outlive the screen.
    struct Window : PictureWindow {
        explicit Window(ScreenFrame& shown) : shown(shown) {}
        void show(ScreenFrame frame) override { shown = std::move(frame); }
        ScreenFrame& shown;
    };
    // Plays three seconds at the given rate, 90 ticks at 30 hertz or 432 at 144, and counts how
    // often the picture changes. The window must show the same picture as the frame on each tick.
    const auto moves = [&](int hertz) {
        ScreenFrame shown;
        SecondScreen screen(services.services, std::make_unique<Window>(shown));
        screen.set_world(&*country, api.get(), &*save);
        int changes = 0;
        Picture before;
        for (int tick = 0; tick < 3 * hertz; ++tick) {
            screen.refresh(1.0 / hertz);
            Picture now = flatten(screen.frame());
            EXPECT_EQ(flatten(shown), now) << "in its window " << tick;
            // The first tick has no earlier picture to compare with and is not counted.
            changes += tick > 0 && now != before;
            before = std::move(now);
        }
        return changes;
    };
    const int usual = moves(60);
    // Pages that stood still would agree at any rate, so there must be some movement first. The
    // other rates may differ by one change, as their ticks fall at slightly different moments.
    EXPECT_GT(usual, 4);
    for (const int hertz : {30, 144}) {
        EXPECT_NEAR(moves(hertz), usual, 1) << hertz;
    }
}

struct SecondScreenOf : testing::TestWithParam<const char*> {};

TEST_P(SecondScreenOf, ShowsOnItsPagesWhatHoldsNow) {
    const TestGame country = TestGameBuilder::on_country(GetParam()).build();
    const bool first = country->generation() == 1;
    const int potion = first ? 20 : 18;
    TestServices services;
    auto save = create_development_save(*country, 0, *services.options.rules);
    const auto api = first ? Gen2WorldAPI::open(*country, {0, 12}, {3, 28})
                           : Gen2WorldAPI::open(*country, {24, 3}, {4, 4});
    set_party_summary(api->world(), summary_of(*country, *save));
    Gen2WorldState& state = *api->world().state;
    state.apply_changes({.items = {{potion, 1}}});
    SecondScreen screen(services.services, nullptr);
    screen.set_world(&*country, api.get(), &*save);
    const auto look = [&screen] {
        screen.refresh(FrameClock::FRAME_SECONDS);
        return flatten(screen.frame());
    };
    // Sweeps along the row of tabs until the page comes up, so it works however many tabs the
    // edition has and wherever they lie.
    const auto open = [&](Page page) {
        for (int x = 0; screen.selected() != page && x < 206; ++x) {
            screen.touch({double(x), 150});
        }
        ASSERT_EQ(screen.selected(), page);
    };
    struct Case {
        Page page;
        std::function<void()> change;
    };
    // The changes add up on the same save and state. The second one edits a copy of the party and
    // hands it over as the one in battle, so the page must prefer that copy to the save, which
    // keeps its old level.
    const Case cases[] = {
        {Page::PARTY, [&] { save->party[1].hp = 1; }},
        {Page::PARTY,
         [&] {
             std::vector<Gen2SaveMon> fighting = save->party;
             fighting[0].level = 99;
             api->world().party_in_battle =
                 std::make_shared<const std::vector<Gen2SaveMon>>(std::move(fighting));
         }},
        {Page::PACK,
         [&] {
             state.apply_changes({.items = {{potion, 2}}});
         }},
        {Page::PLAYER,
         [&] {
             state.apply_changes({.money = {{0, 12}}});
         }},
        {Page::PACK, [&] { services.options.textbox_frame = 3; }},
    };
    // The last case changes the text frame and is left out for the first generation.
    const std::size_t count = std::size(cases) - (first ? 1 : 0); // which has one frame only
    for (const Case& c : std::span(cases).first(count)) {
        open(c.page);
        // Taken after the page is open, so that only the change itself can make the next picture
        // differ.
        const Picture before = look();
        c.change();
        EXPECT_NE(look(), before);
    }
}

INSTANTIATE_TEST_SUITE_P(EachGeneration, SecondScreenOf, testing::Values("tarsel", "quenloe"));

} // namespace
} // namespace tavrel
