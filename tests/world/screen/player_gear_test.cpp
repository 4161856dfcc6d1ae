/*
 * Plays through what the player carries: the gear with its map and phone, the pack, the naming of
 * a hatchling, and the fades between these pages and the map. PlayerGear builds a game whose
 * player has each device and offers short ways to press buttons, choose menu rows and ask what is
 * open. Presses are followed by many frames, because a page opens or closes behind a fade and
 * takes no button before that is over. MenuFades builds on it and writes down what is visible
 * frame by frame, so the order of things can be compared as a list.
 */
#include <gtest/gtest.h>

#include "game/import/cache/rom_cache.h"
#include "game/save/new_game.h"
#include "game/save/save_data.h"
#include "game/world/gear/gear_screen.h"
#include "game/world/gear/town_map_screen.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/overworld/maps/escapes.h"
#include "game/world/rules/phone_rules.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/player/player_gear.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/scripts/creature_events.h"
#include "game/world/screen/world_screen.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/progress.h"
#include "game/world/state/world_state.h"
#include "test_game/test_game.h"
#include "test_game/test_scripts.h"
#include "test_game/test_services.h"
#include "tests/world/menus/played_menu.h"

namespace tavrel {
namespace {

/// Somebody in our country who has all that one can carry.
class PlayerGear : public testing::Test {
protected:
    // Goes through the same steps as a real start: a save, a world built from it, a screen over
    // that world. The flags are set on the finished world, since the save's own world part is
    // dropped before.
    PlayerGear() {
        // This pointer frees nothing. The country is static and lives longer than any test.
        std::shared_ptr<const GameData> data(std::shared_ptr<void>(), &*country());
        auto save = create_development_save(*data, 0, *services_.options.rules);
        save->world.reset();
        BuiltWorld built = build_world(
            services_.services, {std::move(data), std::make_shared<Gen2SaveData>(std::move(*save))},
            {.seed = 1});
        screen_ = std::make_unique<Gen2WorldScreen>(std::move(built.stage));
        for (const int flag : {ENGINE_VELLDEX, ENGINE_VELLGEAR, ENGINE_MAP_CARD, ENGINE_PHONE_CARD,
                               ENGINE_RADIO_CARD}) {
            state().set_engine_flag(flag);
        }
        // Lets the entering of the map finish, so that the first button of a test is heard.
        frames(60);
    }

    void frames(int count) {
        for (; count > 0; --count) {
            screen_->advance_frame();
            services_.deferred.run();
        }
    }
    // The rest is counted after each button and not once at the end. Tests that watch a fade pass
    // 1, those that sit through an animation pass 900.
    void press(std::initializer_list<Button> buttons, int rest = 60) {
        for (const Button button : buttons) {
            screen_->handle_button(button);
            frames(rest);
        }
    }
    // Moves to the row by its name, so that a test does not depend on how many rows the menu has.
    void choose(std::string_view name) {
        choose_start_row(stage().world, name, [this](Button button) { press({button}); });
    }
    static constexpr int HOTHEAD = 7; ///< who would rather fight than talk

    bool open(OverlaySlot slot) { return stage().overlays.is_open(slot); }
    WorldStage& stage() { return screen_->stage(); }
    Gen2WorldState& state() { return *stage().world.state; }
    const Services& services() { return services_.services; }

private:
    // Built once for all tests, as that is slow work and none of them changes it. The script that
    // the hothead answers with is a fight instead of words.
    static const TestGame& country() {
        static const TestGame game = [] {
            constexpr int BANK = 120;
            TestGameBuilder cartridge = TestGameBuilder::on_country("quenloe");
            const auto scripts = add_scripts(
                cartridge, "script fight\n    loadwildmon 16 2\n    startbattle\n    end\n", BANK);
            // Only the script of this one contact is replaced; the others keep what the country
            // gives them.
            cartridge.record(RomCache::WORLD_PHONE)["contacts"]
                .as_array()[HOTHEAD]
                .as_object()["callee_script"] =
                Record{{"bank", BANK}, {"address", scripts.find("fight")->second}};
            return cartridge.build();
        }();
        return game;
    }

