/*
 * Plays the start menu, the pack and the mart under first-generation rules by pressing buttons,
 * then checks the bag, the money and single pixels. Gen1Menus builds its own small country and
 * hands it to a screen through world(); press() lets frames pass after each button so that texts
 * and sounds can end. The later fixtures rest on PlayedMenu instead, where heard.lasting keeps a
 * sound going, so that a test can see what stands on the screen meanwhile.
 */
#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_menus.h"
#include "game/world/hosts/item_use.h"
#include "game/world/menus/pack/item_menu.h"
#include "game/world/menus/pack/item_on_member.h"
#include "game/world/menus/shops/mart_menu.h"
#include "game/world/menus/start/start_menu.h"

#include "game/world/state/world_state.h"
#include "test_game/test_services.h"
#include "tests/world/menus/played_menu.h"
#include "tests/world/small_world.h"

#include <gtest/gtest.h>

namespace tavrel {
namespace {

using enum Button;
constexpr int POTION = 20, LAMP = 30; ///< that is a mod's

/// The first generation has its own ways; the menus' parts are shared.
struct Gen1Menus : testing::Test {
    Gen1Menus() : country("tarsel") {
        country.cartridge().item(POTION, {{"name", "POTION"}, {"pocket", 1}, {"price", 300}});
        country.cartridge().item(LAMP, {{"name", "LAMP"}, {"pocket", 5}});
        country.map({0, 1}, {"..", ".."});
        country.open({0, 1}, {0, 0});
        country->state->apply_changes(
            {.items = {{POTION, 5}}, .money = {{WorldValues::YOUR_MONEY, 1000}}});
    }

    MenuWorld world() {
        return {.services = services.services, .api = country.api(), .random = random};
    }

    // A hundred frames follow each button, with the deferred work run after every one of them, so
    // the next button meets a menu that has settled.
    void press(std::initializer_list<Button> buttons) {
        for (const Button button : buttons) {
            screen->handle_button(button);
            for (int frame = 0; frame < 100; ++frame) {
                screen->advance_frame();
                services.deferred.run();
            }
        }
    }

    int potions() { return country->state->item_quantity(POTION); }

