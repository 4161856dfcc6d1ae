/*
 * Shows what mods can add to the menus: rows and pages, settings, views, party entries and goods
 * for a shop. The small structs at the top play the mod; they return fixed answers and note what
 * they were asked or told, and AddingMods hands them out as hooks. ModsMenuTest sets those hooks
 * both in the world and in the services, then presses through the real menus and compares the
 * notes, the state and the picture. The answers may change while a menu is open, which is how rows
 * vanish.
 */
#include "game/core/mods/mod_menus.h"

#include "game/core/mods/mod_settings.h"
#include "game/core/mods/mod_views.h"
#include "game/growth/stored_mon.h"
#include "game/save/save_battle_adapter.h"
#include "game/world/menus/party/party_screen.h"
#include "game/world/menus/shops/mart_menu.h"
#include "game/world/menus/start/mod_page.h"
#include "game/world/menus/start/start_menu.h"
#include "tests/world/menus/played_menu.h"

namespace tavrel {
namespace {

using enum Button;

constexpr int POTION = 18, BERRY = 173;

struct AddingMenus : ModMenus {
    std::vector<StartRow> start_menu_entries(const StartContext& context) override {
        // While gifts are left there are nine equal rows, enough for a long list. Choosing one
        // uses up a gift, and with none left the list shrinks to the two rows below.
        if (gifts > 0) {
            return std::vector<StartRow>(
                9, {.id = "gift", .label = "GIFT", .choose = [this] { --gifts, ++taken; }});
        }
        return {{.id = "away", .label = "AWAY", .available = false},
                {.id = "book",
                 .label = "BOOK" + std::to_string(context.party_count),
                 .action = StartAction::OPEN_MOD_PAGE,
                 .page = "book"}};
    }
    std::vector<Good> mart_entries(const Record& mart) override {
        shop = text_of(mart, "variant");
        return {{POTION, 7}, {BERRY, 1}};
    }
    std::vector<MemberRow> party_member_entries(int position) override {
        return {{"pat", "PAT", [this, position] { patted = position; }}};
    }
    int stats_page_count() const override { return 1; }
    // Keeps the name and attack it was given, so that a test can see which creature the page was
    // asked about and with what stats.
    List stats_page(int, const Record& creature) override {
        shown = text_of(creature, "nickname");
        attack = small_int_of(record_of(creature, "stats"), "attack");
        return {{{"text", "TALL"}, {"cell", {1, 10}}}};
    }
    // Only "book" is a page; for another id there is none, and no screen can be opened for it.
    std::optional<Page> page(const std::string& id) const override {
        return id == "book" ? std::optional(Page{id, "BOOK"}) : std::nullopt;
    }
    std::vector<PageRow> page_rows(const std::string&) override { return {{"ONE", "first", {}}}; }

    int gifts = 0, taken = 0;
    int patted = 0, attack = 0;
    std::string shown, shop;
};

/// One mod with one ladder, in a category of its own.
struct OneSetting : ModSettings {
    std::vector<std::string> option_mod_ids() const override { return {"walker"}; }
    std::vector<Setting> options(const std::string&) const override {
        return {{.key = "pace", .label = "PACE", .labels = {"SLOW", "FAST"}, .index = index}};
    }
    // The top level has a category, which carries no mod's id. Inside it stands the mod itself,
    // whose id leads on to its settings.
    std::vector<Entry> option_menu(const std::vector<std::string>& path) const override {
        return {path.empty() ? Entry{"WORLD", ""} : Entry{"WALKER", "walker"}};
    }
    Result adjust_option(const std::string&, const std::string&, int direction) override {
        // Adding 2 keeps the sum from going negative: from 0, a step of -1 gives (0 - 1 + 2) % 2 =
        // 1.
        index = (index + direction + 2) % 2;
        return Result::success();
    }
    int index = 0;
};

struct SeveralViews : ModViews {
    std::vector<std::string> view_ids() const override { return ids; }
    std::string selected_view() const override { return selected; }
    Result select_view(const std::string& id) override {
        selected = id;
        return Result::success();
    }
    std::vector<std::string> ids{BUILT_IN};
    std::string selected = BUILT_IN;
};

struct AddingMods : ModHooks {
    ModMenus& menus() override { return added; }
    ModSettings& settings() override { return setting; }
    ModViews& views() override { return view; }
    SeveralViews view;
    AddingMenus added;
    OneSetting setting;
};

struct ModsMenuTest : PlayedMenu {
    ModsMenuTest() { api->world().mods = &mods; }