    // Declared before the screen, which is built on these services. Members are destroyed in
    // reverse order, so the screen goes first.
    TestServices services_;
    std::unique_ptr<Gen2WorldScreen> screen_;
};

TEST_F(PlayerGear, OpensFromTheStartMenuAndLeadsBack) {
    press({Button::START});
    choose("velldex");
    ASSERT_TRUE(open(OverlaySlot::VELLDEX));
    EXPECT_FALSE(open(OverlaySlot::START_MENU));
    press({Button::B});
    EXPECT_FALSE(open(OverlaySlot::VELLDEX));
    ASSERT_TRUE(open(OverlaySlot::START_MENU));

    choose("vellgear");
    ASSERT_TRUE(open(OverlaySlot::VELLGEAR));
    press({Button::RIGHT});
    // The map is a page of the gear but has a slot of its own, so turning the page closes one slot
    // and opens the other.
    EXPECT_TRUE(open(OverlaySlot::TOWN_MAP) && !open(OverlaySlot::VELLGEAR));
    press({Button::RIGHT});
    EXPECT_TRUE(!open(OverlaySlot::TOWN_MAP) && open(OverlaySlot::VELLGEAR));
    press({Button::B});
    EXPECT_TRUE(open(OverlaySlot::START_MENU));
}

TEST_F(PlayerGear, PhonesAndHangsUp) {
    // Puts a number into the phone, as the list would otherwise have nobody to call. change() gets
    // back what set() returns.
    state().change([](WorldValues& values) {
        return values.phone_contacts.set(Gen2WorldPhone::CONTACT_HOLLICK);
    });
    open_gear(stage());
    // Turns two pages to the phone, then chooses the contact and the call.
    press({Button::RIGHT, Button::RIGHT, Button::A, Button::A});
    ASSERT_TRUE(stage().text_box.visible);
    EXPECT_FALSE(stage().text_box.page_lines().empty());
    for (int i = 0; i < 60 && stage().text_box.visible; ++i) {
        press({Button::A});
    }
    EXPECT_FALSE(stage().text_box.visible) << "all has been said";
    // As long as the call lasted, these buttons would not turn the page. Arriving at the map shows
    // that the phone is free again.
    press({Button::A, Button::UP, Button::UP, Button::UP, Button::LEFT});
    EXPECT_TRUE(open(OverlaySlot::TOWN_MAP)) << "the player has hung up";
}

TEST_F(PlayerGear, GivesWayToAFightThatACallBegins) {
    state().change([](WorldValues& values) { return values.phone_contacts.set(HOTHEAD); });
    press({Button::START});
    choose("vellgear");
    // The call runs the hothead's script, which starts a battle while the gear and the menu below
    // it are open.
    press({Button::RIGHT, Button::RIGHT, Button::A, Button::A});
    ASSERT_TRUE(battle_under_way(stage()));
    for (int i = 0; i < 200 && battle_under_way(stage()); ++i) {
        press({Button::A});
    }
    EXPECT_FALSE(battle_under_way(stage()));
    // Shows that the map listens again and that neither the gear nor the call has been left behind
    // by the fight.
    press({Button::START});
    EXPECT_TRUE(open(OverlaySlot::START_MENU));
}

TEST_F(PlayerGear, ACallWithoutAWordShowsNoneOfTheMaps) {
    state().change([](WorldValues& values) {
        return values.phone_contacts.set(Gen2WorldPhone::CONTACT_HOLLICK);
    });
    // Leaves older words in the text box that the gear shares with the map. A call without words
    // must not show them.
    stage().text_box.show_text("What a sign says.");
    open_gear(stage());
    auto& gear = dynamic_cast<GearScreen&>(*stage().overlays.host(OverlaySlot::VELLGEAR));
    gear.called(-1); // nobody answers
    EXPECT_FALSE(gear.speech().text.picture);
}

TEST_F(PlayerGear, ShowsTheMapOfTheRegion) {
    Overworld& world = stage().world;
    const auto map = TownMapScreen::open(services(), world);
    ASSERT_TRUE(map);
    const int home = map->landmark();
    // With home at 5 the cursor goes to 6, back to 5 and on to 4. With home at 1 it goes to 2,
    // back to 1 and then round to the last, 46.
    map->handle_button(Button::UP);
    EXPECT_EQ(map->landmark(), home + 1);
    map->handle_button(Button::DOWN);
    map->handle_button(Button::DOWN);
    EXPECT_EQ(map->landmark(), home == 1 ? 46 : home - 1);

    // From the first town to the one that was visited, and round again.
    FlyRequest fly;
    fly.visited = {3};
    const auto flight = TownMapScreen::open_fly(services(), world, fly);
    // Neither answer can be -2: leaving without a choice gives -1, and a chosen place gives 0 or
    // more.
    int destination = -2;
    // The connection has to be kept in a variable, or the listener would be cut off at once.
    const Connection listening = flight->closed.connect([&](int spawn) { destination = spawn; });
    const int first = flight->landmark();
    flight->handle_button(Button::UP);
    EXPECT_NE(flight->landmark(), first);
    flight->handle_button(Button::UP);
    EXPECT_EQ(flight->landmark(), first);
    flight->handle_button(Button::B);
    EXPECT_EQ(destination, -1);
    flight->handle_button(Button::A);
    EXPECT_GE(destination, 0);
}

TEST_F(PlayerGear, ShowsNestsThatBlink) {
    const auto nests = TownMapScreen::open_nests(services(), stage().world, 19);
    // Runs the given frames and then draws, counting on from the look before. The looks below fall
    // on frames 0, 31, 32 and 48: the nests are seen up to 31, gone at 32 and back by 48.
    const auto look = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            nests->advance_frame();
        }
        return flatten(nests->frame({160, 144}));
    };
    const Picture shown = look(0);
    EXPECT_EQ(look(31), shown);
    const Picture hidden = look(1);
    EXPECT_EQ(look(16), shown);
    nests->handle_button(Button::SELECT);
    const Picture player = look(0);
    EXPECT_NE(player, hidden) << "where the player is";
    nests->handle_button(Button::RIGHT);
    EXPECT_EQ(look(0), player) << "only who has won the league sees the other region";
    set_hall_of_fame(state());
    nests->handle_button(Button::RIGHT);
    EXPECT_NE(look(0), player);
    nests->handle_button(Button::LEFT);
    EXPECT_EQ(look(0), player) << "SELECT is still held";
    nests->release_button(Button::SELECT);
    EXPECT_EQ(look(32), shown);
}