    SmallWorld country;
    TestServices services;
    Random random{1};
    std::unique_ptr<MenuScreen> screen;
};

TEST_F(Gen1Menus, TossingWaitsForAPressBeforeItAsks) {
    screen = open_start_menu(world());
    press({DOWN, A, A, DOWN}); // ITEM, the potion, TOSS
    // Draws the screen afresh into a host of 160 by 144 and takes one pixel near the lower left
    // corner, where a text box would cover what lies below.
    const auto below_the_pack = [&] {
        ScreenHost host;
        host.begin({160, 144}, false);
        screen->show(host);
        return flatten(host.frame()).at(4, 130);
    };
    const Pixel map = below_the_pack();
    press({A});
    EXPECT_EQ(below_the_pack(), map) << "a dial, without a word";
    // The dial starts at one. RIGHT would add ten on a dial with tens but does nothing here, so UP
    // makes it two, and 5 - 2 leaves 3.
    press({RIGHT, UP, A}); // two: the dial knows no tens
    press({A});            // YES and NO come only now
    EXPECT_EQ(potions(), 5);
    press({A});
    EXPECT_EQ(potions(), 3);
}

TEST_F(Gen1Menus, WhoHasNobodyIsToldSo) {
    bool left = false;
    screen = open_start_menu(world());
    // The connection must be held in a variable, since it listens only as long as it lives.
    const Connection listening = screen->closed.connect([&](const MenuExit&) { left = true; });
    choose_start_row(*country, "mirelk", [this](Button button) { press({button}); });
    // The press that chose the row has only brought up a text, so the menu must still be open
    // here.
    EXPECT_FALSE(left);
    press({A, B}); // read; out of the list
    EXPECT_TRUE(left);
}

TEST_F(Gen1Menus, AShopBuysAndSells) {
    screen = open_mart(world(), {.dialog = 0, .address = 0, .items = std::vector<int>{POTION}});
    ASSERT_TRUE(screen);
    // Two at 300 cost 600: 1000 falls to 400, and five potions become seven.
    press({A, A, UP, A, A}); // BUY, the potion, two of them, yes
    EXPECT_EQ(potions(), 7);
    EXPECT_EQ(country->state->money(), 400);
    // A sale brings half the price: 300 / 2 = 150, so 400 rises to 550.
    press({B, DOWN, A, A, A, A}); // SELL, the potion, one, yes
    EXPECT_EQ(potions(), 6);
    EXPECT_EQ(country->state->money(), 550);
}

TEST_F(Gen1Menus, ThingsLieInAModsPocket) {
    // One object serves as both the hooks and the menus. Its pocket has the number 5, the same
    // that LAMP carries in its record, and that is how the lamp comes to lie there.
    struct : ModHooks, ModMenus {
        ModMenus& menus() override { return *this; }
        std::vector<Pocket> pack_pockets() const override { return {{5, "LAMPS"}}; }
    } mods;
    country->state->apply_changes({.items = {{LAMP, 1}}});
    country->mods = &mods;
    const Services modded = services.with(mods);
    screen = std::make_unique<MenuScreen>(
        MenuWorld{.services = modded, .api = country.api(), .random = random});
    PackMenu& pack = screen->open<PackMenu>();
    press({RIGHT});
    ASSERT_TRUE(pack.item());
    EXPECT_EQ(pack.item()->item, LAMP);
    // The mods and their services are locals, while the country and the screen belong to the
    // fixture and outlive them. Both must let go before this body ends.
    country->mods = nullptr;
    screen.reset();
}

struct Gen1Pack : PlayedMenu {
    Gen1Pack() : PlayedMenu("tarsel") {}
};

TEST_F(Gen1Pack, ThePriceStandsThereUntilTheTillIsSilent) {
    constexpr Rect WORDS{1, 14, 18, 3};
    state->apply_changes({.money = {{WorldValues::YOUR_MONEY, 5000}}});
    open(open_mart(world(), {.dialog = 0, .address = 0, .items = std::vector<int>{POTION}}));
    press({A, A, A}); // BUY, the potion, one
    // The words with the price are measured by their ink before the purchase, to be compared once
    // the money has gone.
    const int price = ink_in(WORDS);
    // The sound of the till does not end from here on, so the money is taken while the old words
    // must still stand.
    heard.lasting = true;
    press({A});
    EXPECT_LT(state->money(), 5000);
    EXPECT_EQ(ink_in(WORDS), price);
}

// A game with two species, where SMALL becomes LARGE by means of STONE, the item named as the
// parameter of its one evolution.
struct Gen1Stone : PlayedMenu {
    static constexpr int STONE = 10, SMALL = 1, LARGE = 2;

    Gen1Stone()
        : PlayedMenu(
              TestGameBuilder::on_country("tarsel")
                  .species(SMALL,
                           {{"name", "SMALL"},
                            {"evolutions",
                             List{Record{{"method", 2}, {"parameter", STONE}, {"target", LARGE}}}}})
                  .species(LARGE, {{"name", "LARGE"}})) {}
};

TEST_F(Gen1Stone, IsHeardBeforeAnybodyChanges) {
    constexpr Rect NAME{3, 0, 17, 2};
    save.party[0].species = SMALL;
    save.party[0].nickname = "SMALL";
    state->apply_changes({.items = {{STONE, 1}}});
    screen = std::make_unique<MenuScreen>(world());
    screen->open<PackMenu>();
    press({A, A}); // USE
    const int before = ink_in(NAME);
    heard.lasting = true;
    press({A});
    // The save changes at once, but the name on the screen waits for the sound, so the two
    // disagree for as long as it lasts.
    EXPECT_EQ(save.party[0].species, LARGE);
    EXPECT_EQ(ink_in(NAME), before);
}

TEST_F(Gen1Pack, AKeyIsForDoorsAndLifts) {
    constexpr int LIFT_KEY = 74;
    state->apply_changes({.items = {{LIFT_KEY, 1}}});
    screen = std::make_unique<MenuScreen>(world());
    PackMenu& pack = screen->open<PackMenu>();
    // The item is used directly on the host, without the pack's own menu, to get at the reason of
    // the refusal. That reason is then turned into words, which must be the pack's own for a wrong
    // moment.
    const Result used = use_item(screen->host(), LIFT_KEY);
    EXPECT_FALSE(used);
    EXPECT_EQ((ItemInUse{*screen, pack, LIFT_KEY, false}).refusal_text(used.reason),
              pack_text(*screen, &PackWords::not_now));
}

} // namespace
} // namespace tavrel