    MenuWorld with_mods() {
        return {.services = modded, .api = *api, .save = &save, .random = random, .write = [] {
                    return Result::success();
                }};
    }

    // Must stay above modded, since members are built in the order they are declared and the
    // services are made with these mods.
    AddingMods mods;
    Services modded = services.with(mods);
};

TEST_F(ModsMenuTest, TheStartMenuHasTheirRowsAndSettings) {
    open(open_start_menu(with_mods()));
    screen->party_changed();
    open(open_start_menu(with_mods()));
    choose("AWAY");
    EXPECT_FALSE(exit) << "a row that is not to be had does nothing";
    choose("mods");
    press({A, A}); // WORLD, WALKER
    const Picture before = flatten(shown());
    // The change has to reach the setting and also be seen, so the pictures before and after are
    // compared.
    press({RIGHT}); // PACE
    EXPECT_EQ(mods.setting.index, 1);
    EXPECT_NE(flatten(shown()), before);
    // Out of the settings, the mod and the category, back to the start menu.
    press({B, B, B});
    choose("BOOK" + std::to_string(save.party.size()));
    ASSERT_TRUE(exit);
    EXPECT_EQ(exit->kind, MenuExit::MOD_PAGE);

    EXPECT_FALSE(open_mod_page(with_mods(), "none"));
    auto page = open_mod_page(with_mods(), exit->page);
    ASSERT_TRUE(page);
    open(std::move(page));
    EXPECT_GT(covered(), 0);
    press({B});
    EXPECT_TRUE(exit);
}

TEST_F(ModsMenuTest, TheirViewsAreTurnedLikePages) {
    mods.view.ids = {ModViews::BUILT_IN, "lamp", "map"};
    open(open_start_menu(with_mods()));
    choose("mods");
    press({RIGHT});
    EXPECT_EQ(mods.view.selected, "lamp");
    // The first LEFT returns to the built-in view, the second goes round from there to the last
    // one.
    press({LEFT, LEFT});
    EXPECT_EQ(mods.view.selected, "map");
}

TEST_F(ModsMenuTest, ARowOfTheStartMenuThatTheyTakeAwayIsGoneAtOnce) {
    mods.added.gifts = 1;
    open(open_start_menu(with_mods()));
    // Taking the gift empties the list of its nine rows while the cursor is near its end, so the
    // cursor has to move to a row that still exists.
    press({UP, UP, UP, A}); // round to the last of them, at the end of a long list
    EXPECT_EQ(mods.added.taken, 1);
    EXPECT_GT(covered(), 0);
    // The gift rows are gone, so this press reaches another row and must not take a second gift.
    press({A}); // on the last row that is left
    EXPECT_EQ(mods.added.taken, 1);
    // Set while something else is open: on the way back the menu has to ask for its rows again.
    mods.added.gifts = 1;
    press({B}); // back to the list
    choose("GIFT");
    EXPECT_EQ(mods.added.taken, 2);
}

TEST_F(ModsMenuTest, AMemberHasTheirRowsAndPages) {
    calc_stats(save.party[0], *game);
    // The stored stats are left as they were worked out above. A page that worked them out anew
    // would show a higher attack than the one the creature fights with.
    save.party[0].stat_exp.attack = 65535; // which counts from the next level on
    open(open_party(with_mods()));
    press({A, UP, UP, A}); // above CANCEL
    // Members count from one here, so the first of the party is 1.
    EXPECT_EQ(mods.added.patted, 1);
    press({A, A, A, A, A}); // STATS; its three pages, then the mod's
    // The number is not needed; the call has the page drawn, and the mod is asked for its content
    // on the way.
    covered();
    EXPECT_EQ(mods.added.shown, display_name(save.party[0], *game));
    const auto fighter = SaveBattleAdapter::to_battle_mon(*game, rules, save.party[0]);
    EXPECT_EQ(mods.added.attack, fighter->stats[Stat::ATTACK]);
}

TEST_F(ModsMenuTest, AShopHasTheirGoodsBesideItsOwn) {
    state->apply_changes({.money = {{WorldValues::YOUR_MONEY, 100}}});
    open(open_mart(with_mods(), {.dialog = 0, .address = 0, .items = std::vector<int>{POTION}}));
    // One DOWN reaches the berry that the mod sells for 1, so 100 falls to 99.
    press({A, DOWN, A, A, A}); // BUY, the second, one, yes
    EXPECT_EQ(state->item_quantity(BERRY), 1);
    EXPECT_EQ(state->money(), 99);
    EXPECT_EQ(mods.added.shop, "standard");
}

} // namespace
} // namespace tavrel