class MenuFades : public PlayerGear {
protected:
    /// What a press leads to, in its turn.
    std::vector<std::string> seen_after(Button button) {
        std::vector<std::string> seen;
        press({button}, 1);
        for (int frame = 0; frame < 120; ++frame, frames(1)) {
            const bool fades = stage().transition.active();
            std::string now = stage().transition.covered()     ? "white"
                              : open(OverlaySlot::START_MENU)  ? "menu"
                              : stage().message.shown          ? "words"
                              : stage().overlays.map_covered() ? "page"
                                                               : "map";
            now += fades && now != "white" ? " fades" : "";
            if (seen.empty() || seen.back() != now) {
                seen.push_back(std::move(now));
            }
        }
        return seen;
    }
    using Seen = std::vector<std::string>;
};

TEST_F(MenuFades, TakeTheStartMenuAlong) {
    press({Button::START});
    choose("vellgear");
    press({Button::B});
    // The cursor is still on the row of the gear, so A opens it again. On the way in the menu
    // fades out itself; on the way back the screen is white first.
    EXPECT_EQ(seen_after(Button::A), (Seen{"menu fades", "page"}));
    EXPECT_EQ(seen_after(Button::B), (Seen{"white", "menu fades", "menu"}));
}

TEST_F(MenuFades, TakeWordsAlong) {
    auto opened = std::make_unique<MenuScreen>(menu_world(stage()));
    opened->open<MenuMessage>("Take your time.");
    MenuScreen& menu = stage().overlays.open(OverlaySlot::SERVICE, std::move(opened));
    // Looks at the lower 48 of 144 rows, from pixel 96 * 160 = 15360 on. If all 7680 pixels there
    // are like the last one, no words are seen, whatever the color.
    const auto words_seen = [&menu] {
        constexpr int TOP = 96 * 160;
        const std::vector<Pixel> seen = flatten(menu.frame({160, 144})).pixels;
        return std::ranges::count(seen.begin() + TOP, seen.end(), seen.back()) < 48 * 160;
    };
    frames(60);
    EXPECT_TRUE(words_seen());
    stage().transition.fade_to_menu({});
    // Far enough into the fade for the words to be gone, while the menu itself is still open.
    frames(7);
    EXPECT_FALSE(words_seen());
}

TEST_F(MenuFades, LeadFromThePackBackToTheMapBeforeAnItemWorks) {
    constexpr int DOWSEL = 55;
    state().apply_changes({.items = {{DOWSEL, 1}}});
    press({Button::START});
    choose("pack");
    press({Button::RIGHT, Button::RIGHT, Button::A});
    // The words of the item come over the map, so the pack and the menu must both have gone before
    // they are shown.
    EXPECT_EQ(seen_after(Button::A), (Seen{"white", "menu fades", "words"}));
    press({Button::A, Button::A, Button::SELECT, Button::A, Button::A}); // nothing is registered
    press({Button::A});
    EXPECT_EQ(seen_after(Button::A), (Seen{"white", "menu fades", "words"}));
}

TEST_F(MenuFades, BringNoPageBackOnceAHatchlingHasItsName) {
    show_hatching(stage(), {{.party_index = 0, .species = 1, .nickname = "PUP"}});
    // The long rests sit through the hatching. NONE presses nothing and just lets the time pass.
    press({Button::NONE, Button::A, Button::A, Button::A}, 900); // the egg, its creature, YES
    // Types an A, and START jumps to the end of the keyboard. The A below then confirms the name.
    press({Button::A, Button::START});
    EXPECT_EQ(seen_after(Button::A), (Seen{"white", "map fades", "map"}));
    EXPECT_EQ(stage().save()->party[0].nickname, "A");
}

TEST_F(MenuFades, HoldWhatTheyCover) {
    struct Page : HandheldScreen {
        using HandheldScreen::HandheldScreen;
        void advance_frame() override { ++frames; }
        bool handle_button(Button) override { return true; }
        void show(ScreenHost&) override {}
        int frames = 0;
    };
    // The overlays own the page; the reference stays good as long as it is open, and its count can
    // be read through it.
    const Page& page =
        stage().overlays.open(OverlaySlot::SERVICE, std::make_unique<Page>(services().options));
    stage().transition.close_submenu();
    while (stage().transition.active()) {
        ASSERT_EQ(page.frames, 0);
        frames(1);
    }
    // The page gets its first frame in the very one that ends the fade, and none before.
    EXPECT_EQ(page.frames, 1);
}

} // namespace
} // namespace tavrel
